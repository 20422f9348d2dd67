/*
 * Tests two components that depend on frames going by: one waits for a named animation event, the
 * other plays clips after a delay. Time is moved in steps around each deadline, and the effect is
 * checked on both sides of it.
 */
#include "engine/animation/ClipPlayer.h"
#include "engine/resources/Assets.h"
#include "game/creatures/AnimationEventDispatcher.h"
#include "game/creatures/AnimationPlayer.h"
#include "tests/game/creatures/FiguresFixture.h"

namespace KT {
namespace {

using ClipComponents = FiguresFixture;
using AnimationType = AnimationPlayer::AnimationType;

TEST_F(ClipComponents, AWaitEndsOnceAtItsEventOrItsTimeOut) {
  auto* dispatcher = Engine::Create("chest")->Add<AnimationEventDispatcher>();
  std::string heard;
  const auto wait = [&](char mark) {
    dispatcher->WaitForAnimationEvent("End", 2, {this, [&heard, mark] { heard += mark; }});
  };

  wait('a');
  // A wait made while another is pending is dropped: "b" is never heard.
  wait('b');
  RunSeconds(1);
  // Event names are case-sensitive, so this one doesn't end the wait.
  dispatcher->OnAnimationEvent("end");
  EXPECT_EQ(heard, "");
  dispatcher->OnAnimationEvent("End");
  EXPECT_EQ(heard, "a");

  wait('c');
  RunSeconds(1.9);
  EXPECT_EQ(heard, "a");
  // Now 2.1 s have passed and the time-out of 2 s has ended the wait; the event that follows adds
  // nothing.
  RunSeconds(0.2);
  dispatcher->OnAnimationEvent("End");
  EXPECT_EQ(heard, "ac");

  wait('d');
  // The time-out doesn't run out on an inactive object, but an event still ends the wait.
  dispatcher->GetObject()->SetIsActive(false);
  RunSeconds(3);
  EXPECT_EQ(heard, "ac");
  dispatcher->OnAnimationEvent("End");
  EXPECT_EQ(heard, "acd");
}

TEST_F(ClipComponents, AClipHoldsItsFirstPoseUntilItsDelayIsOver) {
  SceneObject* banner = Engine::Create("banner");
  auto* clips = banner->Add<Engine::ClipPlayer>();
  const auto clip = Engine::Assets::Get().Load<Engine::Clip>("models/dragons/motion/attack");
  clips->AddClip("AnimIdle", clip);
  auto* player = banner->Add<AnimationPlayer>();

  EXPECT_EQ(player->PlayAnimation(AnimationType(8)), 0);
  // No clip was added for Out, so the length is 0. Its sound is heard only after the 0.5 s delay
  // of the idle clip.
  EXPECT_EQ(player->PlayAnimationWithSound(AnimationType::Out, "Whoosh"), 0);
  EXPECT_EQ(player->PlayAnimation(AnimationType::Idle, 0.5f, true), clip->GetLength());
  RunSeconds(0.4);
  EXPECT_EQ(clips->GetShare("AnimIdle"), 0);
  EXPECT_THAT(Sounds, testing::IsEmpty());
  RunSeconds(0.2);
  EXPECT_GT(clips->GetShare("AnimIdle"), 0);
  EXPECT_THAT(Sounds, testing::ElementsAre("Whoosh"));
  player->StopAnimation();
  EXPECT_FALSE(clips->IsPlaying());
}

}  // namespace
}  // namespace KT
