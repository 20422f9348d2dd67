/*
 * Plays sequences of animation steps on a controller and records in Heard which callbacks ran and
 * in what order. A step ends through its own work, after a time or by a call from outside, and the
 * controller then moves on to the next. Start adds the closing note "end", so the number of those
 * notes tells how often a sequence has ended. Pass lets the given seconds go by.
 */
#include "engine/ui/text/Label.h"
#include "game/map/sequences/Steps.h"
#include "tests/support/GameInterface.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Next = AnimationStep::TypeNextEvent;

class Sequences : public testing::Test, public GameInterface, public Watched {
 protected:
  Callback<void()> Note(std::string text) {
    return {this, [this, text] { Heard.push_back(text); }};
  }
  void Start(AnimationSteps steps) { Controller.StartAnimation(std::move(steps), {}, Note("end")); }

  BuildmapAnimationController& Controller = *Engine::Create("map")->Add<BuildmapAnimationController>();
  std::vector<std::string> Heard;
};

TEST_F(Sequences, StepsFollowEachOtherByTheirWorkByTimeAndFromOutside) {
  const auto outside = Steps::Do(Note("outside"));
  // This step stays open however much time passes, until FinishAnimationAfterCallback is called on
  // it.
  outside->NextEvent = Next::FINISH_EXTERNAL_EVENT;
  outside->AddDependencyAnimation(Steps::Do(Note("beside")));
  Controller.StartAnimation({Steps::Wait(1), Steps::DoAndWait(Note("timed"), 1), outside}, Note("prepare"),
                            Note("end"));
  Pass(0.9);
  EXPECT_THAT(Heard, ElementsAre("prepare"));
  Pass(1);
  EXPECT_THAT(Heard, ElementsAre("prepare", "timed"));
  Pass(5);
  // The dependency is heard before the step that carries it.
  EXPECT_THAT(Heard, ElementsAre("prepare", "timed", "beside", "outside"));
  outside->FinishAnimationAfterCallback();
  EXPECT_EQ(Heard.back(), "end");
}

TEST_F(Sequences, ItEndsOnceHoweverItIsCutShort) {
  const auto late = Steps::Wait(1);
  Start({late, Steps::Do(Note("never"))});
  Controller.Skip();
  // The sequence is over by now, so a late finish of its step must neither add another end nor run
  // the next step.
  late->FinishAnimationAfterCallback();
  // With no steps the end is reported straight away; the three notes expected below come from
  // Skip, from this call and from the first disabling.
  Start({});
  Start({Steps::Wait(1)});
  Controller.SetIsEnabled(false);
  Controller.SetIsEnabled(true);
  Controller.SetIsEnabled(false);
  EXPECT_THAT(Heard, ElementsAre("end", "end", "end"));
}

TEST_F(Sequences, AStepThatStartsAnotherSequenceMovesThatPastItsFirstStep) {
  const auto handOver = [this] {
    // Started from inside a running step. When that step then finishes, it moves the new sequence
    // on, so "second" follows at once in spite of the 60 seconds of "first". The old sequence's
    // "end" is not heard.
    Controller.StartAnimation({Steps::DoAndWait(Note("first"), 60), Steps::Do(Note("second"))}, {},
                              Note("new end"));
  };
  Start({Steps::Wait(0), Steps::Do({this, handOver})});
  Pass(0.1);
  EXPECT_THAT(Heard, ElementsAre("first", "second", "new end"));
}

TEST_F(Sequences, ALabelCountsToItsEnd) {
  struct Case {
    bool IsInteger;
    float From, To;
    const char *Format, *Halfway, *End;
  };
  for (const Case& c :
       {Case{true, 100, 251, "{0}/{1}", "175/250", "251/250"}, Case{false, 0, 1, "{0}", ".5", "1"}}) {
    const auto count = Steps::Awaited<AnimationUpdateLabel>();
    count->TextLabel = Engine::Create("label")->Add<Label>();
    count->IsInteger = c.IsInteger;
    count->StartValue = c.From;
    count->EndValue = c.To;
    count->MaxTime = 1;
    count->MaxValue = 250;
    count->TextValue = c.Format;
    Start({count});
    Pass(0.5);
    EXPECT_EQ(count->TextLabel->GetText(), c.Halfway);
    Pass(0.6);
    EXPECT_EQ(count->TextLabel->GetText(), c.End);
  }
}

TEST_F(Sequences, AMoveEndsOnItsTargetOrWhenItsObjectIsGone) {
  SceneObject* waypoint = Engine::Create("waypoint");
  waypoint->GetTransform().SetPosition({0, 8, 0});
  const auto path = Steps::Awaited<AnimationMove>();
  path->Target = Engine::Create("walker");
  path->TimeTransition = 1;
  // The waypoint lies off the straight line, so a height near 8 at half time shows that the path
  // leads through it.
  path->AddCustomPathMovement({}, {8, 0, 0}, 1, {waypoint});
  const auto lost = Steps::Awaited<AnimationMoveUI>();
  lost->Target = Engine::Create("lost");
  lost->TimeTransition = 60;
  lost->AddLinealMovement({}, {1, 0, 0}, 60);

  Start({path, lost});
  Pass(0.5);
  EXPECT_NEAR(path->Target->GetTransform().GetPosition().Y, 8, 0.5);
  Pass(1);
  EXPECT_NEAR(path->Target->GetTransform().GetPosition().X, 8, 0.001);
  // The first move is done, but the second still has most of its 60 seconds to go.
  EXPECT_THAT(Heard, IsEmpty());
  // A move whose object is gone counts as finished on the next step of time; otherwise the
  // sequence would hang on it.
  Engine::Destroy(lost->Target);
  Pass(0.02);
  EXPECT_THAT(Heard, ElementsAre("end"));
}

}  // namespace
}  // namespace KT::BuildMap::BuildmapAnimation::Animation
