#include "engine/ui/layout/ScrollView.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/TimeUtils.h"
#include "framework/social/chat/ChatRoom.h"
#include "game/events/AllianceEvents.h"
#include "game/hud/MapHud.h"
#include "game/hud/bars/HUDBuildMapBarsViewPresenter.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/social/chat/ChatRowList.h"
#include "game/social/chat/rows/KTChatNotificationPresenterBase.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/service/SocialService.h"
#include "game/ui/input/ButtonManager.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using BuildMap::UI::Chat::ChatRowList;
using BuildMap::UI::Chat::KTChatNotificationPresenterBase;

class Chat : public RunningClient {
 protected:
  Chat() {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
    See("ChatButton/badge");
    Play(1);
  }

  static SocialService& Social() { return *ServiceLocator::GetSocialService(); }
  static std::int64_t Now() { return Quarrow::Utils::TimeUtils::GetTimestamp(); }
  static std::string GetMate(std::size_t index) {
    return Social().GetAllianceData()->GetMembers()[index]->GetUid();
  }
  /// What the backend would tell all members. `'` stands for `"`, and NOW for the time.
  static void Hear(std::string notification) {
    std::ranges::replace(notification, '\'', '"');
    for (std::size_t place; (place = notification.find("NOW")) != std::string::npos;)
      notification.replace(place, 3, std::to_string(Now()));
    const auto dic = Quarrow::Attributes::JsonAttrParser().ParseString(notification)->AsDic();
    Social().GetChatRoomAlliance().AddNotificationMessage(dic->Get<int>("type"), *dic);
  }
  static void HearLine(const std::string& author, const std::string& text) {
    Hear("{'type': 100, 'message_info': {'uid': '5', 'uname': '" + author + "', 'ts': NOW, 'msg': '" + text +
         "', 'lvl': 3, 'ally_name': '', 'ally_id': '', 'ally_avatar': 1, 'ally_role': 3}}");
  }
  static int CountRows() { return static_cast<int>(Get("rows/items").GetChildren().size()); }
  static std::string GetCount() { return Sees("ChatButton/badge") ? Read("ChatButton/count") : "none"; }
  void Open() {
    Press("ChatButton");
    Play(0.5);
  }
};

TEST_F(Chat, OfALongHistoryTheNewestRowsAreThereAndTheViewStaysWhereOneReads) {
  for (int i = 0; i < 300; i++) HearLine("Ann", "Line " + std::to_string(i));
  EXPECT_EQ(GetCount(), "100") << "it says no more than the panel shows";
  Open();
  EXPECT_TRUE(Sees("Line 299"));
  // Two open requests and an application are older than the history.
  EXPECT_EQ(CountRows(), 100 + 3);
  EXPECT_EQ(Read("items/MemberMessage/label"), "Line 200");

  HearLine("Zoe", "Here I am");
  Play(1);
  EXPECT_TRUE(Sees("Here I am"));
  Hold("items/Zoe");
  Move({240, 700});
  Release();
  Play(2);
  EXPECT_FALSE(Sees("Here I am"));
  HearLine("Ann", "Where are you?");
  Play(0.5);
  EXPECT_FALSE(Sees("Where are you?"));
  Press("NewMessages");
  Play(2);
  EXPECT_TRUE(Sees("Where are you?"));
  EXPECT_FALSE(Sees("NewMessages"));

  auto& view = *Get("rows/view").Get<Engine::ScrollView>();
  view.SetDragAmount(0, 0.1f);
  HearLine("Ann", "Good night");
  Play(0.5);
  const auto applicant = Social().GetAllianceData()->GetCandidates().front()->GetUid();
  Get("chatContainer/rows").Get<ChatRowList>()->CheckMemberJoined(applicant);
  Play(0.4);
  Press("NewMessages");
  Play(3);
  EXPECT_TRUE(Sees("Good night"));
  EXPECT_FALSE(view.RestrictToWindow(true)) << "an entry above has gone on the way";
}

TEST_F(Chat, TheOldestEntryStandsWhereTheMarkerAboveItWas) {
  Open();
  EXPECT_TRUE(Sees("Applications"));
  Hold("ManaRequest/author");
  Move({240, 700});
  Release();
  Play(2);
  EXPECT_FALSE(Sees("Applications"));
  EXPECT_FALSE(Get("rows/view").Get<Engine::ScrollView>()->RestrictToWindow(true)) << "there is a gap";
}

