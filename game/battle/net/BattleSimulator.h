#pragma once

#include "game/battle/net/BaseBattleSimulator.h"
#include "game/battle/net/LockstepCommandsController.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"

namespace Game::DeterministicBattle::Battle {

/// What a replay that somebody watches needs besides.
class IReplayHost : public ISimulatorHost {
 public:
  virtual Quarrow::Utils::IUpdateScheduler* GetUpdateScheduler() = 0;
  /// The index of the league whose replays the player looked at last.
  virtual int GetLastLeagueSeen() = 0;
  /// The battle scene of the league in which the player is.
  virtual std::string GetBattleScene() = 0;
  /// `BattleSceneIsReadyEvent` follows when the scene is there.
  virtual void SwitchToScene(const std::string& sceneName) = 0;
};

/// Plays recorded battles in the battle scene, or without views all at once.
class BattleSimulator final : public BaseBattleSimulator, private Network::Commands::IBattleCommandTarget {
 public:
  /// So many turns before a card is played, the replay shows that its player chose it.
  static constexpr int kCardPreviewSteps = 5;

  /// The host stays the caller's.
  explicit BattleSimulator(IReplayHost& host);
  ~BattleSimulator() override;

  MapController* GetMap() override { return BaseBattleSimulator::GetMap(); }
  void SetupBattle(const Model::BattleDataModel& battleData, Model::TurnsData turnsData, bool enableView,
                   bool castlesAreInvulnerable) override;
  /// Starts the battle that was set up; without views it runs to its end within the call.
  void PlayBattle(BattleEndCallback battleEndCallback) override;
  /// With views: switches to the battle scene, where the battle then begins.
  void PlayBattle(Model::BattleDataModel battleData, BattleEndCallback battleEndCallback);
  /// Sets the time scale back as well.
  void Dispose() override;

 private:
  std::shared_ptr<LockstepClient> CreateClient() override;
  bool Simulate(int dt) override;
  void BattleEnded() override;
  void DisposeClient() override;

  Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() override {
    return _replayHost.GetEventDispatcher();
  }

  void StopWaitingForScene();
  void OnSceneLoaded(const KT::Common::Events::BattleSceneIsReadyEvent& event);
  void OnAssetsLoaded(const KT::Common::Events::SceneLoadedEvent& event);
  void OnTimeScaleChanged(const KT::Common::Events::TimeScaleEvent& event);
  void PreviewCards(int turnNumber);

  IReplayHost& _replayHost;
  Commands::LockstepCommandsController _lockstepCommandsController;
  std::optional<Network::Events::PlayersSimulationInfoReceivedEvent> _playersSimulationInfoReceivedEvent;
  bool _overrideUpdate = false;
  int _lastConfirmedTurn = -1;
};

}  // namespace Game::DeterministicBattle::Battle
