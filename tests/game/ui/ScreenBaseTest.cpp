#include "engine/ui/Script.h"
#include "engine/ui/widgets/Panel.h"
#include "framework/sync/EmptyCommandQueue.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/ui/loading/LoadingScreenViewController.h"
#include "game/ui/notifications/NotificationPanel.h"
#include "game/ui/question/QuestionDialogViewController.h"
#include "game/ui/splash/SplashViewController.h"
#include "tests/support/GameInterface.h"

namespace KT {
namespace {

using testing::ElementsAre;
using testing::FloatEq;
using testing::IsEmpty;
using State = BaseViewPresenter::EViewState;

class Screens : public testing::Test, public GameInterface, public Watched {
 protected:
  Screens() { _dispatcher.Make(); }

  Callback<void()> Note(std::string text) {
    return {this, [this, text] { Heard.push_back(text); }};
  }
  template <class T>
  void Hear(std::string text) {
    Listen<T>({this, [this, text](const T&) { Heard.push_back(text); }});
  }
  std::vector<std::string> TakeHeard() { return std::exchange(Heard, {}); }

  BaseViewPresenter& MakeView(SceneObject* parent = nullptr) {
    SceneObject* object = Engine::Create("view", parent);
    object->Add<Panel>();
    auto& view = *object->Add<BaseViewPresenter>();
    view.ViewWillShow.Add(Note("will show"));
    view.ViewDidShow.Add(Note("did show"));
    view.ViewWillHide.Add(Note("will hide"));
    view.ViewDidHide.Add(Note("did hide"));
    return view;
  }

  static std::shared_ptr<PopupViewController> MakePopup() {
    return Make<PopupViewController>("Common/Popups/PopupErrorView", "A title");
  }

  std::vector<std::string> Heard;

 private:
  Owned<Quarrow::ScriptEvents::EventDispatcher> _dispatcher;
};

TEST_F(Screens, AViewWakesHiddenAndShowsWhileTheGameStandsStill) {
  BaseViewPresenter& view = MakeView();
  EXPECT_EQ(view.GetViewRoot()->GetAlpha(), 0);
  World.GetTime().SetScale(0);
  view.Show(Note("first"));
  view.Show(Note("second"));
  EXPECT_EQ(view.GetViewState(), State::ShowTransition);
  Pass(0.4);
  EXPECT_THAT(Heard, ElementsAre("will show", "did show", "first"));
  EXPECT_EQ(view.GetViewRoot()->GetAlpha(), 1);
  EXPECT_EQ(view.GetTransform().GetLocalScale(), Vector3::One());
}

TEST_F(Screens, AHideCutsAShowShortAndDropsItsCallback) {
  BaseViewPresenter& view = MakeView();
  view.Show(Note("shown"));
  Pass(0.1);
  view.Hide(Note("hidden"));
  Pass(1);
  EXPECT_THAT(Heard, ElementsAre("will show", "will hide", "did hide", "hidden"));
  EXPECT_EQ(view.GetViewRoot()->GetAlpha(), 0);
}

TEST_F(Screens, AViewBelowAnInactiveScreenIsShownWithinTheCallAndStaysSo) {
  SceneObject* screen = Engine::Create("screen");
  screen->SetIsActive(false);
  BaseViewPresenter& view = MakeView(screen);
  view.Show(Note("shown"));
  EXPECT_THAT(Heard, ElementsAre("will show", "did show", "shown"));
  screen->SetIsActive(true);
  EXPECT_TRUE(view.IsShown());
  EXPECT_EQ(view.GetViewRoot()->GetAlpha(), 1);
}

TEST_F(Screens, AViewThatIsSwitchedOffOnItsWayInHasArrivedWhenItComesBack) {
  BaseViewPresenter& view = MakeView();
  auto& button = *Engine::Create("button", view.GetObject())->Add<Button>();
  button.SetIsEnabled(false);
  view.Show(Note("shown"));
  Pass(0.1);
  view.GetObject()->SetIsActive(false);
  Pass(0.4);
  view.GetObject()->SetIsActive(true);
  EXPECT_THAT(Heard, ElementsAre("will show", "did show", "shown"));
  EXPECT_TRUE(button.IsEnabled());
  EXPECT_EQ(view.GetViewRoot()->GetAlpha(), 1);
  EXPECT_EQ(view.GetTransform().GetLocalScale(), Vector3::One());
}

TEST_F(Screens, AViewThatIsSwitchedOffOnItsWayOutHasGoneWhenItComesBack) {
  BaseViewPresenter& view = MakeView();
  view.ShowWithoutTransition();
  Heard.clear();
  view.Hide(Note("hidden"));
  Pass(0.1);
  view.GetObject()->SetIsActive(false);
  Pass(0.4);
  view.GetObject()->SetIsActive(true);
  EXPECT_THAT(Heard, ElementsAre("will hide", "did hide", "hidden"));
  EXPECT_EQ(view.GetViewRoot()->GetAlpha(), 0);
}

TEST_F(Screens, ADisabledButtonStaysSoThroughShowsAndAnEnabledOneSoundsFirst) {
  const auto popup = MakePopup();
  popup->ShowView();
  auto& button = *popup->GetPopupViewInstance()->FindBelow<ButtonViewPresenter>();
  button.ButtonClicked.Clear();
  button.ButtonClicked.Add(Note("click"));
  Hear<Common::Services::ButtonClickedEvent>("sound");
  button.SetIsEnabled(false);
  Pass(0.5);
  Engine::Press("OkButton");
  Pass(0.5);
  EXPECT_THAT(Heard, IsEmpty());

  button.SetIsEnabled(true);
  EXPECT_EQ(button.Get<Widget>()->GetColor(), Color());
  Engine::Press("OkButton");
  Pass(0.5);
  EXPECT_THAT(TakeHeard(), ElementsAre("sound", "click"));
  EXPECT_EQ(button.GetEventArgs().MousePosition, Vector3(Engine::FindOnScreen(*button.GetObject())));

  popup->HideView();
  EXPECT_THAT(Heard, IsEmpty()) << "nobody has pressed anything";
}

/// Notes the focus, and offers an object for every element.
class Screen final : public BaseViewController {
 public:
  Screen(std::string name, std::vector<std::string>& heard) : _name(std::move(name)), _heard(heard) {}
  SceneObject* Element = nullptr;
  bool Covers = false;

