#include "server/rules/Cards.h"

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

/// One of the computer's decks, with other dragons in place of the cards that the league doesn't have.
Pool MakeUpDeck(const Tables& tables, Dice& dice, int league) {
  std::vector<std::vector<std::string>> decks;
  for (const auto& [name, types] : tables.Game.GetZIZCombat().ForcedDecks) decks.push_back(types);

  Pool deck;
  for (const std::string& type : dice.Pick(decks)) {
    const CardModel* card = tables.Game.FindUnitByNameId(type);
    if (card && card->LeagueIndex <= league) deck.push_back(card);
  }
  Pool others = Find(tables, {.League = league, .Spells = false});
  std::erase_if(others, [&](const CardModel* card) { return std::ranges::count(deck, card) > 0; });
  std::ranges::copy(dice.Draw(others, kDeckSize - static_cast<int>(deck.size())), std::back_inserter(deck));
  return deck;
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
  // Rarer cards have fewer levels, and all are equal at their last one.
  const int commonLevels = Engine::At(Find(tables, {}, Rarity::Common), 0)->GetMaxLevel();
  return std::clamp(commonLevel - (commonLevels - card.GetMaxLevel()), 1, std::max(card.GetMaxLevel(), 1));
}

BattleProfile MakeUpProfile(const Tables& tables, Dice& dice, const LeagueModel& league) {
  const LeagueRow& row = tables.GetLeagueRow(league.LeagueID);
  BattleProfile profile{.Level = row.CastleLevel};
  for (const CardModel* card : MakeUpDeck(tables, dice, league.LeagueIndex))
    profile.Deck.push_back({card->Id, GetEqualLevel(tables, *card, row.CardLevel)});

  const Pool towers =
      Find(tables, {.Tier = (league.LeagueIndex - 1) / 2, .Dragons = false, .Spells = false, .Towers = true});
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
