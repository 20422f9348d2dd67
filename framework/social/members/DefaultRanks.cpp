#include "framework/social/members/DefaultRanks.h"

#include <algorithm>

namespace Quarrow::Social {

bool DefaultAccessTypeManager::Exists(int accessType) const {
  return accessType >= 0 && accessType <= static_cast<int>(AccessType::Closed);
}

DefaultAccessTypeManager::AccessType DefaultAccessTypeManager::Check(int accessType) const {
  if (!Exists(accessType)) throw InvalidAccessTypeException(accessType);
  return static_cast<AccessType>(accessType);
}

DefaultRankManager::DefaultRankManager() : DefaultRankManager({LeadNameKey, ColeadNameKey, MemberNameKey}) {}

int DefaultRankManager::Check(int rank) const {
  if (!Exists(rank)) throw InvalidRankException(rank);
  return rank;
}

int DefaultRankManager::Compare(int rank1, int rank2) const {
  const int first = Check(rank1);
  return Check(rank2) - first;
}

int DefaultRankManager::GetPromotedTo(int toRank) const {
  return std::max(Check(toRank), static_cast<int>(Rank::Colead));
}
int DefaultRankManager::GetPromoted(int rank) const {
  return std::max(Check(rank) - 1, GetFounderRank());
}
int DefaultRankManager::GetDemoted(int rank) const {
  return std::min(Check(rank) + 1, GetLowest());
}

bool DefaultRankManager::HasPermission(int rank, RankPermission permission) const {
  switch (permission) {
    case RankPermission::EditAlliance:
      return HasAllianceManagementPermission(rank);
    case RankPermission::Members:
      return HasMemberManagementPermission(rank);
  }
  return false;
}

std::string DefaultRankManager::GetRankChangeMessageTid(int oldRank, int newRank) const {
  const int change = Compare(oldRank, newRank);
  if (change == 0) return {};
  return change < 0 ? "socialFramework.ChatPlayerPromoted" : "socialFramework.ChatPlayerDemoted";
}

std::string DefaultRankManager::GetRankNameTid(int rank) const {
  return _names[static_cast<std::size_t>(Check(rank))];
}

}  // namespace Quarrow::Social