TEST_F(Chat, WhatIsReadStaysInPlaceWhenAMateAsksAgain) {
  const auto& requests = Social().GetAllianceData()->GetRequests(SocialService::TypeDonation::MANA);
  const std::string mate = requests.begin()->second->UserId;
  const auto ask = [&mate] {
    Hear("{'type': 406, 'user_id': '" + mate + "', 'user_name': 'Linnet', 'time': NOW}");
  };
  const auto getHeight = [](const char* row) { return Get(row).GetTransform().GetPosition().Y; };
  for (int i = 0; i < 10; i++) HearLine("Ann", "Line " + std::to_string(i));
  Open();
  const int before = CountRows();
  const float place = getHeight("Line 9");
  ask();
  EXPECT_EQ(CountRows(), before) << "the earlier request has gone";
  EXPECT_NEAR(getHeight("Line 9"), place, 0.001f);
  Play(2);
  EXPECT_TRUE(Sees("ManaRequest/Donate"));

  Get("rows/view").Get<Engine::ScrollView>()->SetDragAmount(0, 0);
  Hold("CardRequest/author");
  Move({240, 640});
  const float pulled = getHeight("CardRequest");
  ask();
  EXPECT_NEAR(getHeight("CardRequest"), pulled, 0.001f) << "a finger pulls the list beyond its end";
  Release();
}

TEST_F(Chat, WhatStandsBelowRowsThatGoRisesToItsPlaceWithoutALeap) {
  HearLine("Ann", "Below");
  Open();
  const auto getHeight = [] {
    return Get("rows/items").GetTransform().ToLocal(Get("Below").GetTransform().GetPosition()).Y;
  };
  const auto remove = [](SocialService::TypeDonation type) {
    const auto& requests = Social().GetAllianceData()->GetRequests(type);
    Get("chatContainer/rows").Get<ChatRowList>()->RemoveChatNotification(type, requests.begin()->first);
  };
  const int rows = CountRows();
  remove(SocialService::TypeDonation::CARD);
  remove(SocialService::TypeDonation::MANA);
  float height = getHeight();
  const auto getPlace = [] { return Get("Below").GetTransform().GetPosition().Y; };
  float place = getPlace();
  for (int frame = 0; frame < 120; frame++) {
    // They come while the rows shrink, and while the others rise.
    if (frame == 10 || frame == 32) HearLine("Ann", "And here is news");
    RunFrame(1. / 60);
    EXPECT_GT(getHeight(), height - 0.1f) << frame;
    EXPECT_LT(getHeight(), height + 60) << frame;
    height = getHeight();
    // News only push the end of the chat upwards.
    EXPECT_GT(getPlace(), place - 0.02f) << frame;
    place = getPlace();
  }
  EXPECT_EQ(CountRows(), rows);
  Get("rows/items").Get<Engine::Table>()->Reposition();
  EXPECT_NEAR(getHeight(), height, 0.01f);

  Backend->LetOthers(1000, "apply");
  Play(2);
  const auto& last = *Get("rows/items").GetChildren().back()->Get<KTChatNotificationPresenterBase>();
  Get("chatContainer/rows").Get<ChatRowList>()->CheckMemberJoined(last.GetUserId());
  place = getPlace();
  const float before = place;
  for (int frame = 0; frame < 90; frame++) {
    RunFrame(1. / 60);
    EXPECT_GT(getPlace(), place - 0.1f) << "the last entry has gone, and what is above leaps down";
    place = getPlace();
  }
  EXPECT_LT(place, before - 0.3f);
}

TEST_F(Chat, WhatSaysNothingIsNeitherShownNorCounted) {
  Open();
  Press("ChatButton");
  Play(0.5);
  const std::string mate = GetMate(0);
  const std::pair<std::string, std::string> cases[] = {
      {"{'type': 111, 'user_id': '5', 'old_role': 3, 'new_role': 2}", "none"},
      {"{'type': 999}", "none"},
      {"{'type': 404, 'user_id': '" + mate + "', 'user_name': 'Ann', 'card_id': -5, 'time': NOW}", "none"},
      {"{'type': 405, 'user_id': '5', 'user_name': 'Ann', 'requester_user_id': '77'}", "none"},
      {"{'type': 403, 'gift_id': 'x', 'gift_params': {'from': 'Ann', 'gift_type': 'castle_upgrade'}}",
       "none"},
      {"{'type': 308, 'topic_members': 2}", "none"},
      {"{'type': 102, 'user_name': 'Bo', 'ts': NOW}", "1"}};
  for (const auto& [notification, count] : cases) {
    Hear(notification);
    EXPECT_EQ(GetCount(), count) << notification;
  }
  Play(10);
  Open();
  const int before = CountRows();
  for (const auto& [notification, count] : cases) Hear(notification);
  Play(3);
  EXPECT_EQ(CountRows(), before + 1);
}

