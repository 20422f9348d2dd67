#pragma once

#include "framework/gui/animation/Effect.h"
#include "framework/gui/animation/support/GraphicObjects.h"

/// Blends of how a target is drawn. They stop at their ends, also with an ease that overshoots.
namespace Quarrow::GUIAnimation {

/// What is drawn on an effect's target, or below it. The first that is found stays, whatever the target is
/// later.
class TargetGraphic {
 public:
  /// Null while there is no target, or nothing drawn.
  IGraphicObject* Find(const Effect& effect);

 private:
  std::unique_ptr<IGraphicObject> _graphicObject;
};

/// A widget multiplies the alpha of each frame's colour into its own: give both ends an alpha of 1, and fade
/// with an `OpacityEffect`.
class ColorEffect final : public ValueEffectOf<Engine::Color> {
 public:
  static std::optional<Engine::Color> Read(const Engine::SceneObject& target);
  /// The alpha doesn't count.
  static bool Differ(const Engine::Color& a, const Engine::Color& b) {
    return a.WithAlpha(1) != b.WithAlpha(1);
  }
  using TargetValueMonitor = ValueMonitorOf<Engine::Color, &Read, &Differ>;

  ColorEffect() : ValueEffectOf(Engine::Color::White()) {}
  IGraphicObject* GetTargetWidget() { return _graphic.Find(*this); }
  void OnBlend(float blend) override;
  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }

 private:
  std::optional<Engine::Color> ReadTarget() override;

  TargetGraphic _graphic;

  BOOST_DESCRIBE_CLASS(ColorEffect, (ValueEffectOf<Engine::Color>), (), (), ())
};

class OpacityEffect final : public ValueEffectOf<float> {
 public:
  static std::optional<float> Read(const Engine::SceneObject& target);
  static bool Differ(const float& a, const float& b) { return a != b; }
  using TargetValueMonitor = ValueMonitorOf<float, &Read, &Differ>;

  OpacityEffect() : ValueEffectOf(1) {}
  IGraphicObject* GetTargetWidget() { return _graphic.Find(*this); }
  void OnBlend(float blend) override;
  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }

 private:
  std::optional<float> ReadTarget() override;

  TargetGraphic _graphic;

  BOOST_DESCRIBE_CLASS(OpacityEffect, (ValueEffectOf<float>), (), (), ())
};

/// Properties of the target's material, which a sprite shares with its whole atlas. One that the material
/// lacks is passed over.
class UniformEffect final : public BlendEffect {
 public:
  enum class UniformValueType : int { Float = 0, Integer = 1, Vector = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(UniformValueType, Float, Integer, Vector)

  /// Only the pair of its type counts.
  struct UniformValues {
    void Blend(float blend, Engine::Material& material) const;
    void SaveFromMaterial(const Engine::Material& material, float localTimeNormalized);
    void Invert();

    UniformValueType ValueType = UniformValueType::Float;
    std::string UniformName = "_Blend";
    int IntStartValue = 1;
    int IntEndValue = 1;
    float FloatStartValue = 1;
    float FloatEndValue = 1;
    Engine::Vector4 VectorStartValue;
    Engine::Vector4 VectorEndValue;
    BOOST_DESCRIBE_CLASS(UniformValues, (),
                         (ValueType, UniformName, IntStartValue, IntEndValue, FloatStartValue, FloatEndValue,
                          VectorStartValue, VectorEndValue),
                         (), ())
  };

  std::vector<UniformValues>& GetValues() { return _values; }
  // At the end of the list. Both give the new count.
  int CreateUniforms(int count);
  int RemoveUniforms(int count);
  IGraphicObject* GetGraphicObject() { return _graphic.Find(*this); }
  std::shared_ptr<Engine::Material> GetMaterial();

  void OnBlend(float blend) override;
  void Invert(bool invertTime) override;
  void SaveValuesAt(float localTimeNormalized) override;
  void CopyActionValues(const Effect& other) override {
    _values = dynamic_cast<const UniformEffect&>(other)._values;
  }

 private:
  std::vector<UniformValues> _values;
  TargetGraphic _graphic;

  BOOST_DESCRIBE_CLASS(UniformEffect, (BlendEffect), (), (), (_values))
};

}  // namespace Quarrow::GUIAnimation
