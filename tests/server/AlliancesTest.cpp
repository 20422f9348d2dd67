#include "engine/core/Files.h"
#include "tests/server/BackendTest.h"

namespace Server::Testing {
namespace {

using testing::ElementsAre;

std::string About(const char* key, const Caller& player, const std::string& more = "") {
  return std::string("{'") + key + "': '" + std::to_string(player.UserId) + "'" + more + "}";
}

/// An open alliance with a leader and one member.
class Alliances : public BackendTest {
 protected:
  Alliances() {
    Member.Call("alliance.join", Own);
    Leader.Take(0);
    Member.Take(0);
    Leader.Events.clear();
    Member.Events.clear();
  }

  Node GetInfo() { return Find(Member.Call("alliance.info", Own), "result/alliance_info"); }
  Dic Promote(Caller& by, const Caller& player, int role) {
    return by.Call("alliance.member.promote",
                   About("promoted_user_id", player, ", 'new_role': " + std::to_string(role)));
  }

  Caller& Leader = Add(Progress::Trained, "Lea");
  Caller& Member = Add(Progress::Trained, "Mem");
  const std::string AllianceId =
      Text(Leader.Call("alliance.create", "{'name': 'Gulls', 'type': 0}"), "result/id");
  const std::string Own = "{'alliance_id': '" + AllianceId + "'}";
  const std::string Topic = "chat.alliance." + AllianceId;
};

TEST_F(Alliances, TheRouterGreetsOnlyWithTheRightToken) {
  Caller& thief = AddStranger(Leader.UserId);
  thief.Token = "guessed";
  EXPECT_EQ(thief.Greet()->Get<int>(0), 3);
  EXPECT_THROW(thief.Call("alliance.id"), std::runtime_error);
  EXPECT_EQ(Text(Leader.Call("alliance.id"), "result/alliance_id"), AllianceId);

  Leader.SendMessage(ParseJson(R"([6, {}, "bye"])"));
  EXPECT_EQ(Leader.ReceiveMessage()->Get<int>(0), 6);
  Wait(5);
  EXPECT_EQ(At(Member.Take(308), "topic_members"), 1);
}

TEST_F(Alliances, NobodyDoesWhatTheirRankDoesNotAllow) {
  Caller& elder = Add(Progress::Trained);
  Caller& coleader = Add(Progress::Trained);
  Caller& outsider = Add(Progress::Trained);
  Caller& rival = Add(Progress::Veteran);
  for (Caller* player : {&elder, &coleader}) player->Call("alliance.join", Own);
  Promote(Leader, elder, 2);
  Promote(Leader, coleader, 1);
  Leader.Call("donation.mana.request");
  const std::string closed = Text(Leader.Call("alliance.search", "{'type': 2}"), "result/search/0/id");
  const Node before = GetInfo();

  const struct {
    Caller& By;
    std::string Procedure, Keywords;
  } cases[] = {
      {Member, "alliance.edit", "{'user_id': '1', 'properties': {'type': 2}}"},
      {elder, "alliance.edit", "{'properties': {'type': 2}}"},
      {outsider, "alliance.edit", "{'user_id': '1', 'properties': {'type': 2}}"},
      {Member, "alliance.member.kickoff", About("kicked_user_id", elder)},
      {elder, "alliance.member.kickoff", About("kicked_user_id", Member)},
      {coleader, "alliance.member.kickoff", About("kicked_user_id", Leader)},
      {rival, "alliance.member.kickoff",
       About("kicked_user_id", Member, ", 'alliance_id': '" + AllianceId + "'")},
      {Member, "alliance.member.promote", About("promoted_user_id", Member, ", 'new_role': 2")},
      {coleader, "alliance.member.promote", About("promoted_user_id", elder, ", 'new_role': 1")},
      {coleader, "alliance.member.promote", About("promoted_user_id", Leader, ", 'new_role': 3")},
      {Leader, "alliance.member.promote", About("promoted_user_id", Member, ", 'new_role': 0")},
      {Leader, "alliance.member.promote", About("promoted_user_id", Member, ", 'new_role': 9")},
      {Member, "alliance.member.accept", About("new_member_id", outsider)},
      {Leader, "alliance.member.accept", About("new_member_id", outsider)},
      {Member, "alliance.member.decline", About("denied_user_id", outsider)},
      {Member, "alliance.invite.send", About("receiver_id", outsider, ", 'sender_id': '1'")},
      {outsider, "alliance.invite.accept", "{'message_id': 'message-1'}"},
      {outsider, "alliance.member.leave", "{'user_id': '2'}"},
      {outsider, "alliance.join", "{'alliance_id': '" + closed + "'}"},
      {outsider, "alliance.request.join", Own},
      {rival, "alliance.join", Own},
      {Member, "alliance.create", "{'name': 'Second'}"},
      {rival, "donation.mana.donate", About("requester_user_id", Leader)},
      {Leader, "donation.mana.donate", About("requester_user_id", Leader)},
      {Leader, "donation.mana.request", "{}"},
      {Member, "gift.claim",
       "{'gift_id': '" + Text(rival.Call("gift.get_inbox"), "result/gifts/0/id") + "'}"},
      {Leader, "alliance.fake_notification", "{'type': 2}"},
  };
  for (const auto& [by, procedure, keywords] : cases)
    EXPECT_NE(ErrorOf(by.Call(procedure, keywords)), 0) << procedure << keywords;
  EXPECT_EQ(ErrorOf(outsider.Publish(Topic, "{'type': 100}")), 403);
  EXPECT_EQ(ErrorOf(Member.Publish(Topic, "{'type': 405}")), 403);
  EXPECT_EQ(ErrorOf(Member.Publish("notification", "{'type': 100}")), 403);
  EXPECT_EQ(*GetInfo(), *before);
  EXPECT_EQ(Count(outsider.Call("alliance.search", "{'filter_name': 'second'}"), "result/search"), 0);
}

TEST_F(Alliances, TwoColeadersAreEqualsAndThereIsNoThird) {
  Caller& other = Add(Progress::Trained);
  Caller& third = Add(Progress::Trained);
  for (Caller* player : {&other, &third}) player->Call("alliance.join", Own);
  for (Caller* player : {&Member, &other}) EXPECT_EQ(ErrorOf(Promote(Leader, *player, 1)), 0);
  EXPECT_EQ(ErrorOf(Member.Call("alliance.member.kickoff", About("kicked_user_id", other))), 403);
  EXPECT_EQ(ErrorOf(Promote(Member, other, 3)), 403);
  EXPECT_EQ(ErrorOf(Promote(Leader, third, 1)), 409);
}

TEST_F(Alliances, ChatReachesTheOthersUnderTheWritersOwnNameAndStaysAsHistory) {
  Member.Publish(
      Topic, "{'type': 100, 'message_info': {'uid': '1', 'uname': 'Lea', 'ally_role': 0, 'msg': 'Hello'}}");
  const Dic line = Leader.Take(100);
  EXPECT_EQ(Text(line, "message_info/uname"), "Mem");
  EXPECT_EQ(At(line, "message_info/ally_role"), 3);
  EXPECT_FALSE(Member.Take(100));

  std::vector<int> history;
  for (const Node& entry : Find(Member.Greet(), "2/services/chat/topics/1/history")->AsList()->GetElements())
    history.push_back(At(entry, "type"));
  EXPECT_THAT(history, ElementsAre(102, 420, 100));
}

TEST_F(Alliances, StrangersReadNeitherTheChatNorTheGreetingOfNewMembers) {
  Caller& spy = Add(Progress::Trained);
  spy.Call("alliance.create", "{'name': 'Moles'}");
  std::string topics = "{'id': '" + Topic + "'}";
  for (int i = 0; i < 100; ++i) topics += ", {'id': 'a" + std::to_string(i) + "'}";
  spy.Call("alliance.fake_notification",
           "{'type': 403, 'arguments': {'services': {'chat': {'topics': [" + topics + "]}}}}");
  Member.Publish(Topic, "{'type': 100}");
  EXPECT_TRUE(Leader.Take(100));
  EXPECT_FALSE(spy.Take(100));

  Leader.Call("alliance.edit", "{'properties': {'welcome_message': 'Knock twice'}}");
  EXPECT_EQ(Text(GetInfo(), "welcome_message"), "Knock twice");
  EXPECT_EQ(Text(spy.Call("alliance.info", Own), "result/alliance_info/welcome_message"), "");
}

TEST_F(Alliances, AHastyMemberLeavesTheOthersAlone) {
  const auto edit = [this] {
    return ErrorOf(Leader.Call("alliance.edit", "{'properties': {'description': 'x'}}"));
  };
  for (int i = 0; i < 100; ++i) {
    edit();
    Fight(Leader, 3, 0);
  }
  std::map<int, int> heard;
  Member.Call("alliance.id");
  for (const int type : {105, 421}) {
    while (Member.Take(type)) ++heard[type];
    EXPECT_GE(heard[type], 10) << type;
    EXPECT_LE(heard[type], 20) << type;
  }
  EXPECT_EQ(edit(), 409);
  Wait(10);
  EXPECT_EQ(edit(), 0);
}

TEST_F(Alliances, ReportsOfThreePlayersBanFromTheChatForWhatWasSaid) {
  Caller* const reporters[] = {&Leader, &Add(Progress::New), &Add(Progress::New), &Add(Progress::New)};
  const auto report = [&](Caller& reporter, const std::string& line) {
    reporter.Call("chat.report.user", About("reported_id", Member, ", 'message': {'id': '" + line + "'}"));
  };
  Member.Publish(Topic, "{'type': 100, 'message_info': {'id': 'among us', 'msg': 'x'}}");
  Member.Publish("chat.public", "{'type': 100, 'message_info': {'id': 'to all', 'msg': 'x'}}");
  for (Caller* reporter : reporters) {
    report(*reporter, "never said");
    report(*reporter, "among us");  // which three of them can't have read
  }
  for (int i = 0; i < 3; ++i) report(*reporters[1], "to all");
  EXPECT_FALSE(Member.Take(307));
  // As clients do, which know the ids of their own lines only.
  reporters[2]->Call("chat.report.user",
                     About("reported_id", Member, ", 'message': {'id': '', 'text': 'x'}"));
  EXPECT_EQ(At(Member.Take(307), "ban_end_time"), GetNow() + kDay);
  EXPECT_EQ(ErrorOf(Member.Publish("chat.public", "{'type': 100}")), 403);

  Wait(kDay);
  for (Caller* reporter : reporters) report(*reporter, "to all");
  EXPECT_EQ(ErrorOf(Member.Publish("chat.public", "{'type': 100}")), 0) << "the same line bans once";
}

TEST_F(Alliances, APersonsPaceIsAllowedInTheChatAndAFloodIsNot) {
  const auto write = [this] { return ErrorOf(Member.Publish(Topic, "{'type': 100}")); };
  // Also of someone who has written on while the line was down.
  for (int line = 0; line < 30; ++line) EXPECT_EQ(write(), 0);
  EXPECT_EQ(write(), 409);
  Wait(18);
  for (int line = 0; line < 40; ++line) {
    Wait(2);
    EXPECT_EQ(write(), 0);
  }
}

TEST_F(Alliances, ADozenWhoFloodTheChatsTogetherHaveToPauseAndSilenceNobody) {
  std::vector<Caller*> dozen;
  for (int i = 0; i < 12; ++i) dozen.push_back(&Add(Progress::Trained));
  for (Caller* player : dozen) player->Call("alliance.join", Own);
  const auto flood = [&](const std::string& topic) {
    int lines = 0;
    for (int round = 0; round < 40; ++round) {
      for (Caller* player : dozen) lines += ErrorOf(player->Publish(topic, "{'type': 100}")) == 0;
    }
    return lines;
  };
  EXPECT_EQ(flood(Topic), 12 * 30) << "of which the history keeps a hundred";
  Wait(600);
  EXPECT_EQ(flood("chat.public"), 100 + 12);
  for (const std::string& topic : {Topic, std::string("chat.public")})
    EXPECT_EQ(ErrorOf(Member.Publish(topic, "{'type': 100}")), 0) << topic;
}

TEST_F(Alliances, WhoIsThereIsToldAtOnceAndThenEveryFewSeconds) {
  const auto hear = [this] {
    std::vector<int> numbers;
    while (const Dic presence = Leader.Take(308)) numbers.push_back(At(presence, "topic_members"));
    return numbers;
  };
  Wait(5);
  hear();
  Wait(5);
  Caller& guest = Add(Progress::Trained);
  EXPECT_THAT(hear(), ElementsAre(3));
  for (int visit = 0; visit < 50; ++visit) {
    guest.HangUp();
    Server.Poll();
    guest.Greet();
  }
  guest.HangUp();
  EXPECT_THAT(hear(), ElementsAre());
  Wait(5);
  EXPECT_THAT(hear(), ElementsAre(2)) << "and only the latest number";
}

TEST_F(Alliances, WhoComesAndGoesAllTheTimeHasToPause) {
  Caller& gadfly = Add(Progress::Trained);
  const auto join = [&] { return ErrorOf(gadfly.Call("alliance.join", Own)); };
  int visits = 0;
  for (; visits < 100 && join() == 0; ++visits) EXPECT_EQ(ErrorOf(gadfly.Call("alliance.member.leave")), 0);
  EXPECT_GE(visits, 3);
  EXPECT_LE(visits, 10);
  int lines = 0;
  while (Leader.Take(102)) ++lines;
  EXPECT_EQ(lines, visits);
  // What the others say pushes the visits out of the chat's history.
  for (int i = 0; i < 10; ++i) {
    Caller& member = Add(Progress::Trained);
    member.Call("alliance.join", Own);
    for (int line = 0; line < 10; ++line) member.Publish(Topic, "{'type': 100}");
  }
  EXPECT_EQ(join(), 409);
  Wait(600);
  EXPECT_EQ(join(), 0);
}

TEST_F(Alliances, AnApplicantIsAcceptedOrDeclinedAndAKickedMemberHearsNoMore) {
  Leader.Call("alliance.edit", "{'properties': {'type': 1}}");
  EXPECT_EQ(At(Member.Take(105), "properties/type"), 1);
  Caller& first = Add(Progress::Trained, "First");
  Caller& second = Add(Progress::Trained);
  Caller& third = Add(Progress::Trained);
  for (Caller* player : {&first, &second, &third}) player->Call("alliance.request.join", Own);
  EXPECT_EQ(At(Leader.Take(4), "requested_at"), At(GetInfo(), "candidates/0/requestedAt"));

  EXPECT_EQ(At(Leader.Call("alliance.member.accept", About("new_member_id", first)), "result/new_role"), 3);
  EXPECT_GT(At(first.Take(1), "services/chat/topics/0/subscription_id"), 0);
  EXPECT_EQ(Text(first.Take(101), "accepted_user_name"), "First");
  Leader.Call("alliance.member.decline", About("denied_user_id", second));
  EXPECT_TRUE(At<bool>(GetInfo(), "candidates/0/rejected"));
  third.Call("alliance.create", "{'name': 'Terns'}");
  EXPECT_EQ(ErrorOf(Leader.Call("alliance.member.accept", About("new_member_id", third))), 1005);

  EXPECT_EQ(At(Leader.Call("alliance.member.kickoff", About("kicked_user_id", first)), "result/user_id"),
            first.UserId);
  EXPECT_EQ(Text(Member.Take(103), "kicked_user_name"), "First");
  Member.Publish(Topic, "{'type': 100}");
  EXPECT_TRUE(first.Take(2));
  EXPECT_FALSE(first.Take(100));
  EXPECT_FALSE(first.LogIn()->ContainsKey("alliance"));
}

TEST_F(Alliances, WhoCannotJoinReadsWhy) {
  const Node texts =
      ParseJson(Engine::ReadFile(Engine::Folders::Get().Assets / "localization/en.json").value());
  Caller& outsider = Add(Progress::Trained);
  const auto refuse = [&](Caller& player, const char* procedure, const std::string& alliance) {
    const std::string key = Text(player.Call(procedure, alliance), "error/message");
    EXPECT_TRUE(texts->AsDic()->ContainsKey(key)) << procedure << alliance << key;
  };
  const auto edit = [&](const std::string& properties) {
    Leader.Call("alliance.edit", "{'properties': " + properties + "}");
  };
  refuse(outsider, "alliance.join", "{'alliance_id': '0'}");
  refuse(outsider, "alliance.request.join", Own);
  refuse(outsider, "alliance.member.leave", Own);
  refuse(Member, "alliance.join", Own);
  edit("{'type': 1, 'minimum_score': 9000}");
  refuse(outsider, "alliance.request.join", Own);
  edit("{'minimum_score': 0}");
  outsider.Call("alliance.request.join", Own);
  Leader.Call("alliance.member.decline", About("denied_user_id", outsider));
  refuse(outsider, "alliance.request.join", Own);

  Caller& master = Add(Progress::Master);
  master.Call("alliance.edit", "{'properties': {'type': 0}}");
  const std::string full =
      "{'alliance_id': '" + Text(master.Call("alliance.id"), "result/alliance_id") + "'}";
  EXPECT_EQ(Count(master.Call("alliance.info", full), "result/alliance_info/members"), 50);
  refuse(outsider, "alliance.join", full);
}

TEST_F(Alliances, AnInvitationLetsIntoAClosedAllianceOnce) {
  Leader.Call("alliance.edit", "{'properties': {'type': 2}}");
  Caller& guest = Add(Progress::Trained);
  Leader.Call("alliance.invite.send", About("receiver_id", guest));
  const std::string invitation = "{'message_id': '" + Text(guest.Command("messages.get"), "msgs/1/id") + "'}";
  EXPECT_EQ(ErrorOf(guest.Call("alliance.invite.accept", invitation)), 0);
  EXPECT_TRUE(guest.Take(1) && Member.Take(102));
  EXPECT_EQ(ErrorOf(Leader.Call("alliance.invite.send", About("receiver_id", guest))), 0);
  guest.Call("alliance.member.leave");
  EXPECT_EQ(ErrorOf(guest.Call("alliance.invite.accept", invitation)), 404);
}

TEST_F(Alliances, InvitationsGoWithTheirAllianceAndNoLetterPushesOutAPrize) {
  Caller& host = Add(Progress::Trained);
  const auto id = static_cast<std::uint64_t>(Leader.UserId);
  Server.SendMessages(id, R"([{"type": "reward", "params": {"Subject": "A prize"}}])");
  const auto getLetters = [&] { return Leader.Command("messages.get"); };
  host.Call("alliance.create", "{'name': 'Flies'}");
  host.Call("alliance.invite.send", About("receiver_id", Leader));
  EXPECT_EQ(Text(getLetters(), "msgs/2/type"), "invitation");
  host.Call("alliance.member.leave");
  EXPECT_EQ(Count(getLetters(), "msgs"), 2);

  for (int i = 0; i < 200; ++i) Server.SendMessages(id, R"([{"type": "news", "params": {}}])");
  EXPECT_EQ(Text(getLetters(), "msgs/0/params/Subject"), "A prize");
}

TEST_F(Alliances, AFriendsLetterStaysWhateverInvitesThePlayer) {
  Caller& player = Add(Progress::Trained);
  Member.Command("messages.send", About("destination", player, ", 'params': {'Subject': 'Hi'}"));
  for (int i = 0; i < 100; ++i) {
    Caller& stranger = Add(Progress::Trained);
    stranger.Call("alliance.create", "{'name': 'Join us'}");
    stranger.Call("alliance.invite.send", About("receiver_id", player));
  }
  const Dic letters = player.Command("messages.get");
  EXPECT_EQ(Text(letters, "msgs/1/params/Subject"), "Hi");
  EXPECT_EQ(Text(letters, "msgs/2/type"), "invitation");
}

TEST_F(Alliances, ThereIsAlwaysOneLeaderUntilTheLastMemberLeaves) {
  Promote(Leader, Member, 1);
  Promote(Leader, Member, 0);
  EXPECT_EQ(At(Leader.Take(110), "new_role"), 1);
  EXPECT_EQ(At(Member.LogIn(), "alliance/role"), 0);

  Leader.HangUp();
  Member.Call("alliance.member.leave");
  const Node pending = Find(Leader.Greet(), "2/services/notification/pending")->AsList()->Get(0);
  EXPECT_EQ(At(pending, "type"), 109);
  Leader.Call("notification.received",
              "{'notification_id': '" + Text(pending, "payload/notification_id") + "'}");
  EXPECT_EQ(Count(Leader.Greet(), "2/services/notification/pending"), 0);

  Leader.Call("alliance.member.leave");
  EXPECT_EQ(ErrorOf(Leader.Call("alliance.info", Own)), 404);
}

TEST_F(Alliances, TheTowerChestHoldsWhatTheShopNamesThoughTheAllianceHasFallenOrIsLeft) {
  const auto countLegendaries = [&] {
    return At(Member.Command("open_shop_chest", "{'chest_type': 'defenses_treasure_chest'}"),
              "rewards/cards/3017");
  };
  const auto save = [&](const std::string& tier, const std::string& owed = "") {
    Member.Command("sync", "{'key': 'data', 'value': {'City': {}, 'AllianceTierShop': " + tier +
                               ", 'PendingShopChests': [" + owed + "]}}");
  };
  EXPECT_EQ(countLegendaries(), 0);
  Server.SetTrophies(static_cast<std::uint64_t>(Leader.UserId), 60'000);
  EXPECT_EQ(countLegendaries(), 2) << "the news of it may be quicker than a saved game";
  Server.SetTrophies(static_cast<std::uint64_t>(Leader.UserId), 0);
  EXPECT_EQ(countLegendaries(), 0);
  save("7");
  EXPECT_EQ(countLegendaries(), 2) << "the tables may have lost a tier";
  save("6");
  EXPECT_EQ(countLegendaries(), 2);
  Member.Call("alliance.member.leave");
  EXPECT_EQ(countLegendaries(), 2);
  // The game died before the chest was opened, and the next one has heard of the fall.
  save("5", "{}");
  EXPECT_EQ(countLegendaries(), 2);
  save("5");
  EXPECT_EQ(countLegendaries(), 0);
}

TEST_F(Alliances, DonationsAreLimitedAndWaitInTheInboxUntilTheyAreCredited) {
  Leader.Call("donation.card.request", "{'card_id': 1101}");
  const auto give = [&](const std::string& good) {
    return ErrorOf(Member.Call("donation." + good + ".donate", About("requester_user_id", Leader)));
  };
  EXPECT_THAT((std::vector{give("card"), give("card"), give("card"), give("mana")}),
              ElementsAre(0, 0, 409, 404));
  EXPECT_TRUE(Member.Take(405)) << "the giver hears of it too";
  EXPECT_EQ(At(GetInfo(), "donations/cards/0/received/2"), 2);
  EXPECT_EQ(At(Member.LogIn(), "donations/cards/current_donation_weight"), 2);

  Leader.Call("donation.mana.request");
  give("mana");
  for (int i = 0; i < 5; ++i) Leader.Call("donation.mana.auto_donate", "{'user_name': 'Old Maren'}");
  const Dic data = Leader.LogIn();
  EXPECT_EQ(At(data, "extra_mana") + Count(data, "donations/mana/inbox"), 0);
  EXPECT_EQ(Count(Leader.Call("donation.inbox"), "result/donations/mana/inbox"), 3);
  Leader.Call("donation.mana.inbox.reset");
  EXPECT_EQ(At(Leader.LogIn(), "extra_mana"), 3);
  for (Caller* player : {&Leader, &Member}) player->Call("matchmaking.match.start");
  EXPECT_EQ(At(Leader.Take(502), "game_info/your_extra_mana"), 3);
  EXPECT_EQ(Count(Leader.Call("donation.inbox"), "result/donations/cards/inbox"), 2);

  Wait(8 * kHour);
  EXPECT_EQ(Count(GetInfo(), "donations/cards"), 0);
  EXPECT_EQ(ErrorOf(Leader.Call("donation.card.request", "{'card_id': 1101}")), 0);
}

TEST_F(Alliances, AGiftIsKeptForBothSidesUntilTheyHaveBookedIt) {
  Leader.Call("donation.card.request", "{'card_id': 1101}");
  for (int i = 0; i < 2; ++i) Member.Call("donation.card.donate", About("requester_user_id", Leader));
  const auto getInbox = [&] { return Find(Leader.Call("donation.inbox"), "result/donations/cards/inbox"); };
  const Node first = getInbox()->AsList()->Get(0);
  Leader.Call("donation.card.inbox.reset", "{'credited': [" + ToJson(*first) + "]}");
  ASSERT_EQ(getInbox()->AsList()->GetCount(), 1) << "the second came while that was on its way";
  EXPECT_EQ(At(getInbox(), "0/number"), 2);
  Leader.Call("donation.card.inbox.reset");
  EXPECT_EQ(getInbox()->AsList()->GetCount(), 0) << "an older client has credited all";

  const auto getBills = [&] { return Find(Member.Call("alliance.id"), "result/bills"); };
  ASSERT_EQ(getBills()->AsList()->GetCount(), 2);
  EXPECT_EQ(At(getBills(), "0/card_id"), 1101);
  const auto save = [&](const std::string& list) {
    Member.Command("sync", "{'key': 'data', 'value': {'City': {}" + list + "}}");
    EXPECT_EQ(Count(Member.LogIn(), "user/PaidBills"), 0);
    return getBills()->AsList()->GetCount();
  };
  EXPECT_EQ(save(", 'PaidBills': ['" + Text(getBills(), "0/id") + "']"), 1);
  EXPECT_EQ(save(", 'PaidBills': []"), 1);
  EXPECT_EQ(save(""), 0) << "an older client holds all";
}

TEST_F(Alliances, ProgressGivesTheOthersAGiftThatIsClaimedOnce) {
  Leader.Command("dragon.evolve", "{'dragon_name': 'fire_01', 'level': 2}");
  const Dic gift = Member.Take(403);
  EXPECT_EQ(Text(gift, "gift_params/from"), "Lea");
  EXPECT_EQ(At(gift, "gift_params/rewards/0/amount"), 15);
  EXPECT_FALSE(Leader.Take(403));

  const std::string claim = "{'gift_id': '" + Text(gift, "gift_id") + "'}";
  EXPECT_EQ(ErrorOf(Member.Call("gift.claim", claim)), 0);
  EXPECT_EQ(ErrorOf(Member.Call("gift.claim", claim)), 409);
  Wait(3 * kDay);
  Member.LogIn();
  EXPECT_EQ(ErrorOf(Member.Call("gift.claim", claim)), 0) << "the client ended before it saved what it got";
  Member.Command("sync", "{'key': 'data', 'value': {'City': {}, 'ReceivedGifts': []}}");
  Member.LogIn();
  EXPECT_EQ(ErrorOf(Member.Call("gift.claim", claim)), 0) << "it saved before it had the answer";
  const std::string ids = "['" + Text(gift, "gift_id") + "']";
  Member.Command("sync", "{'key': 'data', 'value': {'City': {}, 'ReceivedGifts': " + ids + "}}");
  EXPECT_EQ(Count(Member.LogIn(), "user/ReceivedGifts"), 0) << "an older client would save it again";
  EXPECT_EQ(ErrorOf(Member.Call("gift.claim", claim)), 409);
  Leader.Command("castle.upgrade", "{'level': 2}");
  Member.Call("gift.remove_all");
  EXPECT_EQ(Count(Member.Call("gift.get_inbox"), "result/gifts"), 1);
}

TEST_F(Alliances, NobodyEarnsMoreThanAFewGiftsAMinuteForLongAlsoOfThoseThatComeBack) {
  const auto count = [&] { return Count(Member.Call("gift.get_inbox"), "result/gifts"); };
  for (int level = 0; level < 7; ++level) Leader.Command("castle.upgrade", "{'level': 2}");
  EXPECT_EQ(count(), 7) << "whoever has saved up cards upgrades them in one go";
  for (int level = 0; level < 100; ++level) Leader.Command("castle.upgrade", "{'level': 2}");
  EXPECT_EQ(count(), 50);

  int received = 0;
  for (int minute = 0; minute < 40; ++minute) {
    Wait(60);
    for (int level = 0; level < 10; ++level) Leader.Command("castle.upgrade", "{'level': 2}");
    received += count();
    for (const Node& gift : Find(Member.Call("gift.get_inbox"), "result/gifts")->AsList()->GetElements())
      Member.Call("gift.remove", "{'gift_id': '" + Text(gift, "id") + "'}");
  }
  EXPECT_EQ(received, 50 + 39 * 5);
  EXPECT_EQ(count(), 0);
  Member.LogIn();
  EXPECT_EQ(count(), 50) << "the client never saved what they brought";
}

TEST_F(Alliances, APacketThatIsUndoneUsesUpNobodysShareOfGifts) {
  std::string upgrades;
  for (int i = 0; i < 60; ++i)
    upgrades += "{'cid': '" + std::to_string(i) + "', 'cmd': 'castle.upgrade', 'args': {'level': 2}}, ";
  const Dic packet = Caller::Parse("{'pid': 1, 'commands': [" + upgrades + "null]}");
  EXPECT_EQ(Leader.Post("packet", ToJson(*packet)).Status, 400);
  EXPECT_FALSE(Member.Take(403));
  Leader.Command("castle.upgrade", "{'level': 2}");
  EXPECT_TRUE(Member.Take(403));
}

TEST_F(Alliances, TwelveFlagsFillTheFirstLevelOfTheirChest) {
  for (const int last : {2, 3}) {
    for (const int flags : {3, 3, 3, last}) Fight(Leader, flags, 0);
    Wait(At(Leader.Call("alliance_chest.info"), "result/finish_time") - GetNow());
    EXPECT_EQ(Leader.Take(402) != nullptr, last == 3);
  }
}

TEST_F(BackendTest, MadeUpPlayersAcceptAskGiveAndFillTheChest) {
  Caller& player = Add(Progress::Trained);
  EXPECT_EQ(Count(player.Call("alliance.search", "{'suggested': true, 'min_level': 5, 'type': 0}"),
                  "result/search"),
            2);
  const std::string wing =
      "{'alliance_id': '" +
      Text(player.Call("alliance.search", "{'filter_name': 'QUIET'}"), "result/search/0/id") + "'}";
  Caller& idler = Add(Progress::Trained);
  Caller& helper = Add(Progress::Trained);
  for (Caller* applicant : {&player, &idler, &helper}) {
    // It wants more trophies than newcomers have.
    Server.SetTrophies(static_cast<std::uint64_t>(applicant->UserId), 700);
    applicant->Call("alliance.request.join", wing);
    Server.SetTrophies(static_cast<std::uint64_t>(applicant->UserId), 0);
  }
  Wait(5);
  EXPECT_EQ(Text(player.Take(1), "alliance_name"), "The Quiet Wing");

  // The backend may have rested until after the request's end.
  player.Call("donation.mana.request");
  player.Call("donation.card.request", "{'card_id': 1101}");
  Wait(9 * kHour);
  EXPECT_EQ(Count(player.Call("donation.inbox"), "result/donations/mana/inbox"), 3);
  EXPECT_EQ(Count(player.Call("donation.inbox"), "result/donations/cards/inbox"), 12);
  Server.SetTrophies(static_cast<std::uint64_t>(player.UserId), 2000);
  Wait(5);
  EXPECT_EQ(Count(player.Call("donation.inbox"), "result/donations/cards/inbox"), 12)
      << "an old request doesn't grow with the player's league";
  EXPECT_EQ(ErrorOf(player.Call("donation.card.donate",
                                "{'requester_user_id': '" + Text(player.Take(404), "user_id") + "'}")),
            0);

  for (int i = 0; i < 12; ++i) Fight(player, 3, 0);
  EXPECT_EQ(At(player.Take(421), "flags"), 3);
  for (int i = 0; i < 2; ++i) Fight(helper, 3, 0);
  const Dic chest = player.Call("alliance_chest.info");
  Wait(At(chest, "result/finish_time") - GetNow());
  const Dic gift = player.Take(402);
  EXPECT_EQ(At(gift, "gift_params/position"), 1);
  EXPECT_GT(Count(gift, "gift_params/cards"), 0);
  EXPECT_TRUE(helper.Take(402));
  EXPECT_TRUE(idler.Take(1));
  EXPECT_FALSE(idler.Take(402)) << "who won no flags has no share";
  EXPECT_NE(Text(player.Call("alliance_chest.info"), "result/id"), Text(chest, "result/id"));
  WaitForMorning();
  EXPECT_EQ(Count(player.Call("gift.get_inbox"), "result/gifts"), 6)
      << "two milestones, the chest and what three mates share";
}

TEST_F(BackendTest, MadeUpPlayersHaveGoodAndBadDaysShareTheGoodOnesAndInviteTheLonely) {
  Caller& mate = Add(Progress::Trained);
  const Node harbour = Find(mate.Call("alliance.search", "{'filter_name': 'HARBOUR'}"), "result/search/0/id");
  mate.Call("alliance.join", "{'alliance_id': " + ToJson(*harbour) + "}");
  Caller& loner = Add(Progress::Loner);
  Fight(loner, 3, 0);

  const auto getBest = [&] { return At(mate.Query("leaderboard"), "top/0/score"); };
  int better = 0, gifts = 0;
  for (int day = 0; day < 60; ++day) {
    const int before = getBest();
    Wait(kDay);
    WaitForMorning();
    better += getBest() > before;
    while (mate.Take(403)) ++gifts;
  }
  EXPECT_TRUE(better > 15 && better < 45) << better;
  EXPECT_TRUE(gifts > 60 && gifts < 150) << gifts;
  EXPECT_LT(Count(mate.Call("gift.get_inbox"), "result/gifts"), 20)
      << "new ones aren't hidden below those of all these weeks";
  EXPECT_GT(At(mate.Query("alliance.tournament"), "leaderboard/0/contributions"), 0);

  const auto findLetters = [&](const std::string& subject) {
    std::vector<std::string> ids;
    for (const Node& letter : Find(loner.Command("messages.get"), "msgs")->AsList()->GetElements()) {
      if (Text(letter, "params/Subject_Key/Key") == subject) ids.push_back(Text(letter, "id"));
    }
    return ids;
  };
  EXPECT_EQ(findLetters("INBOX_NEW_SEASON_SUBJECT_KEY").size(), 1) << "of the one in which the player fought";
  const auto invitations = findLetters("INBOX_INVITATION_SUBJECT_KEY");
  ASSERT_EQ(invitations.size(), 1);
  loner.Call("alliance.invite.decline", "{'message_id': '" + invitations[0] + "'}");
  Wait(7 * kDay);
  WaitForMorning();
  EXPECT_TRUE(findLetters("INBOX_INVITATION_SUBJECT_KEY").empty()) << "a no is a no";

  Wait(10 * 365 * kDay);
  WaitForMorning();
  EXPECT_NEAR(getBest(), 4200, 130) << "a season's end takes the rest from them, too";
}

}  // namespace
}  // namespace Server::Testing
