#pragma once

#include "framework/social/members/DefaultRanks.h"

namespace KT::Social::Alliances {

/// Who may join an alliance of this game.
class KTAccesTypeManager final : public Quarrow::Social::DefaultAccessTypeManager {};

/// The ranks of an alliance's members. What the screens allow a rank to do stands in the configuration,
/// `AllianceGameData`.
class KTRankManager final : public Quarrow::Social::DefaultRankManager {
 public:
  enum class Rank : int { Lead, Colead, Elder, Member };

  static constexpr char AllianceElderNameKey[] = "socialFramework.AlliancesElder";

  KTRankManager() : DefaultRankManager({LeadNameKey, ColeadNameKey, AllianceElderNameKey, MemberNameKey}) {}
};

}  // namespace KT::Social::Alliances
