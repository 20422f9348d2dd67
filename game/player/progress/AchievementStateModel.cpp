#include "game/player/progress/AchievementStateModel.h"

#include "engine/core/Enums.h"
#include "framework/core/text/Format.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/utils/LocalizationUtils.h"
#include "game/utils/Service.h"

namespace KT::Model::User::Achievements {

using Quarrow::Locale::LocalizationUtils::GetLocalizedString;
using Quarrow::Utils::Format;

AchievementStateModel::AchievementStateModel(std::string name, std::int64_t value,
                                             const AchievementsCollection::Tiers& modelRef,
                                             int numPendentClaims)
    : _name(std::move(name)), _currentValue(value), _tiers(modelRef), _pendentClaims(numPendentClaims) {
  if (_tiers.empty()) throw Engine::ArgumentError("modelRef");
}

const AchievementModel& AchievementStateModel::GetTier(int index) const {
  return *Engine::At(_tiers, std::clamp(index, 0, GetNumTiersClamp()));
}

int AchievementStateModel::GetIndexTierByValue(std::int64_t value) const {
  const auto next = std::ranges::find_if(_tiers, [value](const auto* tier) { return tier->Value > value; });
  return static_cast<int>(next - _tiers.begin());
}

int AchievementStateModel::GetClaimIndexTier() const {
  return std::max(Amounts::Subtract(GetIndexTierCurrent(), _pendentClaims), 0);
}

EClaimState AchievementStateModel::GetClaimState() const {
  if (_pendentClaims > 0) return EClaimState::Claim;
  return GetClaimIndexTier() >= GetNumTiers() ? EClaimState::Finished : EClaimState::OnProgress;
}

std::string AchievementStateModel::GetTitle() const {
  return GetLocalizedString(GetTierCurrent().Title);
}

std::string AchievementStateModel::GetDescription() const {
  // The texts of the largest tiers count in millions.
  constexpr std::int64_t kMillion = 1'000'000;
  const std::int64_t value = GetCompletionValue();
  return Format(GetLocalizedString(GetTierCurrent().Description),
                value >= kMillion ? value / kMillion : value);
}

void AchievementStateModel::AddValue(std::int64_t plus) {
  SetValue(Amounts::AddLong(_currentValue, plus), true);
}

void AchievementStateModel::SetValue(std::int64_t value, bool notifyClaim) {
  CheckPendentClaimsAndUpdateValue(_currentValue, value, notifyClaim);
}

void AchievementStateModel::SetBuildingValue(std::int64_t value) {
  if (value < _currentValue) {
    _currentValue = value;
  } else {
    SetValue(value, true);
  }
}

void AchievementStateModel::CheckPendentClaimsAndUpdateValue(std::int64_t prevValue, std::int64_t nextValue,
                                                             bool notifyClaim) {
  nextValue = std::min<std::int64_t>(nextValue, GetValueMaxTierMax());
  if (nextValue <= _currentValue) return;
  _currentValue = nextValue;

  const int tiersCrossed = GetIndexTierCurrent() - GetIndexTierByValue(prevValue);
  _pendentClaims = Amounts::Add(_pendentClaims, tiersCrossed);
  if (notifyClaim && tiersCrossed > 0) ForceNotifyPendingClaimDelayed(GetIndexTierCurrent() - 1);
}

int AchievementStateModel::Claim() {
  if (_pendentClaims < 1) return -1;
  const int gems = GetClaimGems();
  _pendentClaims--;
  return gems;
}

void AchievementStateModel::ForceNotifyPendingClaimDelayed(int value) {
  if (!Service<UserData>()->IsMainTutorialCompleted()) return;
  const int tier = std::min(value, GetNumTiersClamp());
  Raise(NewPendentClaimEvent{shared_from_this(), GetTier(tier).Name, tier});
}

void AchievementStateModel::Reset() {
  _currentValue = 0;
  _pendentClaims = 0;
}

std::int64_t AchievementStateModel::SetReadyForPicking() {
  _pendentClaims = 0;
  _currentValue = std::int64_t{GetTier(0).Value} - 1;
  return _currentValue;
}

int AchievementStateModel::CompareTo(const AchievementStateModel& other) const {
  const bool canClaim = GetClaimState() == EClaimState::Claim;
  const bool otherCanClaim = other.GetClaimState() == EClaimState::Claim;
  if (canClaim || otherCanClaim) return otherCanClaim - canClaim;
  return Amounts::Subtract(GetTier(0).Order, other.GetTier(0).Order);
}

std::string AchievementStateModel::ToString() const {
  return Format("[AchievementModel: Title={0}, Quantity={1} State={2}]", GetTierCurrent().Title,
                _currentValue, Engine::GetEnumName(GetClaimState()));
}

void AchievementStatesCollection::CreateMissingAchievementStateModels(
    const AchievementsCollection& achievements) {
  for (const auto& [name, tiers] : achievements.GetGroupedByName()) {
    if (!FindByName(name)) push_back(Engine::Make<AchievementStateModel>(name, 0, tiers, 0));
  }
}

void AchievementStatesCollection::Sort() {
  std::stable_sort(begin(), end(), [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
}

AchievementStateModel* AchievementStatesCollection::FindByName(std::string_view achievementName) const {
  for (const auto& state : *this) {
    if (state->GetName() == achievementName) return state.get();
  }
  return nullptr;
}

AchievementStateModel& AchievementStatesCollection::GetByName(std::string_view achievementName) const {
  if (AchievementStateModel* state = FindByName(achievementName)) return *state;
  throw Engine::KeyNotFoundError(
      Format("Could not find an Achievement on UserData with name {0}", achievementName));
}

}  // namespace KT::Model::User::Achievements
