#include "game/battle/net/LockstepCommandsController.h"

namespace Game::DeterministicBattle::Commands {

using namespace Network::Commands;
using namespace Network::Events;

namespace {

template <class Command>
void Register(Quarrow::Lockstep::LockstepClient& client, IBattleCommandTarget& target) {
  client.RegisterCommandLogic<Command>(std::make_shared<BattleCommandLogic<Command>>(target));
}

}  // namespace

LockstepCommandsController::~LockstepCommandsController() {
  if (_lockstep) _lockstep->Dispose();
}

template <class Act>
void LockstepCommandsController::ForEachHandler(Act&& act) {
  const auto handle = [&]<class Event>(void (LockstepCommandsController::*handler)(const Event&)) {
    act(_target.GetEventDispatcher(), Engine::Callback<void(const Event&)>(this, handler));
  };
  handle(&LockstepCommandsController::OnSendDeployCard);
  handle(&LockstepCommandsController::OnSendDeploySpellCard);
  handle(&LockstepCommandsController::OnSendActivateDefense);
  handle(&LockstepCommandsController::OnSendEmote);
}

void LockstepCommandsController::InitializeLockstepClient(Quarrow::Utils::IUpdateScheduler* updateScheduler,
                                                          bool start) {
  StopLockstepClient();
  Quarrow::Lockstep::LockstepConfig config;
  config.SimulationStepDuration = kSimulationStepDuration;
  config.CommandStepDuration = kCommandStepDuration;
  _lockstep = Engine::Make<LockstepClient>(updateScheduler);
  _lockstep->Init(config);
  _lockstep->GetClientConfig().MaxSimulationStepsPerFrame = 0;
  Register<AddCardToMapCommand>(*_lockstep, _target);
  Register<AddSpellCardToMapCommand>(*_lockstep, _target);
  Register<ActivateDefenseCommand>(*_lockstep, _target);
  Register<AddEmoteCommand>(*_lockstep, _target);
  if (start) _lockstep->Start(0);
  ForEachHandler([]<class Event>(auto& dispatcher, const Engine::Callback<void(const Event&)>& handler) {
    Quarrow::ScriptEvents::AddListener<Event>(dispatcher, handler);
  });
}

void LockstepCommandsController::StopLockstepClient() {
  // The client may be in the middle of its update.
  if (const auto lockstep = std::exchange(_lockstep, nullptr)) lockstep->Dispose();
  ForEachHandler([]<class Event>(auto& dispatcher, const Engine::Callback<void(const Event&)>& handler) {
    Quarrow::ScriptEvents::RemoveListener<Event>(dispatcher, handler);
  });
}

void LockstepCommandsController::OnSendDeployCard(const SendDroppedCardEvent& event) {
  _lockstep->AddPendingCommand(std::make_shared<AddCardToMapCommand>(event.droppedCard));
}

void LockstepCommandsController::OnSendDeploySpellCard(const SendDroppedSpellCardEvent& event) {
  _lockstep->AddPendingCommand(std::make_shared<AddSpellCardToMapCommand>(event.droppedCard));
}

void LockstepCommandsController::OnSendActivateDefense(const SendActivateDefenseEvent& event) {
  _lockstep->AddPendingCommand(std::make_shared<ActivateDefenseCommand>(event.Info));
}

void LockstepCommandsController::OnSendEmote(const SendEmoteEvent& event) {
  _lockstep->AddPendingCommand(std::make_shared<AddEmoteCommand>(event.Info));
}

}  // namespace Game::DeterministicBattle::Commands
