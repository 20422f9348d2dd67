/*
 * Keeps a goal's state and reward in step with the player's saved data. RefreshState judges the
 * state from the saved lists and from the answers of the derived class, while CompleteGoal and
 * ClaimGoal move it forward directly. Both ways save through SaveCompletion and SaveClaim, which
 * keep an id from being listed twice. The reward is worked out once, written into the shared
 * definition and the player's record, and read back from that record by the next goal object built
 * for the same id.
 */
#include "game/goals/model/GoalModel.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "game/model/GameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/player/Amounts.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/progress/GoalLists.h"
#include "game/utils/EnumParser.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Goals {

namespace GoalLists = Model::User::GoalLists;
using Model::Game::Resource;
using Model::Game::ResourceList;

namespace {

// The record of a fixed reward. The last key holds the index of the last resource.
constexpr char kIsRewardCalculated[] = "IsRewardCalculated";
// Two rewards are stored as RewardType_0, RewardAmount_0, RewardType_1 and RewardAmount_1, with
// NumRewards set to 1.
constexpr char kRewardType[] = "RewardType_";
constexpr char kRewardAmount[] = "RewardAmount_";
constexpr char kNumRewards[] = "NumRewards";

}  // namespace

// The record is fetched through the goal and the player's data, so those members must stay
// declared ahead of it in the class.
GoalModel::GoalModel(std::shared_ptr<GoalModelJsonData> goal, UserData& userData,
                     EventDispatcher& eventDispatcher)
    : _goal(std::move(goal)),
      _userData(userData),
      _dispatcher(eventDispatcher),
      _goalData(_userData.GetGoalData(_goal->Id)) {
  if (GoalLists::Contains(_userData.CompletedGoals, _goal->Id)) _state = States::Completed;
  // Tested second because a claimed goal is in both lists, and claimed has to win.
  if (GoalLists::Contains(_userData.ClaimedGoals, _goal->Id)) _state = States::Claimed;
  RestoreReward();
}

void GoalModel::Init() {
  // Listen ties each listener to this guard, so it must exist before RegisterEvents. A second Init
  // replaces it, which silences the earlier listeners instead of doubling them.
  _listening = std::make_unique<Watched>();
  RegisterEvents();
  RefreshState();
}

// ---- the state ----

void GoalModel::RefreshState() {
  if (GoalLists::Contains(_userData.ClaimedGoals, _goal->Id)) {
    _state = States::Claimed;
  } else if (IsGoalCompleted()) {
    _state = States::Completed;
    // A completion that is already saved is not announced again; only a newly found one fixes the
    // reward and raises the event.
    if (GoalLists::Contains(_userData.CompletedGoals, _goal->Id)) return;
    SaveCompletion();
    GoalCompleted(*this);
  } else if (_state == States::InProgress) {
    // A goal in progress keeps its state even if it would no longer count as available.
    return;
  } else if (IsGoalAvailable()) {
    _state = States::Available;
  } else if (!ShouldSkipGoal()) {
    _state = States::Unavailable;
  } else {
    _state = States::Claimed;
    SaveClaim();
  }
}

void GoalModel::CompleteGoal() {
  if (_state == States::Claimed) return;
  _state = States::Completed;
  SaveCompletion();
  GoalCompleted(*this);
}

void GoalModel::ClaimGoal() {
  if (_state != States::Completed) return;
  // Paying raises events, inside which the goal must not be claimed again.
  _state = States::Claimed;
  // This drops the player's record of the goal, but the amounts to pay are still in the
  // definition's reward, which the next step reads.
  SaveClaim();
  _userData.AddResources(_goal->Reward, {"CompleteGoal", std::to_string(_goal->Id)});
  GoalClaimed(*this);
}

void GoalModel::SetGoalInProgress() {
  if (_state != States::Available && _state != States::Unavailable) return;
  _state = States::InProgress;
  GoalInProgress(*this);
}

void GoalModel::SaveCompletion() {
  if (GoalLists::Contains(_userData.CompletedGoals, _goal->Id)) return;
  // The reward is fixed at completion, so a later change in capacity no longer alters it.
  CalculateReward();
  _userData.CompletedGoals.push_back(_goal->Id);
}

