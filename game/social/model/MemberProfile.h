#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT::Social::Alliances {

/// What everybody may know of a player.
struct MemberProfile {
  /// The backend's query for it, whose parameter `kMemberStateKey` is the player's id.
  static constexpr char kMemberStatQuery[] = "query/profile.info";
  static constexpr char kMemberStateKey[] = "id";

  struct ContributionMember {
    int DonatedCards = 0;
    int DonatedMana = 0;
    int AllianceFlags = 0;
    int AllianceChest = 0;
  };
  struct PlayerStatsMember {
    int Victories = 0;
    int ThreeFlagsWins = 0;
    int HighestTrophies = 0;
    /// A card's id in the configuration.
    int FavoriteDragon = 0;
    int CardsFound = 0;
    int DefensesUnlocked = 0;
  };
  struct LeagueStatMember {
    /// The id of a step of the ladder.
    int StepLeague = 0;
    int Trophies = 0;
    /// Empty where the backend doesn't tell it. The trophies alone don't: a league is kept until far below
    /// those that led to it.
    std::string League;
  };
  struct DefensesMember {
    struct Defense {
      std::string DefenseId;
      int DefenseLevel = 0;
    };
    /// The player's own level, which the castle has too.
    int DefenseLevel = 0;
    std::vector<Defense> Defenses;
  };
  struct TeamMember {
    struct CardTeam {
      int IdCard = 0;
      int LevelCard = 0;
    };
    std::vector<CardTeam> Team;
  };

  /// The id for a player without a name.
  std::string Name;
  std::string UserId;
  std::string UserCountry;
  int LevelPlayer = 0;

  /// Outside an alliance the rest says nothing.
  bool HasAlliance = false;
  std::string AllianceId;
  std::string AllianceName;
  std::string AllianceCountry;
  /// The number of the badge, from 1.
  int AllianceIcon = 0;
  int Rank = 0;

  ContributionMember ContributionMemberStats;
  PlayerStatsMember PlayerStats;
  LeagueStatMember LeagueStats;
  DefensesMember DefensesMemberStats;
  TeamMember TeamMemberStats;
};

namespace MemberProfileUtils {

/// From the answer to the query for this player.
std::shared_ptr<const MemberProfile> CreateMemberProfile(const Quarrow::Attributes::AttrDic& dic,
                                                         const std::string& userId);

}  // namespace MemberProfileUtils

}  // namespace KT::Social::Alliances