TEST_F(Chat, WhatWasReadStaysReadThoughTheBackendsClockIsAhead) {
  Open();
  Hear("{'type': 102, 'user_name': 'Bo', 'ts': " + std::to_string(Now() + 60) + "}");
  Play(0.5);
  Press("ChatButton");
  Play(0.5);
  Social().EventAfterBackground();
  EXPECT_EQ(GetCount(), "none");
}

TEST_F(Chat, TheRequestsOfStrangersWaitForTheAllianceAndAreAskedForOnce) {
  Open();
  const int before = CountRows();
  Hear("{'type': 406, 'user_id': '70', 'user_name': 'Bo', 'time': NOW}");
  Hear("{'type': 406, 'user_id': '71', 'user_name': 'Cy', 'time': NOW}");
  EXPECT_TRUE(Social().IsPendingAllianceInfo());
  Play(2);
  EXPECT_EQ(CountRows(), before) << "the backend doesn't know them either";
  Social().ReloadAfterResponseRequestJoin();
  Play(2);
  EXPECT_EQ(CountRows(), before);
}

TEST_F(Chat, ADonationIsBookedOnceAtThePriceOfItsRowAlsoWhenThePanelHasClosed) {
  auto& rules = ServiceLocator::GetGameData()->GetAllianceGameData().AllianceDonationData;
  const auto& alliance = *Social().GetAllianceData();
  const auto& request = *alliance.GetRequests(SocialService::TypeDonation::MANA).begin()->second;
  for (auto& [league, row] : rules) row.ManaGoldSpend = league == request.LeagueId ? 30 : 7;
  auto& player = *ServiceLocator::GetUserData();
  const int gold = player.GetCity().GetGold();
  Open();
  EXPECT_TRUE(Sees("ManaRequest/30"));
  Press("ManaRequest/Donate");
  Press("ManaRequest/Donate");
  Raise(Events::CloseChatEvent());
  Play(2);
  EXPECT_EQ(player.GetCity().GetGold(), gold - 30);
}

TEST_F(Chat, NobodyGivesToARowThatHasJustComeUnderTheFinger) {
  const auto& given = Social().GetDonationsController().GetDonationsModel();
  Open();
  const int before = given.AmountCards;
  HearLine("Ann", "Hello");
  Play(0.1);
  Press("CardRequest/Donate");
  Play(0.2);
  EXPECT_EQ(given.AmountCards, before);
  Play(2);
  Press("CardRequest/Donate");
  Play(0.5);
  EXPECT_GT(given.AmountCards, before);
}

TEST_F(Chat, TheRowsDontStepAsideForWhatADonationBrings) {
  Open();
  const auto getSide = [] { return Get("ManaRequest/Donate").GetTransform().GetPosition().X; };
  const float side = getSide();
  Press("CardRequest/Donate");
  Play(0.3);
  EXPECT_TRUE(Sees("rising/amount"));
  HearLine("Ann", "Thank you");
  EXPECT_NEAR(getSide(), side, 0.001f);
  Press("ChatButton");
  Play(1.5);
  Open();
  EXPECT_FALSE(Sees("rising/amount")) << "it has waited for the chat to open again";
}

TEST_F(Chat, AMateIsNotInvitedAgain) {
  Open();
  Press("ManaRequest/author");
  Play(1);
  EXPECT_TRUE(Sees("Profile"));
  EXPECT_FALSE(Sees("Invite"));
}

TEST_F(Chat, TheExperienceStaysBehindItWhenAScreenCloses) {
  const SceneObject& experience =
      *ServiceLocator::GetMapHud()->GetHudBarsPresenter()->GetXPPanelView()->GetObject();
  const int front = experience.GetLayer();
  Open();
  const int back = experience.GetLayer();
  EXPECT_NE(back, front);
  Press("StarterPackWidget");
  Play(1);
  ServiceLocator::GetButtonManager()->ExecuteCallback();
  Play(1);
  EXPECT_EQ(experience.GetLayer(), back);
  Press("ChatButton");
  Play(1);
  EXPECT_EQ(experience.GetLayer(), front);
}

