#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/achievements/AchievementModel.h"
#include "game/player/Forward.h"

namespace KT::Model::User::Achievements {

using Game::Achievements::AchievementModel;
using Game::Achievements::AchievementsCollection;

enum class EClaimState : int { OnProgress, Claim, Finished };
BOOST_DESCRIBE_ENUM(EClaimState, OnProgress, Claim, Finished)

/// A player's progress in one achievement: a value that passes the tiers one by one, and the number of
/// passed tiers whose gems haven't been claimed. Tiers are counted from 0. Made with `Make`.
class AchievementStateModel : public std::enable_shared_from_this<AchievementStateModel> {
 public:
  /// The tiers belong to the configuration. There is at least one, and their values rise.
  AchievementStateModel(std::string name, std::int64_t value, const AchievementsCollection::Tiers& modelRef,
                        int numPendentClaims);

  const std::string& GetName() const { return _name; }
  std::int64_t GetCurrentValue() const { return _currentValue; }
  int GetPendentClaims() const { return _pendentClaims; }
  const AchievementsCollection::Tiers& GetAchievementTierGroup() const { return _tiers; }
  int GetNumTiers() const { return static_cast<int>(_tiers.size()); }
  int GetNumTiersClamp() const { return GetNumTiers() - 1; }

  /// The number of tiers that a value reaches.
  int GetIndexTierByValue(std::int64_t value) const;
  int GetIndexTierCurrent() const { return GetIndexTierByValue(_currentValue); }
  /// The number of tiers that were claimed.
  int GetClaimIndexTier() const;
  int GetClaimIndexTierClamp() const { return std::min(GetClaimIndexTier(), GetNumTiersClamp()); }
  /// The next tier to claim, and the last one in the end.
  const AchievementModel& GetTierCurrent() const { return GetTier(GetClaimIndexTier()); }
  const AchievementModel& GetClaimTier() const { return GetTierCurrent(); }
  std::int64_t GetCompletionValue() const { return GetTierCurrent().Value; }
  int GetValueMaxTierCurrent() const { return GetTierCurrent().Value; }
  int GetValueMaxTierMax() const { return GetTier(GetNumTiersClamp()).Value; }
  int GetGems() const { return GetTierCurrent().Reward; }
  int GetClaimGems() const { return GetGems(); }

  EClaimState GetClaimState() const;
  int GetStars() const { return GetClaimIndexTier() + (_pendentClaims > 0 ? 1 : 0); }
  /// The progress to show, which stops at a tier until that is claimed.
  std::int64_t GetPendentClaimsValue() const {
    return _pendentClaims < 1 ? _currentValue : GetCompletionValue();
  }
  // In the player's language.
  std::string GetTitle() const;
  std::string GetDescription() const;

  void AddValue(std::int64_t plus);
  /// A lower value changes nothing.
  void SetValue(std::int64_t value, bool notifyClaim);
  /// Takes a lower value too, and leaves the claims as they are then.
  void SetBuildingValue(std::int64_t value);
  void CheckPendentClaimsAndUpdateValue(std::int64_t prevValue, std::int64_t nextValue, bool notifyClaim);
  /// Returns the gems that the caller has to pay out, or -1 where there is nothing to claim.
  int Claim();
  /// Announces a claim of that tier, and changes nothing.
  void ForceNotifyPendingClaimDelayed(int value);
  void Reset();
  /// Goes to just below the first tier. Returns that value.
  std::int64_t SetReadyForPicking();

  /// What can be claimed comes first, the rest in the configuration's order.
  int CompareTo(const AchievementStateModel& other) const;
  std::string ToString() const;

 private:
  /// An index outside the tiers gives the nearest one.
  const AchievementModel& GetTier(int index) const;

  std::string _name;
  std::int64_t _currentValue;
  const AchievementsCollection::Tiers& _tiers;
  int _pendentClaims;
};

class AchievementStatesCollection : public std::vector<std::shared_ptr<AchievementStateModel>> {
 public:
  void CreateMissingAchievementStateModels(const AchievementsCollection& achievements);
  void Sort();

  /// Null where there is none; `GetByName` throws.
  AchievementStateModel* FindByName(std::string_view achievementName) const;
  AchievementStateModel& GetByName(std::string_view achievementName) const;
};

/// A tier can be claimed now.
struct NewPendentClaimEvent {
  std::shared_ptr<AchievementStateModel> AchievementState;
  std::string AchievementName;
  int AchievementTier = 0;
};

}  // namespace KT::Model::User::Achievements
