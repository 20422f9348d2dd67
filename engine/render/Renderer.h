#pragma once

#include "engine/core/math/Bounds.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Model.h"

namespace Engine {

/// Whether a view shows anything of a box in the world. The matrix leads to the view's -1 … 1.
bool IsWithin(const Matrix& view, const Bounds& bounds);

/// Shows something of the 3D scene; disabled it is hidden.
///
/// Its materials are shared with others that use the same ones, until somebody asks for its own.
class Renderer : public Component {
 public:
  /// As the files name them: changing one changes the look of everything that uses it.
  const std::vector<std::shared_ptr<Material>>& GetSharedMaterials() const { return _materials; }
  void SetMaterials(std::vector<std::shared_ptr<Material>> materials);
  void SetMaterial(std::shared_ptr<Material> material) { SetMaterials({std::move(material)}); }
  /// This renderer's own copies, made when they are first asked for.
  const std::vector<std::shared_ptr<Material>>& GetMaterials();
  /// The first of them; one is made where there is none.
  Material& GetMaterial();

  /// The tint of its own material; that of a shared one is read without copying it.
  Color GetColor() const;
  void SetColor(const Color& color);
  float GetAlpha() const { return GetColor().A; }
  void SetAlpha(float alpha) { SetColor(GetColor().WithAlpha(alpha)); }

  /// Of transparent surfaces with the same queue, those of higher order are drawn later.
  int GetOrder() const { return _order; }
  void SetOrder(int order) { _order = order; }

  /// With a shader that casts one, a round shadow lies below the figure at the height 0.
  bool CastsShadows() const { return _castsShadows; }
  /// Only stored: a shadow darkens whatever lies at its height.
  bool ReceivesShadows() const { return _receivesShadows; }
  void SetShadows(bool casts, bool receives) { _castsShadows = casts, _receivesShadows = receives; }

  /// In the world.
  virtual Bounds GetBounds() const = 0;
  /// Whether it is enabled, and a running camera sees its bounds.
  bool IsVisible() const;

  /// The running ones, in no order.
  static const std::vector<Renderer*>& GetAll();

  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<std::shared_ptr<Material>> _materials;
  bool _ownsMaterials = false;
  int _order = 0;
  bool _castsShadows = true;
  bool _receivesShadows = true;
  std::size_t _place = 0;  // among the running ones

  BOOST_DESCRIBE_CLASS(Renderer, (), (SetAlpha), (), (_materials, _order, _castsShadows, _receivesShadows))
};

/// Shows a model. Its joints are objects below this one: those that are there by their names, and new ones
/// for the rest. What hangs on an inactive or destroyed joint is hidden.
class ModelRenderer final : public Renderer {
 public:
  const std::shared_ptr<Model>& GetModel() const { return _model; }
  void SetModel(std::shared_ptr<Model> model);
  /// In the order in which the vertices count them, the object itself first; a destroyed one reads as null.
  const std::vector<Ref<SceneObject>>& GetJoints() const { return _joints; }

  Bounds GetBounds() const override;

  void OnWake() override;

 private:
  void FindJoints(SceneObject& object, const std::vector<Bone>& bones);

  std::shared_ptr<Model> _model;
  std::vector<Ref<SceneObject>> _joints;

  BOOST_DESCRIBE_CLASS(ModelRenderer, (Renderer), (), (), (_model))
};

/// A band through points.
class LineRenderer : public Renderer {
 public:
  const std::vector<Vector3>& GetPoints() const { return _points; }
  void SetPoints(std::vector<Vector3> points) { _points = std::move(points); }
  void SetPoint(int index, const Vector3& point) { At(_points, index) = point; }
  float GetStartWidth() const { return _startWidth; }
  float GetEndWidth() const { return _endWidth; }
  void SetWidth(float start, float end) { _startWidth = start, _endWidth = end; }
  const Color& GetStartColor() const { return _startColor; }
  const Color& GetEndColor() const { return _endColor; }
  void SetColors(const Color& start, const Color& end) { _startColor = start, _endColor = end; }
  /// Whether the points are given in the world, not in the coordinates of the object.
  bool IsInWorld() const { return _isInWorld; }
  void SetIsInWorld(bool isInWorld) { _isInWorld = isInWorld; }

  Bounds GetBounds() const override;

 private:
  std::vector<Vector3> _points;
  float _startWidth = 1;
  float _endWidth = 1;
  Color _startColor;
  Color _endColor;
  bool _isInWorld = false;

  BOOST_DESCRIBE_CLASS(LineRenderer, (Renderer), (), (),
                       (_points, _startWidth, _endWidth, _startColor, _endColor, _isInWorld))
};

/// Shows simpler models where the camera sees them small. Disabled, it leaves all of them to themselves.
class DetailLevels : public Component {
 public:
  struct Level {
    /// The least height on the view at which it is shown, as a share of the view's.
    float Height = 0;
    std::vector<Ref<Renderer>> Renderers;
  };

  const std::vector<Level>& GetLevels() const { return _levels; }
  /// The finest first.
  void SetLevels(std::vector<Level> levels) { _levels = std::move(levels); }
  /// Shows one level at any distance; -1 leaves it to the camera again.
  void Force(int level) { _forced = level; }
  int GetForced() const { return _forced; }
  /// The level that a camera sees; the number of levels where it sees none.
  int GetLevel(const Camera& camera) const;

  /// The running ones.
  static const std::vector<DetailLevels*>& GetAll();

  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<Level> _levels;
  int _forced = -1;

  BOOST_DESCRIBE_CLASS(DetailLevels, (), (), (), (_levels))
};
BOOST_DESCRIBE_STRUCT(DetailLevels::Level, (), (Height, Renderers))

}  // namespace Engine
