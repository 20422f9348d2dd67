#include "engine/tween/Tween.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

class TweenTest : public testing::Test {
 protected:
  void Run(int frames, double seconds = 0.25) {
    for (int i = 0; i < frames; i++) {
      clock.Advance(seconds);
      world.RunFrame();
    }
  }
  float GetX() const { return object->GetTransform().GetLocalPosition().X; }

  ManualClock clock;
  World world{clock};
  SceneObject* object = Create("moved");
  Watched log;
  std::vector<std::string> calls;
};

TEST_F(TweenTest, BeginsAtThePresentValueWhenItsDelayIsOver) {
  const auto note = [this](std::string text) {
    return Callback<void()>(&log, [this, text] { calls.push_back(text); });
  };
  Tween::MoveLocal(*object, Vector3(8, 0, 0),
                   {.Seconds = 1,
                    .Delay = 0.5f,
                    .Ease = Ease::Linear,
                    .Started = note("start"),
                    .Completed = note("end")});
  Run(1);
  object->GetTransform().SetLocalPosition({4, 0, 0});
  EXPECT_THAT(calls, ElementsAre());
  Run(3);
  EXPECT_FLOAT_EQ(GetX(), 6);
  Run(2);
  EXPECT_EQ(GetX(), 8);
  EXPECT_THAT(calls, ElementsAre("start", "end"));
}

TEST_F(TweenTest, GoesToByOrFromAValueAndSwings) {
  object->GetTransform().SetLocalPosition({2, 0, 0});
  const TweenTiming timing{.Seconds = 1, .Ease = Ease::Linear};
  Tween::MoveLocal(*object, By(Vector3(2, 0, 0)), timing);
  Run(4);
  EXPECT_EQ(GetX(), 4);
  Tween::MoveLocal(*object, From(Vector3(0, 0, 0)), timing);
  Run(2);
  EXPECT_FLOAT_EQ(GetX(), 2);
  Run(2);
  EXPECT_EQ(GetX(), 4);

  const auto endless = Tween::MoveLocal(*object, Vector3(0, 0, 0),
                                        {.Seconds = 1, .Ease = Ease::Linear, .Times = 0, .Swings = true});
  Run(5);
  EXPECT_FLOAT_EQ(GetX(), 1);
  endless->Stop();
  Run(5);
  EXPECT_FLOAT_EQ(GetX(), 1);
}

TEST_F(TweenTest, EndsSilentlyWithItsTargetOrWhenAllAreStopped) {
  const TweenTiming timing{.Seconds = 0.5f, .Completed = {&log, [this] { calls.push_back("end"); }}};
  SceneObject* other = Create("other");
  Tween::Scale(*object, Vector3(), timing);
  Tween::Scale(*other, Vector3(), timing);
  Tween::MoveLocal(*other, Vector3(), timing);
  Run(1);
  Destroy(object);
  Tween::StopAll(*other);
  Run(5);
  EXPECT_THAT(calls, ElementsAre());

  TweenTiming deadly = timing;
  deadly.Stepped = timing.Completed;
  deadly.Started = {&log, [other] { Destroy(other); }};
  Tween::Scale(*other, Vector3::One(), deadly);
  Run(5);
  EXPECT_THAT(calls, ElementsAre());
}

TEST_F(TweenTest, StandsStillWithTheGameUnlessToldOtherwise) {
  world.GetTime().SetScale(0);
  std::vector<float> seen;
  Tween::MoveLocal(*object, Vector3(1, 0, 0), {1});
  Tween::Value(*object, 0, 1, {&log, [&seen](float value) { seen.push_back(value); }},
               {.Seconds = 0.5f, .Ease = Ease::Linear, .IgnoresTimeScale = true});
  Run(3);
  EXPECT_EQ(GetX(), 0);
  EXPECT_THAT(seen, ElementsAre(0, 0.5f, 1));
}

TEST_F(TweenTest, PunchesAndShakesEndWhereTheyBegan) {
  Tween::PunchScale(*object, Vector3::One(), {1});
  Tween::ShakePosition(*object, {2, 2, 2}, {1});
  Run(1, 0.1);
  EXPECT_NE(object->GetTransform().GetLocalScale(), Vector3::One());
  EXPECT_NE(GetX(), 0);
  Run(10, 0.1);
  EXPECT_EQ(object->GetTransform().GetLocalScale(), Vector3::One());
  EXPECT_EQ(object->GetTransform().GetLocalPosition(), Vector3());
}

