#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "game/model/base/OrderedMap.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/model/rewards/RewardModel.h"

namespace KT::Common::Services {
class GlobalsModel;
}

namespace KT::Model::Game::Leagues {

/// The league of new players: a fixed series of battles against the computer.
struct TrainingLeagueModel : LeagueModel {
  /// A card that the computer plays at a fixed place and time.
  struct AIDrop {
    std::string Type;
    int Level = 0;
    int Lane = 0;
    int Column = 0;
    /// Seconds.
    float Delay = 0;
  };

  struct TrainingLeagueBattle {
    static constexpr char kTrainingChest[] = "gr-chest-wooden_thumb";

    /// The battle's number in the order of play, from 1.
    int Id = 0;
    /// Localisation key.
    std::string OpponentNameKey;
    /// The decks of both sides.
    std::string OpponentDeckId;
    // In per cent.
    int PlayerManaMultiplier = 0;
    int AIManaMultiplier = 0;
    int PlayerManaStarter = 0;
    /// How many dragons the computer may deploy.
    int AINumDragons = 0;
    int HQLife = 0;
    std::vector<Rewards::RewardModel> ForceRewards;
    std::string Arena;
    std::string BackGroundImageBundle;
    std::string MusicPlaylist;
    /// Localisation key.
    std::string MilestoneNameKey;
    std::string MilestoneThumb;
    /// Seconds.
    std::int64_t ChestOpeningTime = 0;
    std::string ChestType;

    // Filled by `SetData`.
    std::vector<std::string> OpponentDeck;
    /// The order in which the player gets cards.
    std::vector<std::string> PlayerOrderedDeck;
    /// Towers with their levels.
    std::vector<std::pair<std::string, int>> OpponentTowers;

    std::vector<AIDrop> AIDrops;

    std::string GetOpponentName() const;
    int GetForceRewardsAmount() const { return static_cast<int>(ForceRewards.size()); }
  };

  using Decks = Model::Base::OrderedMap<std::string, std::vector<std::string>>;
  using Texts = std::vector<std::string>;

  std::vector<TrainingLeagueBattle> Battles;
  /// What the computer answers a dragon with.
  Model::Base::OrderedMap<std::string, std::string> Counters;
  // The alliances that the alliance tutorial shows.
  Texts AllianceNames;
  Texts AllianceDescriptions;
  Texts AllianceLeaders;

  int GetTrainingBattlesAmount() const { return static_cast<int>(Battles.size()); }
  /// Null when there is no such battle.
  const TrainingLeagueBattle* GetBattleModelForId(int id) const;

  /// Gives each battle its decks, and three towers from the tutorials' settings. A deck or tower that isn't
  /// there throws. The first battle's arena and music become the league's.
  void SetData(const Decks& decks, const Decks& playerOrderedDeck, std::vector<TrainingLeagueBattle> battles,
               Model::Base::OrderedMap<std::string, std::string> counters, Texts allianceNames,
               Texts allianceDescriptions, Texts allianceLeaders,
               const Common::Services::GlobalsModel& tutoGlobal);
};

}  // namespace KT::Model::Game::Leagues
