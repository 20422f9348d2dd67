#include "framework/backend/login/GenericData.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/matchmaking/WampMatchmakingClient.h"
#include "framework/realtime/websocket/WebSocketClient.h"
#include "framework/sync/StandardCommands.h"
#include "game/commands/BattleCommands.h"
#include "game/commands/ChestCommands.h"
#include "game/commands/PlayerCommands.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/saved/UserDataAttrConverter.h"
#include "tests/server/ClientFixture.h"

/// The backend as the client's own classes meet it.
namespace Server::Testing {
namespace {

using namespace KT::Commands;
TEST_F(Client, ANewPlayerHasAHomeAndGetsBackWhatWasSaved) {
  Enter(Progress::New);
  EXPECT_EQ(Home().GetGold(), 300);
  EXPECT_EQ(Player->GetTowerDefensesDictionary().GetCount(), 3);
  EXPECT_EQ(Player->GetChests().GetMysteryChest()->GetSecondsUntilUnlockChest(), 0);
  EXPECT_EQ(Player->GetChests().GetDragonChest()->GetRemainingDragonPoints(), 9);
  EXPECT_TRUE(Player->GetShopDataModel().FindOfferByShopId(401) &&
              Player->GetShopDataModel().FindOfferByShopId(404));

  using KT::Model::Persistence::AttrConverters::UserDataAttrConverter::ToAttr;
  Player->SetDeckFilter(2);
  const Dic saved = ToAttr(*Player);
  Send(SyncCommand(saved));
  // These lists are for the backend.
  saved->Remove("ReceivedGifts");
  saved->Remove("SeenDuels");
  saved->Remove("PaidBills");
  EXPECT_EQ(Inbox.GetMessages().size(), 1u) << "the welcome came with the answer";
  Enter();
  EXPECT_EQ(ToJson(*GameData->Get("user")), ToJson(*saved));
}

TEST_F(Client, AVeteranHasAllThatIsPromised) {
  Enter(Progress::Veteran);
  EXPECT_TRUE(Player->IsMainTutorialCompleted());
  EXPECT_EQ(Player->GetLevel(), 4);
  EXPECT_GT(Player->GetDragonDictionary().GetCount(), 15);
  const auto chests = Player->GetChests().GetTreasureChests();
  ASSERT_EQ(chests.size(), 3u);
  EXPECT_TRUE(chests[0]->GetSecondsUntilUnlockChest() == 0 && chests[1]->IsLocked() && chests[2]->IsLocked());
  EXPECT_EQ(Text(GameData, "league"), "league_03");
  EXPECT_EQ(Text(GameData, "alliance/name"), "Robin's Flock");
}

TEST_F(Client, EveryCommandIsAnsweredWithWhatItsSenderReads) {
  Enter(Progress::Veteran);
  const std::string battle = Text(Send(GetOfflineOpponentCommand(kUserId, false, "connect")), "battle_id");
  const std::pair<Command, const char*> cases[] = {
      {SetFinishBattleCommand(kUserId, battle, 3, 90, false, "normal", 0, "connect"), "chest/name_id"},
      {GetTrainingCampOpponentCommand(kUserId, false), "towers/2/ID"},
      {UnlockTreasureChestCommand(2), "ready_ts"},
      {OpenTreasureChestCommand(2, true), "rewards/cards"},
      {OpenShopChestCommand("defenses_treasure_chest", "shop"), "rewards/cards"},
      {OpenMissionsChestCommand("chest_gold", "starter_mission"), "rewards/cards"},
      {OpenMilestoneChestCommand("chest_silver", "alliance_tournament_milestone", "2"), "rewards/cards"},
      {OpenSpecialChestCommand(OpenSpecialChestCommand::ChestType::Mystery), "rewards/cards"},
      {OpenLeagueRankingChestCommand(), "chest_id"},
      {Command("card_shop.open"), "cards/5/cost/amount/0"},
      {SyncBattlePlayerCommand("Robin", {{1101, 2}}, {{"Archer", 1}}, 3, 8, -1, 4), ""},
      {StartMaintutorial(), ""},
      {GetTrainingOpponentCommand(1), ""},
      {FinishTrainingBattleCommand(1, 60, 3, 0), ""},
      {UnlockTutorialChestCommand(1, 1), ""},
      {OpenTrainingChestCommand(1), ""},
      {FinishTrainingCampMatchCommand("camp", 0, 0, 0, true), ""},
      {ForceSeasonEndCommand("1", kUserId), ""},
      {EventCommand("opened", MakeDic()), ""},
      {PushEnabledCommand("token", true), ""},
      {PurchaseCommand("order", "google_play"), ""},
  };
  for (const auto& [command, member] : cases)
    EXPECT_FALSE(Attr::IsNullOrEmpty(Find(Send(command), member))) << command.GetName();
}

TEST_F(Client, TheSessionIsJoinedWhereTheLoginSaysAndFindsAMatch) {
  Enter(Progress::Veteran);
  Quarrow::WebSockets::WebSocketClient socket(Login.GetData()->Social->WebSocketUrls, {"wamp.2.json"},
                                              &Runner);
  Quarrow::Connection::ConnectionManager connection(socket);
  connection.SetLoginData(&Login);
  connection.SetScheduler(&Runner);
  Dic match;
  connection.OnNotificationReceived.Add({this, [&](int type, const std::string&, const Dic& content) {
                                           if (type == 502) match = content;
                                         }});

  Server.Prepare({2, "token-2", Progress::Trained, "Opponent"});
  Caller opponent(
      Engine::Uri(Server.GetUrl()).GetPort(), [this] { Server.Poll(); }, 2);
  opponent.Greet();
  opponent.Call("matchmaking.match.start");
  Quarrow::Matchmaking::WampMatchmakingClient matchmaking(Login, connection, "connect");
  matchmaking.Start();
  Await([&] { return match != nullptr; });
  EXPECT_EQ(Text(match, "game_info/name"), "Opponent");
  EXPECT_EQ(At<std::int64_t>(opponent.Take(502), "game_info/id"), static_cast<std::int64_t>(kUserId));

  std::optional<Error> refusal;
  connection.Call("alliance.create", nullptr, MakeDic({{"name", "Second"}}),
                  {this, [&](const Error& error, const List&, const Dic&) { refusal = error; }});
  Await([&] { return refusal.has_value(); });
  EXPECT_EQ(refusal->Code, 409);
}

}  // namespace
}  // namespace Server::Testing
