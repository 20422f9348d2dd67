#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/DragonCardModel.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/season/SeasonModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "server/matches/Duels.h"
#include "server/rules/Chests.h"
#include "server/rules/Outdated.h"
#include "server/social/AllianceGoals.h"
#include "server/tables/Cards.h"
#include "server/tables/Ladder.h"
#include "server/world/Prepared.h"
#include "tests/server/BackendTest.h"

namespace Server::Testing {
namespace {

using Rules = BackendTest;

Realm MakeRealm() {
  return Realm(
      Engine::Folders::Get().Assets / "practice", {}, [] { return Quarrow::Utils::DateTime(); }, 1);
}

TEST(Ladder, PromotesAtOneThresholdAndDemotesAtALowerOne) {
  const Realm realm = MakeRealm();
  const struct {
    Standing Before;
    int Trophies;
    Standing After;
  } cases[] = {
      {{5, "league_01", 1}, -10, {0, "league_01", 1}},
      {{120, "league_01", 1}, 30, {150, "league_01", 2}},
      {{150, "league_01", 2}, -10, {140, "league_01", 2}},
      {{270, "league_01", 3}, 30, {300, "league_02", 3}},
      {{275, "league_02", 3}, -15, {260, "league_02", 3}},
      {{270, "league_02", 3}, -15, {255, "league_01", 3}},
      {{0, "", 0}, 6000, {6000, "league_legendary", 30}},
  };
  for (const auto& [before, trophies, after] : cases) {
    const Standing moved = Ladder::Move(realm.Tables, before, trophies);
    EXPECT_EQ(std::tie(moved.Trophies, moved.League, moved.Step),
              std::tie(after.Trophies, after.League, after.Step));
  }
}

TEST(NewTables, TakeNoChestLeagueOrAllianceFromAPlayerWhoseOldOnesTheyLack) {
  Realm realm = MakeRealm();
  realm.Transact([&] {
    AddPrepared(realm, {.UserId = 1, .SecurityToken = "t", .Stage = Progress::Veteran});
    Player& player = realm.Edit(realm.GetPlayer(1));
    Alliance& alliance = realm.Edit(*realm.FindAlliance(player));
    const std::string league = std::exchange(player.Standing.League, "gone");
    player.Statistics.HighestLeague = "gone";
    for (SlotChest& chest : player.Treasury.Slots) chest.League = "gone";
    player.Treasury.Slots[0].NameId = "gone";
    player.Treasury.Opened = {{.Chest = {.ChestId = "c", .NameId = "gone"}}};
    player.Profile.Deck[0].Card = 7;
    player.Profile.Deck[1].Level = 99;
    alliance.Requests.push_back({.RequestId = "r", .Player = 1, .Card = 7});

    Outdated::Settle(realm);
    EXPECT_EQ(std::tie(player.Standing.League, player.Statistics.HighestLeague), std::tie(league, league));
    EXPECT_EQ(player.Treasury.Slots.size(), 3u);
    for (const SlotChest& chest : player.Treasury.Slots)
      EXPECT_FALSE(Chests::Roll(realm, player, chest.NameId, chest.League).IsEmpty());
    Chests::PutBackUnconfirmed(realm, player);
    ASSERT_EQ(player.Profile.Deck.size(), 7u);
    EXPECT_EQ(player.Profile.Deck[0].Level,
              realm.Tables.Game.FindUnitById(player.Profile.Deck[0].Card)->GetMaxLevel());
    EXPECT_FALSE(FindBy(alliance.Requests, &Request::RequestId, "r"));
  });
}

TEST(Duels, ThatEndWithTheBackendWereBrokenOff) {
  Realm realm = MakeRealm();
  realm.Transact([&] {
    AddPrepared(realm, {.UserId = 1, .SecurityToken = "t"});
    Duels::Begin(realm, 1, "duel");
    const auto getPushes = [&] {
      const Dic pushes = MakeDic();
      Duels::AddPushes(realm, realm.GetPlayer(1), *pushes);
      return pushes;
    };
    EXPECT_EQ(getPushes()->GetCount(), 0);
    Duels::BreakOff(realm);
    EXPECT_EQ(Find(getPushes(), "duel/args")->AsDic()->GetKeys(), std::vector<std::string>{"match_id"});
  });
}

TEST(Milestones, ReachedToTheTrophyArePaidOnce) {
  Realm realm = MakeRealm();
  realm.Transact([&] {
    AddPrepared(realm, {.UserId = 1, .SecurityToken = "t", .Stage = Progress::Veteran});
    const Player& player = realm.GetPlayer(1);
    const int next = realm.Tables.Game.GetSeasons().Milestones[0].Trophies;
    realm.Edit(*realm.FindAlliance(player)).SeasonTrophies = 0;
    const std::size_t gifts = player.Gifts.size();
    AllianceGoals::AddTrophies(realm, player, next);
    AllianceGoals::AddTrophies(realm, player, 1);
    EXPECT_EQ(player.Gifts.size(), gifts + 1);
  });
}

TEST(Milestones, DontPileUpForWhoStaysAway) {
  Realm realm = MakeRealm();
  realm.Transact([&] {
    AddPrepared(realm, {.UserId = 1, .SecurityToken = "t", .Stage = Progress::Veteran});
    AddPrepared(realm, {.UserId = 2, .SecurityToken = "t", .Stage = Progress::Mate});
    const Player &player = realm.GetPlayer(1), &away = realm.GetPlayer(2);
    Alliance& alliance = realm.Edit(*realm.FindAlliance(away));
    FindBy(alliance.Members, &Member::Player, away.Id)->SeasonTrophies = 0;
    const auto& milestones = realm.Tables.Game.GetSeasons().Milestones;
    for (int season = 0; season < 10; season++) {
      alliance.SeasonTrophies = 0;
      AllianceGoals::AddTrophies(realm, player, milestones.back().Trophies);
    }
    EXPECT_EQ(std::ranges::count(away.Gifts, false, &Gift::Decays), 50);
    EXPECT_GE(player.Gifts.size(), 10 * milestones.size()) << "who plays gets them all";
  });
}

TEST(Computer, PlaysAllDecksOfItsIslandAndBuildsEachTower) {
  Realm realm = MakeRealm();
  const GameData& game = realm.Tables.Game;
  std::set<std::string> towers;
  for (const LeagueModel& league : game.GetLeagues().GetLeaguesDataList()) {
    std::set<std::vector<int>> decks;
    for (int battle = 0; battle < 300; ++battle) {
      const BattleProfile profile = Cards::MakeUpProfile(realm.Tables, realm.Dice, league);
      std::vector<int> deck;
      for (const CardLevel& card : profile.Deck) deck.push_back(card.Card);
      decks.insert(std::move(deck));
      for (const TowerLevel& tower : profile.Towers) towers.insert(tower.Type);
    }
    const auto isHere = [&](const auto& deck) { return deck.SceneName == league.BattleSceneBundle; };
    EXPECT_EQ(std::ssize(decks), std::ranges::count_if(game.GetZIZCombat().ZIZDecks, isHere))
        << league.LeagueID;
  }
  EXPECT_EQ(std::ssize(towers), game.GetBattleTowers().GetCount());
}

TEST(Computer, HasRareCardsThatAreAsStrongAsCommonOnes) {
  using KT::Model::Game::Dragons::DragonModelUtils::GetTournamentCardLevel;
  const Realm realm = MakeRealm();
  const GameData& game = realm.Tables.Game;
  // In tournaments they are, too.
  const int common = GetTournamentCardLevel(game, Cards::Rarity::Common);
  for (const CardModel* card : Cards::Find(realm.Tables, {.League = 8}))
    EXPECT_EQ(Cards::GetEqualLevel(realm.Tables, *card, common), GetTournamentCardLevel(game, card->Rarity))
        << card->Type;
}

TEST(Chests, HoldWhatTheClientShowsOnThemInEveryLeague) {
  Realm realm = MakeRealm();
  const GameData& game = realm.Tables.Game;
  for (const auto& chest : game.GetChests()) {
    if (chest.NameId == "alliance_chest") continue;
    for (const LeagueModel& league : game.GetLeagues().GetLeaguesDataList()) {
      SCOPED_TRACE(chest.NameId + " in " + league.LeagueID);
      const Rewards rewards = Chests::Roll(realm, {}, chest.NameId, league.LeagueID);
      const std::string step = chest.ProgressionInfo.Find("1") ? "1" : league.LeagueID;
      std::vector<int> byRarity(4);
      std::set<int> cards;
      for (const auto& [id, amount] : rewards.Cards) {
        const CardModel& card = *game.FindUnitById(id);
        byRarity[static_cast<std::size_t>(card.Rarity) - 1] += amount;
        EXPECT_TRUE(amount > 0 && cards.insert(id).second && card.ShowUnit);
        EXPECT_TRUE(card.LeagueIndex <= league.LeagueIndex || chest.LegendaryCardsAmount(step) > 0);
      }
      EXPECT_THAT(byRarity,
                  testing::ElementsAre(chest.CommonCardsAmount(step), chest.RareCardsAmount(step),
                                       chest.EpicCardsAmount(step), chest.LegendaryCardsAmount(step)));
      EXPECT_TRUE(rewards.Gold >= chest.MinGold(step) && rewards.Gold <= chest.MaxGold(step));
    }
  }
}

TEST(Chests, OfTheShopHoldEveryCardBetweenThem) {
  Realm realm = MakeRealm();
  const std::string league = "league_legendary";
  const int tier = realm.Tables.Game.GetAllianceGameData().GetMaxTier();
  const auto findMissing = [&](const Cards::Reach& reach, const std::vector<std::string>& chests) {
    std::set<std::string> missing;
    for (const CardModel* card : Cards::Find(realm.Tables, reach)) missing.insert(card->Type);
    for (const std::string& chest : chests) {
      for (int i = 0; i < 300; ++i) {
        for (const auto& [id, amount] : Chests::Roll(realm, {.AllianceTier = tier}, chest, league).Cards)
          missing.erase(realm.Tables.Game.FindUnitById(id)->Type);
      }
    }
    return missing;
  };
  EXPECT_THAT(findMissing({.League = realm.Tables.GetLeague(league).LeagueIndex},
                          {"league_chest", "legendary_treasure_chest"}),
              testing::IsEmpty());
  // Whoever wants more of a tower is shown this one.
  EXPECT_THAT(findMissing({.Tier = tier, .Dragons = false, .Spells = false, .Towers = true},
                          {"defenses_treasure_chest"}),
              testing::IsEmpty());
}

TEST_F(Rules, OpenedChestsThatNobodyConfirmsDontPileUp) {
  Caller& player = Add(Progress::Trained);
  for (int chest = 0; chest < 30; ++chest) {
    Fight(player, 3, 0);
    player.Post("packet", R"({"pid": 1, "commands": [{"cid": ")" + std::to_string(chest) +
                              R"(", "cmd": "open_treasure_chest", "args": {"slot": 1, "speed_up": true}}]})");
  }
  EXPECT_THAT(Refusals, testing::SizeIs(10)) << "each of them makes every command dearer";
}

