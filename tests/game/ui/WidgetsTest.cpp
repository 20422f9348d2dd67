#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/events/Dispatch.h"
#include "game/model/dragons/DragonModel.h"
#include "game/ui/buttons/BadgeButtons.h"
#include "game/ui/buttons/SlidingButtonViewPresenter.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/hatching/NewDragonHatchedViewPresenter.h"
#include "game/ui/presenters/SmallPresenters.h"
#include "game/ui/presenters/ZIZGenericMessage.h"
#include "game/ui/question/TestDeckDialogViewController.h"
#include "game/ui/tooltips/TooltipController.h"
#include "game/ui/transitions/Fades.h"
#include "game/ui/transitions/WidgetFader.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {
namespace {

using testing::ElementsAre;
using Widgets = WidgetFixture;

TEST_F(Widgets, OneTooltipIsOpenAtATimeAndEveryCloseIsTold) {
  auto& host = Add<TooltipController>(R"({"TooltipController": {}})");
  host.OnEventClose.Add(Note("closed"));
  const auto getOpen = [&] { return host.GetObject()->FindAllBelow<TooltipViewPresenter>(); };
  ShowTooltipBasic request;
  request.ParentTransform = &Add(R"({"position": [100, 50], "layer": "UI 2D Back"})");
  request.CloseByTime = request.ForceShowTooltip = true;
  Raise(request);
  request.Text = "second";
  request.IsInverse = true;
  Raise(request);
  Play(5);
  ASSERT_EQ(getOpen().size(), 1u);
  EXPECT_EQ(getOpen()[0]->GetText(), "second");
  EXPECT_TRUE(getOpen()[0]->IsShown());
  EXPECT_EQ(getOpen()[0]->GetObject()->GetLayer(), request.ParentTransform->GetLayer());

  request.ForceShowTooltip = false;
  Raise(request);
  Play(5);
  EXPECT_TRUE(getOpen()[0]->IsHidden() && host.TooltipIsShown());
  Raise(TouchEvent());
  EXPECT_TRUE(getOpen().empty());
  EXPECT_EQ(Heard.size(), 4u);

  Engine::Destroy(&Add(R"({"TooltipController": {}})"));
  EXPECT_EQ(TooltipController::GetInstance(), &host);
}

TEST_F(Widgets, TheInterfacesCamerasComeCloserOnATablet) {
  const auto getCameraSize = [this](int width, int height, float dotsPerInch) {
    Engine::Screen::SetSize(width, height, dotsPerInch);
    auto& camera = Add<Engine::Camera>(R"({"name": "camera", "Camera": {"projection": "Orthographic"},
      "UICameraAspectRatioChanger": {"cam2dArray": ["camera"]}})");
    Play(0.1);
    return camera.GetOrthographicSize();
  };
  EXPECT_FLOAT_EQ(getCameraSize(1080, 1920, 480), 1);
  EXPECT_FLOAT_EQ(getCameraSize(2048, 1536, 264), 0.9f);
}

TEST_F(Widgets, ABadgeWaitsForItsButtonWhichSlidesOnFromWhereItIs) {
  auto& button = Add<MovableGroupButtonViewPresenter>(R"({"template": "ui/button",
    "MovableGroupButtonViewPresenter": {"moveToY": -100}, "children": [{"template": "ui/badge", "active": false}]})");
  button.SetNumber(3);
  EXPECT_FALSE(button.GetBadgeGrp()->IsActive());
  Play(0.1);
  button.Show();
  EXPECT_TRUE(button.GetBadgeGrp()->IsActive());
  button.Hide(Note("hidden"));
  Play(0.1);
  EXPECT_NEAR(button.GetTransform().GetLocalPosition().Y, -25, 0.1);
  button.Show(Note("shown"));
  Play(0.5);
  EXPECT_EQ(button.GetTransform().GetLocalPosition().Y, 0);
  EXPECT_THAT(Heard, ElementsAre("hidden", "shown"));
}

