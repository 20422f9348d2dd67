/*
 * Builds the profile of one player from a single reply: first the player's own fields, then the
 * nested dictionaries for alliance, contributions and statistics, and last the lists of defenses
 * and cards. The profile is filled through a mutable pointer and handed out as const, so callers
 * share it without changing it.
 */
#include "game/social/model/MemberProfile.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/text/NumberText.h"

namespace KT::Social::Alliances::MemberProfileUtils {

std::shared_ptr<const MemberProfile> CreateMemberProfile(const Quarrow::Attributes::AttrDic& dic,
                                                         const std::string& userId) {
  const auto profile = std::make_shared<MemberProfile>();
  profile->UserId = userId;
  profile->Name = dic.Get<std::string>("name");
  // A player without a name is shown by the id that the caller passed in.
  if (profile->Name.empty()) profile->Name = userId;
  profile->UserCountry = dic.Get<std::string>("country_code");
  // One number fills both fields: the player's level also serves as the level of the defenses.
  profile->LevelPlayer = profile->DefensesMemberStats.DefenseLevel = dic.Get<int>("level");
  profile->LeagueStats = {.StepLeague = dic.Get<int>("league_step"),
                          .Trophies = dic.Get<int>("score"),
                          .League = dic.Get<std::string>("league")};

  // The fields below are read whether or not the key is there, so HasAlliance, and not an empty
  // id, tells whether the player has an alliance.
  profile->HasAlliance = dic.Has("alliance");
  const auto alliance = dic.Get("alliance")->AsDic();
  profile->AllianceId = alliance->Get<std::string>("id");
  profile->AllianceName = alliance->Get<std::string>("name");
  profile->AllianceCountry = alliance->Get<std::string>("country_code");
  profile->AllianceIcon = alliance->Get<int>("icon");
  profile->Rank = alliance->Get<int>("role");

  const auto contributions = dic.Get("contributions")->AsDic();
  // Designated initializers must keep the order in which the struct declares its fields, so a new
  // one has to go in at its own place.
  profile->ContributionMemberStats = {.DonatedCards = contributions->Get<int>("cards_donated"),
                                      .DonatedMana = contributions->Get<int>("mana_donated"),
                                      .AllianceFlags = contributions->Get<int>("alliance_flags"),
                                      .AllianceChest = contributions->Get<int>("alliance_chests")};
  const auto stats = dic.Get("player_stats")->AsDic();
  profile->PlayerStats = {.Victories = stats->Get<int>("wins"),
                          .ThreeFlagsWins = stats->Get<int>("three_flags_wins"),
                          .HighestTrophies = stats->Get<int>("max_score"),
                          .FavoriteDragon = stats->Get<int>("favorite_dragon"),
                          .CardsFound = stats->Get<int>("cards_found"),
                          .DefensesUnlocked = stats->Get<int>("defenses_unlocked")};

  for (const auto& element : dic.Get("defenses")->AsList()->GetElements()) {
    const auto defense = element->AsDic();
    profile->DefensesMemberStats.Defenses.push_back(
        {defense->Get<std::string>("ID"), defense->Get<int>("Level")});
  }
  for (const auto& [card, level] : dic.Get("deck")->AsDic()->ToDictionary<int>()) {
    // The deck's keys are card ids as text. "12" with level 3 becomes the entry {12, 3}, while a
    // key that isn't a number is left out without failing the rest.
    if (const auto id = Quarrow::Utils::NumberText::ParseInteger<std::int32_t>(card))
      profile->TeamMemberStats.Team.push_back({*id, level});
  }
  return profile;
}

}  // namespace KT::Social::Alliances::MemberProfileUtils