TEST_F(Rules, TheLastTrainingChestIsListedFromItsVictoryUntilItIsOpened) {
  Caller& player = Add(Progress::New);
  player.Command("tutorial.finish_match", "{'battle_id': 2, 'flags_won': 3}");
  player.Command("tutorial.finish_match", "{'battle_id': 3, 'flags_won': 0, 'flags_lost': 3}");
  EXPECT_EQ(Count(player.LogIn(), "chests/treasure"), 0);

  player.Command("tutorial.finish_match", "{'battle_id': 3, 'flags_won': 3}");
  const Dic data = player.LogIn();
  EXPECT_EQ(At(data, "chests/treasure/0/chest_id"), 3);
  EXPECT_EQ(Text(data, "chests/treasure/0/obtained_league"), "training");
  EXPECT_EQ(At(data, "league_step"), 1);

  player.Command("tutorial.open_chest", "{'battle_id': 3}");
  player.Command("tutorial.finish_match", "{'battle_id': 3, 'flags_won': 3}");
  EXPECT_EQ(Count(player.LogIn(), "chests/treasure"), 0);
}

TEST_F(Rules, ABattleAgainstTheComputerIsBookedAsItWasForetoldAndOnce) {
  Caller& player = Add(Progress::Trained);
  for (int slot = 1; slot <= 4; ++slot) EXPECT_EQ(At(Fight(player, 2, 1), "chest/slot"), slot);

  const Dic start = player.Command("start_offline_match");
  EXPECT_EQ(Count(start, "dragons"), 8);
  EXPECT_EQ(Count(start, "towers"), 3);
  EXPECT_EQ(At(start, "expected_trophies/lose"), -10);
  EXPECT_EQ(At(start, "expected_rank_win"), 2);
  EXPECT_GT(At(start, "expected_rank_reward_win/gold"), 0);

  const std::string report = "{'flags_won': 99, 'battle_id': '" + Text(start, "battle_id") + "'}";
  EXPECT_FALSE(player.Command("finish_offline_match", report)->ContainsKey("chest")) << "the slots are full";
  player.Command("finish_offline_match", report);
  Fight(player, 1, 1);
  const Dic data = player.LogIn();
  EXPECT_EQ(At(data, "trophies"), 150);
  EXPECT_EQ(At(data, "league_step"), 2);
  EXPECT_EQ(At(data, "chests/dragon/amount"), At(data, "chests/dragon/required_amount"));
  EXPECT_EQ(Count(player.Command("open_league_ranking_chest"), "rewards"), 0)
      << "the client has handed them out";
  EXPECT_EQ(At(player.Command("start_offline_match"), "expected_rank_reward_win/gold"), 0)
      << "the next victory stays on this step";
}

