#include "framework/social/facebook/EmptyFacebook.h"
#include "framework/social/gamecenter/EmptyGameCenter.h"
#include "framework/social/google/EmptyGoogle.h"
#include "framework/social/links/FacebookLink.h"
#include "framework/social/links/GameCenterLink.h"
#include "framework/social/links/GooglePlayLink.h"
#include "tests/framework/backend/LoginFixture.h"

namespace Quarrow::Login {
namespace {

using enum LinkConfirmDecision;

struct PlayedFacebook final : Social::EmptyFacebook {
  PlayedFacebook() {
    _user = Social::FacebookUser("me", "Me");
    _user.AccessToken = "ACCESS";
  }
  void SendAppRequest(Social::FacebookAppRequest req, Social::FacebookAppRequestDelegate cbk) override {
    Invited = req.GetTo();
    cbk(req, {});
  }
  using EmptyFacebook::_friends;
  std::string Invited;
};

class AccountLinksTest : public LoginFixture {
 protected:
  AccountLinksTest() {
    login->AddLink(link);
    login->ConfirmLinkEvent.Add({this, [this](ILink&, LinkConfirmType type, const auto&, const auto& answer) {
                                   conflicts.push_back(type);
                                   answers.push_back(answer);
                                 }});
    appEvents.GetGameWillRestart().Add(
        0, {this, [this] {
              restarts++;
              Network::HttpRequest farewell;
              login->SetupHttpRequest(farewell, "packet");
              EXPECT_EQ(farewell.GetUrl()->ToString(),
                        "http://backend/api/255/ABCDEFGHIJ/packet?session_id=SESSION");
            }});
  }
  void AnswerWithConflict(int status, const std::string& token) {
    http.Answer(status, R"({"confirm_link_token": ")" + token + "\"}");
  }
  UsersDelegate RecordUsers() {
    return {this, [this](const UserList& found, const Base::Error& error) {
              users = found;
              result = error;
            }};
  }