TEST_F(Chat, TheBubbleCutsLongLinesBetweenCharacters) {
  const std::pair<std::string, std::string> cases[] = {
      {"01234567890123456789012345678901234567", "A: 01234567890123456789012345678901234567"},
      {std::string(41, 'x'), "A: " + std::string(41, 'x')},
      {std::string(42, 'x'), "A: " + std::string(38, 'x') + "..."},
      {std::string(37, 'x') + "\U0001F600yyyyy", "A: " + std::string(37, 'x') + "..."},
      {std::string(36, 'x') + "\U0001F600yyyyyy", "A: " + std::string(36, 'x') + "\U0001F600..."}};
  for (const auto& [text, line] : cases) {
    HearLine("A", text);
    Play(2.5);
    EXPECT_EQ(Read("ChatBubble/labelText"), line);
  }
}

TEST_F(Chat, TheBubbleTellsOfARequestWhileItIsOpen) {
  const auto& requests = Social().GetAllianceData()->GetRequests(SocialService::TypeDonation::MANA);
  const std::string mate = requests.begin()->second->UserId;
  const auto ask = [this, mate](const std::string& what) {
    Hear("{" + what + ", 'user_id': '" + mate + "', 'user_name': 'Linnet', 'time': NOW}");
    Play(5);
  };
  const auto getLine = [] { return Read("ChatBubble/labelText"); };
  const std::string mana = "'type': 406", asksForMana = "Linnet asks for mana", before = "Ann: Good morning";
  HearLine("Ann", "Good morning");
  ask(mana);
  EXPECT_EQ(getLine(), asksForMana);
  Open();
  Press("ManaRequest/Donate");
  Play(1);
  Press("ChatButton");
  Play(0.5);
  // It tells what goes on in the chat, also where the player can't help, or not any more.
  EXPECT_EQ(getLine(), asksForMana);

  ask(mana);
  for (const char* donor : {"5", "6", "7"}) {
    EXPECT_EQ(getLine(), asksForMana);
    Hear("{'type': 407, 'user_id': '" + std::string(donor) + "', 'requester_user_id': '" + mate + "'}");
    Play(2.5);
  }
  EXPECT_EQ(getLine(), before) << "others have filled it";

  ask(mana);
  EXPECT_EQ(getLine(), asksForMana);
  auto& rules = ServiceLocator::GetGameData()->GetAllianceGameData().AllianceDonationData;
  for (auto& [league, row] : rules) row.ManaRequestCooldown = 1;
  Play(2.5);
  EXPECT_EQ(getLine(), before) << "it has expired";

  auto& given = Social().GetDonationsController().GetDonationsModel();
  const int cardId = ServiceLocator::GetGameData()->FindUnitByNameId("fire_01")->Id;
  const std::string card = "'type': 404, 'card_id': " + std::to_string(cardId);
  ServiceLocator::GetUserData()->FindUnitByModelId(cardId)->NumCards = 0;
  given.AmountCards = 1000;
  given.TimeStampFirstDonationPerDay = Now() + 3;
  ask(card);
  EXPECT_EQ(getLine(), "Linnet asks for a card");
  Open();
  Play(1.5);
  EXPECT_EQ(given.AmountCards, 0) << "a new day has begun";
}

TEST_F(Chat, ItClosesAtAnyTimeInAnyWay) {
  const auto isClosed = [] { return !Sees("chatParentContainer") && Sees("ChatBubble"); };
  for (const double after : {0.1, 0.5}) {
    Press("ChatButton");
    Play(after);
    ServiceLocator::GetButtonManager()->ExecuteCallback();
    Play(0.5);
    EXPECT_TRUE(isClosed());
    Press("ChatButton");
    Play(after);
    Raise(Events::CloseChatEvent());
    Play(0.1);
    EXPECT_TRUE(isClosed());
  }
  EXPECT_FALSE(Sees("KTQuestionDialogView"));
  Backend->SetIsReachable(false);
  Play(2);
  Press("ChatButton");
  Play(0.5);
  EXPECT_TRUE(isClosed()) << "there is nothing to open";
}

}  // namespace
}  // namespace KT
