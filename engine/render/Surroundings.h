#pragma once

#include <map>

#include "engine/core/math/Color.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class World;

inline constexpr Color kUsualAmbient{0.56f, 0.53f, 0.64f, 1};

enum class LightKind : int { Sun, Lamp };
BOOST_DESCRIBE_ENUM(LightKind, Sun, Lamp)

/// Lights the 3D scene: a sun along the forward axis of its object, a lamp all around it.
class Light final : public Component {
 public:
  LightKind GetKind() const { return _kind; }
  void SetKind(LightKind kind) { _kind = kind; }
  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color) { _color = color; }
  float GetStrength() const { return _strength; }
  /// Of a lamp.
  float GetRange() const { return _range; }
  void SetRange(float range) { _range = range; }

  /// The running ones, in the order of enabling.
  static const std::vector<Light*>& GetAll();

  void OnEnable() override;
  void OnDisable() override;

 private:
  LightKind _kind = LightKind::Sun;
  Color _color;
  float _strength = 1;
  float _range = 10;

  BOOST_DESCRIBE_CLASS(Light, (), (), (), (_kind, _color, _strength, _range))
};

/// Gives a scene its own ambient light and fog, for as long as it runs.
class Atmosphere final : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class Surroundings;

  Color _ambient = kUsualAmbient;
  /// Its alpha is how much it hides at the most.
  Color _fog = Color::Clear();
  float _fogBegin = 30;
  float _fogEnd = 300;

  BOOST_DESCRIBE_CLASS(Atmosphere, (), (), (), (_ambient, _fog, _fogBegin, _fogEnd))
};

/// What all that is drawn has in common.
class Surroundings final : public Watched {
 public:
  explicit Surroundings(World&) {}
  static Surroundings& Get();

  /// The light that comes from everywhere.
  Color Ambient = kUsualAmbient;

  bool HasFog = false;
  Color Fog{0.7f, 0.8f, 0.9f, 1};
  /// The distances at which it begins, and beyond which nothing else is seen.
  float FogBegin = 30;
  float FogEnd = 300;

  /// Values that the game offers to all shaders. They are only stored: none of ours reads them.
  void SetFloat(MaterialProperty property, float value) { _floats[property.GetId()] = value; }
  float GetFloat(MaterialProperty property) const;

 private:
  friend class Atmosphere;
  friend class Light;

  /// Takes the values of the latest atmosphere, or the usual ones.
  void FollowAtmosphere();

  std::map<int, float> _floats;
  std::vector<Light*> _lights;
  std::vector<const Atmosphere*> _atmospheres;
};

}  // namespace Engine
