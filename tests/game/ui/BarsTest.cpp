#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/shop/ShopModel.h"
#include "game/ui/bars/BuildingProgressBar.h"
#include "game/ui/bars/RadialProgressBar.h"
#include "game/ui/cards/CardProgressBar.h"
#include "game/ui/motion/Flights.h"
#include "game/ui/motion/Movement.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {
namespace {

using testing::ElementsAre;
using Bars = WidgetFixture;

TEST(EasingCurves, HaveTheirKnownValues) {
  using enum EasingCurves::EaseType;
  const std::tuple<EasingCurves::EaseType, float, float> cases[] = {{easeInQuad, 0.5f, 0.25f},
                                                                    {easeOutCubic, 0.5f, 0.875f},
                                                                    {easeInOutQuart, 0.25f, 0.03125f},
                                                                    {easeInQuint, 2, 32},
                                                                    {easeOutSine, 0.5f, 0.7071f},
                                                                    {easeInExpo, 0, 1 / 1024.f},
                                                                    {easeOutCirc, 0.5f, 0.866f},
                                                                    {linear, 1.5f, 1},
                                                                    {spring, 1.5f, 1},
                                                                    {easeOutBounce, 0.5f, 0.7656f},
                                                                    {easeOutBounce, 1, 1},
                                                                    {easeInBack, 0.5f, -0.0877f},
                                                                    {easeInOutBack, 0.25f, -0.0997f},
                                                                    {easeOutElastic, 0.5f, 1.0156f},
                                                                    {easeInOutElastic, 1, 1},
                                                                    {EasingCurves::EaseType{40}, 0.3f, 0.3f}};
  for (const auto& [type, progress, expected] : cases)
    EXPECT_NEAR(EasingCurves::applyEasingCurve(0, 1, progress, type), expected, 0.0002)
        << static_cast<int>(type);
  EXPECT_EQ(EasingCurves::clerp(350, 10, 0.5f), 360);
}

TEST_F(Bars, FlightsBulgeAndEndAtTheirGoal) {
  SceneObject& ball = *Engine::Create("ball");
  BuildMap::BuildmapAnimation::Animation::ParabolicMovement arc;
  arc.TimeTransition = 1, arc.EndPoint = {10, 0, 0}, arc.Height = 2;
  arc.UpdateMovement(ball, 0.5f);
  EXPECT_LT((ball.GetTransform().GetPosition() - Vector3(2.93f, 1.59f, 0)).GetLength(), 0.01);

  ball.Add<TrailAnimationPresenter>()->Init(-0.2f, 0.5f, {}, {4, 0, 0}, true, Note("landed"));
  Play(0.3);
  EXPECT_LT(ball.GetTransform().GetPosition().Y, 0);
  Play(0.5);
  EXPECT_EQ(ball.GetTransform().GetPosition(), Vector3(4, 0, 0));
  EXPECT_THAT(Heard, ElementsAre("landed"));
  EXPECT_FALSE(ball.Get<TrailAnimationPresenter>());
}

TEST_F(Bars, ANumberCountsOnFromWhatIsShownAndSnapsWhenHidden) {
  auto& number = Add<UILabelValueIncreaser>(R"({"Label": {}, "UILabelValueIncreaser": {"format": "x{0}"}})");
  number.Init(100);
  number.SetValue(200);
  EXPECT_EQ(number.GetText(), "x100");
  Play(0.6);
  EXPECT_EQ(number.GetText(), "x187");
  number.SetValue(0);
  Play(0.05);
  EXPECT_EQ(number.GetText(), "x165");
  number.GetObject()->SetIsActive(false);
  EXPECT_EQ(number.GetText(), "x0");
}

TEST_F(Bars, AFillKeepsTheWidthOfItsTemplate) {
  auto& bar = Add<ProgressBar>(R"({"template": "ui/progress", "width": 400})");
  const Sprite& fill = *bar.GetBarFillSprite();
  bar.SetProgress(0, true);
  EXPECT_EQ(fill.GetAlpha(), 0);
  bar.InitIncreasers(0.4f, 0.5f);
  bar.InitIncreasers(0.4f, 0.5f);
  EXPECT_EQ(fill.GetWidth(), 200);
  bar.SetProgress(1.7f);
  Play(0.1);
  EXPECT_THAT(fill.GetWidth(), testing::AllOf(testing::Gt(200), testing::Lt(400)));
  Play(0.4);
  EXPECT_EQ(fill.GetWidth(), 400);
  EXPECT_EQ(fill.GetTransform().GetLocalPosition().X, -200);
}

TEST_F(Bars, AFilledBarThatWasEmptyComesBack) {
  auto& fill = Add<UIProgressBarValueIncreaser>(
      R"({"Sprite": {"sprite": "white", "kind": "Filled"}, "UIProgressBarValueIncreaser": {}})");
  fill.SetValue(0.5f);
  EXPECT_EQ(fill.GetProgress()->GetFillAmount(), 0.5f) << "the first value is shown at once";
  fill.SetValue(0.0005f);
  EXPECT_EQ(fill.GetProgress()->GetAlpha(), 0);
  fill.SetValueWithoutAnimation(0.3f);
  EXPECT_EQ(fill.GetProgress()->GetAlpha(), 1);
  fill.ToggleShow2(false);
  fill.SetValueWithoutAnimation(0.6f);
  EXPECT_EQ(fill.GetProgress()->GetAlpha(), 0) << "its owner has hidden it";
}

TEST_F(Bars, ACountdownTurnsGreenEndsOnceAndStartsAfresh) {
  auto& bar = Add<BuildingProgressBar>(
      R"({"template": "BuildMap/GUI/BuildingProgressBar", "UIFollowTarget": {"enabled": false}})");
  EXPECT_FALSE(bar.GetObject()->IsActive());
  bar.StartCountDown(Now - 25, 100, Note("done"), 10);
  Play(0.1);
  EXPECT_EQ(bar.GetValueIncreaser()->GetValue(), 0.25f);

  bar.SetNewTime(Now - 95, 100);
  Play(0.4);
  EXPECT_EQ(bar.GetValueIncreaser()->GetValue(), 0.25f) << "it holds before it catches up";
  EXPECT_EQ(bar.GetBarFillSprite()->GetSprite(), "gr-fill_green_bar");
  EXPECT_EQ(bar.GetLabelIncreaser()->GetText(), "HUD_FREE_PROGRESS_BAR_KEY");
  Play(3);
  EXPECT_FLOAT_EQ(bar.GetValueIncreaser()->GetValue(), 0.95f);
  EXPECT_THAT(bar.GetLabelIncreaser()->GetText(), testing::StartsWith("5"));

  Now += 5;
  Play(0.2);
  EXPECT_THAT(Heard, ElementsAre("done"));
  EXPECT_FALSE(bar.GetObject()->IsActive());
  bar.StartCountDown(Now, 100, {}, 10);
  EXPECT_EQ(bar.GetBarFillSprite()->GetSprite(), "gr-bar-level");
}

TEST_F(Bars, TheTrailFollowsHalfASecondLater) {
  auto& bar = Add<ProgressBarExtended>(R"({"ProgressBarExtended": {}, "children": [
    {"name": "BarFill", "UIProgressBarValueIncreaser": {}}, {"name": "BarFill2", "UIProgressBarValueIncreaser": {}}]})");
  bar.InitIncreasers(0, 1, 1);
  bar.SetProgress(0.25f);
  Play(0.45);
  EXPECT_EQ(bar.GetValueIncreaser2()->GetValue(), 1);
  Play(1);
  EXPECT_EQ(bar.GetValueIncreaser2()->GetValue(), 0.25f);
}

