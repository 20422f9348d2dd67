#include "game/events/AllianceEvents.h"
#include "game/model/rewards/RewardModel.h"
#include "tests/game/social/AllianceFixture.h"

namespace KT {
namespace {

constexpr int kConnectionClosed = 1009;

class AllianceGifts : public AllianceFixture {
 protected:
  AllianceGifts() {
    Connect();
    Center.ClaimAllianceMessages.Add(
        {this, [this](const auto& claim) { Log += "claimed " + Name(claim.messages); }});
    Center.DeleteAllianceMessages.Add({this, [this](const auto& removal) {
                                         Log += (removal.error.HasError() ? "kept " : "removed ") +
                                                Name(removal.messages);
                                       }});
  }

  static std::string Gift(const std::string& id, const std::string& type, bool isClaimed = false) {
    return "{'id': '" + id +
           "', 'creation_time': 1699999000, 'ttl': 2000, 'claimed': " + (isClaimed ? "true" : "false") +
           ", 'params': {'gift_type': '" + type + "', 'rewards': [{'resource': 'Gold', 'amount': 20}]}}";
  }
  void Load(const std::string& gifts) { Answer("gift.get_inbox", "{'gifts': [" + gifts + "]}"); }
  GiftPtr Find(const std::string& id) {
    for (const GiftPtr& gift : Center.GetGifts()) {
      if (gift->GetId() == id) return gift;
    }
    return nullptr;
  }
  std::string Take() { return std::exchange(Log, {}); }

  SocialService& Service = Start(kAlliance);
  AlliancesMessageCenter& Center = Service.GetAllianceMessageCenter();
  std::string Log;

