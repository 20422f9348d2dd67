/*
 * Drives the alerts that the phone itself draws, on Android through the engine's dialogs and on
 * iOS through messages from a plugin. Show clones a prototype, lets go of the clone and records
 * the answer as index plus typed text. An alert therefore has to keep itself alive while it is
 * open and must be gone once it is closed.
 */
#include "engine/platform/Alert.h"
#include "framework/core/platform/IosPlugin.h"
#include "framework/services/alert/NativeAlertViews.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::Alert {
namespace {

class NativeAlertTest : public PhoneFixture {
 protected:
  /// Shows a clone and forgets it, as callers do.
  std::weak_ptr<IAlertView> Show(const IAlertView& prototype, std::vector<std::string> buttons) {
    const auto alert = prototype.Clone();
    alert->SetButtons(std::move(buttons));
    // The view is disposed before its input is read, so the typed text has to survive Dispose. The
    // plain pointer avoids an alert that owns itself through its callback.
    alert->Show({this, [this, view = alert.get()](int index) {
                   view->Dispose();
                   Answers.push_back(std::to_string(index) + view->GetInputText());
                 }});
    Wait();
    return alert;
  }

  std::vector<std::string> Answers;
};

TEST_F(NativeAlertTest, AnswersWithTheIndexOfItsTitleOnAndroid) {
  AndroidAlertView prototype;
  prototype.SetMessage("No connection");
  prototype.SetSignature("475");
  prototype.SetInput(true);
  for (const std::size_t count : {1, 2, 3, 4}) {
    // All titles are the same, so the index cannot come from comparing texts: with three buttons,
    // pressing the last must give 2 and not 0.
    const auto alert = Show(prototype, std::vector<std::string>(count, "Title"));
    {
      // The dialog is held just within this block, so it cannot keep anything alive when the
      // alert's expiry is checked.
      const auto dialog = Engine::Alert::GetOpen().at(0);
      EXPECT_EQ(dialog->GetMessage(), "No connection (475)");
      dialog->SetInput("typed");
      dialog->Press(count - 1);
    }
    EXPECT_THAT(Answers, SizeIs(count - 1)) << "the answer waits for the main thread";
    Wait();
    EXPECT_TRUE(alert.expired());
  }
  EXPECT_THAT(Answers, ElementsAre("0typed", "1typed", "2typed", "3typed"));

  const auto closed = Show(prototype, {"OK"});
  // Disposing from outside must close the open dialog and release the alert without a button being
  // pressed.
  closed.lock()->Dispose();
  Wait();
  EXPECT_THAT(Engine::Alert::GetOpen(), IsEmpty());
  EXPECT_TRUE(closed.expired());
  EXPECT_THROW(Show(prototype, {}), std::logic_error);
}

TEST_F(NativeAlertTest, ReadsThePluginsAnswerOnAnIphone) {
  EXPECT_THROW(IosAlertView{Native}, Engine::NotImplementedError);
  Engine::SetPlatform(Engine::Platform::Ios);
  // The plugin's show function does nothing, so the answers are delivered by hand below.
  const ReplacedClass plugin(Base::IosPlugin::ClassName,
                             Engine::StandIn::Make({{"QWEngineAlertViewShow",
                                                     [](const auto&) { return Engine::PlatformValue(); }}}));
  // The part before the first space is the index and the rest is the input: 1 two words gives
  // index 1 with the text two words. An index that is not a number, as in what, becomes 0.
  for (const std::string message : {"1 two words", "2", "what"}) {
    Show(IosAlertView(Native), {"A", "B", "C"});
    Native->ReceiveNativeMessage("ResultMessage;" + message);
  }
  EXPECT_THAT(Answers, ElementsAre("1two words", "2", "0"));
}

}  // namespace
}  // namespace Quarrow::Alert
