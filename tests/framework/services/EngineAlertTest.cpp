/*
 * Shows alerts built from engine UI objects and answers them by clicking their buttons. Ask clones
 * a prototype, shows the clone and records its answer, while Reach finds a button the way a touch
 * would, through the UI camera. The tests follow an alert from its prototype to its answer and
 * check that it then leaves no view controller behind.
 */
#include "engine/render/Camera.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Project.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextInput.h"
#include "engine/ui/text/Label.h"
#include "framework/services/alert/AlertInstaller.h"
#include "framework/services/alert/EngineAlertView.h"
#include "framework/services/alert/EngineAlertViewController.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::Alert {
namespace {

class EngineAlertTest : public PhoneFixture {
 protected:
  EngineAlertTest() {
    // The scene has to exist before an alert is shown, since Reach takes the first UI camera
    // without checking that there is one.
    Engine::SetUpProject(World, Engine::Assets::Get());
    Engine::Copy(*Engine::Require(Engine::Assets::Get().LoadTemplate("ui/interface")));
  }

  std::shared_ptr<IAlertView> Ask(const IAlertView& prototype, std::vector<std::string> buttons) {
    auto alert = prototype.Clone();
    alert->SetMessage("Restart now?");
    alert->SetButtons(std::move(buttons));
    alert->SetInput(true);
    // The callback holds a plain pointer: a shared one would let the alert own itself through its
    // own callback. An answer is the index followed by the typed text, so button 1 with the input
    // " never" gives "1 never".
    alert->Show({this, [this, view = alert.get()](int index) {
                   Answers.push_back(std::to_string(index) + view->GetInputText());
                 }});
    Wait();
    return alert;
  }
  /// What a finger on the button would reach, if anything.
  static Engine::Button* Reach(const std::string& title) {
    const Engine::SceneObject* button = Engine::FindObject("AlertViewButton (" + title + ')');
    const Engine::UICamera& camera = *Engine::UICamera::GetAll().front();
    const Engine::Vector3 point = camera.GetCamera()->WorldToScreen(button->GetTransform().GetPosition());
    // The camera returns what lies on top at that point, so a button hidden by another alert gives
    // null. The title must belong to an existing button.
    return camera.Find({point.X, point.Y}) == button ? button->Get<Engine::Button>() : nullptr;
  }

  std::vector<std::string> Answers;
};

TEST_F(EngineAlertTest, LivesByItselfUntilItIsAnswered) {
  Dependency::Install<AlertInstaller>(Container);
  // The test keeps only a weak pointer, so the alert has to stay alive on its own until its answer
  // and expire after it.
  const std::weak_ptr<IAlertView> alert = Ask(*Resolve<IAlertView>(Container), {"Yes", "No"});
  Engine::SceneObject& view = *Engine::FindObject("AlertView");
  EXPECT_EQ(view.FindBelow("message")->Get<Engine::Label>()->GetText(), "Restart now?");
  EXPECT_FALSE(view.FindBelow("signature")->IsActive());
  view.FindBelow<Engine::TextInput>()->SetValue(" never");

  Ask(*Resolve<IAlertView>(Container), {"Later"});
  EXPECT_FALSE(Reach("No")) << "the newer alert covers it";
  Engine::Require(Reach("Later"))->Click();
  // The closed alert needs a frame to go before the button beneath it can be reached.
  Wait();
  Engine::Require(Reach("No"))->Click();
  EXPECT_THAT(Answers, ElementsAre("0", "1 never"));
  EXPECT_TRUE(alert.expired());
  EXPECT_FALSE(Engine::Find<EngineAlertViewController>(Engine::Search::Everything));
}

TEST_F(EngineAlertTest, CanBeShownAgainAndDisposedInsideItsAnswer) {
  const auto alert = Ask(EngineAlertView(), {"Yes", "No"});
  Engine::Button* yes = Engine::Require(Reach("Yes"));
  yes->Click();
  // The second click arrives before the alert has gone and must not count: Answers holds a single
  // 0 at the end.
  yes->Click();
  alert->SetButtons({"A", "B", "C", "D"});
  // Showing the same alert again replaces both callback and buttons: four buttons exist and not
  // six, and the answer from D adds nothing to Answers. Dispose runs while the alert is still
  // delivering that answer.
  alert->Show({this, [&alert](int) { alert->Dispose(); }});
  Wait();
  EXPECT_THAT(Engine::FindAll<EngineAlertViewButton>(), SizeIs(4));
  Engine::Require(Reach("D"))->Click();
  EXPECT_THAT(Answers, ElementsAre("0"));
  EXPECT_FALSE(Engine::Find<EngineAlertViewController>(Engine::Search::Everything));
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(EngineAlertTest, RefusesWhatNobodyCouldClose) {
  EXPECT_ANY_THROW(Ask(EngineAlertView(), {}));
  EXPECT_ANY_THROW(Ask(EngineAlertView("ui/button"), {"OK"}));
  // A refused alert must not leave a half-built view on the screen.
  EXPECT_FALSE(Engine::FindObject("AlertView"));
}

}  // namespace
}  // namespace Quarrow::Alert
