#pragma once

#include "framework/realtime/lockstep/LockstepClient.h"
#include "game/battle/net/BattleCommandLogics.h"
#include "game/battle/net/BattleDataModel.h"
#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Battle {

/// Keeps a log of battles, for comparing them line by line.
class IBattleLogger {
 public:
  virtual ~IBattleLogger() = default;
  virtual void BattleStart(const std::string& matchID) = 0;
  virtual void Log(const std::string& text) = 0;
  virtual void BattleEnd() = 0;
};

/// What simulators take from the rest of the client.
class ISimulatorHost {
 public:
  virtual ~ISimulatorHost() = default;
  /// Asked before each battle, since a login brings another configuration.
  virtual BattleContext GetBattleContext() = 0;
  virtual Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() = 0;
};

/// Plays a recorded battle again, from its players and turns. The end callback may set up the next one.
class BaseBattleSimulator : public Engine::Watched {
 public:
  using LockstepClient = Quarrow::Lockstep::LockstepClient;
  using MapController = Controller::MapController;
  /// With the banners of team 0 and team 1.
  using BattleEndCallback = Engine::Callback<void(int, int)>;

  /// The host stays the caller's.
  explicit BaseBattleSimulator(ISimulatorHost& host) : _host(host) {}
  ~BaseBattleSimulator() override;

  /// After every step of the battle.
  Engine::Event<> OnSimulate;

  /// Null before the first battle.
  MapController* GetMap() const { return _mapController.get(); }
  /// For a scene, whose views point into it.
  const std::shared_ptr<MapController>& ShareMap() const { return _mapController; }
  int GetCurrentTurn() const { return _currentTurn; }
  void SetBattleLogger(Engine::Ref<IBattleLogger> battleLogger) { _battleLogger = battleLogger; }
  void SetPlayersCastlesVulnerability(bool castlesAreInvulnerable);

  /// Throws for a turn before the battle; those after its longest duration are left out.
  virtual void SetupBattle(const Model::BattleDataModel& battleData, Model::TurnsData turnsData,
                           bool enableView, bool castlesAreInvulnerable);
  /// Runs the whole battle within the call.
  virtual void PlayBattle(BattleEndCallback battleEndCallback);
  virtual void Dispose() { DisposeClient(); }
  virtual std::string ToString() const;

 protected:
  virtual std::shared_ptr<LockstepClient> CreateClient();
  /// False when the step ended the battle and another one took its place.
  virtual bool Simulate(int dt);
  virtual void BattleEnded();
  virtual void DisposeClient();
  void OnClientSimulates(int dt) { Simulate(dt); }
  void RunWholeBattle();

  ISimulatorHost& _host;
  std::shared_ptr<LockstepClient> _client;
  std::shared_ptr<MapController> _mapController;
  BattleEndCallback _onBattleEnd;
  Engine::Ref<IBattleLogger> _battleLogger;
  int _currentTurn = 0;
  int _lastTurnNumber = 0;

 private:
  void PlayCard(const Network::Commands::AddCardToMapCommand& command);
  void PlaySpell(const Network::Commands::AddSpellCardToMapCommand& command);
  void ActivateDefense(const Network::Commands::ActivateDefenseCommand& command);
  void AddEmoteCommand(const Network::Commands::AddEmoteCommand&) {}
};

}  // namespace Game::DeterministicBattle::Battle
