#include "framework/attributes/AttrList.h"
#include "framework/social/facebook/EmptyFacebook.h"
#include "framework/social/google/EmptyGoogle.h"
#include "game/goals/leaderboards/PopupLeaderboardsViewController.h"
#include "game/social/accounts/SocialManager.h"
#include "tests/game/goals/BoardsFixture.h"

namespace KT {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The places of the four queries among those that are sent at once.
enum Query : int { LocalPlayers, GlobalPlayers, LocalAlliances, GlobalAlliances };

class LeaderboardsPopup : public BoardsFixture {
 protected:
  LeaderboardsPopup() { Open(); }

  void Open() {
    Popup->ShowView();
    Pass(0.5);
  }
  void Expect(const std::vector<std::string>& names) {
    Pass(0.5);
    EXPECT_EQ(Read("userNameLbl"), names);
  }
  static std::string Ranking(const std::string& names, std::int64_t end = kStart + 100) {
    return "{'top': [{'name': '" + names + " 1'}, {'name': '" + names + " 2'}], 'user': {'name': 'Me'}, " +
           "'own': {}, 'name': 'SEASON_NAME_KEY', 'current_season_id': 's', 'end': " + std::to_string(end) +
           "}";
  }

  std::shared_ptr<PopupLeaderboardsViewController> Popup = Make<PopupLeaderboardsViewController>();
};

TEST_F(LeaderboardsPopup, EachRankingIsShownOnItsOwnTabInWhateverOrderTheyCome) {
  EXPECT_EQ(Http.Requests.at(LocalAlliances).GetQueryParams()->Get<std::string>("country_code"), "INT");
  Answer(Ranking("Flock"), GlobalAlliances);
  Expect({});
  EXPECT_TRUE(Sees("loadingSp"));
  Answer(Ranking("Player"), GlobalPlayers);
  Expect({"Player 1", "Player 2", "Me"});
  EXPECT_FALSE(Sees("loadingSp"));
  Answer(Ranking("Neighbour"));
  Expect({"Player 1", "Player 2", "Me"});
  EXPECT_THAT(Read("rankingNumberLbl"), ElementsAre("1", "2", "0"));

  Press("OwnCountry");
  Expect({"Neighbour 1", "Neighbour 2", "Me"});
  Press("Alliances");
  Expect({"Flock 1", "Flock 2"});
  Press("OwnCountry");
  Expect({});
  EXPECT_TRUE(Sees("loadingSp"));
  Answer(Ranking("Nest"));
  Expect({"Nest 1", "Nest 2"});
}

TEST_F(LeaderboardsPopup, ThePlayerHasAsManyCardsInTheListAsInTheOwnRow) {
  Answer("{'top': [{'id': '5', 'herd': 3}, {'id': '42', 'herd': 999}], 'user': {'id': '42', 'herd': 999}}",
         GlobalPlayers);
  Pass(0.5);
  const std::string own = std::to_string(Player->GetTotalNumerOfUnitsDiscovered());
  EXPECT_THAT(Read("amount"), ElementsAre("3", "0", own, "0", own, "0")) << "cards and trophies of each row";
}

TEST_F(LeaderboardsPopup, WhateverTheBackendAnswersThePopupCanBeClosed) {
  for (const char* answer : {"{}", "[]", "{'top': 5, 'user': [], 'prev': 'none'}", "{'top': [null, 3]}"}) {
    Answer(answer, GlobalPlayers);
    Pass(0.1);
    EXPECT_TRUE(Sees("emptyLabel")) << answer;
    Popup->HideView();
    Pass(0.5);
    EXPECT_FALSE(Sees("PopupLeaderboardsView"));
    // Those that are still under way come too late.
    while (Http.CountWaiting() > 0) Answer("{}");
    Open();
  }
  const auto& notices = Record<Events::NotificationEvent>();
  Answer("{'top': [");
  Http.Answer(500);
  Pass(0.5);
  EXPECT_FALSE(Sees("PopupLeaderboardsView"));
  EXPECT_EQ(notices.size(), 1u);
}

TEST_F(LeaderboardsPopup, AnEndedTournamentIsReportedOnceAndItsRankingsAreReplaced) {
  Answer(Ranking("Flock", kStart + 1000), GlobalAlliances);
  Answer(Ranking("Player", kStart + 100), GlobalPlayers);
  Now += 99;
  Pass(1);
  EXPECT_THAT(Queue.Commands, IsEmpty());
  Now += 5;
  Pass(1);
  EXPECT_THAT(Queue.Describe(), ElementsAre(R"(force_season_end {"season_id":"s","user_id":42})"));

  while (Http.CountWaiting() > 0) Answer("{}");
  Queue.Answer(0, "{}");
  EXPECT_EQ(Http.CountWaiting(), 0);
  Pass(1);
  ASSERT_EQ(Http.CountWaiting(), 4);
  Answer(Ranking("Newcomer", kStart + 9999), GlobalPlayers);
  Expect({"Newcomer 1", "Newcomer 2", "Me"});
  EXPECT_EQ(Queue.Commands.size(), 1u);
}

// ---- friends ----

struct Network final : Quarrow::Social::EmptyFacebook {
  Network() {
    for (int i = 0; i < 10; i++) _friends.emplace_back("f" + std::to_string(i), "", i % 2 == 0);
    SetInitializedFriends(true);
    Login();
  }
};

struct GamesAccount final : Quarrow::Social::EmptyGoogle {
  GamesAccount() {
    for (int i = 0; i < 98; i++) Friends.push_back({"g" + std::to_string(i)});
    Login();
  }
  void Logout(Quarrow::Base::ErrorDelegate cbk) override {
    EmptyGoogle::Logout();
    cbk({});
  }
  const std::vector<Quarrow::Social::GoogleUser>& GetFriends() const override { return Friends; }
  std::vector<Quarrow::Social::GoogleUser> Friends;
};

TEST_F(LeaderboardsPopup, FriendsOfAllAccountsAreRankedTogether) {
  Network network;
  GamesAccount games;
  Common::Services::Social::SocialManager manager(&games, nullptr);
  const Provided<Quarrow::Social::IFacebook> providedNetwork(&network);
  const Provided<Common::Services::Social::SocialManager> providedManager(&manager);
  Press("Friends");
  const auto friends = Http.Requests.back().GetQueryParams()->Get("friends")->AsDic();
  // Those who play, up to a hundred, and the player.
  EXPECT_EQ(friends->Get("fb")->AsList()->GetCount(), 5);
  EXPECT_EQ(friends->Get("gp")->AsList()->GetCount(), 95 + 1);

  // The ranking from before the log-out comes too late.
  Press("leaveGooglePlay");
  EXPECT_FALSE(Http.Requests.back().GetQueryParams()->Get("friends")->AsDic()->ContainsKey("gp"));
  Answer("[{'name': 'Ann'}, {'name': 'Bob'}]", Http.CountWaiting() - 2);
  Expect({});
  Answer("[{'name': 'Ann'}]", Http.CountWaiting() - 1);
  Expect({"Ann"});

  const std::size_t asked = Http.Requests.size();
  Press("Players");
  Press("Friends");
  Expect({"Ann"});
  EXPECT_EQ(Http.Requests.size(), asked);
}

}  // namespace
}  // namespace KT
