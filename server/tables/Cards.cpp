#include "server/tables/Cards.h"

#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

namespace Server::Cards {
namespace {

constexpr int kCardsPerStack = 6;
constexpr int kMostStacks = 3;
/// No configuration has as many leagues or tiers.
constexpr int kFarthestReach = 100;

/// One of the decks that the computer plays on this island.
Pool PickDeck(const Tables& tables, Dice& dice, const LeagueModel& league) {
  const auto& combat = tables.Game.GetZIZCombat();
  std::vector<std::string> decks;
  for (const auto& deck : combat.ZIZDecks) {
    if (deck.SceneName == league.BattleSceneBundle) decks.push_back(deck.DeckName);
  }
  Pool cards;
  for (const std::string& type : *Engine::Require(combat.ForcedDecks.Find(dice.Pick(decks))))
    cards.push_back(Engine::Require(tables.Game.FindUnitByNameId(type)));
  return cards;
}

}  // namespace

Pool Find(const Tables& tables, const Reach& reach) {
  Pool pool;
  const auto add = [&](const auto& cards, int CardModel::*needs, int reached) {
    for (const CardModel& card : cards) {
      if (card.IsInCollection(false) && card.*needs <= reached) pool.push_back(&card);
    }
  };
  if (reach.Dragons) add(tables.Game.GetDragons(), &CardModel::LeagueIndex, reach.League);
  if (reach.Spells) add(tables.Game.GetSpells(), &CardModel::LeagueIndex, reach.League);
  if (reach.Towers) add(tables.Game.GetBattleTowers(), &CardModel::AllianceTier, reach.Tier);
  return pool;
}

Pool Find(const Tables& tables, Reach reach, Rarity rarity) {
  Pool pool;
  for (; pool.empty() && reach.League < kFarthestReach; ++reach.League, ++reach.Tier) {
    pool = Find(tables, reach);
    std::erase_if(pool, [rarity](const CardModel* card) { return card->Rarity != rarity; });
  }
  return pool;
}

void Deal(Dice& dice, const Pool& pool, int amount, Rewards& rewards) {
  if (amount <= 0) return;
  const Pool cards = dice.Draw(pool, std::min(1 + amount / kCardsPerStack, kMostStacks));
  int stacksLeft = static_cast<int>(cards.size());
  for (const CardModel* card : cards) {
    // NOLINTNEXTLINE(clang-analyzer-core.DivideZero): there are as many stacks as cards.
    const int evenShare = amount / stacksLeft;
    const int stack = --stacksLeft == 0 ? amount : dice.Between((evenShare + 1) / 2, evenShare * 3 / 2);
    rewards.Cards.push_back({card->Id, stack});
    amount -= stack;
  }
}

int GetEqualLevel(const Tables& tables, const CardModel& card, int commonLevel) {
  // Rarer cards have fewer and greater steps from their first level to their last one, where all are equal.
  const int commonLevels = Engine::At(Find(tables, {}, Rarity::Common), 0)->GetMaxLevel();
  const int steps = std::min(commonLevel, commonLevels) - 1;
  return 1 + steps * (card.GetMaxLevel() - 1) / std::max(commonLevels - 1, 1);
}

BattleProfile MakeUpProfile(const Tables& tables, Dice& dice, const LeagueModel& league) {
  const LeagueRow& row = tables.GetLeagueRow(league.LeagueID);
  BattleProfile profile{.Level = row.CastleLevel};
  for (const CardModel* card : PickDeck(tables, dice, league))
    profile.Deck.push_back({card->Id, GetEqualLevel(tables, *card, row.CardLevel)});

  const Pool towers =
      Find(tables, {.Tier = league.LeagueIndex - 1, .Dragons = false, .Spells = false, .Towers = true});
  for (const CardModel* tower : dice.Draw(towers, kTowerCount))
    profile.Towers.push_back({tower->Type, GetEqualLevel(tables, *tower, row.CardLevel)});

  profile.FavoriteCard = dice.Pick(profile.Deck).Card;
  profile.CardsFound = static_cast<int>(Find(tables, {.League = league.LeagueIndex}).size());
  profile.DefensesUnlocked = static_cast<int>(towers.size());
  return profile;
}

Dic DescribeDeck(const BattleProfile& profile) {
  Dic deck = MakeDic();
  for (const CardLevel& card : profile.Deck) deck->SetValue(std::to_string(card.Card), card.Level);
  return deck;
}

List DescribeTowers(const BattleProfile& profile) {
  return MakeList(profile.Towers, [](const TowerLevel& tower) {
    return MakeDic({{"ID", tower.Type}, {"Level", tower.Level}});
  });
}

Dic Describe(const Rewards& rewards) {
  Dic described = MakeDic();
  if (rewards.Gold > 0) described->SetValue("gold", rewards.Gold);
  if (rewards.Gems > 0) described->SetValue("gems", rewards.Gems);
  if (rewards.Cards.empty()) return described;
  const Dic cards = MakeDic();
  for (const CardAmount& stack : rewards.Cards) cards->SetValue(std::to_string(stack.Card), stack.Amount);
  described->Set("cards", cards);
  return described;
}

}  // namespace Server::Cards