TEST_F(Widgets, ASlidingButtonLeavesTwiceAsFastAsItComes) {
  auto& button = Add<SlidingButtonViewPresenter>(
      R"({"template": "ui/button", "SlidingButtonViewPresenter": {"hiddenOffset": [200, 0], "transitionTime": 1}})");
  button.Hide(Note("hidden"));
  Play(0.55);
  EXPECT_EQ(button.GetTransform().GetLocalPosition().X, 200);
  button.Show(Note("shown"));
  Play(0.9);
  EXPECT_THAT(Heard, ElementsAre("hidden"));
  Play(0.3);
  EXPECT_THAT(Heard, ElementsAre("hidden", "shown"));
  EXPECT_EQ(button.GetTransform().GetLocalPosition().X, 0);
}

TEST_F(Widgets, ATickCanStopItselfEvenTheFirstTime) {
  auto& label = Add<UpdatableLabelViewPresenter>(R"({"Label": {}, "UpdatableLabelViewPresenter": {}})");
  for (const int wanted : {1, 3}) {
    int ticks = 0;
    label.StartUpdating(1, {this, [&](auto& self) {
                              if (++ticks == wanted) self.StopUpdating();
                            }});
    Play(6);
    EXPECT_EQ(ticks, wanted);
  }
}

TEST_F(Widgets, FollowersHideBeyondTheirMargin) {
  auto* camera = Engine::Create("camera")->Add<Engine::Camera>();
  camera->GetObject()->SetTag("MainCamera");
  SceneObject& dragon = *Engine::Create("dragon");
  auto& marker =
      Add<UIFollowTarget>(R"({"UIFollowTarget": {"offset2D": [0, 10]}, "children": [{"name": "body"}]})");
  auto& bar = Add<UIFollowTargetRadaZEzora>(R"({"UIFollowTargetRadaZEzora": {}})");
  marker.SetTarget(&dragon);
  bar.SetTarget(&dragon);
  for (const auto& [point, isSeen] :
       {std::pair{Vector3(1.08f, 0.5f, 9), false}, {{0.5f, 0.5f, -9}, false}, {{1.05f, 0.5f, 9}, true}}) {
    dragon.GetTransform().SetPosition(camera->ViewToWorld(point));
    Play(0.05);
    EXPECT_EQ(marker.GetObject()->GetChild(0)->IsActive(), isSeen);
    EXPECT_EQ(bar.IsVisible(), isSeen);
  }
  EXPECT_LT((marker.GetTransform().GetLocalPosition() - Vector3(704, 10, 0)).GetLength(), 0.1);
  EXPECT_EQ(bar.GetTransform().GetLocalPosition(), Vector3(704, 0, 0));
  // Of a large flyer in the last lane, the bar doesn't hide behind the castles' bars.
  dragon.GetTransform().SetPosition(camera->ViewToWorld({0.5f, 0.95f, 9}));
  Play(0.05);
  EXPECT_EQ(bar.GetTransform().GetLocalPosition(), Vector3(0, 259, 0));
  dragon.SetIsActive(false);
  Play(0.05);
  EXPECT_TRUE(marker.IsVisible() && !bar.IsVisible());
}

TEST_F(Widgets, TheScreenIsDarkForItsCallbackAndClearAtTheEnd) {
  auto& fade = Add<FadeScreen>(R"({"template": "ui/fade_screen"})");
  fade.GetObject()->SetIsActive(true);
  float darkness = 0;
  fade.StartFade({this, [&] { darkness = fade.GetObject()->FindBelow<Sprite>()->GetAlpha(); }}, 0.4f,
                 Note("clear"));
  Play(0.9);
  EXPECT_EQ(darkness, 1);
  EXPECT_TRUE(Heard.empty());
  Play(0.4);
  EXPECT_THAT(Heard, ElementsAre("clear"));
  EXPECT_FALSE(fade.GetObject()->IsActive());
}

