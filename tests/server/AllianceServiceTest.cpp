#include "framework/backend/login/GenericData.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/websocket/WebSocketClient.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/players/SocialManager.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/service/AllianceServices.h"
#include "game/social/service/SocialService.h"
#include "tests/server/ClientFixture.h"
#include "tests/support/FakeLoginService.h"

/// The player's alliance on the practice backend, over real sockets.
namespace Server::Testing {
namespace {

using KT::GiftPtr;

class AllianceClient : public Client {
 protected:
  static constexpr int kCard = 1101;

  explicit AllianceClient(Progress stage = Progress::Veteran) {
    _loginService.User.emplace(kUserId, "");
    Enter(stage);
    using Quarrow::Dependency::Bind;
    Bind<Quarrow::Social::SocialManager>(_container).ToInstance(&_players);
    Bind<Quarrow::Social::ChatManager>(_container).ToInstance(&_chat);
    Bind<Quarrow::Social::AlliancesManager>(_container).ToInstance(&_alliances);
    Bind<Quarrow::Locale::Localization>(_container).ToInstance(&_localization);
    Connection.SetLoginData(&Login);
    Connection.SetScheduler(&Runner);
    Reconnect();
    _alliances.SetLoginData(&Login);
    Start();
  }

  /// What a login sets off, also after a restart.
  void Start() {
    Connection.Disconnect();
    _services = std::make_unique<KT::Common::Services::AllianceServices>(
        _container, Config, *Player, GetDic(*GameData, "alliance"), GetDic(*GameData, "donations"),
        At(GameData, "extra_mana"));
    Social().EventAllianceLoaded.Add({this, [this](const auto&...) { _loads++; }});
    Social().GetDonationsController().EventProcessAfterBackground.Add({this, [this] { _inboxes++; }});
    if (Social().HaveAlliance()) AwaitInbox();
  }
  /// Ends the session, whatever is under way.
  void Reconnect() { Connection.SetUrls(Login.GetData()->Social->WebSocketUrls); }
  void AwaitInbox() {
    Await([&, before = _inboxes] { return _inboxes > before; });
  }
  void Reload() {
    Social().ReloadAfterResponseRequestJoin();
    Await([&, before = _loads] { return _loads > before; });
  }

  /// Somebody who has been taken into the alliance.
  Caller& AddMate() {
    Server.Prepare({2, "token-2", Progress::Trained, "Mate"});
    _mate.emplace(
        Engine::Uri(Server.GetUrl()).GetPort(), [this] { Server.Poll(); }, 2);
    _mate->Greet();
    _mate->Call("alliance.request.join", "{'alliance_id': '" + Social().GetAllianceId() + "'}");
    bool isAccepted = false;
    Social().AcceptRequest("2", {this, [](const Error& error) { FAIL() << error.Msg; }},
                           {this, [&] { isAccepted = true; }});
    Await([&] { return isAccepted && Social().IsMemberInAlliance("2"); });
    return *_mate;
  }

  KT::SocialService& Social() { return *KT::ServiceLocator::GetSocialService(); }
  KT::AlliancesMessageCenter& Gifts() { return Social().GetAllianceMessageCenter(); }
  int CountCards() const { return Player->FindUnitByModelId(kCard)->NumCards; }

 private:
  KT::FakeLoginService _loginService;
  Quarrow::WebSockets::WebSocketClient _socket{{}, {"wamp.2.json"}, &Runner};

 protected:
  Quarrow::Connection::ConnectionManager Connection{_socket};

