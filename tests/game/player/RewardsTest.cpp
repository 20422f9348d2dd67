#include "framework/sync/IMessageCenter.h"
#include "game/events/ScreenEvents.h"
#include "game/model/GlobalsModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/player/progress/Reward.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using Quarrow::ServerMessaging::Message;
using testing::ElementsAre;
using Type = Resource::Type;

class PlayerRewards : public PracticePlayer {
 protected:
  void SetGlobal(const std::string& key, std::string json) {
    Common::Services::GlobalsModel::Table globals;
    globals.Add(key, Parse("[" + json + "]")->AsList()->Get(0));
    Config.GetGlobals().SetGlobalsData(std::move(globals));
  }

  Inbox::InboxItemCollection& Items = Home().GetInboxItems();
};

TEST_F(PlayerRewards, OnlyWhatIsAddedIsAnnounced) {
  const auto& notices = Record<Common::Events::NotificationEvent>();
  SetGlobal("Gift", R"({"gold": 100, "hammer": 3, "gems": 5, "xp": 2})");
  Player->ClaimRewards("Gift", "Fb_link", false);
  Player->ClaimRewards("Missing", "Fb_link", false);
  EXPECT_EQ(std::tuple(Home().GetGold(), Home().GetGems(), Home().GetHammer(), Player->GetExperience(),
                       notices.size()),
            std::tuple(400, 105, 0, 2, 3u));
}

TEST_F(PlayerRewards, EachItemOfTheInboxPaysItsOwnResourceAndTheOldestMakeRoom) {
  SetGlobal("MaxInboxRewards", "2");
  RewardModel reward;
  reward.RewardType = Game::Rewards::RewardType::Resource;
  reward.Resources =
      ResourceList({Resource(Type::HAMMER, 1), Resource(Type::GOLD, 40), Resource(Type::GEMS, 5)});
  Items.AddEntryToInbox(reward, {});
  Player->RecoverLostDragon("Quillers");

  ASSERT_EQ(Items.GetCount(), 2);
  EXPECT_EQ(std::pair(Items[0].Reward->GetQuantity(), Items[1].Reward->GetQuantity()), std::pair(40, 5));
  Items[0].IsRead = true;
  EXPECT_EQ(Items.GetUnreadMessagesCount(), 2);
}

TEST_F(PlayerRewards, ALinkLastsThroughItsLastSecond) {
  Items.AddFakeUrlInboxItems();
  Now += 60;
  EXPECT_EQ(Items.FilterExpiredItems().GetCount(), 1);
  Now++;
  EXPECT_EQ(Items.FilterExpiredItems().GetCount(), 0);
}

TEST_F(PlayerRewards, BadgesCountUnreadMessagesAndAllPersonalOnes) {
  struct Center : Quarrow::ServerMessaging::EmptyMessageCenter {
    std::vector<Message> GetMessages() const override { return Messages; }
    std::vector<Message> Messages;
  } center;
  const Provided<Quarrow::ServerMessaging::IMessageCenter> provided(&center);
  for (const auto& message : Parse(R"([{"id": "c", "params": {"CategoryId": "NEWS"}},
                                       {"id": "d", "params": {"CategoryId": "NEWS"}},
                                       {"id": "e", "params": {"CategoryId": "EVENTS"}}, {"id": "f"},
                                       {"id": "a", "params": {"CategoryId": "PERSONAL"}}])")
                                 ->AsList()
                                 ->GetElements()) {
    center.Messages.emplace_back(*message->AsDic());
  }
  Player->ReadServerMessages = {"a", "b", "c"};

  EXPECT_EQ(std::tuple(Player->GetNewsNewMessages(), Player->GetNewInboxMessagesCount(),
                       Player->GetInboxBadgeMessagesCount("NEWS"), Player->GetPersonalMessagesCount()),
            std::tuple(1, 2, 2, 1));
  Player->RemoveUnusedServerInboxIds();
  EXPECT_THAT(Player->ReadServerMessages, ElementsAre("c", "a"));
}

TEST_F(PlayerRewards, AChestCountsDownAtOnceAndThenByTheBackendsWord) {
  const auto chest =
      Engine::Make<Chests::ChestInstance>(Config.GetChests().FindByNameId("chest_wooden"), 2, "");
  Chests::ChestInstances& chests = Player->GetChests();
  chests.push_back(chest);
  chest->UnlockChest({this, [this](const auto&) { Heard.push_back("unlocked"); }});
  chest->UnlockChest();
  EXPECT_THAT(Queue.Describe(), ElementsAre(R"(unlock_treasure_chest {"slot":2})"));
  EXPECT_EQ(chest->GetSecondsUntilUnlockChest(), chest->GetChestModelRef()->OpenTime);

  Queue.Answer(0, R"({"ready_ts": 1700000100, "open_time": 100})");
  EXPECT_EQ(std::tuple(Heard.size(), chests.AnyInProgress(), chests.AnyInReadyToBeOpen()),
            std::tuple(1u, true, false));
  Now += 100;
  EXPECT_EQ(std::pair(chests.AnyInProgress(), chests.AnyInReadyToBeOpen()), std::pair(false, true));
  chest->SlotId = Chests::ChestInstance::kSlotForShop;
  EXPECT_FALSE(chests.AnyInReadyToBeOpen());
}

TEST(RewardFactory, AShareOfTheLargestCapacityStaysANumber) {
  using Rewards::RewardFactory::GetResourcesFillForCurrentResources;
  EXPECT_EQ(GetResourcesFillForCurrentResources(Type::GOLD, 25, 1000)[0].Amount, 250);
  EXPECT_EQ(GetResourcesFillForCurrentResources(Type::GOLD, 50, Amounts::kMax)[0].Amount, 1 << 30);
  EXPECT_EQ(GetResourcesFillForCurrentResources(Type::GOLD, 100, Amounts::kMax)[0].Amount, Amounts::kMax);
}

using Profile = PlayerRewards;

TEST_F(Profile, AVersionThatIsNoneCountsAsTheOldest) {
  for (const auto& [text, version] :
       {std::pair("1.12.3", "1.12.3"), {"1.12-beta", "1.9"}, {"2", "1.9"}, {"1..2", "1.9"}}) {
    Player->SetClientVersion(text);
    EXPECT_EQ(Player->GetClientCurrentVersion()->ToString(), version);
  }
}

TEST_F(Profile, TheDailyTimerBeginsOnADateWithTheMonthFirst) {
  const auto start = [this](const char* date) {
    SetGlobal("DailyTimerStartTimestamp", date);
    Player->SetStartTimestamp(0);
    return Player->GetStartTimestamp();
  };
  EXPECT_EQ(start(R"("06/01/2016 21:00:05")") - start(R"("25/05/2016")"), 7 * 86400 + 5);
}

}  // namespace
}  // namespace KT::Model::User
