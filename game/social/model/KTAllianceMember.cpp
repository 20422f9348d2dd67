/*
 * Reads the game's component of a social player from the backend's dictionary and can print it for
 * logs. Members and people asking to join share one component, so the fields of a request to join
 * are read for everybody.
 */
#include "game/social/model/KTAllianceMember.h"

#include "framework/attributes/AttrDic.h"
#include "framework/core/text/Format.h"

namespace KT::Social::Alliances {

std::string KTAllianceMemberBasicData::ToString() const {
  return Quarrow::Utils::Format(
      "[KTAllianceMemberBasicData: League={0}, DailyChestContributions={1}, WeeklyChestContributions={2}, "
      "WeeklyCardDonations={3}, Country={4}]",
      LeagueID, DailyChestContributions, WeeklyChestContributions, WeeklyCardDonations, Country);
}

// DailyChestContributionsRankPosition isn't in the data read here: it stays 0 until other code
// ranks the members. ToString leaves it out, along with the fields of a request to join.
std::shared_ptr<Quarrow::Social::SocialPlayer::IComponent> KTAllianceMemberBasicFactory::CreateElement(
    const Quarrow::Attributes::AttrDic& dic) const {
  const auto member = std::make_shared<KTAllianceMemberBasicData>();
  member->LeagueID = dic.Get<std::string>("league");
  member->DailyChestContributions = dic.Get<int>("daily_flags_contributions");
  member->WeeklyChestContributions = dic.Get<int>("weekly_flags_contributions");
  member->WeeklyCardDonations = dic.Get<int>("weekly_cards_donation");
  member->TimeStampCandidate = dic.Get<std::int64_t>("requestedAt");
  member->MessageRequest = dic.Get<std::string>("message");
  member->IsRejected = dic.Get<bool>("rejected");
  member->Country = dic.Get<std::string>("country_code");
  return member;
}

}  // namespace KT::Social::Alliances