TEST_F(Rules, TheComputerNeverPlaysAMate) {
  Caller& player = Add(Progress::Loner);
  const Node frogs = Find(player.Call("alliance.search", "{'filter_name': 'FROGS'}"), "result/search/0");
  const auto findMates = [&player, own = Text(frogs, "name")] {
    int found = 0;
    for (int battle = 0; battle < 30; ++battle)
      found += Text(player.Command("start_offline_match"), "alliance_name") == own ? 1 : 0;
    return found;
  };
  EXPECT_GT(findMates(), 0);
  player.Call("alliance.join", "{'alliance_id': '" + Text(frogs, "id") + "'}");
  EXPECT_EQ(findMates(), 0);
}

TEST_F(Rules, TheComputerNeverHasTheSameNameTwiceRunning) {
  Caller& player = Add(Progress::Trained);
  std::string last;
  for (int battle = 0; battle < 30; ++battle) {
    const std::string name = Text(player.Command("start_offline_match"), "name");
    EXPECT_NE(name, last);
    last = name;
  }
}

TEST_F(Rules, ABattleWhoseResultNeverComesCountsAsLost) {
  Caller& player = Add(Progress::Veteran);
  const auto getTrophies = [&player] { return At(player.LogIn(), "trophies"); };
  const auto showBoard = [&player](const std::string& battle) {
    const std::string events =
        "[null, 5, {'data': []}, {'data': {'step': {'id': 1e99}, 'battle': 7}}, "
        "{'data': {'step': {'id': 1155}, 'battle': {'unique_id': '" +
        battle + "'}}}]";
    EXPECT_EQ(player.Post("track", ToJson(*Caller::Parse("{'events': " + events + "}"))).Status, 200);
  };
  const auto begin = [&] {
    const std::string battle = Text(player.Command("start_offline_match"), "battle_id");
    showBoard(battle);
    return battle;
  };
  const int before = getTrophies();
  const int lost = before + At(player.Command("start_offline_match"), "expected_trophies/lose");
  ASSERT_LT(lost, before);
  Wait(kHour);
  EXPECT_EQ(getTrophies(), before) << "it never began";

  begin();
  Wait(kHour);
  EXPECT_EQ(getTrophies(), before) << "the result may still come";
  Wait(60);
  EXPECT_EQ(getTrophies(), lost);
  begin();
  begin();
  EXPECT_LT(getTrophies(), lost);

  const std::string battle = begin();
  const int left = getTrophies();
  player.Command("finish_offline_match", "{'flags_won': 3, 'battle_id': '" + battle + "'}");
  showBoard(battle);
  const int won = getTrophies();
  EXPECT_GT(won, left) << "the result came in time";
  Wait(60);
  EXPECT_EQ(getTrophies(), won) << "analytics may come twice";
}

