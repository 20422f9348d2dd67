#pragma once

#include "game/battle/net/BattleSimulator.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/utils/Service.h"

namespace KT {

/// What every battle takes from the rest of the game, from one start-up to the next restart: its context, the
/// simulator that plays recordings, and the switches of the views.
class BattleServices final : public ::Game::DeterministicBattle::Battle::IReplayHost {
 public:
  /// Needs the event dispatcher.
  BattleServices();
  /// Ends a replay, whose battle points into the configuration.
  void Dispose();

  ::Game::DeterministicBattle::BattleContext GetBattleContext() override;
  Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() override;
  Quarrow::Utils::IUpdateScheduler* GetUpdateScheduler() override;
  int GetLastLeagueSeen() override;
  std::string GetBattleScene() override;
  void SwitchToScene(const std::string& sceneName) override;

  bool IsReplayMatch = false;

 private:
  /// Its scene couldn't be loaded, and the next battle may be of another kind.
  void GiveBattleUp();
  void EndReplay();

  ::Game::DeterministicBattle::View::ViewSwitches _switches;
  Provided<::Game::DeterministicBattle::View::ViewSwitches> _providedSwitches{&_switches};
  Provided<BattleServices> _itself{this};
  Provided<ISimulatorHost> _host{this};
  Owned<::Game::DeterministicBattle::Battle::BattleSimulator> _simulator;
};

}  // namespace KT