 private:
  static std::string Name(const std::vector<GiftPtr>& gifts) {
    std::string names;
    for (const GiftPtr& gift : gifts) names += gift->GetId() + " ";
    return names;
  }
};

TEST_F(AllianceGifts, ARefusedClaimCanBeMadeAgainAndARefusedRemovalIsToldAndLoadsTheInbox) {
  Load(Gift("gift", "castle_upgrade") + "," + Gift("chest", "alliance_chest"));
  const auto note = [this](const Error&) { Log += "refused "; };
  Center.ReadMessages({Find("gift")}, {this, note});
  EXPECT_EQ(Center.GetMessagesCount(), 1);
  Refuse("gift.claim");
  EXPECT_EQ(Center.GetMessagesCount(), 2);
  Center.ReadMessages({Find("gift")}, {this, note});
  Center.ReadMessages({Find("gift")}, {this, note});
  Answer("gift.claim");
  EXPECT_EQ(Take(), "refused claimed gift ");
  EXPECT_THAT(GetCalls(), testing::Not(testing::Contains("gift.claim")));

  Center.DeleteMessages({Find("chest")});
  EXPECT_EQ(Center.WeHaveAllianceChestsToOpen(), 0);
  Refuse("gift.remove");
  EXPECT_EQ(Take(), "kept chest ");
  Load(Gift("chest", "alliance_chest"));
  EXPECT_EQ(Center.WeHaveAllianceChestsToOpen(), 1);
}

TEST_F(AllianceGifts, AnInboxThatWasWrittenBeforeAClaimGivesNothingBack) {
  Load(Gift("gift", "castle_upgrade"));
  const GiftPtr shown = Find("gift");
  Center.ReadMessages({shown}, {});
  Center.UpdateMessages();
  Load(Gift("gift", "castle_upgrade"));
  EXPECT_EQ(Center.GetMessagesCount(), 0);
  Refuse("gift.claim");
  EXPECT_EQ(Center.GetMessagesCount(), 1);
  EXPECT_TRUE(shown->CanBeClaimed());
}

TEST_F(AllianceGifts, AnInboxWithoutGiftsMayBeNull) {
  for (const char* nothing : {"null", "{'gifts': null}"}) {
    Center.UpdateMessages();
    Answer("gift.get_inbox", nothing);
    EXPECT_EQ(Center.GetTotalMessagesCount(), 0) << nothing;
  }
}

TEST_F(AllianceGifts, WhatMatesSentWithoutAConnectionIsThereAfterwards) {
  Load("");
  Disconnect();
  Connect();
  Load(Gift("gift", "castle_upgrade"));
  EXPECT_EQ(Center.GetMessagesCount(), 1);
}

TEST_F(AllianceGifts, WhenTheConnectionIsLostTheNextInboxSaysWhatIsPaid) {
  const struct {
    const char* Type;
    bool IsRemoval;
    /// What the inbox holds afterwards.
    std::string Left;
    const char* Heard;
  } cases[] = {
      {"castle_upgrade", false, "", "claimed it "},
      {"castle_upgrade", false, Gift("it", "castle_upgrade", true), "claimed it "},
      {"castle_upgrade", false, Gift("it", "castle_upgrade"), "failed "},
      {"alliance_chest", true, "", "removed it "},
      {"alliance_chest", true, Gift("it", "alliance_chest"), "kept it "},
  };
  for (const auto& [type, isRemoval, left, heard] : cases) {
    Center.UpdateMessages();
    Load(Gift("it", type));
    if (isRemoval) {
      Center.DeleteMessages({Find("it")});
    } else {
      Center.ReadMessages({Find("it")}, {this, [this](const Error& error) {
                                           EXPECT_EQ(error.Code, kConnectionClosed);
                                           Log += "failed ";
                                         }});
    }
    Disconnect();
    EXPECT_EQ(Take(), "");
    Connect();
    Load(left);
    EXPECT_EQ(Take(), heard);
    EXPECT_EQ(Center.GetMessagesCount(), std::string(heard) == "failed " || std::string(heard) == "kept it ");
  }

  // The prize was claimed, but is still there.
  Center.UpdateMessages();
  Load(Gift("it", "alliance_tournament_milestone"));
  Center.ReadAndDeleteMessages(Find("it"));
  Disconnect();
  Connect();
  Load(Gift("it", "alliance_tournament_milestone", true));
  Answer("gift.remove");
  EXPECT_EQ(Take(), "removed it ");
}

TEST_F(AllianceGifts, OnlyGiftsOfMatesDecay) {
  Load(Gift("b", "castle_upgrade") + "," + Gift("a", "alliance_tournament_milestone") + "," +
       Gift("c", "alliance_chest", true) + "," + Gift("b", "alliance_chest"));
  EXPECT_EQ(Center.GetTotalMessagesCount(), 3);
  EXPECT_TRUE(*Find("c") < *Find("a") && *Find("a") < *Find("b"));
  EXPECT_EQ(Find("b")->GetTime(), 1000);
  EXPECT_EQ(Find("b")->GetResources().Resources->GetResourceAmountByType(Model::Game::Resource::Type::GOLD),
            20);
  Center.DeleteAllMessages();
  EXPECT_THAT(GetCalls(), testing::Not(testing::Contains("gift.remove")));
  const AllianceMessage madeUp("castle_upgrade", Quarrow::Attributes::MakeDic(), false, false);
  EXPECT_TRUE(madeUp.CanBeClaimed());
  EXPECT_EQ(madeUp.GetTime(), 86400);

  Now += 1000;
  EXPECT_EQ(Center.GetMessagesCount(), 1);
  Notify(
      "{'type': 403, 'gift_id': 'd', 'creation_time': 1, 'ttl': 1, 'gift_params': {'gift_type': "
      "'spell_upgrade'}}");
  Center.DeleteAllMessages();
  Answer("gift.remove_all");
  EXPECT_EQ(Take(), "removed b d ");
}

TEST_F(AllianceGifts, AGiftCountsUntilItExpires) {
  std::vector<int> counts;
  Listen<Events::AllianceGiftsBadge>({this, [&](const auto& badge) { counts.push_back(badge.Number); }});
  Load(Gift("gift", "castle_upgrade") + "," + Gift("chest", "alliance_chest"));
  Notify(
      "{'type': 403, 'gift_id': 'later', 'creation_time': 1700000000, 'ttl': 3000, 'result': null, "
      "'gift_params': {'gift_type': 'spell_upgrade'}}");
  for (const int seconds : {1, 998, 1, 1999, 1, 1}) Pass(seconds);
  EXPECT_THAT(counts, testing::ElementsAre(2, 3, 2, 1));
}

}  // namespace
}  // namespace KT
