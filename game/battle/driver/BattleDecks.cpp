#include "game/battle/driver/BattleDecks.h"

#include "engine/core/Enums.h"
#include "engine/resources/Preferences.h"
#include "framework/core/Log.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/Format.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::BattleDecks {
namespace {

using namespace BattleCards;
using Engine::Preferences;
using Model::Game::BattleTowers::DefenseType;
using Names = std::vector<std::string>;

constexpr char kDefaultForcedDeck[] = "Deck_SproutsandArrows";
constexpr int kDefenseCount = 3;

template <class State>
State ReadState(const char* key, State fallback) {
  return static_cast<State>(Preferences::Get().GetInt(key, static_cast<int>(fallback)));
}

/// It is written back, so that a developer finds the key among the preferences.
std::string ReadDeckName(const char* key) {
  std::string name = Preferences::Get().GetText(key, kDefaultForcedDeck);
  Preferences::Get().SetText(key, name);
  return name;
}

const Names* FindForcedDeck(const std::string& name) {
  return ServiceLocator::GetGameData()->GetZIZCombat().ForcedDecks.Find(name);
}

template <class List>
void ShuffleAndCut(List& list, int most) {
  for (int i = static_cast<int>(list.size()); i > 1; i--)
    std::swap(Engine::At(list, i - 1), Engine::At(list, Quarrow::Utils::RandomUtils::Range(0, i)));
  if (std::ssize(list) > most) list.resize(static_cast<std::size_t>(std::max(most, 0)));
}

UnitCards CopyOwnedCards(const Names& types) {
  UnitCards cards;
  for (const std::string& type : types) {
    if (const auto* owned = FindOwned(FindModel(type)))
      cards.push_back(BattleCards::Make(owned->BaseModelRef, owned->Level, owned->Id));
  }
  return cards;
}

TowerCards ChooseEnemyTowers(const TowerCards& playerTowers) {
  const auto& models = ServiceLocator::GetGameData()->GetBattleTowers();
  TowerCards towers;
  switch (ReadState("ForcedAIDefensesState", AIDefensesState::FindOpponent)) {
    case AIDefensesState::FindOpponent:
      return FromRecords(ServiceLocator::GetUserData()->Opponent.Defenses);
    case AIDefensesState::Mirror:
      return playerTowers;
    case AIDefensesState::Random:
      for (int type = 0; type < static_cast<int>(DefenseType::Chain); type++) {
        if (const auto* model = FindTower(Engine::GetEnumName(static_cast<DefenseType>(type))))
          towers.push_back(MakeTower(*model, 1));
      }
      ShuffleAndCut(towers, kDefenseCount);
      break;
    case AIDefensesState::Built:
      for (const std::string slot : {"1", "2", "3"}) {
        const auto type = static_cast<DefenseType>(Preferences::Get().GetInt("EnemyTower" + slot));
        if (const auto* model = models.FindByDefenseType(type))
          towers.push_back(MakeTower(*model, Preferences::Get().GetInt("EnemyTowerLevel" + slot, 1)));
      }
      break;
  }
  return towers;
}

}  // namespace

Deck FillPlayerDecks() {
  const auto& player = *ServiceLocator::GetUserData();
  const std::string forcedDeck = ReadDeckName("ForcedPlayerDeckName");
  Deck deck;
  switch (ReadState("ForcedPlayerDeckState", PlayerDeckState::Built)) {
    case PlayerDeckState::Built:
      deck.Cards = CopyOwnedCards(player.Deck);
      break;
    case PlayerDeckState::LoadDeck:
      deck.Cards = CopyOwnedCards(*Engine::Require(FindForcedDeck(forcedDeck)));
      break;
    case PlayerDeckState::Random:
      deck.Cards = CopyOwnedCards(*Engine::Require(FindForcedDeck("Deck_0")));
      ShuffleAndCut(deck.Cards, GetCombatGlobals().GetInt("HandsizeTotal", 0));
      break;
    default:
      return deck;
  }
  for (const std::string& type : player.TowerDefensesDeck) {
    if (const auto* owned = player.GetTowerDefensesDictionary().FindByModelType(type))
      deck.Towers.push_back(MakeTower(*owned->GetModelRef(), owned->Level, owned->Id));
  }
  return deck;
}

void FillEnemyCards(const UnitCards& playerCards) {
  std::vector<Card>& record = ServiceLocator::GetUserData()->Opponent.Deck.Cards;
  const Names* forcedDeck = FindForcedDeck(ReadDeckName("ForcedAIDeckName"));
  const AIDeckState state = ReadState("ForcedAIDeckState", AIDeckState::FindOpponent);
  if (state == AIDeckState::Mirror) {
    record.clear();
    for (const UnitCard& card : playerCards) record.push_back({card->BaseModelRef->Id, card->Level});
  } else if (state == AIDeckState::LoadDeck) {
    record.clear();
    for (const auto& type : *Engine::Require(forcedDeck ? forcedDeck : FindForcedDeck(kDefaultForcedDeck))) {
      const UnitBaseModel* model = FindModel(type);
      record.push_back(model ? Card{model->Id, 1} : Card());
    }
  }
}

void FillEnemyDefenses(const TowerCards& playerTowers, bool atTournamentLevels) {
  TowerCards towers = ChooseEnemyTowers(playerTowers);
  if (std::ssize(towers) < kDefenseCount) {
    LOG_E(Quarrow::Utils::Format("Received AI defense count smaller than {0}. Please review data",
                                 kDefenseCount));
  } else {
    towers.resize(kDefenseCount);
  }
  std::vector<Defense>& record = ServiceLocator::GetUserData()->Opponent.Defenses;
  record.clear();
  for (const auto& tower : towers) {
    const UnitBaseModel& model = *tower->BaseModelRef;
    record.push_back({model.Type, atTournamentLevels ? GetTournamentLevel(model) : tower->Level});
  }
}

void BalanceCardsForTournament(const Deck& deck) {
  for (const auto& card : deck.Cards) card->Level = GetTournamentLevel(*card->BaseModelRef);
  for (const auto& tower : deck.Towers) tower->Level = GetTournamentLevel(*tower->BaseModelRef);
}

std::vector<Card> GetCardsForStrings(const Names& cards, bool isPlayer) {
  std::vector<Card> records;
  for (const std::string& type : cards) {
    const UnitBaseModel* model = FindModel(type);
    if (!model) {
      LOG_E("Dragon with ID: " + type + " does not exist");
      continue;
    }
    const auto* owned = isPlayer ? FindOwned(model) : nullptr;
    records.push_back({model->Id, owned ? owned->Level : 1});
  }
  return records;
}

std::vector<Defense> GetDefensesForStrings(const Names& defenses) {
  std::vector<Defense> records;
  for (const std::string& type : defenses) {
    if (const auto* owned = ServiceLocator::GetUserData()->GetTowerDefensesDictionary().FindByModelType(type))
      records.push_back({type, owned->Level});
  }
  return records;
}

}  // namespace KT::BattleDecks
