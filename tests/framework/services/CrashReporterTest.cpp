#include <csignal>

#include "engine/core/Base64.h"
#include "engine/net/Compression.h"
#include "framework/attributes/AttrList.h"
#include "framework/backend/http/curl/CurlHttpClient.h"
#include "framework/services/crash/CrashInstaller.h"
#include "framework/services/crash/CrashPreferences.h"
#include "framework/services/crash/DeviceCrashReporter.h"
#include "tests/framework/services/PhoneFixture.h"
#include "tests/support/LoopbackServer.h"

namespace Quarrow::Crash {
namespace {

namespace fs = std::filesystem;

class CrashReporterTest : public PhoneFixture {
 protected:
  CrashReporterTest() { Device.AppInfo->Version = "17"; }

  BaseCrashReporter& Start(Network::IHttpClient* client = nullptr) {
    Container.Clear();
    if (client) Bind<Network::IHttpClient>(Container, "unawaited").ToInstance(client);
    BindNeighbours();
    const auto installer = Engine::Make<CrashInstaller>();
    installer->Settings = Settings;
    Container.Install(installer);
    return dynamic_cast<BaseCrashReporter&>(*Resolve<ICrashReporter>(Container));
  }
  /// A run in a process of its own, which `end` ends once the game has loaded.
  void RunUntil(const std::function<void()>& end) {
    const auto run = [&] {
      Start();
      Events->TriggerGameWasLoaded();
      Base::Log::b("Opened the shop");
      end();
    };
    // The other process gets none of this one's threads.
    Engine::Preferences::AwaitDisk();
    EXPECT_DEATH(run(), "");
    // This process reads the preferences again, as a new one would.
    const Engine::Folders own = Engine::Folders::Get();
    Engine::Folders::SetBelow(Folder / "elsewhere");
    Engine::Preferences::Get();
    Engine::Folders::Set(own);
  }
  void AnswerEvents(const Base::Error& error = {}) {
    for (const auto& event : std::exchange(Tracker.Events, {})) event.Callback(error);
  }
  static std::shared_ptr<Attributes::AttrDic> GetCrash(const std::string& body) {
    return ParseDic(body)->Get("crash")->AsDic();
  }
  std::ptrdiff_t CountFiles(const char* folder) const {
    return std::distance(fs::directory_iterator(GetStored(folder)), {});
  }

  CrashInstaller::SettingsData Settings;
};

/// Each way to crash, by the signal that it raises.
class RealCrashTest : public CrashReporterTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, RealCrashTest, testing::Values(SIGSEGV, SIGABRT));

TEST_P(RealCrashTest, ReachesTheBackendAtTheNextStart) {
  RunUntil([] {
    if (GetParam() == SIGABRT) std::abort();
    int* volatile nowhere = reinterpret_cast<int*>(16);
    *nowhere = 1;
  });

  const Testing::LoopbackServer backend(Testing::LoopbackServer::Answer(200));
  Login.SetBaseUrl(backend.GetUrl());
  Network::CurlHttpClient client(*Runner);
  BaseCrashReporter& reporter = Start(&client);
  Events->TriggerGameWasLoaded();
  EXPECT_THAT(Tracker.Describe(), ElementsAre(HasSubstr(R"("type":0,"crash_build_id":"17")")));
  AnswerEvents();
  ASSERT_TRUE(Testing::PollUntil([this] { Wait(0.01); }, [&] { return !reporter.HasCrashLogs(); }));

  const auto request = backend.GetRequests().at(0);
  EXPECT_THAT(request.Target, testing::StartsWith("/crash?platform="));
  const auto crash = GetCrash(Engine::Decompress(request.Body, Engine::Compression::Gzip, 1 << 20));
  EXPECT_THAT(Engine::FromBase64(crash->Get<std::string>("stacktrace")),
              HasSubstr("signal " + std::to_string(GetParam())));
  EXPECT_THAT(crash->Get<std::string>("breadcrumb"), HasSubstr(" \tOpened the shop\n"));
  EXPECT_EQ(CountFiles("crashes"), 0);
  Container.Clear();
}

TEST_F(CrashReporterTest, InfersAKillForLackOfMemory) {
  RunUntil([this] {
    Events->TriggerMemoryWarning();
    raise(SIGKILL);
  });
  Start();
  Events->TriggerGameWasLoaded();
  AnswerEvents();
  const auto crash = GetCrash(Http.Requests.at(0).GetBody());
  EXPECT_EQ(crash->Get<std::string>("stacktrace"),
            "APP KILLED IN FOREGROUND BECAUSE OF LOW MEMORY. RECEIVED MEMORY WARNING AT 11/14/2023 22:13:20 "
            "ts: 1700000000");
  EXPECT_EQ(crash->Get<std::int64_t>("real_crash_time"), kStart);
  EXPECT_EQ(CrashPreferences::GetLastMemoryWarningTimestamp(), 0);
}

TEST_F(CrashReporterTest, InfersNoKillAfterAnOrdinaryEnd) {
  const std::function<void()> ends[] = {[this] { Events->TriggerWillGoBackground(); },
                                        [this] { Events->TriggerApplicationQuit(); },
                                        [] { CrashPreferences::SetLastAppVersion("16"); }};
  for (const auto& end : ends) {
    RunUntil([&] {
      Events->TriggerMemoryWarning();
      end();
      raise(SIGKILL);
    });
    Start().SendCrashesAfterLogin();
    EXPECT_THAT(TakeTracked(), IsEmpty());
  }
}

TEST_F(CrashReporterTest, KeepsACrashUntilTheBackendHasIt) {
  for (const char* file : {"0odd.crash", "5-2.3-beta.crash", "6-1.CRASH"})
    Engine::WriteFile(GetStored("crashes") / file, "dump");
  Start().SendCrashesAfterLogin();
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("0odd.crash")));
  EXPECT_THAT(Tracker.Describe(),
              ElementsAre(HasSubstr(R"("crash_timestamp":5,"type":0,"crash_build_id":"2.3")")));
  AnswerEvents(Base::Error(475));

  BaseCrashReporter& second = Start();
  second.SendCrashesAfterLogin();
  AnswerEvents();
  Http.Answer(500);
  second.SendCrashesAfterLogin();
  EXPECT_THAT(TakeTracked(), IsEmpty()) << "a stored report is pending no more";
  Http.Answer(500);

  Engine::WriteFile(GetStored("logs/crashes/damaged"), "<html>");
  int passes = 0;
  Start().SendCrashesAfterLogin({this, [&passes] { passes++; }});
  EXPECT_EQ(GetCrash(Http.Requests.back().GetBody())->Get<std::string>("stacktrace"),
            Engine::ToBase64("dump"));
  EXPECT_EQ(passes, 0);
  Http.Answer(200);
  EXPECT_EQ(passes, 1);
  EXPECT_EQ(CountFiles("logs/crashes"), 0);
}