 private:
  Quarrow::Social::SocialManager _players;
  Quarrow::Social::ChatManager _chat{Connection, _players};
  Quarrow::Social::AlliancesManager _alliances{Connection, _players, &_chat};
  Quarrow::Locale::Localization _localization;
  Quarrow::Dependency::DependencyContainer _container;
  KT::Provided<KT::Common::Services::ILoginService> _providedLogin{&_loginService};
  KT::Provided<Quarrow::Connection::ConnectionManager> _providedConnection{&Connection};
  KT::Provided<Quarrow::AppEvents::IAppEvents> _appEvents{
      Engine::Create("app")->Add<Quarrow::AppEvents::EmptyAppEvents>()};
  std::unique_ptr<KT::Common::Services::AllianceServices> _services;
  std::optional<Caller> _mate;
  int _loads = 0;
  int _inboxes = 0;
};

TEST_F(AllianceClient, WhatMembersGiveIsCreditedOnceWheneverTheConnectionEnds) {
  Caller& mate = AddMate();
  const std::string toMe = "{'requester_user_id': '" + std::to_string(kUserId) + "'}";
  int cards = CountCards();
  Social().GetDonationsController().RequestCard(kCard);
  Await([&] { return mate.Take(404) != nullptr; });
  Reload();

  mate.Call("donation.card.donate", toMe);
  Await([&] { return CountCards() > cards; });
  Reconnect();
  AwaitInbox();
  EXPECT_EQ(CountCards(), ++cards);

  Connection.Disconnect();
  mate.Call("donation.card.donate", toMe);
  Connection.Connect();
  AwaitInbox();
  EXPECT_EQ(CountCards(), ++cards);
  Reconnect();
  AwaitInbox();
  EXPECT_EQ(CountCards(), cards);

  // A restart finds an empty inbox.
  Enter();
  cards = CountCards();
  Start();
  EXPECT_EQ(CountCards(), cards);
}

TEST_F(AllianceClient, GiftsAreClaimedOnceWheneverTheConnectionEnds) {
  Await([&] { return Gifts().GetTotalMessagesCount() > 0; });
  std::string heard;
  Gifts().ClaimAllianceMessages.Add(
      {this, [&](const auto& claim) { heard += "claimed " + claim.messages[0]->GetType() + " "; }});
  Gifts().DeleteAllianceMessages.Add({this, [&](const auto& removal) {
                                        heard += (removal.error.HasError() ? "kept " : "removed ") +
                                                 removal.messages[0]->GetType() + " ";
                                      }});
  const std::vector<GiftPtr> gifts = Gifts().GetGifts();
  ASSERT_EQ(gifts.size(), 3u);
  for (const GiftPtr& gift : gifts) {
    const auto kind = gift->GetMessageGift();
    if (kind == KT::AllianceMessage::MessageGift::Gift) {
      Gifts().ReadMessages({gift});
    } else if (kind == KT::AllianceMessage::MessageGift::Chest) {
      Gifts().DeleteMessages({gift});
    } else {
      Gifts().ReadAndDeleteMessages(gift);
    }
    // Two frames send it. The answer finds nobody.
    Runner.OnFrame();
    Runner.OnFrame();
    Reconnect();
    Await([&] { return !heard.empty(); });
    EXPECT_EQ(
        std::exchange(heard, {}),
        (kind == KT::AllianceMessage::MessageGift::Gift ? "claimed " : "removed ") + gift->GetType() + " ");
  }
  EXPECT_EQ(Gifts().GetMessagesCount(), 0);
}

TEST_F(AllianceClient, ATesterSeesAnAnnouncementOfAGift) {
  Await([&] { return Gifts().GetTotalMessagesCount() > 0; });
  const int gifts = Gifts().GetTotalMessagesCount();
  auto& chat = Social().GetChatRoomAlliance().GetCustomMessages();
  const int lines = chat.GetCount();
  Social().SendFakeGiftNotification(KT::AllianceMessage::EInboxAllianceGiftElementType::castle_upgrade);
  Await([&] { return chat.GetCount() > lines; });
  const auto entry = chat.GetCustomMessage(lines);
  EXPECT_EQ(entry->CustomNotificationGiftMessage.value().GiftType, "castle_upgrade");
  EXPECT_EQ(Gifts().GetTotalMessagesCount(), gifts);
}

struct LonelyClient : AllianceClient {
  LonelyClient() : AllianceClient(Progress::Trained) {}
};

TEST_F(LonelyClient, AJoinOnAnotherDeviceIsFoundWithTheNextConnection) {
  Await([&] { return Social().CanOpenAlliance(); });
  std::vector<std::string> found;
  const auto note = [&](const Error&, const auto& result) {
    for (const auto& alliance : result->Alliances) found.push_back(alliance->Id);
  };
  KT::KTAlliancesSearch search;
  search.AccesType = KT::KTAlliance::kOpenAccessType;
  search.MaxMembers = 20;
  search.Suggested = true;
  Social().SearchAlliances(search, {this, note});
  Await([&] { return !found.empty(); });

  // The backend ends the older session.
  Caller other(
      Engine::Uri(Server.GetUrl()).GetPort(), [this] { Server.Poll(); }, kUserId);
  other.Token = "token";
  other.Greet();
  EXPECT_EQ(ErrorOf(other.Call("alliance.join", "{'alliance_id': '" + found.front() + "'}")), 0);
  Await([&] { return !Connection.IsSocketConnected(); });
  Connection.Connect();
  AwaitInbox();
  EXPECT_EQ(Social().GetAllianceId(), found.front());
  EXPECT_TRUE(Social().IsMemberInAlliance(std::to_string(kUserId)));
  EXPECT_EQ(Social().GetPlayerRank(), 3);
}

}  // namespace
}  // namespace Server::Testing
