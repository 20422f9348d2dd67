#include "game/model/leagues/TrainingLeagueModel.h"

#include "game/model/GlobalsModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::Leagues {

static const std::vector<std::string>& DeckOf(const TrainingLeagueModel::Decks& decks,
                                              const TrainingLeagueModel::TrainingLeagueBattle& battle) {
  const std::vector<std::string>* deck = decks.Find(battle.OpponentDeckId);
  if (deck) return *deck;
  throw Engine::KeyNotFoundError("The training battle " + std::to_string(battle.Id) + " has no deck \"" +
                                 battle.OpponentDeckId + "\"");
}

std::string TrainingLeagueModel::TrainingLeagueBattle::GetOpponentName() const {
  return Quarrow::Locale::LocalizationUtils::GetLocalizedString(OpponentNameKey);
}

const TrainingLeagueModel::TrainingLeagueBattle* TrainingLeagueModel::GetBattleModelForId(int id) const {
  for (const TrainingLeagueBattle& battle : Battles) {
    if (battle.Id == id) return &battle;
  }
  return nullptr;
}

void TrainingLeagueModel::SetData(const Decks& decks, const Decks& playerOrderedDeck,
                                  std::vector<TrainingLeagueBattle> battles,
                                  Model::Base::OrderedMap<std::string, std::string> counters,
                                  Texts allianceNames, Texts allianceDescriptions, Texts allianceLeaders,
                                  const Common::Services::GlobalsModel& tutoGlobal) {
  const std::vector<std::string> towers = tutoGlobal.GetStringList("TutorialDefenseOrder");
  constexpr std::size_t kTowers = 3;
  if (!battles.empty() && towers.size() < kTowers)
    throw std::out_of_range("TutorialDefenseOrder has to name three towers");
  for (TrainingLeagueBattle& battle : battles) {
    battle.OpponentDeck = DeckOf(decks, battle);
    battle.PlayerOrderedDeck = DeckOf(playerOrderedDeck, battle);
    for (std::size_t i = 0; i < kTowers; i++) battle.OpponentTowers.emplace_back(towers[i], 1);
  }
  Battles = std::move(battles);
  Counters = std::move(counters);
  AllianceNames = std::move(allianceNames);
  AllianceDescriptions = std::move(allianceDescriptions);
  AllianceLeaders = std::move(allianceLeaders);
  if (Battles.empty()) return;
  BattleSceneBundle = Battles.front().Arena;
  NameArenaImage = Battles.front().BackGroundImageBundle;
  MusicPlaylist = Battles.front().MusicPlaylist;
}

}  // namespace KT::Model::Game::Leagues
