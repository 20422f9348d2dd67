/*
 * Ties a tutorial's start condition to game events and answers whether it may start or is
 * completed. Init comes first, as it stores the player's data and completes the condition's event
 * list. Registration then subscribes to that list, and an event that completes one of its
 * conditions leads through OnStartEvent to StartTutorialConditionMet, provided that CanStart
 * agrees.
 */
#include "game/tutorials/model/Tutorial.h"

#include "framework/core/Log.h"
#include "game/player/UserData.h"
#include "game/tutorials/model/StartConditions.h"
#include "game/tutorials/model/TutorialObjectives.h"

namespace KT::Model::Game::Tutorials {

void Tutorial::Init(const UserData& userData) {
  // Only the address is kept, so the player's data must outlive its use here.
  _userData = &userData;
  if (StartCondition) StartCondition->Init();
}

void Tutorial::RegisterStartEventConditions(EventDispatcher& dispatcher) {
  if (!StartCondition) return;
  for (const auto& condition : StartCondition->CheckStartEvents) {
    condition->RegisterEventCondition(dispatcher);
    condition->EventConditionComplete.Add({this, &Tutorial::OnStartEvent});
  }
}

void Tutorial::UnregisterStartEventConditions(EventDispatcher& dispatcher) {
  if (!StartCondition) return;
  for (const auto& condition : StartCondition->CheckStartEvents) {
    condition->UnregisterEventCondition(dispatcher);
    condition->EventConditionComplete.Remove({this, &Tutorial::OnStartEvent});
  }
}

void Tutorial::OnStartEvent() {
  const bool canStart = CanStart(true);
  LOG_D("Tutorial " + std::to_string(Id) + (canStart ? " can start" : " can't start"));
  if (canStart) StartTutorialConditionMet();
}

bool Tutorial::CheckCompleted() const {
  return TutorialObjective->CheckCompleted(*Engine::Require(_userData));
}

bool Tutorial::CanStart(bool eventTriggered) const {
  const UserData& player = *Engine::Require(_userData);
  // An empty list passes, so a tutorial without requirements goes straight on to its condition.
  if (!std::ranges::all_of(RequiredObjectiveIds, [&](int id) { return IsRecorded(player, id); }))
    return false;
  const TutorialStartCondition& condition = *Engine::Require(StartCondition);
  // With explicit start events, CanStart(false) is false even while the condition holds.
  // OnStartEvent passes true and so gets as far as the condition.
  return (eventTriggered || !condition.IsEventTriggered) && condition.CheckStartCondition(player);
}

std::shared_ptr<Tutorial> Tutorial::Clone() const {
  const auto clone = Make<Tutorial>();
  clone->Id = Id;
  clone->AnalyticsId = AnalyticsId;
  clone->AnalyticsOrder = AnalyticsOrder;
  clone->StartCondition = StartCondition;
  clone->TutorialObjective = TutorialObjective->Clone();
  clone->ObjectiveId = ObjectiveId;
  clone->ConfigurationType = ConfigurationType;
  clone->AbortOnUnavailableStep = AbortOnUnavailableStep;
  // With this pointer the clone can answer without an Init of its own. Subscribers of
  // StartTutorialConditionMet aren't carried over.
  clone->_userData = _userData;
  return clone;
}

}  // namespace KT::Model::Game::Tutorials