  PlayedFacebook facebook;
  FacebookLink link{facebook, true};
  std::vector<LinkConfirmType> conflicts;
  std::deque<ConfirmBackLinkDelegate> answers;
  int restarts = 0;
  UserList users;
};

TEST_F(AccountLinksTest, RegistersANewAccountAndFindsItsFriends) {
  facebook._friends.emplace_back("pal", "Pal");
  LogIn();
  EXPECT_EQ(GetUrl(), "http://backend/api/255/ABCDEFGHIJ/user/link?session_id=SESSION");
  EXPECT_EQ(http.Requests.back().GetBody(), "security_token=" + login->GetSecurityToken() +
                                                "&provider_type=fb&external_id=me&fb_access_token=ACCESS");
  http.Answer(266);
  EXPECT_EQ(GetParam("ids"), R"({"fb":["pal"]})");
  http.Answer(200,
              R"([{"user_id": 9, "linked_accounts": [{"provider_type": "fb", "external_id": "pal"}]}, 1])");
  ASSERT_EQ(login->GetFriends().size(), 1u);
  EXPECT_EQ(login->GetFriends()[0]->GetName(), "Pal");
  EXPECT_EQ(login->GetUser()->GetName("fb"), "Me");

  facebook._friends.clear();
  facebook.Logout();
  EXPECT_TRUE(login->GetFriends().empty());
  facebook.Login();
  EXPECT_EQ(http.CountWaiting(), 0) << "the backend knows this account";
}

TEST_F(AccountLinksTest, ReportsRefusalsWithoutTheAccountsToken) {
  const std::pair<int, ErrorType> cases[] = {{264, ErrorType::LinkParse},
                                             {483, ErrorType::InvalidLinkData},
                                             {484, ErrorType::InvalidProviderToken},
                                             {503, ErrorType::Link}};
  for (const auto& [status, type] : cases) {
    facebook.Logout();
    LogIn();
    http.Answer(status, "<html>");
    EXPECT_EQ(errors, std::vector{type});
  }
  std::string tracked;
  for (const std::string& event : tracker.Describe()) tracked += event;
  EXPECT_NE(tracked.find(R"("fb_access_token":"")"), tracked.npos);
  EXPECT_EQ(tracked.find("ACCESS"), tracked.npos);
}

TEST_F(AccountLinksTest, BecomesTheAccountsOwnerOnlyOnAGoodAnswer) {
  struct Case {
    const char* Body;
    /// Empty for a new one.
    std::string StoredId;
    int Restarts;
    bool Fails;
  };
  for (const Case& sample : {Case{"255", "255", 0, false},
                             {"", "255", 0, true},
                             {R"("oops")", "255", 0, true},
                             {"<html>", "255", 0, true},
                             {R"("12)", "255", 0, true},
                             {"502 Bad Gateway", "255", 0, true},
                             {"0 results", "255", 0, true},
                             {"0", "", 1, true},
                             {"18446744073709551615\n", "18446744073709551615", 1, false},
                             {R"("77")", "77", 1, false}}) {
    SCOPED_TRACE(sample.Body);
    restarts = 0;
    facebook.Logout();
    LogIn();
    AnswerWithConflict(265, "t");
    answers.back()(Change);
    EXPECT_EQ(GetParam("decision") + GetParam("confirm_link_token"), "changet");
    http.Answer(200, sample.Body);
    EXPECT_EQ(login->UserHasRegistered() ? GetStoredId() : "", sample.StoredId);
    EXPECT_EQ(restarts, sample.Restarts);
    EXPECT_EQ(login->GetSessionId().empty(), sample.Restarts > 0);
    EXPECT_EQ(!errors.empty(), sample.Fails);
  }
  login->Login();
  EXPECT_EQ(GetParam("link_change") + ' ' + GetParam("link_change_code"), "1 265");
}

TEST_F(AccountLinksTest, AsksAgainWhenOnlyTheChoiceOfTheOtherGameDoesNotReachTheBackend) {
  LogIn();
  AnswerWithConflict(264, "t");
  for (const int status : {475, 200}) {
    answers.back()(Change);
    http.Answer(status, "<html>");  // no connection, and a sign-in page
  }
  ASSERT_EQ(answers.size(), 3u);
  answers.back()(Keep);
  http.Answer(475);
  EXPECT_EQ(answers.size(), 3u);
}

TEST_F(AccountLinksTest, AsksAboutOneConflictAtATimeAndPassesOverAVoidOne) {
  Social::EmptyGameCenter gameCenter("player");
  GameCenterLink other(gameCenter);
  login->AddLink(other);
  LogIn();
  EXPECT_EQ(http.Requests.at(1).GetParams()->Get<std::string>("ageGroup"), "unknown");
  AnswerWithConflict(264, "first");
  AnswerWithConflict(265, "second");
  facebook.Login();
  AnswerWithConflict(267, "third");
  ASSERT_EQ(answers.size(), 1u);

  answers.at(0)(Keep);
  EXPECT_EQ(answers.size(), 1u);
  http.Answer(200);
  answers.at(1)(Keep);
  EXPECT_EQ(http.CountWaiting(), 0);
  answers.at(2)(Cancel);
  http.Answer(200);
  using enum LinkConfirmType;
  EXPECT_EQ(conflicts, (std::vector{LooseToLinked, LinkedToLoose, LinkedToLinked}));
  EXPECT_FALSE(facebook.IsConnected());
  login->Dispose();
}

TEST_F(AccountLinksTest, GoesOnAfterALinkThatFails) {
  Social::EmptyGoogle google;
  GooglePlayLink failing(google, false);
  Start({});
  login->GetLinks().LoginLink(link, Record());
  EXPECT_TRUE(result.value().HasError()) << "it was never added";

  login->AddLink(failing, LinkMode::Normal);
  login->AddLink(link, LinkMode::Normal);
  LogIn();
  EXPECT_FALSE(facebook.IsConnected());
  login->GetLinks().LoginLinks(Record());
  EXPECT_EQ(errors, std::vector{ErrorType::LinkLogin});
  EXPECT_TRUE(facebook.IsConnected());
  EXPECT_FALSE(result.value().HasError());
}

TEST_F(AccountLinksTest, ALoginHearsNothingOfWhatWasAskedBeforeIt) {
  facebook._friends.emplace_back("pal", "Pal");
  LogIn();
  http.Answer(266);
  appEvents.TriggerGameWillRestart();
  http.Answer(475);  // the friends
  EXPECT_TRUE(errors.empty());

  login->Login([](const Base::Error&) { ADD_FAILURE() << "another login has taken its place"; });
  login->Login(Record());
  http.Answer(200, R"({"login_data": {"user_id": 7}})");
  EXPECT_EQ(GetStoredId(), "255");

  facebook.Login();
  http.Answer(482, "", 1);
  EXPECT_EQ(errors, std::vector{ErrorType::Link}) << "the game passes over it, and goes on with the login";
  http.Answer(200, kWelcome);
  EXPECT_FALSE(result.value().HasError());
}

TEST_F(AccountLinksTest, LooksUsersUpBlockByBlockAndRemembersThem) {
  UserDirectory& directory = login->GetUsers();
  directory.SetUserMappingsBlock(2);
  directory.GetUsersById({1, 2, 3}, RecordUsers());
  EXPECT_EQ(GetParam("ids"), R"({"qw":["1","2"]})");
  http.Answer(200, R"([{"user_id": 1}, {"user_id": 2}])");
  EXPECT_EQ(GetParam("ids"), R"({"qw":["3"]})");
  http.Answer(482);
  EXPECT_EQ(errors, std::vector{ErrorType::InvalidSession});
  EXPECT_EQ(users.size(), 2u);

  directory.GetUsersPhotosById({2}, 64, RecordUsers());
  EXPECT_EQ(http.CountWaiting(), 0);
  EXPECT_EQ(users.at(0)->GetId(), 2u);
  EXPECT_FALSE(result.value().HasError());
}

TEST_F(AccountLinksTest, SendsListsAndDeletesAppRequests) {
  AppRequests& requests = login->GetAppRequests();
  AppRequest gift("gift");
  gift.Recipients = {std::make_shared<User>(9), std::make_shared<User>(),
                     std::make_shared<User>(0, std::vector<UserMapping>{{"pal", "fb"}})};
  requests.SendAppRequest(gift, Record());
  EXPECT_EQ(http.Requests.back().GetBody(), R"({"type":"gift","to":{"qw":["9"],"fb":["pal"]}})");
  http.Answer(200);
  EXPECT_EQ(facebook.Invited, "pal");
  EXPECT_TRUE(result);

  std::string received;
  requests.GetReceivedAppRequests({this, [&](const std::vector<AppRequest>& all, const Base::Error&) {
                                     received = all.at(0).Type + all[0].Data->Get<std::string>("id");
                                   }});
  http.Answer(200, R"({"r1": {"type": "g"}})");
  EXPECT_EQ(received, "gr1");

  requests.DeleteAppRequest({"a", "b"});
  EXPECT_EQ(http.Requests.back().GetMethodName() + GetParam("request_ids"), "DELETEa,b");
}

TEST(User, IsThePersonWithTheSameIdOrAccount) {
  User known(7, {{"1", "fb"}});
  EXPECT_TRUE(User(0, {{"1", "fb"}}) == known);
  EXPECT_FALSE(User(8, {{"1", "gp"}}) == known);
  EXPECT_FALSE(User() == User());

  const User copy = known;
  User blank;
  EXPECT_TRUE(blank.Combine(known));
  known.AddName("Later");
  known.AddLink("2", "gp");
  EXPECT_EQ(copy.GetName() + blank.GetName(), "Later");
  EXPECT_FALSE(copy.HasLink("gp"));
}

TEST_F(AccountLinksTest, TakesNoAnswerThatIsCutOffForAWholeOne) {
  for (const char* conflict : {R"({"confirm_link_token": "t", "other": 1)", "{}", "7"}) {
    facebook.Logout();
    LogIn();
    http.Answer(265, conflict);
    EXPECT_EQ(errors, std::vector{ErrorType::LinkParse}) << conflict;
    EXPECT_TRUE(conflicts.empty());
  }

  const std::string whole = R"([{"user_id": 9223372036854775807}])";
  for (std::size_t length = 1; length <= whole.size(); length++) {
    login->GetUsers().GetUsersById({5}, RecordUsers());
    http.Answer(200, whole.substr(0, length));
    ASSERT_EQ(result.value().HasError(), length < whole.size()) << length;
  }
  EXPECT_EQ(users.at(0)->GetId(), 9223372036854775807u);
}

}  // namespace
}  // namespace Quarrow::Login
