/*
 * Replays recorded turns through a lockstep client, either at once or in step with a battle scene.
 * With a scene, PlayBattle sets the battle up and then waits for two events in a row, first for
 * the scene and then for its cards, before it starts the client. From then on Simulate advances
 * the battle, announces coming cards and writes the log. The listeners for the two events mark how
 * far the start has got, and disposing of the client removes them.
 */
#include "game/battle/net/BattleSimulator.h"

#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"

namespace Game::DeterministicBattle::Battle {

using KT::Common::Events::BattleSceneIsReadyEvent;
using KT::Common::Events::PlayerSelectedCard;
using KT::Common::Events::SceneLoadedEvent;
using KT::Common::Events::TimeScaleEvent;
using Quarrow::ScriptEvents::AddListener;
using Quarrow::ScriptEvents::RemoveListener;

BattleSimulator::BattleSimulator(IReplayHost& host)
    : BaseBattleSimulator(host), _replayHost(host), _lockstepCommandsController(*this) {
  AddListener<TimeScaleEvent>(GetEventDispatcher(), {this, &BattleSimulator::OnTimeScaleChanged});
}

BattleSimulator::~BattleSimulator() = default;

void BattleSimulator::SetupBattle(const Model::BattleDataModel& battleData, Model::TurnsData turnsData,
                                  bool enableView, bool castlesAreInvulnerable) {
  // The client is made accordingly.
  _overrideUpdate = !enableView;
  BaseBattleSimulator::SetupBattle(battleData, std::move(turnsData), enableView, castlesAreInvulnerable);
  // Turn 0 counts as logged already, so Simulate writes its first entry when the turn number
  // changes.
  _lastTurnNumber = 0;
  if (_battleLogger) _battleLogger->BattleStart(battleData.MatchId);
}

std::shared_ptr<BattleSimulator::LockstepClient> BattleSimulator::CreateClient() {
  _lockstepCommandsController.InitializeLockstepClient(_replayHost.GetUpdateScheduler(), false);
  const auto client = _lockstepCommandsController.GetLockstepClient();
  // Without views the client isn't driven by updates from outside this class's own run: PlayBattle
  // carries it through with RunWholeBattle.
  client->SetExternalUpdate(_overrideUpdate);
  client->GetClientConfig().LongestFrame = 1000;
  client->Simulate.Add({this, &BattleSimulator::OnClientSimulates});
  return client;
}

void BattleSimulator::PlayBattle(Model::BattleDataModel battleData, BattleEndCallback battleEndCallback) {
  _onBattleEnd = std::move(battleEndCallback);
  // The turns are moved out of the model, which is this method's own copy, so SetupBattle finds
  // TurnsData empty in `battleData` and gets the turns as its second argument.
  SetupBattle(battleData, std::exchange(battleData.TurnsData, {}), true, false);
  _playersSimulationInfoReceivedEvent.emplace(battleData.Players[0], battleData.Players[1]);
  // Listens before the switch is asked for, so that the event is caught even if the scene is there
  // at once.
  AddListener<BattleSceneIsReadyEvent>(GetEventDispatcher(), {this, &BattleSimulator::OnSceneLoaded});
  // The map exists only after SetupBattle, so the league can't be looked up earlier. An index that
  // no league has falls back to the scene of the player's own league.
  const auto& leagues = BaseBattleSimulator::GetMap()->GetGameData().GetLeagues();
  const auto* league = leagues.FindByLeagueIndex(_replayHost.GetLastLeagueSeen());
  _replayHost.SwitchToScene(league ? league->BattleSceneBundle : _replayHost.GetBattleScene());
}

// Removes both listeners whichever step has been reached, so it is also called when one or neither
// of them is registered.
void BattleSimulator::StopWaitingForScene() {
  RemoveListener<BattleSceneIsReadyEvent>(GetEventDispatcher(), {this, &BattleSimulator::OnSceneLoaded});
  RemoveListener<SceneLoadedEvent>(GetEventDispatcher(), {this, &BattleSimulator::OnAssetsLoaded});
}

void BattleSimulator::OnSceneLoaded(const BattleSceneIsReadyEvent&) {
  StopWaitingForScene();
  // The scene now loads the cards of both players, and stays covered until they are there.
  AddListener<SceneLoadedEvent>(GetEventDispatcher(), {this, &BattleSimulator::OnAssetsLoaded});
  // Raised after the listener is in place, since the answer to it may be the SceneLoadedEvent that
  // is waited for.
  GetEventDispatcher().Raise(*_playersSimulationInfoReceivedEvent);
}

void BattleSimulator::OnAssetsLoaded(const SceneLoadedEvent&) {
  StopWaitingForScene();
  // The empty callback leaves the one in place that was stored when the replay was requested.
  PlayBattle(BattleEndCallback());
}

// Needs a client, so SetupBattle must have come first.
void BattleSimulator::PlayBattle(BattleEndCallback battleEndCallback) {
  // No turn has this number, so turn 0 counts as new in Simulate.
  _lastConfirmedTurn = -1;
  if (battleEndCallback) _onBattleEnd = std::move(battleEndCallback);
  Engine::Require(_client)->Start(0);
  if (_overrideUpdate) RunWholeBattle();
}

// Steps are finer than turns. The two remembered turn numbers let previews and log entries happen
// once a turn, however many steps it has. When the base refuses the step, neither is touched.
bool BattleSimulator::Simulate(int dt) {
  if (!BaseBattleSimulator::Simulate(dt)) return false;
  if (_client->IsRunning() && !_mapController->IsBattleEnded() && _currentTurn != _lastConfirmedTurn) {
    _lastConfirmedTurn = _currentTurn;
    if (_currentTurn < 1) {
      for (int ahead = 0; ahead < kCardPreviewSteps; ++ahead) PreviewCards(_currentTurn + ahead);
    } else {
      // Looks ahead by the preview distance: at turn 10 it announces the cards of turn 15.
      PreviewCards(_currentTurn + kCardPreviewSteps);
    }
  }
  if (_currentTurn != _lastTurnNumber) {
    if (_battleLogger) {
      _battleLogger->Log(ToString());
      _battleLogger->Log(_mapController->ToString());
    }
    _lastTurnNumber = _currentTurn;
  }
  return true;
}

void BattleSimulator::PreviewCards(int turnNumber) {
  const auto turn = _client->GetConfirmedTurns().find(turnNumber);
  // A turn without a record has nothing to announce; this is also how looking past the end of the
  // recording ends.
  if (turn == _client->GetConfirmedTurns().end()) return;
  using namespace Network::Commands;
  // Only units and spells are announced; towers and emotes match neither cast and are passed over.
  for (const auto& data : turn->second.GetCommands()) {
    const auto* command = data->GetCommand().get();
    if (const auto* card = dynamic_cast<const AddCardToMapCommand*>(command)) {
      GetEventDispatcher().Raise(PlayerSelectedCard(card->TeamIdx, card->CardID));
    } else if (const auto* spell = dynamic_cast<const AddSpellCardToMapCommand*>(command)) {
      GetEventDispatcher().Raise(PlayerSelectedCard(spell->TeamIdx, spell->CardID));
    }
  }
}

void BattleSimulator::BattleEnded() {
  BaseBattleSimulator::BattleEnded();
  if (_battleLogger) _battleLogger->BattleEnd();
}

// A change that arrives while there is no client is dropped, not kept for the next one.
void BattleSimulator::OnTimeScaleChanged(const TimeScaleEvent& event) {
  if (_client) _client->GetClientConfig().SpeedFactor = static_cast<float>(event.TimeScale);
}

void BattleSimulator::Dispose() {
  // Raised while the client still exists, so that OnTimeScaleChanged can set its speed back too.
  GetEventDispatcher().Raise(TimeScaleEvent(1));
  DisposeClient();
}

void BattleSimulator::DisposeClient() {
  // The next battle scene may be another battle's.
  StopWaitingForScene();
  _lockstepCommandsController.StopLockstepClient();
  BaseBattleSimulator::DisposeClient();
}

}  // namespace Game::DeterministicBattle::Battle
