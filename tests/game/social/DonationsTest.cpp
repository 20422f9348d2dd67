#include "framework/attributes/JsonAttrSerializer.h"
#include "game/events/ScreenEvents.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/saved/UserDataAttrConverter.h"
#include "game/utils/LocalizationUtils.h"
#include "tests/game/social/AllianceFixture.h"

namespace KT {
namespace {

class AllianceDonations : public AllianceFixture {
 protected:
  static constexpr int kCard = 1101;
  /// From Ann.
  static constexpr char kGift[] =
      "{'type': 405, 'user_id': '5', 'user_name': 'Ann', 'requester_user_id': '42', 'request_id': 'r', "
      "'number': 1}";

  AllianceDonations() { Player->AddUnitCards(Config.FindUnitById(kCard)->Type, 1, {}); }

  /// What the backend keeps, with so many cards and so much mana from one mate, whose gifts before `first`
  /// have been confirmed.
  static std::string Inbox(int cards, int mana = 0, int first = 1) {
    const auto list = [first](int count) {
      std::string gifts;
      for (int number = first; number < first + count; number++) {
        gifts += gifts.empty() ? "" : ",";
        gifts += "{'user_id': '5', 'user_name': 'Ann', 'request_id': 'r', 'card_id': 1101, 'number': " +
                 std::to_string(number) + ", 'time': " + std::to_string(Now) + "}";
      }
      return "{'inbox': [" + gifts + "]}";
    };
    return "{'cards': " + list(cards) + ", 'mana': " + list(mana) + "}";
  }
  void AnswerInbox(int cards, int mana = 0, int first = 1) {
    Answer("donation.inbox", "{'donations': " + Inbox(cards, mana, first) + "}");
  }
  void ConfirmCredit() {
    Answer("donation.card.inbox.reset");
    Answer("donation.mana.inbox.reset");
  }

