#include "engine/ui/layout/ScrollView.h"
#include "framework/sync/IMessageCenter.h"
#include "game/map/scene/BuildMapController.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/root/GUIController.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

class Inbox : public RunningClient {
 protected:
  Inbox() {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
  }

  void OpenWith(const std::string& letters) {
    const int before = ServiceLocator::GetUserData()->GetInboxBadgeMessagesCount({});
    Backend->SendMessages(1000, letters);
    PlayUntil([&] { return ServiceLocator::GetUserData()->GetInboxBadgeMessagesCount({}) > before; }, 60);
    Press("InboxBtn");
    See("PopupInboxView/defaultTab");
    Play(0.5);
  }
};

constexpr char kInvitation[] =
    R"([{"type": "invitation", "params": {"CategoryId": "PERSONAL", "Subject": "Join us",
                                    "AllianceId": "77", "AllianceIcon": 999, "AllianceCountry": "nowhere"}}])";

TEST_F(Inbox, ARefusedAnswerLeavesTheInvitationToBeAnsweredAgain) {
  OpenWith(kInvitation);
  Press("Letters");
  Press("Accept");
  Play(0.5);
  Press("QuestionDialog/OK");
  See("This alliance can't be found.");
  EXPECT_TRUE(Sees("Join us"));
  Press("Reject");
  See("There's nothing here yet.");
  Play(1);
  EXPECT_FALSE(Sees("Join us"));
}

TEST_F(Inbox, ALateAnswerFindsItsInvitationWhereverThePlayerIs) {
  const std::vector<const char*> ways[] = {{"PopupInboxView/Close"},
                                           {"Gifts"},
                                           {"Gifts", "Letters"},
                                           {"PopupInboxView/Close", "InboxBtn", "Letters"}};
  for (const auto& way : ways) {
    OpenWith(kInvitation);
    Press("Letters");
    IsBackendStalled = true;
    Press("Reject");
    for (const char* button : way) {
      Press(button);
      Play(1);
    }
    IsBackendStalled = false;
    Play(1);
    if (!Sees("PopupInboxView/window")) Press("InboxBtn");
    Play(0.5);
    Press("Letters");
    See("There's nothing here yet.");
    EXPECT_FALSE(Sees("Join us"));
    Press("PopupInboxView/Close");
    Play(1);
  }
}

TEST_F(Inbox, WhatArrivesMovesNothingAwayFromTheFinger) {
  std::string letters = "[";
  for (int i = 1; i <= 9; i++) {
    letters +=
        R"({"type": "message", "params": {"CategoryId": "PERSONAL", "Type": "message", "Subject": "Letter )" +
        std::to_string(i) + "\"}},";
  }
  OpenWith(letters + std::string(kInvitation).substr(1));
  Press("Letters");
  auto& list = *Get("PopupInboxView/view").Get<Engine::ScrollView>();
  const auto receive = [&] {
    list.SetDragAmount(0, 0.5f);
    const float place = Get("Letter 5").GetTransform().GetPosition().Y;
    Backend->SendMessages(1000,
                          R"([{"type": "message", "params": {"CategoryId": "PERSONAL", "Subject": "New"}}])");
    const std::size_t before = ServiceLocator::GetMessageCenter()->GetMessages().size();
    PlayUntil([&] { return ServiceLocator::GetMessageCenter()->GetMessages().size() > before; }, 60);
    EXPECT_NEAR(Get("Letter 5").GetTransform().GetPosition().Y, place, 0.01f);
  };
  receive();
  // The last row goes.
  list.SetDragAmount(0, 1);
  Press("Reject");
  Play(3);
  receive();
}

TEST_F(Inbox, AnUnreadLetterStandsInLineWithTheOthers) {
  for (const char* name : {"First", "Second"}) {
    OpenWith(R"([{"type": "message", "params": {"CategoryId": "PERSONAL", "Subject": ")" + std::string(name) +
             "\"}}]");
    Press("Letters");
    if (!Sees("Second")) Press("PopupInboxView/Close");
    Play(1);
  }
  EXPECT_FLOAT_EQ(Get("First").GetTransform().GetPosition().X, Get("Second").GetTransform().GetPosition().X);
}

TEST_F(Inbox, AFullInboxOpensAndCloses) {
  std::string letters = "[";
  for (int i = 0; i < 100; i++)
    letters += R"({"type": "news", "params": {"CategoryId": "NEWS", "Type": "post", "Subject": "News"}},)";
  letters.back() = ']';
  OpenWith(letters);
  ServiceLocator::GetButtonManager()->ExecuteCallback();
  Play(1);
  EXPECT_FALSE(ServiceLocator::GetGUIController()->IsAnyViewOpen());
  EXPECT_FALSE(ServiceLocator::GetBuildMapController()->IsInputDisabled());
}

}  // namespace
}  // namespace KT
