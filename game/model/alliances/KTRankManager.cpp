#include "game/model/alliances/KTRankManager.h"

#include <algorithm>
#include <array>

namespace KT::Social::Alliances {

using Quarrow::Social::RankPermission;

KTAccesTypeManager::AccessType KTAccesTypeManager::Check(int accessType) const {
  if (!Exists(accessType)) throw Quarrow::Social::InvalidAccessTypeException(accessType);
  return static_cast<AccessType>(accessType);
}

int KTRankManager::Check(int rank) const {
  if (!Exists(rank)) throw Quarrow::Social::InvalidRankException(rank);
  return rank;
}

int KTRankManager::Compare(int rank1, int rank2) const {
  const int first = Check(rank1);
  return Check(rank2) - first;
}

int KTRankManager::GetPromotedTo(int toRank) const {
  return std::max(Check(toRank), static_cast<int>(Rank::Colead));
}
int KTRankManager::GetPromoted(int rank) const {
  return std::max(Check(rank) - 1, static_cast<int>(Rank::Lead));
}
int KTRankManager::GetDemoted(int rank) const {
  return std::min(Check(rank) + 1, static_cast<int>(Rank::Member));
}

bool KTRankManager::HasPermission(int rank, RankPermission permission) const {
  switch (permission) {
    case RankPermission::EditAlliance:
      return HasAllianceManagementPermission(rank);
    case RankPermission::Members:
      return HasMemberManagementPermission(rank);
  }
  return false;
}

bool KTRankManager::HasAllianceManagementPermission(int rank) const {
  return Check(rank) <= static_cast<int>(Rank::Colead);
}
bool KTRankManager::HasMemberManagementPermission(int rank) const {
  return Check(rank) <= static_cast<int>(Rank::Colead);
}

std::string KTRankManager::GetRankChangeMessageTid(int oldRank, int newRank) const {
  const int change = Compare(oldRank, newRank);
  if (change == 0) return {};
  return change < 0 ? "socialFramework.ChatPlayerPromoted" : "socialFramework.ChatPlayerDemoted";
}

std::string KTRankManager::GetRankNameTid(int rank) const {
  static constexpr std::array names{"socialFramework.AlliancesLead", "socialFramework.AlliancesColead",
                                    AllianceElderNameKey, "socialFramework.AlliancesSoldier"};
  return names[static_cast<std::size_t>(Check(rank))];
}

}  // namespace KT::Social::Alliances
