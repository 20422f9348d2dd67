#pragma once

#include "game/hud/HudServices.h"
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
  /// For a step on a popup, which a player or a restart may close before it has shown everything.
  template <class Popup, class Action>
  Callback<void()> WhileOpen(const Ref<Popup>& popup, Action action) {
    return {this, [&popup, action] {
              if (popup) action();
            }};
  }

  Ref<BuildmapAnimationController> _controller;
  bool _isAnimationActivated = false;
};

}  // namespace KT::BuildMap::BuildmapAnimation::Animation

namespace KT::KTAnimation {

/// The way to the builders of the map's sequences, which stand on its object, while the map is there:
///
///     Service<AnimationManager>()->GetBuilder<UnlockLeagueManager>().PutUnitsInMap(cards);
class AnimationManager final : public Component, public HUD::IMapSequences {
 public:
  /// Adds the controller of the sequences to the scene's object, and makes the manager with its builders.
  static AnimationManager& Create(SceneObject& sceneController);

  template <class Builder>
  Builder& GetBuilder() const {
    return *Engine::Require(Get<Builder>());
  }
  bool IsAnyAnimationActivated() const override;
  bool IsRevealingOnTheMap() const override;

  void OnDestroy() override;

 private:
  Provided<AnimationManager> _provided;
  Provided<HUD::IMapSequences> _forTheHud;
};

}  // namespace KT::KTAnimation

namespace KT {
using KTAnimation::AnimationManager;
}