  int CountCards() const { return Player->FindUnitByModelId(kCard)->NumCards; }
};

TEST_F(AllianceDonations, WhatWasGivenWhileThePlayerWasAwayIsCreditedOnce) {
  const int before = CountCards();
  SocialService& service = Start(kAlliance, Inbox(1));
  int refreshes = 0;
  service.GetDonationsController().EventProcessAfterBackground.Add({this, [&] { refreshes++; }});
  Connect();
  LoadAlliance();
  EXPECT_THAT(GetCalls(), testing::Contains("donation.inbox").Times(1));
  AnswerInbox(2, 1);
  EXPECT_EQ(CountCards() - before, 2) << "the login's list is replaced";
  EXPECT_EQ(Player->ExtraMana, 1);
  EXPECT_EQ(refreshes, 1);

  // The connection is lost before the backend hears of it. Meanwhile there was one more card.
  Disconnect();
  Connect();
  LoadAlliance();
  AnswerInbox(3, 1);
  EXPECT_EQ(CountCards() - before, 3);
  EXPECT_EQ(Player->ExtraMana, 1);
  ConfirmCredit();

  service.GetDonationsController().InitDonationsInBox();
  AnswerInbox(1, 0, 4);
  EXPECT_EQ(CountCards() - before, 4) << "this one is new";
}

TEST_F(AllianceDonations, AGiftThatIsSeenIsCreditedAtOnceAndNotAgainFromTheInbox) {
  SocialService& service = StartAsMember();
  AnswerInbox(0);
  const int before = CountCards();
  std::string heard;
  service.GetDonationsController().EventProcessDonation.Add(
      {this, [&](const std::string& requester, const std::string& donor, int card, auto) {
         heard += donor + ">" + requester + ":" + std::to_string(card) + " ";
       }});

  // The inbox was described before the first gift was confirmed.
  service.GetDonationsController().InitDonationsInBox();
  Notify(kGift);
  AnswerInbox(1);
  EXPECT_EQ(CountCards() - before, 1);

  Notify("{'type': 405, 'user_id': '42', 'user_name': 'Me', 'requester_user_id': '5', 'request_id': 's'}");
  Notify("{'type': 407, 'user_id': '5', 'user_name': 'Ann', 'requester_user_id': '42', 'request_id': 't'}");
  EXPECT_EQ(heard, "5>42:1101 42>5:1101 ") << "nobody has asked for mana";
  EXPECT_EQ(CountCards() - before, 1);
  EXPECT_EQ(
      service.GetAllianceData()->GetRequestDonation("42", TypeDonation::CARD)->GetTotalDonationsReceived(),
      1);
  EXPECT_EQ(service.GetAllianceData()
                ->GetMember("5")
                ->GetComponent<KTAllianceMemberBasicData>()
                ->WeeklyCardDonations,
            1);
}

TEST_F(AllianceDonations, ACardIsCreditedOnceAlthoughTheGameIsKilledBeforeItsConfirmation) {
  StartAsMember();
  AnswerInbox(0);
  const int before = CountCards();
  Notify(kGift);
  const auto saved = Model::Persistence::AttrConverters::UserDataAttrConverter::ToAttr(*Player);
  const std::string credited =
      Quarrow::Attributes::JsonAttrSerializer().SerializeString(*saved->Get("UnconfirmedCards"));
  const auto restart = [&](int first) {
    Disconnect();
    Replace(Load(*saved));
    Start(kAlliance, "{'credited': " + credited + "}");
    Connect();
    Answer("alliance.id", "{'alliance_id': '7'}");
    Answer("alliance.info", kMembers);
    Answer("alliance_chest.info");
    AnswerInbox(1, 0, first);
    return CountCards() - before;
  };
  EXPECT_EQ(restart(1), 1);
  // The backend has heard of it, but the game was killed before it saved that. Then Ann gave another card.
  EXPECT_EQ(restart(2), 2);
}

TEST_F(AllianceDonations, TheBackendIsToldWhatWasCreditedAndKeepsTheRest) {
  StartAsMember();
  AnswerInbox(0);
  Notify(kGift);
  const auto credited = Answer("donation.card.inbox.reset")->Get("credited")->AsList();
  ASSERT_EQ(credited->GetCount(), 1);
  EXPECT_EQ(*credited->Get(0), *Read("{'user_id': '5', 'request_id': 'r', 'number': 1}"));
}

TEST_F(AllianceDonations, WhoeverGivesBooksItOnceAlthoughTheAnswerWasLost) {
  DonationsController& donations = StartAsMember().GetDonationsController();
  AnswerInbox(0);
  const int cards = CountCards();
  const int experience = Player->GetTotalExperience();
  donations.Donate("5", kCard, TypeDonation::CARD, 0, {});
  GetCalls();
  for (int login = 0; login < 2; login++) {
    Disconnect();
    Connect();
    Answer("alliance.id",
           "{'alliance_id': '7', 'bills': "
           "[{'id': 'b', 'type': 'donation', 'card_id': 1101, 'request_id': 'r', 'gold': 0}]}");
    EXPECT_EQ(cards - CountCards(), 1);
    EXPECT_EQ(donations.GetDonationsModel().AmountCards, 1) << "of what may be given in a day";
  }
  EXPECT_GT(Player->GetTotalExperience(), experience);
  const auto saved = Model::Persistence::AttrConverters::UserDataAttrConverter::ToAttr(*Player);
  EXPECT_TRUE(saved->Get("PaidBills")->AsList()->Contains(Quarrow::Attributes::MakeValue("b")));
}

TEST_F(AllianceDonations, OneNoticeTellsOfAllThatADonorGave) {
  Quarrow::Locale::LocalizationUtils::SetLookup(
      {this, [](const std::string& key, const std::string&, bool) { return key + " {0} {1}"; }});
  std::vector<std::string> notices;
  Listen<Events::NotificationEvent>({this, [&](const auto& notice) { notices.push_back(notice.Message); }});
  DonationsController& donations = StartAsMember().GetDonationsController();
  AnswerInbox(2, 1);
  donations.AddToPendingNotification("Later");
  donations.ShowNotifications();
  donations.ShowNotifications();
  EXPECT_THAT(notices, testing::ElementsAre("CHAT_NOTIFICATION_FLOATING_DONATION_CARD_KEY Ann 2",
                                            "CHAT_NOTIFICATION_FLOATING_DONATION_MANA_KEY Ann 1", "Later"));
}

TEST_F(AllianceDonations, TheRepliesToRequestsAndGiftsReachThePlayer) {
  DonationsController& donations = StartAsMember().GetDonationsController();
  int notices = 0;
  Listen<Events::NotificationEvent>({this, [&](const auto&) { notices++; }});
  donations.RequestCard(kCard);
  EXPECT_EQ(Answer("donation.card.request")->Get<int>("card_id"), kCard);
  donations.RequestDonation(TypeDonation::CARD);
  donations.RequestDonation(TypeDonation::MANA);
  EXPECT_EQ(notices, 0);
  Refuse("donation.mana.request");
  EXPECT_EQ(notices, 1);

  auto& model = donations.GetDonationsModel();
  constexpr int kTooEarly = 409;
  for (const int refusal : {400, kTooEarly}) {
    model.RequestCard(100);
    donations.RequestCard(kCard);
    Refuse("donation.card.request", refusal);
    EXPECT_EQ(model.HasActiveCooldownByRequestCard(), refusal == kTooEarly);
  }

  std::string replies;
  const auto note = [&](int card, const std::string& request, const std::string& requester, auto,
                        const Error& error, const auto&) {
    replies += std::to_string(card) + request + requester + std::to_string(error.Code) + " ";
  };
  donations.Donate("5", kCard, TypeDonation::CARD, 0, {this, note});
  donations.Donate("5", 0, TypeDonation::MANA, 0, {this, note});
  EXPECT_EQ(Answer("donation.card.donate", "{'request_id': 'r'}")->Get<std::string>("requester_user_id"),
            "5");
  Refuse("donation.mana.donate");
  EXPECT_EQ(replies, "1101r50 05409 ");
}

}  // namespace
}  // namespace KT