TEST_F(CrashReporterTest, SendsBeforeTheLoginWhatKeepsTheGameFromLoading) {
  Engine::WriteFile(GetStored("crashes/5-1.crash"), "dump");
  Settings.EnableSendingCrashesBeforeLogin = true;
  for (const int expected : {0, 0, 1}) {
    Start().SendCrashesBeforeLogin();
    EXPECT_THAT(TakeTracked(), SizeIs(expected));
  }
}

TEST_F(CrashReporterTest, LeavesOnlyABreadcrumbOfACrashThatWasSurvived) {
  BaseCrashReporter& reporter = Start();
  reporter.Enable();
  reporter.Disable();
  reporter.Enable();
  for (const char* file : {"5-1.crash", "5-1.logcat"}) Engine::WriteFile(GetStored("crashes") / file, "dump");
  Engine::SendNativeMessage("OnCrashDumped", GetStored("crashes/5-1.crash"));
  Wait();
  EXPECT_EQ(CountFiles("crashes"), 0);
  EXPECT_THAT(Resolve<IBreadcrumbManager>(Container)->GetCurrentBreadcrumb(),
              testing::ContainsRegex("App Version: 17\n[^\n]*Non-Killing Crash Detected\n$"));
}

TEST_F(CrashReporterTest, ReportsEachErrorOnceInAScene) {
  Start().Enable();
  for (int frame = 0; frame < 3; frame++) {
    LOG_E("The lane is gone");
    Engine::Console::Write(Engine::LogKind::Warning, "The lane is narrow");
  }
  Events->LevelWasLoaded(1);
  LOG_E("The lane is gone");
  Resolve<IBreadcrumbManager>(Container)->SetLogException(
      std::make_exception_ptr(std::runtime_error("caught")));
  for (int frame = 0; frame < 190; frame++) Wait();
  EXPECT_THAT(Http.Requests, IsEmpty());
  for (int frame = 0; frame < 20; frame++) Wait();
  EXPECT_THAT(TakeTracked(), ElementsAre(HasSubstr(R"(gone","type":0)"), HasSubstr(R"(gone","type":0)"),
                                         HasSubstr(R"(std::runtime_error: caught","type":1)")));
  const auto batch = Attributes::JsonAttrParser().ParseString(Http.Requests.at(0).GetBody())->AsList();
  ASSERT_EQ(batch->GetCount(), 2);
  EXPECT_THAT(batch->Get(0)->AsDic()->GetKeys(),
              ElementsAre("platform", "ts", "user_id", "device", "client", "exception"));
  EXPECT_EQ(batch->Get(0)->AsDic()->Get<std::string>("user_id"), "42");
}

TEST_F(CrashReporterTest, UploadsExceptionsInBatchesAndKeepsALimitedNumber) {
  Engine::WriteFile(GetStored("logs/exceptions/0"), "<html>");
  BaseCrashReporter& reporter = Start();
  reporter.MaxStoredExceptions = 5;
  reporter.ExceptionsBatchSize = 3;
  for (int i = 0; i < 9; i++) reporter.ReportHandledException(std::runtime_error(std::to_string(i)));
  EXPECT_THAT(TakeTracked(), SizeIs(9));

  reporter.Update();
  reporter.Update();
  ASSERT_EQ(Http.CountWaiting(), 1);
  Http.Answer(500);
  EXPECT_EQ(CountFiles("logs/exceptions"), 5);
  Events->TriggerWasOnBackground();
  Http.Answer(200);
  EXPECT_EQ(CountFiles("logs/exceptions"), 2);
  EXPECT_FALSE(fs::exists(GetStored("logs/exceptions/0")));
}

}  // namespace
}  // namespace Quarrow::Crash
