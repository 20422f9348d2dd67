#include <random>

#include "engine/core/Console.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/backend/login/GenericData.h"
#include "framework/backend/quality/QuarrowQualityStats.h"
#include "tests/framework/backend/LoginFixture.h"

namespace Quarrow::Login {
namespace {

using namespace Attributes;
using LoginTest = LoginFixture;

constexpr const char* kFullAnswer =
    R"({"login_data": {"user_id": "42", "session_id": "SESSION", "linked_accounts": {"fb": "7"}}, "other": [{}],)"
    R"( "generic_data": {"ts": 1000, "social": {"websocket_endpoints": ["ws://a"]}}, "game_data": {"a": [1]}})";

TEST_F(LoginTest, StoresItsIdentityBeforeItAsksAndKeepsWhatTheBackendAnswers) {
  std::string order;
  login->NewUserStreamEvent.Add({this, [&](IStreamReader& reader) {
                                   order += ParseElement(reader)->AsDic()->GetKeys().at(0);
                                   return login->IsLogged();
                                 }});
  login->NewUserChangeEvent.Add({this, [&](bool changed) { order += changed ? " changed" : " same"; }});
  login->Login(Record());
  const std::string token = GetParam("security_token");
  EXPECT_EQ(GetUrl(), "http://backend/api/" + GetStoredId() + "/ABCDEFGHIJ/user/login");
  EXPECT_EQ(storage.Load("QuarrowLoginClientToken")->ToString(), token);
  EXPECT_FALSE(login->UserHasRegistered());

  http.Answer(200, kFullAnswer);
  EXPECT_FALSE(result.value().HasError());
  EXPECT_EQ(order, "a changed");
  EXPECT_TRUE(login->GetUser()->HasLink("fb", "7"));
  EXPECT_NEAR(static_cast<double>(Utils::TimeUtils::GetTimestamp()), 1000, 5);
  EXPECT_EQ(tracker.Events.at(0).Name + ' ' + tracker.Events.at(1).Name, "game.loading game.login");

  Network::HttpRequest later;
  login->SetupHttpRequest(later, "/packet");
  EXPECT_EQ(later.GetUrl()->ToString(), "http://backend/api/42/ABCDEFGHIJ/packet?session_id=SESSION");
  EXPECT_EQ(later.GetActivityTimeout(), 15);

  Start({});
  login->SetDeviceInfo(nullptr);
  login->Login();
  EXPECT_TRUE(login->UserHasRegistered());
  EXPECT_EQ(GetUrl(), "http://backend/api/42/0/user/login");
  EXPECT_EQ(http.Requests.back().GetBody(),
            "security_token=" + token + "&ts=" + GetParam("ts") + "&link_change=0&link_change_code=0");
}

TEST_F(LoginTest, ReportsEachRefusalOnceAndKeepsTheAccount) {
  struct Case {
    int Status;
    std::string Body;
    ErrorType Type;
    std::string Message;
  };
  const Case cases[] = {
      {480, "", ErrorType::InvalidSecurityToken, "The user cannot be recovered."},
      {486, "", ErrorType::InvalidPrivilegeToken, "Privilege token is invalid."},
      {482, "", ErrorType::Login, "HTTP Server responded with error code."},
      {403, R"({"error": {"message": "Banned"}})", ErrorType::Login, "Banned"},
      {500, "", ErrorType::Connection, "There was an error with the connection."},
      {200, "<html>", ErrorType::Connection, "There was an error with the connection."},
      {403, "<html>", ErrorType::Connection, "There was an error with the connection."},
      {403, R"({"message": "Forbidden"})", ErrorType::Connection, "There was an error with the connection."},
      {404, "404 page not found", ErrorType::Connection, "There was an error with the connection."},
      {476, "", ErrorType::Connection, "HTTP Server responded with error code."},
      {503, "<html>", ErrorType::MaintenanceMode, "Game is under maintenance."},
      {503, R"({"generic_data": {"ts": 999999999999999}})", ErrorType::MaintenanceMode,
       "Game is under maintenance."},
      {503, R"({"error": {"message": "Full"}})", ErrorType::Login, "Full"},
      {285, "", ErrorType::Upgrade, "The game needs to be upgraded."},
      {200, R"({"generic_data": {"suggested_upgrade": {"message": "m"}}})", ErrorType::Upgrade, "m"},
      {200, R"({"generic_data": {"forced_upgrade": {}}})", ErrorType::Upgrade,
       "The game needs to be upgraded."},
      {200, "[]", ErrorType::UserParse, "Empty login response"},
      {200, "{}", ErrorType::UserParse, "Could not load the user."},
      {200, R"({"login_data": {"user_id": "x"}})", ErrorType::UserParse, "Could not load the user."},
      {200, R"({"login_data": {"user_id": 25)", ErrorType::Connection,
       "There was an error with the connection."},
      {200, R"({"game_data": {}})", ErrorType::GameDataParse, "Could not load Game Data"}};
  LogIn();
  login->NewUserStreamEvent.Add([](IStreamReader&) { return false; });
  for (const Case& sample : cases) {
    SCOPED_TRACE(sample.Body);
    EXPECT_EQ(LogIn(sample.Status, sample.Body).Msg, sample.Message);
    EXPECT_EQ(errors, std::vector{sample.Type});
    EXPECT_EQ(GetStoredId(), "255");
  }

  LogIn(503, R"({"generic_data": {"maintenance_data": {"title": "Soon"}}})");
  EXPECT_EQ(login->GetData()->Maintenance.value().Title, "Soon");
  EXPECT_EQ(signature, "20-503:FF:ABCDEFGH");
  LogIn(285, R"({"generic_data": {"store": "shop"}})");
  EXPECT_EQ(login->GetData()->StoreUrl, "shop");
}

TEST_F(LoginTest, TakesNullForWhatIsntThere) {
  const std::string nulls =
      R"({"login_data": {"user_id": 255, "linked_accounts": {"fb": null}}, "generic_data": {"ts": null,)"
      R"( "forced_upgrade": null, "suggested_upgrade": null, "maintenance_data": null, "social": null}})";
  for (const bool readsTree : {false, true}) {
    if (readsTree) login->NewGenericDataEvent.Add([](const std::shared_ptr<Attr>&) {});
    EXPECT_EQ(LogIn(200, nulls), Base::Error());
    EXPECT_FALSE(login->GetUser()->HasLink("fb"));
    EXPECT_FALSE(login->GetData()->Maintenance || login->GetData()->Social);
    EXPECT_EQ(login->GetData()->DeltaTime, Utils::TimeSpan());
  }
  const char* upgrade =
      R"({"generic_data": {"suggested_upgrade": {"message": "m"}, "forced_upgrade": null}})";
  EXPECT_EQ(LogIn(200, upgrade).Msg, "m");
}

TEST_F(LoginTest, NamesABattleToReturnToOnlyWhereThereIsOne) {
  for (const auto& [match, isOne] :
       {std::pair("null", false), {"{}", false}, {R"({"match_id": "7"})", true}}) {
    LogIn(200, R"({"login_data": {"user_id": 255}, "generic_data": {"active_match": )" + std::string(match) +
                   "}}");
    EXPECT_EQ(login->GetData()->MatchData != nullptr, isOne) << match;
  }
}

TEST_F(LoginTest, TriesNewIdsAndRepeatsAsOftenAsItIsConfigured) {
  Start({.SecurityTokenErrors = 5, .ConnectivityErrors = 2});
  login->Login(Record());
  std::set<std::string> urls, tokens;
  while (http.CountWaiting() > 0) {
    urls.insert(GetUrl());
    tokens.insert(GetParam("security_token"));
    http.Answer(480);
  }
  EXPECT_EQ(urls.size(), 6u);
  EXPECT_EQ(tokens.size(), 1u);
  EXPECT_EQ(result, Base::Error(480, "Max amount of login retries reached."));

  login->Login(Record());
  while (http.CountWaiting() > 0) http.Answer(408);
  EXPECT_EQ(http.Requests.size(), 9u);
  EXPECT_EQ(errors, (std::vector{ErrorType::LoginMaxRetries, ErrorType::Connection}));
}

TEST_F(LoginTest, TracksTheSameErrorOnceAMinute) {
  const auto countTracked = [&](int status) {
    LogIn(status, R"({"error": {}})");
    return std::ranges::count(tracker.Events, "errors.login_error", &decltype(tracker)::Entry::Name);
  };
  EXPECT_EQ(countTracked(403), 1);
  EXPECT_EQ(countTracked(403), 1);
  EXPECT_EQ(countTracked(404), 2);
  Utils::TimeUtils::SetOffset(std::chrono::seconds(60));
  EXPECT_EQ(countTracked(404), 3);
  Utils::TimeUtils::SetOffset(std::chrono::hours(-1));
  EXPECT_EQ(countTracked(404), 4);
}

TEST_F(LoginTest, AsksAgainWhereTheAnswerHasWaitedInTheBackground) {
  static std::int64_t now;
  now = 1000;
  Utils::TimeUtils::SetDeviceClock([] { return Utils::DateTime(std::chrono::seconds(now)); });
  login->Login(Record());
  for (const int seconds : {3600, 100}) {
    EXPECT_FALSE(result);
    const std::string sent = std::to_string(now + 1);
    now += seconds;
    http.Answer(200, R"({"login_data": {"user_id": 255}, "generic_data": {"ts": )" + sent + "}}");
  }
  EXPECT_FALSE(result.value().HasError());
  EXPECT_EQ(Utils::TimeUtils::GetTimestamp(), 4601);
  Utils::TimeUtils::SetDeviceClock(nullptr);
}

TEST_F(LoginTest, FollowsASupportLinkOnlyWithATokenAndLeavesTheOwnAccountAlone) {
  LogIn();
  appEvents.Open("game://load-external-user?userId=7&envurl=http%3A%2F%2Fthief%2F");
  LogIn();
  EXPECT_EQ(GetUrl(), "http://backend/api/255/ABCDEFGHIJ/user/login");

  appEvents.Open("game://load-external-user?userId=7&privilegedToken=TOKEN");
  EXPECT_FALSE(LogIn(200, R"({"login_data": {"user_id": 7}})").HasError());
  EXPECT_EQ(GetUrl(), "http://backend/api/7/ABCDEFGHIJ/user/login");
  EXPECT_EQ(GetParam("privileged_session_token"), "TOKEN");
  EXPECT_EQ(GetStoredId(), "255");

  LogIn(486, "");
  LogIn();
  EXPECT_EQ(GetUrl(), "http://backend/api/255/ABCDEFGHIJ/user/login");
  EXPECT_EQ(GetParam("privileged_session_token"), "");
}

TEST_F(LoginTest, SucceedsAtOnceWithoutABackend) {
  EXPECT_THROW(login->SetBaseUrl("no address"), Engine::InvalidOperationError);
  login->SetBaseUrl("");
  login->Login(Record());
  EXPECT_FALSE(result.value().HasError());
  EXPECT_TRUE(http.Requests.empty());
}

TEST_F(LoginTest, EndsWhateverTheBackendAnswers) {
  std::mt19937 random(14);
  login->NewUserEvent.Add([](const std::shared_ptr<Attr>&, bool) {});
  for (int round = 0; round < 600; round++) {
    std::string body = kFullAnswer;
    for (int i = 0; i < 3; i++) body[random() % body.size()] = "{}[]\":,9e-\xff"[random() % 11];
    const int status = std::array{200, 200, 285, 503}[round % 4];
    const bool hasFailed = LogIn(status, body).HasError();
    EXPECT_EQ(errors.size(), hasFailed ? 1u : 0u) << body;
    EXPECT_TRUE(hasFailed || login->IsLogged()) << body;
  }

  auto damaged = Testing::FakeHttpClient::MakeResponse(200, kFullAnswer);
  damaged.AddHeader("Content-Encoding", "gzip");
  login->Login(Record());
  http.Answer(damaged);
  EXPECT_TRUE(result.value().HasError());
}

TEST_F(LoginTest, MeasuresRequestsAndWritesNoSecretAnywhere) {
  std::string written;
  Engine::Console::OnLine().Add({this, [&](const Engine::LogLine& line) { written += line.Text; }});
  QualityStats::QualityStatsHttpClient measured(&http);
  QualityStats::QuarrowQualityStats stats(&device, &appEvents, nullptr);
  stats.AddQualityStatsHttpClient(measured);
  stats.SetTrackEvent(login->GetTrackEvent());

  LogIn(200,
        R"({"login_data": {"user_id": 1, "session_id": "SESSION"}, "generic_data": {"forced_upgrade": {}}})");
  LogIn();
  for (const int status : {200, 500, 200}) {
    Network::HttpRequest request;
    login->SetupHttpRequest(request, "packet");
    measured.Send(request);
    http.Answer(status);
  }
  appEvents.TriggerGameWasLoaded();
  appEvents.TriggerWillGoBackground();
  for (const std::string& event : tracker.Describe()) written += event;

  for (const char* expected : {"errors.login_error", R"(packet?session_id=","code":"200","number_calls":2)",
                               R"("code":"500","number_calls":1)", "time_to_map"})
    EXPECT_NE(written.find(expected), written.npos) << expected << " in " << written;
  for (const std::string& secret : {std::string("SESSION"), login->GetSecurityToken()})
    EXPECT_EQ(written.find(secret), written.npos) << written;

  tracker.Events.clear();
  appEvents.TriggerWillGoBackground();
  ASSERT_EQ(tracker.Events.size(), 1u);
  EXPECT_EQ(tracker.Describe()[0].find("time_to_map"), std::string::npos);
}

TEST_F(LoginTest, StoresNoStrangerWhereverTheAnswerIsCut) {
  const std::string whole =
      R"({"login_data": {"linked_accounts": {}, "user_id": 255}, "generic_data": {"ts": 9}})";
  LogIn();
  for (std::size_t length = 0; length < whole.size(); length++) {
    EXPECT_TRUE(LogIn(200, whole.substr(0, length)).HasError()) << length;
    ASSERT_EQ(GetStoredId(), "255") << length;
  }
  for (const std::string& body : {std::string(100000, '['), R"({"x":)" + std::string(100000, '['),
                                  std::string(R"({"error": {"code": 1e99, "message": []}})"),
                                  std::string(R"({"error": {"code": "x"}})")}) {
    for (const int status : {200, 403, 503}) EXPECT_TRUE(LogIn(status, body).HasError());
  }
}

}  // namespace
}  // namespace Quarrow::Login