TEST_F(Widgets, AModelThatFadesBackInLooksAsBefore) {
  auto& fade = Add<FadeTransition>(R"({"template": "models/placeholder", "FadeTransition": {}})");
  const Engine::Material& material = fade.Get<Engine::Renderer>()->GetMaterial();
  const std::string shader = material.GetShader();
  fade.FadeOut(0.2f, Note("out"));
  Play(0.3);
  EXPECT_NEAR(material.GetColor("_Color").A, 0.42, 0.01);
  fade.FadeIn(0.2f, Note("in"));
  Play(1);
  EXPECT_THAT(Heard, ElementsAre("in"));
  EXPECT_EQ(material.GetShader(), shader);
  EXPECT_EQ(material.GetColor("_Color").A, 1);
}

TEST_F(Widgets, AShowDuringAHideWins) {
  auto& fader = Add<WidgetFader>(R"({"template": "ui/button", "WidgetFader": {}})");
  fader.Show();
  Play(1);
  fader.Hide();
  Play(0.1);
  EXPECT_FALSE(fader.Get<Button>()->IsEnabled());
  fader.Show();
  Play(1);
  EXPECT_EQ(fader.GetState(), WidgetFader::State::Show);
  EXPECT_TRUE(fader.GetObject()->IsActive() && fader.Get<Button>()->IsEnabled());
}

TEST_F(Widgets, ASecondBannerTakesTheFirstOnesPlace) {
  auto& banner = Add<ZIZGenericMessage>(R"({"active": false, "Widget": {}, "ZIZGenericMessage": {}})");
  banner.Show(Note("first"));
  Play(1);
  banner.Show(Note("second"));
  Play(1.9);
  EXPECT_TRUE(banner.GetObject()->IsActive());
  Play(0.5);
  EXPECT_THAT(Heard, ElementsAre("second"));
  EXPECT_FALSE(banner.GetObject()->IsActive());
}

TEST_F(Widgets, ANewDragonsStarsComeOneByOne) {
  auto& view = Add<BuildMap::UI::Common::Presenter::NewDragonHatchedViewPresenter>(
      R"({"template": "BuildMap/GUI/NewDragon/NewDragonHatchedView"})");
  const Engine::Transform& row = view.GetObject()->FindBelow("rarityGrp")->GetTransform();
  const float place = row.GetLocalPosition().X;
  view.Init(*Config.GetDragons().FindByRarity(Model::Game::Dragons::DragonTypes::Rarity::Legendary).front());
  view.Show();
  const auto& stars = view.GetObject()->FindBelow<ReplicatorWidget>()->GetClones();
  Play(1);
  ASSERT_EQ(stars.size(), 4u);
  EXPECT_EQ(stars[1]->Get<Widget>()->GetAlpha(), 1);
  EXPECT_EQ(stars[3]->Get<Widget>()->GetAlpha(), 0);
  Play(2);
  EXPECT_EQ(row.GetLocalPosition().X, place);
  EXPECT_TRUE(stars.back()->FindChild("leftWing")->IsActive());
  EXPECT_TRUE(stars.front()->FindChild("rightWing")->IsActive());
  EXPECT_FALSE(stars.front()->FindChild("leftWing")->IsActive());
}

TEST_F(Widgets, TheTrainingQuestionTellsOnlyWhatThePlayerTicks) {
  Make<TestDeckDialogViewController>()
      ->OnTournamentCardsToggleCallback({this, [this](bool isOn) { Heard.push_back(isOn ? "on" : "off"); }})
      .Init("Training", "", true, "Yes", "No")
      .ShowView();
  Root->FindBelow("TournamentCardsCheck")->Send("OnClick");
  EXPECT_THAT(Heard, ElementsAre("off"));
}

}  // namespace
}  // namespace KT