 private:
  void InitViewData() override {}
  void CleanViewData() override {}
  void OnViewGetFocus() override { _heard.push_back(_name + " gains"); }
  void OnViewLoseFocus() override { _heard.push_back(_name + " loses"); }
  SceneObject* GetViewElement(UIElementType, const Quarrow::Attributes::AttrDic*) override { return Element; }
  bool IsBlocking3dView() const override { return Covers; }

  std::string _name;
  std::vector<std::string>& _heard;
};

TEST_F(Screens, OnlyOpenViewsPassTheFocusAndHoldTheMap) {
  const auto hud = Make<Screen>("hud", Heard), a = Make<Screen>("a", Heard), b = Make<Screen>("b", Heard);
  Gui->IgnoringBuildmapInput.Add(
      {this, [this](bool ignores) { Heard.push_back(ignores ? "held" : "released"); }});
  hud->SetIsPersistentInScene(true);
  hud->Element = Engine::Create("chest");
  b->Covers = true;
  for (const auto& screen : {hud, a, a, b}) screen->ShowView();
  EXPECT_THAT(TakeHeard(), ElementsAre("a loses"));
  EXPECT_EQ(Gui->FindUIElement(UIElementType::BattleChest, nullptr), nullptr);

  b->HideView();
  Gui->IgnoreBuildmapInput(false);
  EXPECT_THAT(TakeHeard(), ElementsAre("a gains"));
  EXPECT_EQ(Gui->FindUIElement(UIElementType::BattleChest, nullptr), hud->Element);

  // The release that was refused takes place now.
  a->HideView();
  EXPECT_THAT(Heard, ElementsAre("released"));
}

TEST_F(Screens, APopupThatNobodyKeepsLivesUntilItsViewHasGone) {
  for (const bool isClosed : {true, false}) {
    Ref<PopupViewController> popup;
    {
      const auto made = MakePopup();
      made->ShowView();
      popup = made;
    }
    Pass(0.1);
    if (isClosed) {
      popup->HideView();
      Pass(0.1);
      EXPECT_TRUE(popup);
    } else {
      Gui->Uninitialize();
    }
    Pass(0.4);
    EXPECT_FALSE(popup);
    EXPECT_FALSE(Gui->IsAnyViewOpen());
  }
}

TEST_F(Screens, APopupShownAgainDuringItsHideGetsANewViewInFrontOfTheOthers) {
  const auto first = MakePopup(), second = MakePopup();
  Hear<Events::PopupOpenedEvent>("opened");
  first->ViewHidden.Add(Note("hidden"));
  first->ShowView();
  first->ShowView();
  const Ref<SceneObject> oldView = first->GetPopupViewInstance();
  second->ShowView();
  first->HideView();
  first->ShowView();
  Pass(1);
  EXPECT_THAT(Heard, ElementsAre("opened", "opened", "opened"));
  EXPECT_FALSE(oldView);
  EXPECT_TRUE(first->IsShown());
  EXPECT_GT(first->GetPopupViewPresenter()->GetBaseViewDepth(),
            second->GetPopupViewPresenter()->GetBaseViewDepth());
}

TEST_F(Screens, ALoadingScreenThatHearsOfProgressAsItGoesHoldsTheMapNoLonger) {
  const auto loading = Make<BuildMap::UI::LoadingScreen::Controllers::LoadingScreenViewController>();
  loading->ShowView();
  Pass(0.1);
  EXPECT_TRUE(Gui->IsAnyViewOpen());
  loading->HideView();
  loading->UpdateProgress("late", 0.5f);
  Pass(0.1);
  EXPECT_FALSE(Gui->IsAnyViewOpen());
}

TEST_F(Screens, AnErrorOutlastsTheLoadingScreenThatItStoodAbove) {
  const auto loading = Make<BuildMap::UI::LoadingScreen::Controllers::LoadingScreenViewController>();
  const auto error = Make<PopupErrorViewController>();
  loading->ShowView();
  Pass(0.1);
  error->ShowView();
  const Ref<SceneObject> view = error->GetPopupViewInstance();
  const SceneObject* interface = view->GetParent();
  const int layer = view->GetLayer();
  Pass(0.5);
  EXPECT_NE(view->GetParent(), interface);

  loading->HideView();
  Pass(0.5);
  ASSERT_TRUE(view);
  EXPECT_EQ(view->GetParent(), interface);
  EXPECT_EQ(view->GetLayer(), layer);
  EXPECT_TRUE(view->FindBelow<Button>()->IsEnabled());
}

TEST_F(Screens, TheSplashScreensErrorTakesPressesAboveALoadingScreenAndAfterIt) {
  const auto loading = Make<BuildMap::UI::LoadingScreen::Controllers::LoadingScreenViewController>();
  const auto splash = Make<BuildMap::UI::SplashScreen::Controllers::SplashViewController>();
  splash->ButtonClicked.Add(Note("retry"));
  splash->ShowView();
  Pass(0.5);
  splash->ShowConnectionErrorPopup();
  Pass(0.5);
  const Vector2 retry = Engine::FindOnScreen(*Engine::FindObject("Retry"));

  loading->ShowView();
  Pass(0.1);
  for (int i = 0; i < 2; i++) splash->ShowConnectionErrorPopup("again");
  Pass(0.5);
  Engine::Press(retry);
  Pass(0.1);
  EXPECT_THAT(TakeHeard(), ElementsAre("retry"));

  loading->HideView();
  Pass(0.1);
  Engine::Press(retry);
  Pass(0.1);
  EXPECT_THAT(Heard, ElementsAre("retry"));

  loading->ShowView();
  splash->ShowMaintenanceModePopup();
  splash->HideView();
  Pass(1);
  loading->HideView();
  Pass(0.1);
  EXPECT_EQ(Engine::FindObject("ConnectionErrorPopup"), nullptr);
}

TEST_F(Screens, AQuestionGivesTheBackKeyBackOnceHoweverItIsClosed) {
  Callback<void()> backKey;
  Listen<Events::OpenScreenEvent>({this, [&](const auto& opened) { backKey = opened.CallbackBackButton; }});
  Hear<Events::CloseScreenEvent>("closed");
  const auto question = Make<QuestionDialogViewController>();
  question->Init("Sure?", "")
      .OnCancelButtonClicked({this,
                              [&] {
                                Heard.push_back("cancelled");
                                question->HideView();
                              }})
      .ShowView();
  Pass(0.5);
  backKey();
  backKey();
  Pass(0.5);
  question->HideView();
  EXPECT_THAT(Heard, ElementsAre("cancelled", "closed"));
  EXPECT_EQ(question->GetQuestionDialogPresenter(), nullptr);
}

TEST_F(Screens, NoticesPushEachOtherUpAndComeBackToThePool) {
  Owned<Quarrow::NotificationDispatcher> notices;
  Owned<Common::Services::GameFunctionalityConfiguration> features;
  Quarrow::ServerSync::EmptyCommandQueue queue;
  const Provided<Quarrow::ServerSync::ICommandQueue> provided(&queue);
  notices.Make();
  features.Make();
  // In the last scene, a panel was open beside the map.
  Gui->SetNoticeShift(200);
  Gui->Init().InitBuildmap();
  const auto raise = [&](const std::vector<int>& texts) {
    for (const int text : texts) Raise(Events::NotificationEvent::Create("Notice " + std::to_string(text)));
    std::vector<float> places;
    for (const auto& notice : notices->GetNotificationMessages())
      places.push_back(notice.Panel->Get<Engine::ScreenAnchor>()->GetRelativeOffset().Y);
    return places;
  };
  EXPECT_THAT(raise({0, 1, 2}), ElementsAre(FloatEq(0.4f), FloatEq(0.325f), FloatEq(0.25f)));
  EXPECT_EQ(notices->GetNotificationMessages()[0].Panel->Get<Engine::ScreenAnchor>()->GetOffset().X, 0);
  // Further ones stand below, since there is no more room above.
  const auto places = raise({3, 4, 5, 6, 7, 8, 9, 10});
  ASSERT_EQ(places.size(), 10u);
  EXPECT_FLOAT_EQ(places.front(), 0.4f);
  EXPECT_FLOAT_EQ(places.back(), -0.275f);
  Pass(5.5);
  EXPECT_FLOAT_EQ(raise({0, 0, 0, 0, 0}).back(), 0.25f) << "the others say the same";

  Pass(5.5);
  features->SetFunctionalityEnabled(GameFunctionalityType::MapNotification, false);
  Gui->AddNotification("Unseen");
  features->SetFunctionalityEnabled(GameFunctionalityType::MapNotification, true);
  Gui->AddNotification("Again");
  ASSERT_EQ(notices->GetNotificationMessages().size(), 1u);
  EXPECT_EQ(notices->GetNotificationMessages()[0].Message, "Again");

  // A screen that opens sends them away, and may bring others.
  const auto screen = Make<Screen>("screen", Heard);
  screen->ShowView();
  Pass(0.5);
  EXPECT_EQ(notices->GetNotificationMessages().size(), 1u);
  screen->HideView();
  screen->Covers = true;
  screen->ShowView();
  Gui->AddNotification("Brought along");
  Pass(0.5);
  ASSERT_EQ(notices->GetNotificationMessages().size(), 1u);
  EXPECT_EQ(notices->GetNotificationMessages()[0].Message, "Brought along");
  // It lies at the screen's foot, and over the map as the others do once the screen has closed.
  const auto getHeight = [&] {
    const auto* anchor = notices->GetNotificationMessages()[0].Panel->Get<Engine::ScreenAnchor>();
    return Engine::GetShares(anchor->GetSide()).Y + anchor->GetRelativeOffset().Y;
  };
  EXPECT_LT(getHeight(), 0.1f);
  Gui->AddNotification("A newer one");
  screen->HideView();
  EXPECT_FLOAT_EQ(getHeight(), 0.825f);
}

}  // namespace
}  // namespace KT
