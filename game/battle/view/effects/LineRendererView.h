#pragma once

#include "engine/render/Renderer.h"
#include "game/creatures/stage/Effect.h"

namespace Game::DeterministicBattle::View {

/// Stretches the lines of a beam's effect from an origin to a target. It ends when the effect goes back to
/// the pool, and leaves the lines with the materials that they came with.
class LineRendererView final : public Engine::Component {
 public:
  /// With `useSameZ` the beam points straight along the lanes. With `useSpriteSheet` its picture is a sheet
  /// of 2 by 4 frames.
  void Initialize(Effect effect, SceneObject* origin, bool useSameZ, bool useSpriteSheet);

  void UdpateFx(const Vector3& pos, float startWidth, float endWidth);
  /// Does nothing without a target.
  void UdpateFx(const SceneObject* target, float startWidth, float endWidth);
  /// Null keeps the origin.
  void UdpateOriginAndTargetFx(SceneObject* origin, const SceneObject* target, float startWidth,
                               float endWidth);

  /// How fast the picture runs along the lines.
  Engine::Vector4 GetVector() const;
  void UpdateVector(const Engine::Vector4& vectorUVSpeed);
  /// So many times as fast as the template has it.
  void ScaleVector(float factor);

  /// Ends the beam. Its effect goes back to the pool after the delay.
  void Release(float delay = 0);

  void OnDestroy() override;

 private:
  struct Line {
    Ref<Engine::LineRenderer> Shows;
    std::vector<std::shared_ptr<Engine::Material>> Original;
    Ref<Engine::Component> Sheet;
  };

  Effect _effect;
  Ref<SceneObject> _origin;
  bool _useSameZ = false;
  std::vector<Line> _lines;
  Engine::Vector4 _ownUVSpeed;
};

/// A beam, which reads as null once it has ended.
using Beam = Ref<LineRendererView>;

namespace BattleViewsHelper {

/// Null where the effect can't be shown.
Beam CreateBeam(SceneObject& origin, const std::string& fxAttack, bool useSameZ, bool useSpriteSheet,
                float duration = kKept);

}  // namespace BattleViewsHelper
}  // namespace Game::DeterministicBattle::View
