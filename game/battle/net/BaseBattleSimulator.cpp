#include "game/battle/net/BaseBattleSimulator.h"

#include "framework/core/text/Format.h"
#include "game/battle/net/LockstepCommandsController.h"

namespace Game::DeterministicBattle::Battle {

using Quarrow::Lockstep::ClientTurnData;

BaseBattleSimulator::~BaseBattleSimulator() = default;

void BaseBattleSimulator::SetPlayersCastlesVulnerability(bool castlesAreInvulnerable) {
  for (Controller::TeamController* team : Engine::Require(_mapController)->GetTeams())
    team->SetIsInvulnerable(castlesAreInvulnerable);
}

void BaseBattleSimulator::SetupBattle(const Model::BattleDataModel& battleData, Model::TurnsData turnsData,
                                      bool, bool castlesAreInvulnerable) {
  if (!turnsData.empty() && turnsData.begin()->first < 0)
    throw Engine::FormatError("A recorded battle can't have a turn before its first");
  _mapController = DeterministicBattleUtils::CreateBattleForData(
      _host.GetBattleContext(), battleData, MapController::KAll, {this, &BaseBattleSimulator::BattleEnded});
  DisposeClient();
  _client = CreateClient();
  SetPlayersCastlesVulnerability(castlesAreInvulnerable);
  // Commands may be on their way when a battle ends.
  const std::int64_t duration =
      std::int64_t{_mapController->GetBattleDuration()} + _mapController->GetOvertime();
  const std::int64_t turnCount = duration / _client->GetConfig().CommandStepDuration + 1;
  int next = 0;
  for (auto& [number, turn] : turnsData) {
    if (number >= turnCount) break;
    for (; next < number; ++next) _client->AddConfirmedTurn(ClientTurnData::Empty);
    _client->AddConfirmedTurn(std::move(turn));
    ++next;
  }
}

void BaseBattleSimulator::PlayBattle(BattleEndCallback battleEndCallback) {
  _onBattleEnd = std::move(battleEndCallback);
  Engine::Require(_client)->Start(0);
  RunWholeBattle();
}

void BaseBattleSimulator::RunWholeBattle() {
  const auto client = _client;
  const int step = client->GetConfig().SimulationStepDuration;
  // The last step may end a little after the battle's duration.
  client->Update(_mapController->GetBattleDuration() + _mapController->GetOvertime() + step);
  // A command that fails ends the update after its turn.
  while (client->IsRunning() && client->GetSimulationDeltaTime() >= step) client->Update(0);
  client->Stop();
}

std::shared_ptr<BaseBattleSimulator::LockstepClient> BaseBattleSimulator::CreateClient() {
  using namespace Network::Commands;
  auto client = Engine::Make<LockstepClient>(nullptr);
  Quarrow::Lockstep::LockstepConfig config;
  config.SimulationStepDuration = Commands::LockstepCommandsController::kSimulationStepDuration;
  config.CommandStepDuration = Commands::LockstepCommandsController::kCommandStepDuration;
  client->Init(config);
  client->SetExternalUpdate(true);
  client->Simulate.Add({this, &BaseBattleSimulator::OnClientSimulates});
  const auto with = [this]<class Command>(void (BaseBattleSimulator::*play)(const Command&)) {
    return Engine::Callback<void(const Command&)>(this, play);
  };
  client->RegisterCommandLogic<AddCardToMapCommand>(with(&BaseBattleSimulator::PlayCard));
  client->RegisterCommandLogic<AddSpellCardToMapCommand>(with(&BaseBattleSimulator::PlaySpell));
  client->RegisterCommandLogic<ActivateDefenseCommand>(with(&BaseBattleSimulator::ActivateDefense));
  client->RegisterCommandLogic<Network::Commands::AddEmoteCommand>(
      with(&BaseBattleSimulator::AddEmoteCommand));
  return client;
}

void BaseBattleSimulator::PlayCard(const Network::Commands::AddCardToMapCommand& command) {
  _mapController->DeployCard(command.GetCard());
}

void BaseBattleSimulator::PlaySpell(const Network::Commands::AddSpellCardToMapCommand& command) {
  _mapController->DeploySpellCard(command.GetCard());
}

void BaseBattleSimulator::ActivateDefense(const Network::Commands::ActivateDefenseCommand& command) {
  _mapController->ActivateDefense(command.TeamIdx, command.DefenseSlot);
}

bool BaseBattleSimulator::Simulate(int dt) {
  // The end callback may set up the next battle: this one has to outlive its own step.
  const auto map = _mapController;
  const auto client = _client;
  map->Update(dt);
  if (_client != client) return false;
  OnSimulate();
  if (client->IsRunning()) _currentTurn = client->GetCurrentTurnNumber();
  return _client == client;
}

void BaseBattleSimulator::BattleEnded() {
  if (_client) _client->Stop();
  const auto& teams = _mapController->GetTeams();
  const BattleEndCallback onBattleEnd = std::exchange(_onBattleEnd, {});
  onBattleEnd(teams[0]->GetObtainedBanners(), teams[1]->GetObtainedBanners());
}

void BaseBattleSimulator::DisposeClient() {
  const auto client = std::exchange(_client, nullptr);
  if (client) client->Simulate.Remove({this, &BaseBattleSimulator::OnClientSimulates});
}

std::string BaseBattleSimulator::ToString() const {
  if (!_mapController) return "";
  const int turn = _client ? _client->GetCurrentTurnNumber() : 0;
  return Quarrow::Utils::Format("CurrentTurnNumber: {0}, ElapsedTime: {1}", turn,
                                _mapController->GetElapsedTime());
}

}  // namespace Game::DeterministicBattle::Battle
