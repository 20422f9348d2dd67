#pragma once

#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"

namespace Game::DeterministicBattle::View {

/// Base of the views of a dragon's abilities, and of what is put on it. It stands on the object of the
/// dragon's view, and does nothing until that has its figure.
class BehaviourView : public BattleView {
 public:
  virtual void InitData(DragonBehaviourController* controller);
  /// Gives back what it shows, and destroys the component.
  void End();
  void OnFrame() final;

 protected:
  /// Once, when the dragon has its figure.
  virtual void InitView() {}
  /// In every frame from then on.
  virtual void EngineUpdate() {}
  /// The state that the dragon is about to take.
  virtual void OnStateWillChange(DragonState /*newState*/) {}
  /// Gives back all that it shows and sounds. This may happen more than once.
  virtual void Release() {}

  /// Throws for a behaviour of another class.
  template <class T>
  T& GetController() const {
    return dynamic_cast<T&>(*_controller);
  }
  BattleDragonController& GetDragon() const { return *_controller->GetDragon(); }
  BattleDragonView& GetDragonView() const { return *_dragonView; }
  /// What is shown at the dragon's place belongs here, and not to the object of the views.
  SceneObject& GetSpot() const { return _dragonView->GetSpot(); }
  DragonMotion& GetMotion() const { return _dragonView->GetMotion(); }
  /// The row of the behaviour's name, which names the effects; one without any where there is none.
  const KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel& GetRow() const { return *_dataModel; }
  Quaternion GetFacingRotation() const { return Yaw(GetFacing(_dragonView->IsPlayer())); }
  /// Whether the behaviour has left its dragon.
  bool IsDetached() const { return !IsAttached(*_controller, *_controller->GetModel()); }
  /// The same, or its time is up.
  bool IsOver() const { return _controller->GetTimeRemaining() < 1 || IsDetached(); }

 private:
  Routine BeginNextFrame();
  void Begin();

  DragonBehaviourController* _controller = nullptr;
  Ref<BattleDragonView> _dragonView;
  const KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel* _dataModel = nullptr;
  bool _hasBegun = false;
};

}  // namespace Game::DeterministicBattle::View