TEST_F(Rules, ASlotChestOpensAfterItsTimeOrForGems) {
  Caller& player = Add(Progress::Veteran);
  EXPECT_EQ(ErrorOf(player.Command("open_treasure_chest", "{'slot': 2}")), 409);
  const Dic unlocked = player.Command("unlock_treasure_chest", "{'slot': 2}");
  const Seconds wait = At(unlocked, "open_time");
  ASSERT_GT(wait, 100);
  EXPECT_EQ(At(unlocked, "ready_ts"), GetNow() + wait);
  EXPECT_EQ(ErrorOf(player.Command("unlock_treasure_chest", "{'slot': 3}")), 409);
  EXPECT_EQ(ErrorOf(player.Command("open_treasure_chest", "{'slot': 3, 'speed_up': true}")), 0);
  Wait(wait - 60);
  EXPECT_EQ(ErrorOf(player.Command("open_treasure_chest", "{'slot': 2}")), 409);
  Wait(60);
  EXPECT_EQ(ErrorOf(player.Command("open_treasure_chest", "{'slot': 2}")), 0);
  EXPECT_EQ(ErrorOf(player.Command("open_treasure_chest", "{'slot': 2}")), 404);
  EXPECT_EQ(Count(player.Query("treasure_chests_position"), ""), 1);

  Caller& late = Add(Progress::Veteran);
  late.DoneAt = GetNow() - 100;
  EXPECT_EQ(At(late.Command("unlock_treasure_chest", "{'slot': 2}"), "ready_ts"), GetNow() + wait - 100)
      << "the client has counted since then";
}

