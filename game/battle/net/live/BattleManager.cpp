#include "game/battle/net/live/BattleManager.h"

#include "game/battle/net/BaseBattleSimulator.h"
#include "game/battle/sim/MapController.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/services/ServiceLocator.h"

namespace Game::Network {

using namespace Events;
using DeterministicBattle::BattleContext;

BattleManager::BattleManager(Engine::Callback<void()> onMatchReady,
                             Engine::Callback<void(const Results&)> onBattleEnded)
    : _onMatchReady(std::move(onMatchReady)), _onBattleEnded(std::move(onBattleEnded)) {
  const KT::Service<DeterministicBattle::Battle::ISimulatorHost> host;
  const BattleContext context =
      host ? host->GetBattleContext() : BattleContext{KT::ServiceLocator::GetGameData()};
  _mapController = std::make_shared<MapController>(context, MapController::KAll, nullptr);
  KT::Listen<SendReadyEvent>({this, &BattleManager::OnMatchReadyToStart});
  KT::Listen<Results>({this, &BattleManager::SendBattleResults});
}

void BattleManager::Dispose() {
  KT::StopListening<SendReadyEvent>({this, &BattleManager::OnMatchReadyToStart});
  KT::StopListening<Results>({this, &BattleManager::SendBattleResults});
  _onMatchReady = {};
  _onBattleEnded = {};
  _mapController = nullptr;
}

void BattleManager::ReceivedEnemyInfo(const DeterministicBattle::Info::PlayerInfo& playerInfo) {
  KT::Raise(PlayerInfoReceivedEvent(playerInfo));
}

void BattleManager::StartBattle(std::uint8_t playerId) {
  KT::Raise(ReadyEventReceived(playerId, true));
  _simulate = true;
}

void BattleManager::Simulate(std::int64_t delta) {
  // The battle's end may dispose this object in the middle of the step.
  const auto map = _mapController;
  if (_simulate && map) map->Update(static_cast<int>(delta));
}

void BattleManager::SimulationRecovered() {
  KT::Raise(SimulationRecoveredEvent());
}

void BattleManager::OnMatchReadyToStart(const SendReadyEvent&) {
  KT::Raise(KT::Events::MatckmakerStateChangedEvent(KT::Events::MatchmakerSteps::PlayerReady));
  _onMatchReady();
}

void BattleManager::SendBattleResults(const Results& results) {
  _onBattleEnded(results);
}

}  // namespace Game::Network
