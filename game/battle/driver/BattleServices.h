#pragma once

#include "game/battle/net/BattleSimulator.h"
#include "game/battle/net/live/LiveBattleServices.h"
#include "game/services/Service.h"

namespace KT {

/// What every battle takes from the rest of the game, from one start-up to the next restart: its context, the
/// simulator that plays recordings, and logs.
class BattleServices final : public ::Game::DeterministicBattle::Battle::IReplayHost,
                             public ::Game::Network::Controllers::IBattleLoggers {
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

  std::shared_ptr<::Game::Network::Controllers::IBattleLogSession> StartSession(
      const std::string& url, int options, int sender, std::uint64_t userId) override;

 private:
  Provided<ISimulatorHost> _host{this};
  Provided<IBattleLoggers> _loggers{this};
  Owned<::Game::DeterministicBattle::Battle::BattleSimulator> _simulator;
};

}  // namespace KT