void GoalModel::SaveClaim() {
  SaveCompletion();
  if (GoalLists::Contains(_userData.ClaimedGoals, _goal->Id)) return;
  _userData.ClaimedGoals.push_back(_goal->Id);
  _userData.RemoveGoalData(_goal->Id);
}

bool GoalModel::HasEnoughLevel() const {
  return _userData.GetLevel() >= std::max(_goal->MinHQLevel, 1);
}

bool GoalModel::HasGoalsCompleted() const {
  return GoalLists::HasCompletedGoalsBefore(_userData, *_goal);
}

// ---- the reward ----

void GoalModel::CalculateReward() {
  // The flag is set and its old value tested in one step, so a second call, or one after
  // RestoreReward, leaves the amounts alone.
  if (std::exchange(_isRewardCalculated, true)) return;
  ResourceList& reward = _goal->Reward;
  const ResourceList& shares = _goal->RewardPercent;
  // Shares are matched to rewards by position, and rewards beyond the last share keep their
  // configured amount. The share is a fraction: a capacity of 1000 with 0.25 gives 250.
  for (int i = 0; i < std::min(reward.GetCount(), shares.GetCount()); i++) {
    const int capacity = _userData.GetCity().GetMaxCapacityForResource(shares[i].ResourceType);
    const float amount = static_cast<float>(capacity) * shares[i].AmountPercent;
    reward[i] = Resource(shares[i].ResourceType, Model::User::Amounts::Truncate(amount));
  }
  SaveReward();
}

void GoalModel::SaveReward() const {
  // Starts at -1 so that the first resource gets index 0. An empty reward writes no last index,
  // which RestoreReward reads as -1 and so restores nothing.
  int last = -1;
  for (const Resource& resource : _goal->Reward) {
    const std::string index = std::to_string(++last);
    _goalData->SetValue(kRewardType + index, Engine::GetEnumName(resource.ResourceType));
    _goalData->SetValue(kRewardAmount + index, resource.Amount);
  }
  if (last >= 0) _goalData->SetValue(kNumRewards, last);
  _goalData->SetValue(kIsRewardCalculated, true);
  SaveGoalData();
}

void GoalModel::SaveGoalData() const {
  _userData.SetGoalData(_goal->Id, _goalData);
}

void GoalModel::RestoreReward() {
  const AttrDic* record = _goalData.get();
  if (!record->Get<bool>(kIsRewardCalculated)) return;
  _isRewardCalculated = true;
  _goal->Reward.Clear();
  const int last = record->ContainsKey(kNumRewards) ? record->Get<int>(kNumRewards) : -1;
  for (int i = 0; i <= last; i++) {
    const std::string index = std::to_string(i);
    // A gap in the record ends the restoring; the resources read before it stay.
    if (!record->ContainsKey(kRewardType + index)) return;
    _goal->Reward.Insert(
        i, Resource(Utils::EnumUtils::ToEnum<Resource::Type>(record->Get<std::string>(kRewardType + index)),
                    record->Get<int>(kRewardAmount + index)));
  }
}

// ---- texts ----

std::string GoalModel::Describe(const std::string& key, bool tellsCastleLevel) const {
  if (key.empty()) return {};
  const auto* building =
      _goal->Type == GoalTypes::UpgradeBuilding
          ? _userData.GetGameDataRef().GetBuildings().FindBuildingByName(_goal->ObjectiveId)
          : nullptr;
  if (!building) return Localize(key);
  if (building->IsHeadquarter()) return tellsCastleLevel ? Localize(key, _level) : Localize(key);
  // The number of arguments depends on the case: name and level for one building, but quantity,
  // name and level for several. The text behind the key has to fit.
  if (_requiredQuantity < 2) return Localize(key, building->GetShopName(), _level);
  return Localize(key, _requiredQuantity, building->GetShopName(), _level);
}

std::string GoalModel::GetNotAvailableText() const {
  return Localize(_goal->NotAvailableTextLocKey.empty() ? "GOAL_NOT_AVAILABLE_KEY"
                                                        : _goal->NotAvailableTextLocKey);
}

std::string GoalModel::ToString() const {
  return Quarrow::Utils::Format("{0}, State={1} Goal={2} Pool={3}", Engine::Readable(typeid(*this).name()),
                                Engine::GetEnumName(_state), _goal->ToString(), _goal->PoolName);
}

}  // namespace KT::Common::Goals
