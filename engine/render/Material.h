#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/math/Color.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

namespace Engine {

/// A property of materials, by its name: "_Greyscale". Keep it where it is used often, since looking a name
/// up takes time.
class MaterialProperty {
 public:
  MaterialProperty(std::string_view name);
  MaterialProperty(const char* name) : MaterialProperty(std::string_view(name)) {}
  MaterialProperty(const std::string& name) : MaterialProperty(std::string_view(name)) {}
  /// The number that `GetId` gave.
  MaterialProperty(int id) : _id(id) {}
  int GetId() const { return _id; }

 private:
  int _id;
};

/// How a surface is drawn: a shader by its name, and values for the shader's properties.
///
/// A property that a material doesn't have reads as 0, white or nothing; writing it gives it to the material,
/// which troubles no shader. Files list them: `"floats": [["_Greyscale", 0.5]]`.
class Material final : public Resource {
 public:
  Material();
  explicit Material(std::string shader);
  /// One's own, to be changed without changing the look of others.
  std::shared_ptr<Material> Copy() const;

  const std::string& GetShader() const { return _shader; }
  /// Logs an error for a name that `shaders.json` lacks.
  void SetShader(std::string name);
  const Shader& GetShading() const { return _shading; }
  /// Surfaces of higher numbers are drawn later.
  int GetQueue() const { return _queue; }
  void SetQueue(int queue) { _queue = queue; }

  bool Has(MaterialProperty property) const { return Find(property) != nullptr; }
  float GetFloat(MaterialProperty property) const { return Get<float>(property, 0); }
  void SetFloat(MaterialProperty property, float value) { Set(property, value); }
  Color GetColor(MaterialProperty property) const { return Get<Color>(property, {}); }
  void SetColor(MaterialProperty property, const Color& value) { Set(property, value); }
  Vector4 GetVector(MaterialProperty property) const { return Get<Vector4>(property, {}); }
  void SetVector(MaterialProperty property, const Vector4& value) { Set(property, value); }

  std::shared_ptr<Texture> GetTexture(MaterialProperty property = kMainTexture) const;
  void SetTexture(MaterialProperty property, std::shared_ptr<Texture> texture);
  /// Which part of the texture is shown, in shares of it.
  Vector2 GetTextureScale(MaterialProperty property = kMainTexture) const;
  Vector2 GetTextureOffset(MaterialProperty property = kMainTexture) const;
  void SetTexturePart(MaterialProperty property, const Vector2& offset, const Vector2& scale);

  static constexpr const char* kMainTexture = "_MainTex";

  void OnLoaded() override;

 private:
  struct TexturePart {
    std::shared_ptr<Texture> Picture;
    Vector2 Offset;
    Vector2 Scale{1, 1};
  };
  using Value = std::variant<float, Color, Vector4, TexturePart>;

  template <class T>
  struct Given {
    std::string Name;
    T Value{};
    BOOST_DESCRIBE_CLASS(Given, (), (Name, Value), (), ())
  };

  const Value* Find(MaterialProperty property) const;
  template <class T>
  T Get(MaterialProperty property, T fallback) const {
    const Value* value = Find(property);
    const T* held = value ? std::get_if<T>(value) : nullptr;
    return held ? *held : fallback;
  }
  void Set(MaterialProperty property, Value value);

  std::string _shader;
  Shader _shading;
  int _queue = 3000;
  std::vector<std::pair<int, Value>> _values;
  // As the file gives them.
  std::vector<Given<float>> _floats;
  std::vector<Given<Color>> _colors;
  std::vector<Given<Vector4>> _vectors;
  std::vector<Given<std::shared_ptr<Texture>>> _textures;

  BOOST_DESCRIBE_CLASS(Material, (), (), (), (_shader, _queue, _floats, _colors, _vectors, _textures))
};

}  // namespace Engine
