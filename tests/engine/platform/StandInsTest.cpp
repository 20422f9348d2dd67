#include "engine/platform/StandIn.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <poll.h>
#include <unistd.h>

#include <csignal>

#include "engine/core/Files.h"
#include "engine/platform/Alert.h"
#include "engine/platform/Device.h"
#include "engine/platform/Services.h"
#include "engine/platform/Store.h"
#include "engine/scene/World.h"
#include "tests/support/LoopbackServer.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using Object = std::shared_ptr<PlatformObject>;

class MessageReceiver : public Component {
 public:
  void Receive(const std::string& message) { Messages.push_back(message.substr(0, message.find(';'))); }
  void OnPause(bool isPaused) override { Messages.push_back(isPaused ? "engine paused" : "engine resumed"); }
  std::vector<std::string> Messages;
  BOOST_DESCRIBE_CLASS(MessageReceiver, (), (Receive), (), ())
};

class StandInsTest : public testing::Test {
 protected:
  StandInsTest() {
    std::filesystem::remove_all(folder);
    Folders::SetBelow(folder);
    const auto init = std::string("Init");
    GetPlatformClass("es.quarrow.engine.base.QWNativeCallsSender")
        .Call(init, {std::string("native"), std::string("Receive"), std::string(";")});
  }
  ~StandInsTest() override {
    std::filesystem::remove_all(folder);
    Folders::Set(before);
  }
  std::vector<std::string> TakeMessages() {
    world.RunFrame();
    return std::exchange(receiver->Messages, {});
  }
  /// A listener that notes what it is told.
  Object MakeListener(std::vector<std::string> methods) {
    StandIn::Methods table;
    for (const std::string& method : methods) {
      // The phone keeps its listeners for longer than a test lasts.
      table[method] = [to = Ref<MessageReceiver>(receiver), method](const auto&) {
        if (to) to->Messages.push_back(method);
        return PlatformValue();
      };
    }
    return StandIn::Make(table);
  }
  static Object GetActivity() {
    return As<Object>(GetPlatformClass("engine.Player").GetField("currentActivity"));
  }

  const Folders before = Folders::Get();
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("phone-" + std::to_string(getpid()));
  ManualClock clock;
  World world{clock};
  MessageReceiver* receiver = Create("native")->Add<MessageReceiver>();
};

TEST_F(StandInsTest, TellWhatTheDeviceIs) {
  Device::Get().FreeMemory = std::int64_t{5} << 32;
  const Object snapshot = NewPlatformObject("android.app.ActivityManager$MemoryInfo");
  As<Object>(GetActivity()->Call("getSystemService", {std::string("activity")}))
      ->Call("getMemoryInfo", {snapshot});
  EXPECT_EQ(As<std::int64_t>(snapshot->GetField("availMem")), std::int64_t{5} << 32);
  const Object packages = As<Object>(GetActivity()->Call("getPackageManager", {}));
  const Object info = As<Object>(packages->Call("getPackageInfo", {Device::Get().AppId, 0}));
  EXPECT_EQ(As<std::string>(info->GetField("versionName")), Device::Get().AppVersion);
  EXPECT_THROW(GetActivity()->Call("getWeather", {}), PlatformError);
  EXPECT_THROW(GetPlatformClass("android.Weather"), PlatformError);
}

TEST_F(StandInsTest, SpeakTheLanguageOfALocale) {
  Device phone = Device::Get();
  for (const auto& [locale, spoken] : {std::pair{"pt_BR.UTF-8", "Portuguese pt BR"},
                                       {"C.UTF-8", "Portuguese pt BR"},
                                       {"german", "Portuguese pt BR"},
                                       {"gl_ES@euro", "Unknown gl ES"},
                                       {"zh", "Chinese zh CN"},
                                       {"zh_Hant_TW.UTF-8", "Chinese zh TW"},
                                       {"de", "German de "}}) {
    phone.SetLocale(locale);
    EXPECT_EQ(phone.LanguageName + ' ' + phone.Language + ' ' + phone.Country, spoken) << locale;
  }
}

TEST_F(StandInsTest, HearOfThePauseBeforeTheEngine) {
  const Object listener = MakeListener({"onActivityPaused", "onActivityStopped", "onActivityResumed"});
  As<Object>(GetActivity()->Call("getApplication", {}))
      ->Call("registerActivityLifecycleCallbacks", {listener});
  Activity::Pause();
  Activity::Resume();
  EXPECT_THAT(TakeMessages(), ElementsAre("onActivityPaused", "onActivityStopped", "engine paused",
                                          "onActivityResumed", "engine resumed"));
}

TEST_F(StandInsTest, SellAndRememberWhatWasNotFinished) {
  PlatformObject& store = GetPlatformClass("es.quarrow.vantor.purchase.QWPurchaseStore");
  store.Call("Init", {});
  EXPECT_THAT(receiver->Messages, IsEmpty()) << "messages never come inside the call";
  EXPECT_THAT(TakeMessages(), ElementsAre("OnBillingSupported"));
  store.Call("PurchaseProduct", {std::string("gems")});
  EXPECT_THAT(Store::Get().GetUnfinished(), ElementsAre("gems"));
  store.Call("FinishPendingTransaction", {std::string("gems")});
  store.Call("FinishPendingTransaction", {std::string("gems")});
  EXPECT_THAT(TakeMessages(),
              ElementsAre("OnPurchaseSucceeded", "OnConsumePurchaseSucceeded", "OnConsumePurchaseFailed"));
  Store::Get().Next = Store::Outcome::Cancelled;
  store.Call("PurchaseProduct", {std::string("gems")});
  EXPECT_THAT(TakeMessages(), ElementsAre("OnPurchaseCancelled"));
  Store::Get() = {};
  EXPECT_THAT(Store::Get().GetUnfinished(), IsEmpty());
}