TEST_F(Rules, AChestIsThereAgainAtTheLoginUntilTheClientConfirmsItsContents) {
  Caller& player = Add(Progress::Veteran);
  for (const char* slot : {"{'slot': 1}", "{'slot': 2, 'speed_up': true}"})
    EXPECT_EQ(ErrorOf(player.Command("open_treasure_chest", slot)), 0);
  const Dic game = player.LogIn();
  EXPECT_EQ(Count(game, "chests/treasure"), 2) << "only the first was confirmed, by the second's packet";
  EXPECT_EQ(At(game, "chests/treasure/1/slot"), 2);
  EXPECT_EQ(At(game, "chests/treasure/1/ready_ts"), -1);

  const int ready = At(game, "chests/mystery/ready_ts");
  player.Command("open_chest", "{'chest_type': 'mystery_chest'}");
  EXPECT_EQ(At(player.LogIn(), "chests/mystery/ready_ts"), ready);
  player.Command("open_chest", "{'chest_type': 'mystery_chest'}");
  player.Command("card_shop.open");
  EXPECT_GT(At(player.LogIn(), "chests/mystery/ready_ts"), GetNow());

  for (int i = 0; i < 3; ++i) Fight(player, 3, 0);
  EXPECT_EQ(ErrorOf(player.Command("open_chest", "{'chest_type': 'dragon_chest'}")), 0);
  const Dic later = player.LogIn();
  EXPECT_EQ(At(later, "chests/dragon/amount"), At(later, "chests/dragon/required_amount"));
}

TEST_F(Rules, FreeChestsComeBackAndTwoOfThemGather) {
  Caller& player = Add(Progress::Trained);
  const auto openAll = [&](const std::string& type) {
    int opened = 0;
    while (opened < 9 && ErrorOf(player.Command("open_chest", "{'chest_type': '" + type + "'}")) == 0)
      ++opened;
    return opened;
  };
  EXPECT_EQ(openAll("mystery_chest"), 1);
  Wait(3 * kHour - 3);
  EXPECT_EQ(openAll("mystery_chest"), 1) << "also for a clock that is a little ahead";
  Wait(20 * kHour);
  EXPECT_EQ(openAll("mystery_chest"), 2);

  EXPECT_EQ(openAll("dragon_chest"), 0);
  for (int i = 0; i < 4; ++i) Fight(player, 3, 0);
  EXPECT_EQ(openAll("dragon_chest"), 1);
  Fight(player, 3, 0);
  EXPECT_EQ(At(player.LogIn(), "chests/dragon/amount"), 0) << "it rests";
}

TEST_F(Rules, ABattleProfileHoldsWhatAClientCanMakeOnly) {
  Caller& player = Add(Progress::Trained);
  const auto send = [&](const std::string& profile) {
    return ErrorOf(player.Command("sync_battle_player", "{'name': 'Robin', " + profile + "}"));
  };
  EXPECT_EQ(send("'user_level': 3, 'dragons': {'1101': 1}, 'towers': [{'ID': 'Archer', 'Level': 1}]"), 0);
  EXPECT_EQ(send("'user_level': 13, 'dragons': {'1101': 13}"), 0) << "the last levels";
  for (const char* profile :
       {"'user_level': 2147483647", "'user_level': 3, 'towers': [{'ID': 'fire_01', 'Level': 1}]",
        "'user_level': 3, 'dragons': {'3001': 1}", "'user_level': 3, 'dragons': {'1101': 1, '01101': 1}",
        "'user_level': 3, 'dragons': {'1101': 99}"})
    EXPECT_EQ(send(profile), 400) << profile;
}

