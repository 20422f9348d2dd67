#pragma once

#include <memory>

#include "engine/core/Callback.h"
#include "framework/core/IDisposable.h"
#include "framework/core/scheduling/ISimulateable.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/Forward.h"

namespace Game::Network {

/// Holds the map of a battle against a player, and stands between the battle's client and its scene, which
/// know of each other only through the game's events.
class BattleManager final : public Quarrow::Utils::ISimulateable,
                            public virtual Quarrow::IDisposable,
                            public Engine::Watched {
 public:
  using MapController = DeterministicBattle::Controller::MapController;
  using Results = Events::SendBattleResultsEvent;

  /// The first is called when the scene has loaded, and the second when it says that the battle is over.
  BattleManager(Engine::Callback<void()> onMatchReady, Engine::Callback<void(const Results&)> onBattleEnded);

  /// The scene takes a share, since its views point into the map after the client has gone. Null once
  /// disposed.
  const std::shared_ptr<MapController>& GetMap() const { return _mapController; }

  void ReceivedEnemyInfo(const DeterministicBattle::Info::PlayerInfo& playerInfo);
  void StartBattle(std::uint8_t playerId);
  /// One step, in milliseconds. Does nothing before `StartBattle`.
  void Simulate(std::int64_t delta) override;
  std::int64_t GetKeyTimestamp() const override { return 0; }
  void SimulationRecovered();
  void Dispose() override;

 private:
  void OnMatchReadyToStart(const Events::SendReadyEvent&);
  void SendBattleResults(const Results& results);

  std::shared_ptr<MapController> _mapController;
  bool _simulate = false;
  Engine::Callback<void()> _onMatchReady;
  Engine::Callback<void(const Results&)> _onBattleEnded;
};

}  // namespace Game::Network