TEST_F(Bars, ARingCarriesItsOverflowThroughEachBlink) {
  auto& ring = Add<RadialProgressBar>(
      R"({"name": "radialSprite", "Sprite": {"sprite": "white", "fillAmount": 0}, "RadialProgressBar": {}})");
  const Sprite& sprite = *ring.Get<Sprite>();
  ring.ShowWithoutTransition();
  ring.SetProgress(2.3f);
  Play(0.7);
  EXPECT_EQ(sprite.GetFillAmount(), 1);
  Play(3);
  EXPECT_NEAR(sprite.GetFillAmount(), 0.3, 0.001);

  ring.SetProgress(1.5f);
  Play(0.6);
  ring.SetProgressWithoutAnim(0.1f);
  Play(2);
  EXPECT_EQ(sprite.GetFillAmount(), 0.1f);
  EXPECT_EQ(sprite.GetAlpha(), 1);
}

TEST_F(Bars, ACardsBarShowsItsStateAndLeadsToTheShop) {
  using State = CardHelper::CardStates;
  auto& bar = Add<DragonProgressBar>(R"({"template": "ui/card_bar"})");
  const auto* dragon =
      Config.GetDragons().FindByRarity(Model::Game::Dragons::DragonTypes::Rarity::Common).front();
  const auto card = Make<Model::User::UnitCardData>();
  card->UnitModel = dragon;
  card->UnitInstance = Make<Model::User::Dragons::DragonInstance>(dragon);
  card->State = BuildMap::UI::Vuzazozuzar::Controllers::ElementState::Owned;
  const std::string needed = "/" + std::to_string(card->UnitInstance->GetCardsForNextLevel());
  const std::tuple<int, int, State, std::string> cases[] = {
      {1, 1, State::NotEnoughToUpgrade, "1" + needed},
      {1, 50, State::UpgradeAvailable, "50" + needed},
      {dragon->GetMaxLevel(), 9999, State::AtMaxLevel, "HUD_BUILDMAP_XP_MAX_LEVEL_KEY"}};
  for (const auto& [level, copies, state, text] : cases) {
    card->UnitInstance->Level = level;
    card->UnitInstance->NumCards = copies;
    bar.SetInfo(card);
    EXPECT_EQ(CardHelper::CalcState(card.get()), state);
    EXPECT_EQ(bar.GetInfoLabel()->GetText(), text);
    EXPECT_EQ(bar.GetUpgradeableObject()->IsActive(), state == State::UpgradeAvailable);
  }

  struct Shop : BuildMap::UI::ICardShop {
    void OpenCardsTab(OpenSource) override {}
    void OpenChestsTab(OpenSource, int item, std::string explanation) override {
      Centered.push_back(item);
      Explanations.push_back(std::move(explanation));
    }
    std::vector<int> Centered;
    std::vector<std::string> Explanations;
    Provided<ICardShop> Service{this};
  } shop;
  bar.OpenCardShop();
  EXPECT_THAT(shop.Centered, ElementsAre(Shop::kNoItem));

  // Once it is known what is on sale, the player hears who else has the card. Alliances open with their
  // lesson.
  Player->GetShopDataModel().GetShopCardsModel().SetExpirationTime(1);
  bar.OpenCardShop();
  Player->SkipTutorial(1100);
  bar.OpenCardShop();
  EXPECT_THAT(shop.Explanations,
              ElementsAre("", "HUD_SHOP_CARD_NOT_ON_SALE_KEY", "HUD_SHOP_CARD_FROM_MATES_KEY"));
}

}  // namespace
}  // namespace KT
