#pragma once

#include <vector>

#include "framework/social/members/Ranks.h"

namespace Quarrow::Social {

class DefaultAccessTypeManager : public IAccessTypeManager {
 public:
  /// `Private` alliances take applications, `Closed` ones nobody.
  enum class AccessType : int { Open, Private, Closed };

  int GetDefaultAccessType() const override { return static_cast<int>(AccessType::Open); }
  bool Exists(int accessType) const override;
  bool IsPublic(int accessType) const override { return Check(accessType) == AccessType::Open; }
  bool AcceptsCandidates(int accessType) const override { return Check(accessType) == AccessType::Private; }

 private:
  AccessType Check(int accessType) const;
};

/// Ranks on one ladder, which begins with the leader and the co-leader, who manage the alliance, and ends
/// with the plain members. A lower number stands higher.
class DefaultRankManager : public IRankManager {
 public:
  enum class Rank : int { Lead, Colead, Member };

  DefaultRankManager();

  int GetFounderRank() const override { return static_cast<int>(Rank::Lead); }
  int GetDefaultRank() const override { return GetLowest(); }
  bool Exists(int rank) const override { return rank >= 0 && rank <= GetLowest(); }
  int Compare(int rank1, int rank2) const override;
  /// A promotion never makes a leader.
  int GetPromotedTo(int toRank) const override;
  int GetPromoted(int rank) const override;
  int GetDemoted(int rank) const override;
  bool HasPermission(int rank, RankPermission permission) const override;
  bool HasAllianceManagementPermission(int rank) const {
    return Check(rank) <= static_cast<int>(Rank::Colead);
  }
  bool HasMemberManagementPermission(int rank) const { return Check(rank) <= static_cast<int>(Rank::Colead); }
  std::string GetRankChangeMessageTid(int oldRank, int newRank) const override;
  std::string GetRankNameTid(int rank) const override;

 protected:
  static constexpr char LeadNameKey[] = "socialFramework.AlliancesLead";
  static constexpr char ColeadNameKey[] = "socialFramework.AlliancesColead";
  static constexpr char MemberNameKey[] = "socialFramework.AlliancesSoldier";

  /// For a game with other ranks: the localisation keys of their names, from the leader down.
  explicit DefaultRankManager(std::vector<std::string> names) : _names(std::move(names)) {}

 private:
  int GetLowest() const { return static_cast<int>(_names.size()) - 1; }
  int Check(int rank) const;

  std::vector<std::string> _names;
};

}  // namespace Quarrow::Social
