#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Quarrow::Attributes {
class AttrDic;
}

/// How the player's alliance stands in the season's tournament, as the backend tells it.
namespace KT::Model::Game::AllianceTournamentData {

using Quarrow::Attributes::AttrDic;

struct AllianceSeasonData {
  AllianceSeasonData() = default;
  explicit AllianceSeasonData(const AttrDic& season);

  std::string SeasonID;
  /// Localisation key.
  std::string SeasonName;
  /// Unix seconds.
  std::int64_t SeasonEnd = 0;
  /// The alliance's place, from 1.
  int SeasonPosition = 0;
  int SeasonScore = 0;
  int GemsReward = 0;
};

/// What one member has done for the alliance, and gets for it.
struct PlayerData {
  /// Empty where the backend doesn't name them: then the entries are in the order of the members' list.
  std::string Id;
  int GemsReward = 0;
  int TrophiesWonSeason = 0;
};

struct AlliancePlayerTournamentData {
  std::vector<PlayerData> AlliancePlayersList;
};

struct AllianceMilestonesData {
  /// What the season's milestones are measured by.
  int MaxTrophiesWon = 0;
};

struct AllianceTournamentData {
  AllianceTournamentData() = default;
  explicit AllianceTournamentData(const AttrDic& reply);

  AllianceSeasonData AllianceSeason;
  AlliancePlayerTournamentData AlliancePlayerTournament;
  AllianceMilestonesData AllianceMilestones;
};

}  // namespace KT::Model::Game::AllianceTournamentData