class Arrow : public Component {
 public:
  Routine Bounce() {
    while (true) {
      const auto rise = Tween::MoveLocal(*GetObject(), Vector3(1, 0, 0), {0.5f});
      co_yield rise;
      const auto fall = Tween::MoveLocal(*GetObject(), Vector3(), {0.5f});
      co_yield fall;
    }
  }
};

TEST_F(TweenTest, FollowsAnotherInAChain) {
  auto* arrow = object->Add<Arrow>();
  arrow->Run(arrow->Bounce());
  std::vector<float> ends;
  for (int i = 0; i < 4; i++) {
    Run(2);
    ends.push_back(GetX());
  }
  EXPECT_THAT(ends, ElementsAre(1, 0, 1, 0));
  Destroy(object);
  Run(2);
}

class Fader : public Component {
 public:
  void UpdateAlpha(float value) { Alpha = value; }
  void ShowEnd() { HasEnded = true; }
  float Alpha = 0;
  bool HasEnded = false;
  BOOST_DESCRIBE_CLASS(Fader, (), (UpdateAlpha, ShowEnd), (), ())
};

TEST_F(TweenTest, RunsByATableOfKeys) {
  const Fader* fader = object->Add<Fader>();
  const TweenTable table{{"from", 0.f},
                         {"to", 1.f},
                         {"time", 0.5f},
                         {"easetype", Ease::Linear},
                         {"onupdate", std::string("UpdateAlpha")},
                         {"oncompletetarget", object},
                         {"oncomplete", std::string("ShowEnd")}};
  RunTween(*object, table);
  Run(1);
  EXPECT_FLOAT_EQ(fader->Alpha, 0.5f);
  EXPECT_FALSE(fader->HasEnded);
  Run(1);
  EXPECT_TRUE(fader->HasEnded);
  EXPECT_THROW(RunTween(*object, {{"scale", Vector3::One()}, {"tiem", 1.f}}), ArgumentError);
  EXPECT_THROW(RunTween(*object, {{"scale", 1.f}}), ArgumentError);
}

TEST(EaseTest, LeadsFrom0To1) {
  for (const auto& [ease, name] : GetEnumEntries<Ease>()) {
    EXPECT_EQ(Apply(ease, 0), 0) << name;
    EXPECT_EQ(Apply(ease, 1), 1) << name;
    EXPECT_NEAR(Apply(ease, 0.0001f), 0, 0.02f) << name;
    EXPECT_NEAR(Apply(ease, 0.9999f), 1, 0.02f) << name;
  }
  EXPECT_FLOAT_EQ(Apply(Ease::OutQuad, 0.5f), 0.75f);
  EXPECT_GT(Apply(Ease::OutBack, 0.6f), 1);
  EXPECT_FLOAT_EQ(Apply(Ease::OutBounce, 1.5f / 2.75f), 0.75f);
}

TEST(CurveTest, PassesThroughItsKeysAndPathsThroughTheirPoints) {
  const Curve curve({{0, 1, 0, 0}, {1, 3, 0, 0}, {2, 0, 0, 0}});
  EXPECT_THAT((std::vector{curve.GetValue(-1), curve.GetValue(0.5f), curve.GetValue(1), curve.GetValue(5)}),
              ElementsAre(1, 2, 3, 0));
  const std::vector<Vector3> path{{0, 0, 0}, {1, 0, 0}, {1, 5, 0}};
  EXPECT_EQ(PlaceOnPath(path, 0.5f), path[1]);
  EXPECT_EQ(PlaceOnPath(path, 1), path[2]);
  EXPECT_THAT(PlaceOnPath(path, 0.25f).X, FloatNear(0.56f, 0.01f));
}

TEST_F(TweenTest, AGivenBeginningShowsDuringTheDelay) {
  Tween::MoveLocal(*object, From(Vector3(8, 0, 0)), {.Seconds = 0.25f, .Delay = 0.5f});
  EXPECT_EQ(GetX(), 8);
  Run(3);
  EXPECT_EQ(GetX(), 0);
}

TEST_F(TweenTest, EndsByItsNameOrAtItsFirstException) {
  const auto named = Tween::Scale(*object, Vector3(), {.Seconds = 9, .Name = "pushback"});
  const auto faulty =
      Tween::Scale(*object, Vector3(), {.Seconds = 9, .Stepped = [] { throw ArgumentError("a fault"); }});
  Tween::StopAll(*object, "pushback");
  EXPECT_TRUE(named->IsDone());
  EXPECT_FALSE(faulty->IsDone());
  Run(1);
  EXPECT_TRUE(faulty->IsDone());
}

}  // namespace
}  // namespace Engine
