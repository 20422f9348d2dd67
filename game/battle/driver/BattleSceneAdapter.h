#pragma once

#include "game/battle/driver/BattleController.h"
#include "game/battle/net/live/LiveBattleInterfaces.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/tracking/BattleIds.h"

namespace KT {

/// The scene as the network, the views and analytics know it, none of which know the scene's controller.
class BattleController::SceneAdapter final : public ::Game::Network::Controllers::IBattleScene,
                                             public BattleViews::IBattleStage,
                                             public Tracking::IRunningBattle {
 public:
  explicit SceneAdapter(BattleController& battle) : _battle(battle), _controller(&battle) {}

  MapController* GetMap() override { return _battle.GetMap(); }
  void PauseGame() override { _battle.PauseGame(); }
  void CancelUnitsDeployment() override;
  void ChargeDeployment(int teamIdx, int cost, bool isPending) override;

  bool IsLeftsidePlayer() const override { return _battle.IsLeftsidePlayer(); }
  bool IsReplayMatch() const override { return BattleController::IsReplayMatch(); }
  bool IsRecoveringMatch() const override { return BattleController::IsRecoveringMatch(); }
  bool IsBattleEnded() const override { return _battle.IsBattleEnded(); }
  bool IsPlaneRedActive(int column) const override;
  Engine::Quaternion GetLaneRotation(int laneId) const override;
  float GetDelay() const override { return _battle.GetDelay(); }

  std::string GetBattleUID() const override { return _battle.GetBattleUID(); }

  Provided<MapController> Map;

 private:
  BattleController& _battle;
  Provided<BattleController> _controller;
  Provided<IBattleScene> _scene{this};
  Provided<IBattleStage> _stage{this};
  Provided<IRunningBattle> _runningBattle{this};
};

}  // namespace KT
