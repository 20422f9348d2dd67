#include "server/tables/SavedGames.h"

#include <numeric>

#include "game/model/GlobalsModel.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/spells/SpellModel.h"

namespace Server::SavedGames {
namespace {

using KT::Model::Game::Buildings::BuildingModel;
using KT::Model::Game::Buildings::BuildingType;

const std::vector kMainTutorial{101, 102, 103, 104, 105, 106, 107, 110, 111, 1};
const std::vector kAllianceTutorials{1100, 1200, 1300};
/// More than the tutorial answers.
constexpr int kManyRequests = 9;

Dic MakeCity(const Tables& tables, int level, const Belongings& belongings) {
  // A building keeps the id of its first level.
  const auto describe = [&](BuildingType type, int builtTo) {
    const auto levels = tables.Game.GetBuildings().FindByBuildingType(type);
    return MakeDic({{"ModelRef", Engine::At(levels, builtTo - 1)->Id}, {"Id", levels.front()->Id}});
  };
  std::vector buildings{describe(BuildingType::HeadQuarter, level), describe(BuildingType::Alliance, 1)};
  if (belongings.IsComplete) {
    for (const CardModel* card : belongings.Collection) {
      const BuildingModel* home = tables.Game.GetBuildings().FindById(card->BuildingModelId);
      while (Engine::Require(home)->UpgradesTo) home = home->UpgradesTo;
      buildings.push_back(MakeDic({{"ModelRef", home->Id}, {"Id", card->BuildingId}}));
    }
  }
  return MakeDic({{"Gold", belongings.Gold},
                  {"Gems", belongings.Gems},
                  {"Hammers", belongings.Hammers},
                  {"Stats", MakeDic({{"CollectedGold", belongings.CollectedGold}})},
                  {"Buildings", MakeList(buildings)}});
}

/// Writes "Dragons", "Spells" and "Towers".
void AddCards(const GameData& game, const BattleProfile& profile, const Belongings& belongings,
              AttrDic& saved) {
  std::map<int, int> levels;
  for (const CardModel* card : belongings.Collection)
    levels[card->Id] = belongings.IsComplete ? card->GetMaxLevel() : 1;
  for (const CardLevel& card : profile.Deck) levels[card.Card] = card.Level;
  for (const TowerLevel& tower : profile.Towers) levels[game.FindUnitByNameId(tower.Type)->Id] = tower.Level;

  SetAll(saved, {{"Dragons", MakeDic()}, {"Spells", MakeDic()}, {"Towers", MakeDic()}});
  int instance = 0;
  for (const auto& [card, level] : levels) {
    const char* kind = game.GetDragons().FindById(card)  ? "Dragons"
                       : game.GetSpells().FindById(card) ? "Spells"
                                                         : "Towers";
    ++instance;
    GetDic(saved, kind)
        ->Set(std::to_string(instance), MakeDic({{"ModelRef", card},
                                                 {"Level", level},
                                                 {"Id", instance},
                                                 {"NumCards", belongings.SpareCards}}));
  }
  saved.SetValue("LastDragonSequentialId", instance);
}

/// All that could be claimed was.
auto MakeAchievements(int gold, int level, int cards, int league) {
  const auto describe = [](const char* name, int value) {
    return MakeDic({{"Name", name}, {"Value", value}});
  };
  return MakeList(std::vector{describe("collect_gold", gold), describe("upgrade_th", level),
                              describe("cards_discovered", cards), describe("reach_league", league)});
}

}  // namespace

std::vector<std::string> GetFirstTowers(const Tables& tables) {
  return tables.Game.GetTutorialGlobals().GetStringList("TutorialDefenseOrder");
}

std::function<bool(const std::string&)> TakeList(AttrDic& game, const char* key) {
  const bool isThere = game.ContainsKey(key);
  const auto ids = GetList(game, key)->ToList<std::string>();
  game.Remove(key);
  return [isThere, ids](const std::string& id) { return !isThere || std::ranges::count(ids, id) > 0; };
}

Dic MakeFirst(const Tables& tables) {
  return MakeDic(
      {{"Level", 1},
       {"IsFirstLoad", true},
       {"TowerDefensesDeck", MakeList(GetFirstTowers(tables))},
       {"Missions", MakeDic({{"FinishedStarterMissions", false}})},
       {"City", MakeCity(tables, 1, {.Gold = tables.Numbers.FirstGold, .Gems = tables.Numbers.FirstGems})}});
}

Dic MakeAdvanced(const Tables& tables, const Player& player, const Belongings& belongings) {
  const GameData& game = tables.Game;
  const BattleProfile& profile = player.Profile;
  const int league = tables.GetLeague(player.Standing.League).LeagueIndex;
  std::vector<int> leagues(static_cast<std::size_t>(league));
  std::iota(leagues.begin(), leagues.end(), 1);
  std::vector<int> tutorials = kMainTutorial;
  if (belongings.HasDoneAllTutorials) std::ranges::copy(kAllianceTutorials, std::back_inserter(tutorials));
  const int requests = belongings.HasDoneAllTutorials ? kManyRequests : 0;

  Dic saved = MakeDic(
      {{"Name", player.Name},
       {"Level", profile.Level},
       {"CompletedTutorialObjectives", MakeList(tutorials)},
       {"TutorialBattlesPlayed", player.TrainingWins},
       {"ManaRequestsDone", requests},
       {"CardRequestsDone", requests},
       {"LeaguesViewed", MakeList(leagues)},
       {"LastLeagueSeenId", league},
       {"LastHighestLeagueSeenId", league},
       {"LastLeagueRankingSeenId", player.Standing.Step},
       {"LastHighestLeagueRankingSeenId", player.Standing.Step},
       {"Deck",
        MakeList(profile.Deck, [&](const CardLevel& card) { return game.FindUnitById(card.Card)->Type; })},
       {"TowerDefensesDeck", MakeList(profile.Towers, [](const TowerLevel& tower) { return tower.Type; })},
       {"Missions", MakeDic({{"FinishedStarterMissions", belongings.HasDoneAllTutorials}})},
       {"City", MakeCity(tables, profile.Level, belongings)}});
  AddCards(game, profile, belongings, *saved);
  const int cards = saved->Get<int>("LastDragonSequentialId");
  saved->Set("AchievementStates", MakeAchievements(belongings.CollectedGold, profile.Level, cards, league));
  return saved;
}

}  // namespace Server::SavedGames
