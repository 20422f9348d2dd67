#include "game/player/progress/GoalModel_OLD.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/text/Format.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/ProgressEvents.h"
#include "game/player/UserData.h"
#include "game/player/progress/GoalLists.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::Goals {

namespace GoalLists = Model::User::GoalLists;
using Quarrow::Locale::LocalizationUtils::GetLocalizedString;

GoalModel_OLD::GoalModel_OLD(const GoalModelJsonData& jsonModel, Model::User::UserData& userData)
    : Title(GetLocalizedString(jsonModel.TitleLocKey)),
      Description(GetLocalizedString(jsonModel.DescriptionLocKey)),
      CompletedText(GetLocalizedString(jsonModel.CompletedTextLocKey)),
      NotAvailableText(GetLocalizedString(jsonModel.NotAvailableTextLocKey)),
      ShowProgress(jsonModel.Parameters && jsonModel.Parameters->Get<bool>("ShowProgress")),
      GoalData(userData.GetGoalData(jsonModel.Id)),
      _goalJsonData(jsonModel),
      _userData(userData) {}

void GoalModel_OLD::Start() {
  if (IsClaimed()) {
    _state = GoalState::Claimed;
  } else if (IsCompleted()) {
    _state = GoalState::Completed;
  } else if (IsAvailable()) {
    _state = GoalState::Available;
  }
  RegisterEvents();
}

bool GoalModel_OLD::HasEnoughLevel() const {
  return _userData.GetLevel() >= GetMinHQLevel();
}

bool GoalModel_OLD::IsClaimed() const {
  return GoalLists::Contains(_userData.ClaimedGoals, GetId());
}

bool GoalModel_OLD::IsCompleted() const {
  return GoalLists::Contains(_userData.CompletedGoals, GetId());
}

bool GoalModel_OLD::HasGoalsCompleted() const {
  return GoalLists::HasCompletedGoalsBefore(_userData, _goalJsonData);
}

int GoalModel_OLD::GetNumCompletedGoalsInCategory(const std::string& category) const {
  return GoalLists::GetNumCompletedGoalsInCategory(_userData, category);
}

bool GoalModel_OLD::SetInProgress() {
  if (_state != GoalState::Available) return false;
  _state = GoalState::InProgress;
  return true;
}

bool GoalModel_OLD::ClaimGoal() {
  if (_state != GoalState::Completed) return false;
  _userData.AddResources(_goalJsonData.Reward, {"CompleteGoal", std::to_string(GetId())});
  _userData.ClaimedGoals.push_back(GetId());
  _state = GoalState::Claimed;
  GoalClaimed(*this);

  Common::Events::GoalClaimedEvent event;
  event.Id = GetId();
  event.GoalGiver = _goalJsonData.Category;
  event.Order = _goalJsonData.Order;
  _userData.GetGameEventsDispatcher().Raise(event);
  return true;
}

void GoalModel_OLD::SaveGoalState() {
  _userData.SetGoalData(GetId(), GoalData);
}

std::string GoalModel_OLD::ToString() const {
  return Quarrow::Utils::Format("{0}, State={1}", Engine::Readable(typeid(*this).name()),
                                Engine::GetEnumName(_state));
}

}  // namespace KT::Model::Game::Goals
