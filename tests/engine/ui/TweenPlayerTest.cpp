#include "engine/ui/TweenPlayer.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

class TweenPlayerTest : public InterfaceFixture {
 protected:
  Widget* widget = Add("widget", {}, 100, 100);
  int finished = 0;
  void Count(TweenPlayer& player) {
    player.Finished.Add({widget, [this] { finished++; }});
  }
};

TEST_F(TweenPlayerTest, StartsAgainFromThePresentValue) {
  auto& fade = BeginTween<TweenAlpha>(*widget->GetObject(), 1, 0);
  Count(fade);
  RunFrames(5);
  EXPECT_NEAR(widget->GetAlpha(), 0.5f, 0.001f);
  EXPECT_EQ(&BeginTween<TweenAlpha>(*widget->GetObject(), 1, 1), &fade);
  RunFrames(5);
  EXPECT_NEAR(widget->GetAlpha(), 0.75f, 0.001f);
  world.GetTime().SetScale(0);
  RunFrames(6);
  EXPECT_EQ(widget->GetAlpha(), 1);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(fade.IsEnabled());

  BeginTween<TweenAlpha>(*widget->GetObject(), 0, 0.25f);
  EXPECT_EQ(widget->GetAlpha(), 0.25f);
  EXPECT_EQ(finished, 1);
}

TEST_F(TweenPlayerTest, PlaysForwardAndBack) {
  auto& move = *widget->GetObject()->Add<TweenPosition>();
  move.SetTo({0, 10, 0});
  move.SetDelay(0.5f);
  Count(move);
  const auto getY = [this] { return widget->GetTransform().GetLocalPosition().Y; };
  RunFrames(10);
  EXPECT_NEAR(getY(), 5, 0.01f);
  RunFrames(6);
  EXPECT_EQ(getY(), 10);
  move.PlayReverse();
  RunFrames(5);
  EXPECT_NEAR(getY(), 5, 0.01f);
  move.ResetToBeginning();
  EXPECT_EQ(getY(), 10);
  RunFrames(16);
  EXPECT_EQ(getY(), 0);
  EXPECT_EQ(finished, 2);
}

TEST_F(TweenPlayerTest, OfATemplateIsNeverSeenAtItsEnd) {
  const auto original =
      TemplateReader(Assets::Get())
          .Read(Data::Parse(R"({"Widget": {}, "TweenAlpha": {"from": 0.25, "to": 1}})", ""));
  EXPECT_EQ(Copy(*original, root->GetObject())->Get<Widget>()->GetAlpha(), 0.25f);
}

TEST_F(TweenPlayerTest, FadesModelsToo) {
  auto* renderer = Create("model")->Add<ModelRenderer>();
  BeginTween<TweenAlpha>(*renderer->GetObject(), 0.2f, 0.5f);
  RunFrames(3);
  EXPECT_EQ(renderer->GetAlpha(), 0.5f);
}

TEST_F(TweenPlayerTest, ClipsFadeWidgetsByTheirMethods) {
  const Track fade{"widget", TrackKind::Method, "SetAlpha", Ease::Linear, {{0, 0}, {1, 1}}};
  root->GetObject()->Add<ClipPlayer>()->AddClip("In", Make<Clip>(1.f, false, std::vector{fade}));
  root->GetObject()->Get<ClipPlayer>()->Play();
  RunFrames(4);
  EXPECT_NEAR(widget->GetAlpha(), 0.4f, 0.001f);
}

}  // namespace
}  // namespace Engine