TEST_F(StandInsTest, ShowAlertsUntilAButtonIsPressed) {
  std::vector<int> pressed;
  const Object listener = StandIn::Make({{"onClick", [&pressed](const PlatformArguments& arguments) {
                                            pressed.push_back(Take<std::int32_t>(arguments, 1));
                                            return PlatformValue();
                                          }}});
  const Object builder = NewPlatformObject("android.app.AlertDialog$Builder", {GetActivity()});
  builder->Call("setTitle", {std::string("Rate us")});
  builder->Call("setPositiveButton", {std::string("Yes"), listener});
  builder->Call("setNegativeButton", {std::string("No"), listener});
  EXPECT_THAT(Alert::GetOpen(), IsEmpty());
  builder->Call("show", {});
  ASSERT_THAT(Alert::GetOpen(), testing::SizeIs(1));
  EXPECT_THAT(Alert::GetOpen()[0]->GetButtons(), ElementsAre("Yes", "No"));
  Alert::GetOpen()[0]->Press(1);
  EXPECT_THAT(pressed, ElementsAre(-2));
  EXPECT_THAT(Alert::GetOpen(), IsEmpty());
}

TEST_F(StandInsTest, LeaveACrashFileWithTheTrail) {
  const std::string crashes = (folder / "crashes").string();
  PlatformObject& library = GetPlatformClass("qw_engine_crash_reporter");
  const PlatformValue handler = library.Call(
      "QWEngineCrashReporterCreate",
      {crashes, std::string("1.2"), std::string("-"), std::string(".crash"), std::string(".logcat")});
  library.Call("QWEngineBreadcrumbManager_Log", {std::string("opened the shop")});
  const auto crash = [&] {
    library.Call("QWEngineCrashReporterEnable", {handler});
    library.Call("QWEngineCrashReporterForceCrash", {});
  };
  EXPECT_DEATH(crash(), "signal 11\n.*tests_engine");
  std::vector<std::string> extensions;
  for (const auto& file : std::filesystem::directory_iterator(crashes)) {
    extensions.push_back(file.path().extension().string());
    if (extensions.back() == ".logcat") {
      EXPECT_THAT(ReadFile(file.path()).value_or(""), HasSubstr("opened the shop"));
    }
  }
  EXPECT_THAT(extensions, testing::UnorderedElementsAre(".crash", ".logcat"));

  const auto crashUnread = [&crash] {
    int terminal[2];
    if (pipe2(terminal, O_NONBLOCK) != 0) return;
    while (write(terminal[1], "line\n", 5) > 0) {
    }
    fcntl(terminal[1], F_SETFL, 0);
    dup2(terminal[1], STDERR_FILENO);
    alarm(20);
    // A sanitizer would write its own report there.
    std::signal(SIGSEGV, SIG_DFL);
    crash();
  };
  EXPECT_EXIT(crashUnread(), testing::KilledBySignal(SIGSEGV), "") << "nobody reads the terminal";
}

TEST_F(StandInsTest, NobodyWaitsForABrowserToBeClosed) {
  // It plays a browser that is closed as soon as there is a file "close", or after some seconds.
  std::filesystem::create_directories(folder);
  const std::filesystem::path opener = folder / "xdg-open", closed = folder / "closed";
  ASSERT_TRUE(WriteFile(opener, "#!/bin/sh\ncd '" + folder.string() +
                                    "'\nfor i in $(seq 50); do [ -e close ] && break; sleep 0.1; done\n"
                                    "printf %s \"$1\" > closing && mv closing closed\n"));
  std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
  const std::string path = Require(getenv("PATH"));
  setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
  SetUrlOpener(nullptr);
  int connection[2];
  ASSERT_EQ(pipe(connection), 0);
  EXPECT_TRUE(OpenUrl("https://example.com/a b;c"));
  setenv("PATH", path.c_str(), 1);
  close(connection[1]);
  pollfd end{.fd = connection[0], .events = POLLIN, .revents = 0};
  EXPECT_EQ(poll(&end, 1, 0), 1) << "the browser holds the game's connection open";
  close(connection[0]);
  EXPECT_FALSE(std::filesystem::exists(closed));
  ASSERT_TRUE(WriteFile(folder / "close", ""));
  EXPECT_TRUE(Testing::PollUntil([] {}, [&] { return std::filesystem::exists(closed); }));
  EXPECT_EQ(ReadFile(closed), "https://example.com/a b;c");
}

TEST_F(StandInsTest, AnswerForTheSocialNetworkInTheNextFrame) {
  SocialNetwork network;
  network.ClosesLogin = false;
  network.Answers["me"] = "{}";
  std::vector<std::string> answers;
  network.LogIn({"friends"},
                {receiver, [&answers](const std::string& error) { answers.push_back("login" + error); }});
  network.Query(
      "me?fields=id", "GET", {},
      {receiver, [&answers](const std::string&, const std::string& answer) { answers.push_back(answer); }});
  EXPECT_THAT(answers, IsEmpty());
  world.RunFrame();
  EXPECT_THAT(answers, ElementsAre("login", "{}"));
  EXPECT_THAT(network.GetToken()->Permissions, ElementsAre("friends"));
}

}  // namespace
}  // namespace Engine