TEST_F(Rules, TheShopStaysTheSameForItsTimeAndRemembersWhatWasBought) {
  Caller& player = Add(Progress::Trained);
  const Dic shop = player.Command("card_shop.open");
  EXPECT_EQ(Count(shop, "cards"), 6);
  EXPECT_EQ(*player.Command("card_shop.open"), *shop);

  const Dic offers = player.Command("offers.get");
  ASSERT_EQ(Count(offers, "offers"), 2);
  for (const char* offer : {"offers/0/id", "offers/1/id"})
    player.Command("offers.purchase", "{'offer_id': '" + Text(offers, offer) + "'}");
  EXPECT_TRUE(At<bool>(player.Command("offers.get"), "offers/0/purchased"));

  Wait(At(shop, "expiration_ts") - GetNow());
  EXPECT_NE(Text(player.Command("card_shop.open"), "shop_id"), Text(shop, "shop_id"));
  const Dic later = player.Command("offers.get");
  EXPECT_EQ(Count(later, "offers"), 1) << "the lasting one is bought for good";
  EXPECT_FALSE(At<bool>(later, "offers/0/purchased"));
}

TEST_F(Rules, AnOrderIsValidUntilItsGoodsAreDeliveredAndForOnePlayer) {
  Caller& player = Add(Progress::Trained);
  Caller& thief = Add(Progress::Trained);
  const auto check = [](Caller& payer, const char* product) {
    const Dic order =
        MakeDic({{"purchaseData", ToJson(*MakeDic({{"orderId", "7"}, {"productId", product}}))}});
    return payer.Post("purchase/google_play", "order_data_base64=" + Engine::EscapeUrl(ToJson(*order)))
        .Status;
  };
  EXPECT_EQ(check(player, "no_such_pack"), 480);
  EXPECT_EQ(check(player, "gems_pack_1"), 200);
  EXPECT_EQ(check(player, "gems_pack_1"), 264);
  EXPECT_EQ(check(thief, "gems_pack_1"), 480);
  player.Command("purchase", "{'receipt': '7'}");
  EXPECT_EQ(check(player, "gems_pack_1"), 265);
  EXPECT_EQ(check(thief, "gems_pack_1"), 265);
}

TEST_F(Rules, BoardsShowEverybodyAndASeasonEndsByTheClockAlone) {
  Caller& player = Add(Progress::Veteran);
  const Node board = player.Query("leaderboard");
  EXPECT_EQ(Text(board, "top/0/name"), "Tsukikage");
  EXPECT_EQ(Text(board, "top/" + std::to_string(At(board, "user/position") - 1) + "/name"), "Robin");
  EXPECT_EQ(Count(player.Query("leaderboard.local", "country_code=JP"), "top"), 4);
  const Node alliances = player.Query("alliance.leaderboard");
  EXPECT_EQ(Text(alliances, "own/name"), "Robin's Flock");
  EXPECT_EQ(At(alliances, "top/0/reward/gems"), 700);
  EXPECT_EQ(Text(player.Query("profile.info", "id=" + Text(board, "top/0/id")), "alliance/name"),
            "Keepers of the Nest");

  const int prize = At(player.Query("alliance.tournament"), "leaderboard/0/rewards/gems");
  const int letters = Count(player.Command("messages.get"), "msgs");
  player.Command("force_season_end");
  EXPECT_EQ(At(player.Query("leaderboard"), "end"), At(board, "end"));

  Wait(At(board, "end") - GetNow() + 30 * kDay);
  EXPECT_EQ(At(player.Query("leaderboard"), "end"), At(board, "end") + 3 * 14 * kDay)
      << "a season has its length, also when nobody was there at its end";
  EXPECT_EQ(At(player.Command("messages.get"),
               "msgs/" + std::to_string(letters) + "/params/Rewards/0/Resource/gems"),
            prize);
  EXPECT_GT(prize, 0);
  EXPECT_EQ(At(player.Query("alliance.tournament"), "leaderboard/0/contributions"), 0);
}

TEST_F(Rules, TheEndOfASeasonTakesTheTrophiesAboveItsLimit) {
  Caller& player = Add(Progress::Veteran);
  for (int trophies = 850; trophies <= 4200; trophies += 30) Fight(player, 1, 0);
  Wait(14 * kDay);
  EXPECT_EQ(At(player.Take(500), "resources/score"), 4200);
}

}  // namespace
}  // namespace Server::Testing
