#include "server/rules/Battles.h"

#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "server/rules/Chests.h"
#include "server/social/AllianceGoals.h"
#include "server/social/Donations.h"
#include "server/social/Gifts.h"
#include "server/social/Inbox.h"
#include "server/tables/Cards.h"
#include "server/tables/Ladder.h"

namespace Server::Battles {
namespace {

using KT::Model::Game::Leagues::LeagueRankingModel;

constexpr int kMostFlags = 3;
constexpr std::size_t kLongestName = 40;
/// Seconds after a login in which the result of an earlier battle may still come.
constexpr Seconds kPatience = 15;
/// In the client's analytics, the step of a battle at which the player sees the board.
constexpr int kSeesBoard = 1155;
/// The computer's trophies lie within so many of the player's.
constexpr int kTrophySpread = 40;

/// The contents of the chest that lies on the step to which a victory leads, if one does. Once they have been
/// told, they stay.
Rewards PromiseStepRewards(Realm& realm, Player& player, const Standing& after) {
  const LeagueRankingModel* step = realm.Tables.Game.GetLeagues().GetLeagueRankingById(after.Step);
  if (after.Step <= player.Standing.Step || !step || !step->IsChestReward()) return {};
  Rewards& promised = player.Treasury.PromisedForStep;
  if (promised.IsEmpty()) promised = Chests::Roll(realm, player, step->RewardName, step->LeagueID);
  return promised;
}

/// The members that both kinds of battles against the computer have.
Dic MakeUpOpponent(Realm& realm, const Player& player) {
  const BattleProfile profile =
      Cards::MakeUpProfile(realm.Tables, realm.Dice, realm.Tables.GetLeague(player.Standing.League));
  const int trophies = player.Standing.Trophies + realm.Dice.Between(-kTrophySpread, kTrophySpread);
  return MakeDic({{"level", profile.Level},
                  {"score", std::max(trophies, 0)},
                  {"extra_mana", 0},
                  {"dragons", Cards::DescribeDeck(profile)},
                  {"towers", Cards::DescribeTowers(profile)},
                  {"alliance_icon", -1},
                  {"alliance_name", ""}});
}

/// The made-up player with the nearest trophies, who lends the computer a name and a profile to look at.
/// Nobody likes to fight a mate, or the same one twice running.
const Player* FindDouble(Realm& realm, const Player& player) {
  constexpr std::size_t kChoice = 5;
  const auto players = realm.Books.Players.GetAll();
  auto& [amongSoMany, madeUp] = realm.MadeUp;
  if (std::exchange(amongSoMany, players.size()) != players.size()) {
    madeUp.clear();
    for (const Player& other : players) {
      if (other.IsMadeUp()) madeUp.push_back(other.Id);
    }
  }
  std::vector<const Player*> doubles;
  for (const Id id : madeUp) {
    const Player* other = realm.Books.Players.Find(id);
    if (other && (other->AllianceId == 0 || other->AllianceId != player.AllianceId)) doubles.push_back(other);
  }
  std::ranges::stable_sort(doubles, {}, [&](const Player* other) {
    return std::pair(other->Id == player.LastDouble,
                     std::abs(other->Standing.Trophies - player.Standing.Trophies));
  });
  doubles.resize(std::min(doubles.size(), kChoice));
  return doubles.empty() ? nullptr : realm.Dice.Pick(doubles);
}

int GetFlags(const AttrDic& arguments, std::string_view key) {
  return std::clamp(arguments.Get<int>(key), 0, kMostFlags);
}

// ---- commands

Node SyncProfile(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const GameData& game = realm.Tables.Game;
  BattleProfile profile{
      .Level = std::max(arguments.Get<int>("user_level"), 1),
      .FavoriteCard = arguments.ContainsKey("favorite_dragon") ? arguments.Get<int>("favorite_dragon") : -1,
      .CardsFound = arguments.Get<int>("cards_found"),
      .DefensesUnlocked = arguments.Get<int>("defenses_unlocked")};
  // An opponent's client will have to play these.
  Demand(profile.Level <= game.GetXPModel().XPLevels.GetCount(), Refusal::kMalformed,
         "There is no such castle.");
  const auto check = [](const CardModel* card, int level) {
    Demand(card && level >= 1 && level <= card->GetMaxLevel(), Refusal::kMalformed,
           "There is no such card or level.");
  };
  const auto isTower = [](const CardModel* card) {
    return dynamic_cast<const KT::Model::Game::BattleTowers::BattleTowerModel*>(card) != nullptr;
  };
  for (const auto& [id, level] : GetDic(arguments, "dragons")->ToDictionary<int>()) {
    const int cardId = Quarrow::Attributes::PlainValue(id).ToInt();
    Demand(!FindBy(profile.Deck, &CardLevel::Card, cardId), Refusal::kMalformed, "This card is in the deck.");
    profile.Deck.push_back({cardId, level});
    const CardModel* card = game.FindUnitById(cardId);
    check(card, level);
    Demand(!isTower(card), Refusal::kMalformed, "A tower can't be played as a card.");
  }
  for (const Node& tower : GetList(arguments, "towers")->GetElements()) {
    Demand(tower && tower->IsDic(), Refusal::kMalformed, "This is no tower.");
    profile.Towers.push_back({tower->AsDic()->Get<std::string>("ID"), tower->AsDic()->Get<int>("Level")});
    const CardModel* card = game.FindUnitByNameId(profile.Towers.back().Type);
    check(card, profile.Towers.back().Level);
    Demand(isTower(card), Refusal::kMalformed, "Only towers defend a castle.");
  }
  Demand(profile.Deck.size() <= Cards::kDeckSize && profile.Towers.size() <= Cards::kTowerCount,
         Refusal::kMalformed, "This deck is too large.");

  Player& player = realm.Edit(caller);
  player.Name = GetText(arguments, "name", kLongestName);
  player.Profile = std::move(profile);
  return nullptr;
}

Node FinishTraining(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const int battles = realm.Tables.Game.GetLeagues().GetTrainingLeagueModel()->GetTrainingBattlesAmount();
  const int battle = arguments.Get<int>("battle_id");
  const bool isWon = GetFlags(arguments, "flags_won") > GetFlags(arguments, "flags_lost");
  if (!isWon || battle <= caller.TrainingWins || battle > battles) return nullptr;

  Player& player = realm.Edit(caller);
  player.TrainingWins = battle;
  if (battle == battles) {
    Ladder::Place(realm.Tables, player, Ladder::Move(realm.Tables, player.Standing, 0));
    Chests::WinLastTrainingChest(realm, player);
  }
  return nullptr;
}

void CloseOfflineBattle(Player& player) {
  player.OfflineBattle.clear();
  player.HasOfflineBattleBegun = false;
  player.OfflineBattleLeftAt = 0;
}

void LoseOfflineBattle(Realm& realm, Player& player) {
  player.LostBattle = player.OfflineBattle;
  CloseOfflineBattle(player);
  Book(realm, player, {.FlagsLost = kMostFlags, .SpentExtraMana = GetExtraMana(realm, player) > 0});
  Inbox::SendLostBattle(realm, player);
}

Node StartOffline(Realm& realm, const Player& caller, const AttrDic&) {
  Player& player = realm.Edit(caller);
  if (player.HasOfflineBattleBegun) LoseOfflineBattle(realm, player);
  // The id seeds the battle.
  player.OfflineBattle = realm.DrawName("battle-" + std::to_string(realm.Dice.Between(100'000, 999'999)));

  const LeagueRow& row = realm.Tables.GetLeagueRow(player.Standing.League);
  const Standing won = Ladder::Move(realm.Tables, player.Standing, row.Win);
  const Standing lost = Ladder::Move(realm.Tables, player.Standing, row.Lose);
  const Statistics& statistics = player.Statistics;
  Dic answer = MakeUpOpponent(realm, player);
  SetAll(*answer, {{"battle_id", player.OfflineBattle},
                   {"league", player.Standing.League},
                   {"expected_trophies",
                    MakeDic({{"win", row.Win}, {"lose", lost.Trophies - player.Standing.Trophies}})},
                   {"expected_league", MakeDic({{"win", won.League}, {"lose", lost.League}})},
                   {"expected_rank_win", won.Step},
                   {"expected_rank_reward_win", Cards::Describe(PromiseStepRewards(realm, player, won))},
                   {"win_ratio", statistics.Battles == 0 ? 0.5 : 1.0 * statistics.Wins / statistics.Battles},
                   {"mana_rate", row.ManaRate}});
  if (const Player* opponent = FindDouble(realm, player)) {
    player.LastDouble = opponent->Id;
    SetAll(*answer, {{"user_id", opponent->Id}, {"name", opponent->Name}});
    if (const Alliance* alliance = realm.FindAlliance(*opponent))
      SetAll(*answer, {{"alliance_icon", alliance->Avatar}, {"alliance_name", alliance->Name}});
  }
  return answer;
}

Node FinishOffline(Realm& realm, const Player& caller, const AttrDic& arguments) {
  // A battle that is reported again, after a restart in its last seconds, is no reason for another restart.
  if (caller.OfflineBattle.empty() || caller.OfflineBattle != arguments.Get<std::string>("battle_id"))
    return nullptr;
  Player& player = realm.Edit(caller);
  CloseOfflineBattle(player);
  const Booking booking = Book(realm, player,
                               {GetFlags(arguments, "flags_won"), GetFlags(arguments, "flags_lost"),
                                arguments.Get<bool>("consumed_extra_mana")});
  return booking.Chest ? MakeDic({{"chest", Chests::Describe(*booking.Chest)}}) : nullptr;
}

Node StartTrainingCamp(Realm& realm, const Player& caller, const AttrDic&) {
  Dic answer = MakeUpOpponent(realm, caller);
  SetAll(*answer, {{"match_id", realm.DrawName("camp")}, {"name", "TRAINING_CAMP_OPPONENT_KEY"}});
  return answer;
}

}  // namespace

void AddRoutes(Routes& routes) {
  // The start of the tutorial or of its battles and the end of one in the training camp change nothing.
  routes.Commands.insert({{"sync_battle_player", SyncProfile},
                          {"tutorial.finish_match", FinishTraining},
                          {"start_offline_match", StartOffline},
                          {"finish_offline_match", FinishOffline},
                          {"start_training_camp_match", StartTrainingCamp}});
}

void HearEvents(Realm& realm, const Player& player, const AttrList& events) {
  if (player.OfflineBattle.empty()) return;
  for (const Node& event : events.GetElements()) {
    if (!event || !event->IsDic()) continue;
    const Dic data = GetDic(*event->AsDic(), "data");
    if (GetDic(*data, "step")->Get<int>("id") == kSeesBoard &&
        GetDic(*data, "battle")->Get<std::string>("unique_id") == player.OfflineBattle)
      realm.Edit(player).HasOfflineBattleBegun = true;
  }
}

void Confirm(Realm& realm, const Player& player, const AttrList& commandIds) {
  if (player.LostBattle.empty()) return;
  const auto ids = commandIds.ToList<std::string>();
  if (std::ranges::count(ids, player.LostBattle) > 0) realm.Edit(player).LostBattle.clear();
}

void SettleLeftBattle(Realm& realm, const Player& player) {
  if (player.OfflineBattleLeftAt > 0 && realm.GetNow() >= player.OfflineBattleLeftAt + kPatience)
    LoseOfflineBattle(realm, realm.Edit(player));
}

void NoteReturn(Realm& realm, const Player& player) {
  if (player.HasOfflineBattleBegun && player.OfflineBattleLeftAt == 0)
    realm.Edit(player).OfflineBattleLeftAt = realm.GetNow();
  SettleLeftBattle(realm, player);
}

Dic DescribeLostBattle(const Realm& realm, const Player& player) {
  if (player.LostBattle.empty()) return nullptr;
  return MakeDic({{"cid", player.LostBattle},
                  {"cmd", "offline_match.lost"},
                  {"ts", realm.GetNow()},
                  {"args", MakeDic({{"trophies", player.Standing.Trophies},
                                    {"league", player.Standing.League},
                                    {"extra_mana", player.Giving.ExtraMana}})}});
}

int GetExtraMana(const Realm& realm, const Player& player) {
  const int whole = Donations::GetRequestSize(realm, player, 0);
  if (player.Giving.ExtraMana < whole) return 0;
  return player.AllianceId != 0 ? whole : player.Giving.ExtraMana;
}

Dic DescribeFighter(const Realm& realm, const Player& player) {
  const auto describeCard = [](const CardLevel& card) {
    return MakeDic({{"id", card.Card}, {"level", card.Level}});
  };
  const auto describeTower = [](const TowerLevel& tower) {
    return MakeDic({{"id", tower.Type}, {"level", tower.Level}});
  };
  const Alliance* alliance = realm.FindAlliance(player);
  return MakeDic({{"id", player.Id},
                  {"name", player.Name},
                  {"castle_level", player.Profile.Level},
                  {"deck", MakeDic({{"cards", MakeList(player.Profile.Deck, describeCard)}})},
                  {"towers", MakeList(player.Profile.Towers, describeTower)},
                  {"league", player.Standing.League},
                  {"trophies", player.Standing.Trophies},
                  {"extra_mana", GetExtraMana(realm, player)},
                  {"alliance_icon", alliance ? alliance->Avatar : -1},
                  {"alliance_name", alliance ? alliance->Name : ""}});
}

Booking Book(Realm& realm, Player& player, const Outcome& outcome) {
  const bool isWon = outcome.FlagsWon > outcome.FlagsLost;
  const LeagueRow& row = realm.Tables.GetLeagueRow(player.Standing.League);
  const int trophies = isWon ? row.Win : outcome.FlagsWon < outcome.FlagsLost ? row.Lose : 0;
  const Standing after = Ladder::Move(realm.Tables, player.Standing, trophies);
  Booking booking{.Trophies = after.Trophies - player.Standing.Trophies,
                  .StepRewards = PromiseStepRewards(realm, player, after)};
  if (after.Step != player.Standing.Step) player.Treasury.PromisedForStep = player.Treasury.WonForStep = {};
  Ladder::Place(realm.Tables, player, after);
  Chests::AddDragonPoints(realm, player, outcome.FlagsWon);
  if (outcome.SpentExtraMana) player.Giving.ExtraMana = 0;

  Statistics& statistics = player.Statistics;
  ++statistics.Battles;
  if (!isWon) return booking;

  ++statistics.Wins;
  if (outcome.FlagsWon == kMostFlags) ++statistics.ThreeFlagWins;
  if (const SlotChest* chest = Chests::Win(realm, player)) booking.Chest = *chest;
  AllianceGoals::AddVictory(realm, player, outcome.FlagsWon, booking.Trophies);
  const std::int64_t today = realm.GetNow() / kDay;
  if (std::exchange(statistics.LastDayWithWin, today) != today)
    Gifts::Share(realm, player, "first_win_of_day");
  return booking;
}

}  // namespace Server::Battles
