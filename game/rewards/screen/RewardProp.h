#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class Animator;
class BoxCollider;
struct Ray;
}  // namespace Engine
namespace KT::Common {
class AnimationEventDispatcher;
}

namespace KT::Common::UI::Cards::Presenters {

/// What the chest and the cards of the reward screen share: a model whose clips start effects and sounds by
/// their events, and a box that taps can hit.
class RewardProp : public Component {
 public:
  bool IsColliderEnabled() const;
  void SetIsColliderEnabled(bool isEnabled);
  /// False while its collider is off.
  bool HitByRay(const Engine::Ray& ray) const;
  void ResizeCollider(const Vector3& size);

 protected:
  static bool ShowsParticles();
  /// The collider starts switched off.
  void SetUp(Engine::Animator& animator, const Vector3& colliderSize);
  /// Once: at the clip's event, or at the time-out.
  void WaitFor(const std::string& event, float timeout, Callback<void()> then);

  Ref<Engine::Animator> _animator;
  bool _areTouchesBlocked = false;

 private:
  void OnAnimationEvent(SceneObject*, const std::string& event);

  Ref<Engine::BoxCollider> _collider;
  Ref<AnimationEventDispatcher> _events;
};

}  // namespace KT::Common::UI::Cards::Presenters

namespace KT::Common::UI::Chests::Presenters {

/// The chest that drops onto the reward screen and bursts open.
class Chest3DViewPresenter final : public Cards::Presenters::RewardProp {
 public:
  void PlayStartAnimation(Callback<void()> finishCallback);
  void PlayOpenAnimation(Callback<void()> finishCallback);
  /// Ends when an animator has left the state.
  static Routine DoWaitForStateHash(Ref<Engine::Animator> animator, int stateHash,
                                    Callback<void()> finishCallback);

  /// The object and all below it that pass the test, inactive ones too.
  static std::vector<SceneObject*> GetChildsRecursiveWhere(SceneObject& gameObject,
                                                           const std::function<bool(SceneObject&)>& pred);

  void OnWake() override;
};

}  // namespace KT::Common::UI::Chests::Presenters
