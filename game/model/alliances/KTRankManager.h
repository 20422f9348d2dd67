#pragma once

#include "framework/social/ranks/Ranks.h"

namespace KT::Social::Alliances {

/// Who may join an alliance of this game.
class KTAccesTypeManager : public Quarrow::Social::IAccessTypeManager {
 public:
  enum class AccessType : int { Open, Private, Closed };

  int GetDefaultAccessType() const override { return static_cast<int>(AccessType::Open); }
  bool Exists(int accessType) const override { return accessType >= 0 && accessType <= 2; }
  bool IsPublic(int accessType) const override { return Check(accessType) == AccessType::Open; }
  bool AcceptsCandidates(int accessType) const override { return Check(accessType) == AccessType::Private; }

 private:
  AccessType Check(int accessType) const;
};

/// The ranks of an alliance's members; a lower number stands higher. What the screens allow a rank to do
/// stands in the configuration, `AllianceGameData`.
class KTRankManager : public Quarrow::Social::IRankManager {
 public:
  enum class Rank : int { Lead, Colead, Elder, Member };

  static constexpr char AllianceElderNameKey[] = "socialFramework.AlliancesElder";

  int GetFounderRank() const override { return static_cast<int>(Rank::Lead); }
  int GetDefaultRank() const override { return static_cast<int>(Rank::Member); }
  bool Exists(int rank) const override { return rank >= 0 && rank <= 3; }
  int Compare(int rank1, int rank2) const override;
  /// A promotion never makes a leader.
  int GetPromotedTo(int toRank) const override;
  int GetPromoted(int rank) const override;
  int GetDemoted(int rank) const override;
  bool HasPermission(int rank, Quarrow::Social::RankPermission permission) const override;
  bool HasAllianceManagementPermission(int rank) const;
  bool HasMemberManagementPermission(int rank) const;
  std::string GetRankChangeMessageTid(int oldRank, int newRank) const override;
  std::string GetRankNameTid(int rank) const override;

 private:
  int Check(int rank) const;
};

}  // namespace KT::Social::Alliances
