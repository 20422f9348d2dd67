#pragma once

#include "game/map/sequences/AnimationStep.h"
#include "game/utils/Service.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {

/// Puts one of the map's scripted sequences together. Its times and effects are set in the manager's
/// template.
class SequenceBuilder : public Component {
 public:
  virtual void Init(BuildmapAnimationController& controller) { _controller = &controller; }

  /// While it is set, tutorials and popups wait.
  bool IsAnimationActivated() const { return _isAnimationActivated; }
  void SetIsAnimationActivated(bool isActivated) { _isAnimationActivated = isActivated; }
  /// Whether it plays on the map itself, with the camera.
  virtual bool RevealsOnTheMap() const { return false; }

 protected:
  Ref<BuildmapAnimationController> _controller;
  bool _isAnimationActivated = false;
};

}  // namespace KT::BuildMap::BuildmapAnimation::Animation

namespace KT::KTAnimation {

/// The way to the builders of the map's sequences, which stand on its object, while the map is there:
///
///     Service<AnimationManager>()->GetBuilder<UnlockLeagueManager>().PutUnitsInMap(cards);
class AnimationManager final : public Component {
 public:
  /// Adds the controller of the sequences to the scene's object, and makes the manager with its builders.
  static AnimationManager& Create(SceneObject& sceneController);

  template <class Builder>
  Builder& GetBuilder() const {
    return *Engine::Require(Get<Builder>());
  }
  bool IsAnyAnimationActivated() const;
  /// A new league's island or a new card's home is being shown, or about to be.
  bool IsRevealingOnTheMap() const;

  void OnDestroy() override { _provided.Reset(); }

 private:
  Provided<AnimationManager> _provided;
};

}  // namespace KT::KTAnimation

namespace KT {
using KTAnimation::AnimationManager;
}
