#pragma once

#include <cstdint>

#include "framework/social/players/SocialPlayer.h"

namespace KT::Social::Alliances {

/// What this game knows of every player that it shows: a component of `SocialPlayer`.
struct KTAllianceMemberBasicData final : Quarrow::Social::SocialPlayer::IComponent {
  std::string ToString() const override;

  std::string LeagueID;
  // Flags put into the alliance's chest.
  int DailyChestContributions = 0;
  int DailyChestContributionsRankPosition = 0;
  int WeeklyChestContributions = 0;
  int WeeklyCardDonations = 0;
  // Of somebody who has asked to join; the time is in Unix seconds.
  std::int64_t TimeStampCandidate = 0;
  std::string MessageRequest;
  bool IsRejected = false;
  /// A country's code.
  std::string Country;
};

struct KTAllianceMemberBasicFactory final : Quarrow::Social::SocialPlayerFactory::IFactory {
  std::shared_ptr<Quarrow::Social::SocialPlayer::IComponent> CreateElement(
      const Quarrow::Attributes::AttrDic& dic) const override;
};

}  // namespace KT::Social::Alliances
