#include "framework/gui/control/UIStackController.h"
#include "framework/services/loading/ErrorPopups.h"
#include "framework/services/loading/GameErrorHandler.h"
#include "framework/services/loading/GameLoadingController.h"
#include "framework/services/locale/Localization.h"
#include "tests/framework/backend/LoginFixture.h"

namespace Quarrow::GameLoading {
namespace {

using GUIControl::UIStackController;
using GUIControl::UIViewController;

/// Each one that is shown becomes `*Shown`, as "title|message|signature|buttons".
struct NotedAlert final : Alert::IAlertView {
  struct Note {
    std::string Text;
    Alert::ResultDelegate Press;
  };
  void SetTitle(Text text) override { Parts[0] = text.value_or(""); }
  void SetMessage(Text text) override { Parts[1] = text.value_or(""); }
  void SetSignature(Text text) override { Parts[2] = text.value_or(""); }
  void SetButtons(std::vector<std::string> titles) override { Parts[3] = Utils::StringUtils::Join(titles); }
  void SetInput(bool) override {}
  std::string GetInputText() const override { return {}; }
  void Show(Alert::ResultDelegate callback) override {
    *Shown = {Utils::StringUtils::Join(Parts, "|"), callback};
  }
  std::shared_ptr<IAlertView> Clone() const override { return std::make_shared<NotedAlert>(*this); }
  void Dispose() override {}

  std::array<std::string, 4> Parts;
  std::shared_ptr<Note> Shown = std::make_shared<Note>();
};

class GameLoadingTest : public Login::LoginFixture {
 protected:
  GameLoadingTest() {
    texts.SetIsDebug(false);
    handler->SetDebug(false);
    handler->SetSignature("S");
    appEvents.GetGameWasLoaded().Add(0, {this, [this] { heard += "loaded"; }});
    appEvents.GetGameWillRestart().Add(0, {this, [this] { heard += "restart"; }});
  }
  template <class T>
  static T* Open(const char* path) {
    return UIViewController::GetFactory().Create<T>(path);
  }
  GameLoadingController& OpenLoadingScreen() {
    auto& screen = *Open<GameLoadingController>(GameLoadingController::kTemplate);
    screen.Localization = &texts;
    screen.AppEvents = &appEvents;
    screen.ErrorHandler = handler;
    return screen;
  }
  void RunFrames(int count) {
    for (int i = 0; i < count; i++) {
      clock.Advance(0.05);
      world.RunFrame();
    }
  }
  IGameErrorHandler::Action Hear(const char* what) {
    return {this, [this, what] { heard += what; }};
  }

  std::string heard;
  Locale::Localization texts;
  std::shared_ptr<NotedAlert> alert = std::make_shared<NotedAlert>();
  NotedAlert::Note& shown = *alert->Shown;
  std::shared_ptr<GameErrorHandler> handler = Engine::Make<GameErrorHandler>(
      alert, &texts, &appEvents, [] { return Engine::Find<UIStackController>(); });
};

TEST_F(GameLoadingTest, ErrorsAreShownInAlerts) {
  Base::Error error(7, "for engineers");
  error.ClientMsg = "For players";
  handler->ShowLogin(error, Hear("login "));
  EXPECT_EQ(shown.Text, "Login Error|For players|S-7|Retry");
  shown.Press(0);

  handler->SetDebug(true);
  handler->ShowConnection(error, Hear("connection "));
  EXPECT_EQ(shown.Text, "Connection Error|" + error.ToString() + "|S-7|Retry, Skip");
  shown.Press(1);

  Login::MaintenanceData maintenance;
  maintenance.Message = "Soon";
  handler->ShowMaintenance(maintenance, Hear("maintenance "));
  EXPECT_EQ(shown.Text, "Maintenance Mode|Soon|S|Ok");
  shown.Press(0);

  handler->ShowSync(error);
  shown.Press(0);
  EXPECT_EQ(heard, "login connection maintenance restart");
}

TEST_F(GameLoadingTest, WithAStackMaintenanceAndALostAccountArePopups) {
  UIStackController& stack = *Open<UIStackController>("GUI/PopupStack");
  appEvents.LevelWasLoaded(0);
  const auto find = [&](const char* name) { return stack.GetTop()->GetObject()->FindBelow(name); };

  handler->ShowMaintenance({}, Hear("dismissed "));
  RunFrames(2);
  EXPECT_EQ(find("OK")->FindBelow<Engine::Label>()->GetText(), "Ok");
  find("OK")->Get<Engine::Button>()->Click();
  RunFrames(2);
  EXPECT_EQ(stack.GetCount(), 0);

  handler->ShowInvalidSecurityToken(Hear("anew"));
  RunFrames(2);
  EXPECT_EQ(find("title")->Get<Engine::Label>()->GetText(), "Invalid Security token");
  dynamic_cast<InvalidSecurityTokenPopupController&>(*stack.GetTop()).AlertView = alert;
  for (const int answer : {1, 0}) {
    find("restartButton")->Get<Engine::Button>()->Click();
    shown.Press(answer);
  }
  EXPECT_EQ(heard, "dismissed anew");
  EXPECT_EQ(stack.GetCount(), 1);
}

TEST_F(GameLoadingTest, TheBarGoesByExpectedTimesUntilOneIsUnknown) {
  RunFrames(60);
  GameLoadingController& screen = OpenLoadingScreen();
  const auto first = std::make_shared<LoadingOperation>(2.f),
             second = std::make_shared<LoadingOperation>(2.f);
  screen.RegisterOperation(first);
  screen.RegisterOperation(second);
  RunFrames(20);
  EXPECT_NEAR(screen.GetProgress(), 0.25, 0.01);
  RunFrames(40);
  EXPECT_EQ(screen.GetProgress(), 0.5);

  const auto unknown = std::make_shared<LoadingOperation>();
  screen.RegisterOperation(unknown);
  first->Finish();
  unknown->Update(0.5f);
  RunFrames(1);
  EXPECT_EQ(screen.GetCurrentOperation(), unknown.get());
  EXPECT_EQ(screen.GetReleaseMessage(), "gameloading.release_message_2");

  unknown->Finish();
  RunFrames(60);
  EXPECT_EQ(heard, "") << "the bar is full, but the last one hasn't finished";
  second->Finish();
  RunFrames(3);
  EXPECT_EQ(heard, "loaded");
}

TEST_F(GameLoadingTest, AQuestionAfterTheLoginHoldsTheEndBackAndAnErrorLogsInAgain) {
  GameLoadingController& screen = OpenLoadingScreen();
  screen.Login = login.get();
  RunFrames(1);
  http.Answer(
      200, R"({"login_data": {"user_id": 1}, "generic_data": {"maintenance_data": {"title": "Tonight"}}})");
  RunFrames(3);
  EXPECT_TRUE(shown.Text.starts_with("Tonight"));
  EXPECT_EQ(heard, "");
  shown.Press(0);
  RunFrames(1);
  EXPECT_EQ(heard, "loaded");

  LogIn(500, "");
  EXPECT_TRUE(shown.Text.ends_with("|15:1:ABCDEFGH-500|Retry")) << shown.Text;
  shown.Press(0);
  RunFrames(1);
  EXPECT_EQ(http.CountWaiting(), 1);
}

}  // namespace
}  // namespace Quarrow::GameLoading
