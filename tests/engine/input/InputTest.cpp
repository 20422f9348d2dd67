#include "engine/input/Input.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace Engine {
namespace {

class InputTest : public testing::Test {
 protected:
  /// The phases of the next frame's touches, by their numbers.
  std::string Next() {
    clock.Advance(0.1);
    world.RunFrame();
    std::string phases;
    for (const Touch& touch : input.GetTouches()) {
      phases += std::to_string(touch.Id) + ":" + std::to_string(static_cast<int>(touch.Phase)) + " ";
    }
    return phases;
  }
  ManualClock clock;
  World world{clock};
  Input& input = Input::Get();
};

TEST_F(InputTest, NoPhaseOfAFingerIsLost) {
  input.ReportTouch(1, TouchPhase::Began, {10, 10});
  input.ReportTouch(2, TouchPhase::Began, {50, 50});
  input.ReportTouch(1, TouchPhase::Ended, {10, 10});
  input.ReportTouch(1, TouchPhase::Began, {12, 10});
  EXPECT_EQ(Next(), "1:0 2:0 ");
  input.ReportTouch(2, TouchPhase::Moved, {55, 50});
  input.ReportTouch(2, TouchPhase::Moved, {57, 50});
  EXPECT_EQ(Next(), "1:3 2:1 ");
  EXPECT_EQ(input.GetTouches()[1].Delta, Vector2(7, 0));
  EXPECT_EQ(Next(), "2:2 1:0 ");
  EXPECT_EQ(input.GetTouches()[1].TapCount, 2);
  input.ReportTouch(2, TouchPhase::Cancelled, {57, 50});
  EXPECT_EQ(Next(), "2:4 1:2 ");
  EXPECT_EQ(Next(), "1:2 ");
}

TEST_F(InputTest, AFingerIsSeenWhereItCameDownHoweverSoonItIsElsewhere) {
  input.ReportTouch(1, TouchPhase::Began, {10, 10});
  input.ReportTouch(1, TouchPhase::Moved, {80, 10});
  input.ReportTouch(1, TouchPhase::Ended, {90, 10});
  EXPECT_EQ(Next(), "1:0 ");
  EXPECT_EQ(input.GetTouches()[0].Position, Vector2(10, 10));
  EXPECT_EQ(Next(), "1:3 ");
  EXPECT_EQ(input.GetTouches()[0].Delta, Vector2(80, 0));
}

TEST_F(InputTest, TheMouseIsAFingerWhileItsButtonIsDown) {
  input.ReportMouse({5, 5});
  EXPECT_EQ(Next(), "");
  EXPECT_EQ(input.GetPointer(), Vector2(5, 5));
  input.ReportKey(Key::MouseLeft, true);
  EXPECT_EQ(Next(), "-1:0 ");
  EXPECT_TRUE(input.WentDown(Key::MouseLeft));
  input.ReportMouse({5, 9});
  EXPECT_EQ(Next(), "-1:1 ");
  EXPECT_EQ(input.GetAxis("Mouse Y"), 4);
  input.ReportKey(Key::MouseLeft, false);
  EXPECT_EQ(Next(), "-1:3 ");
  EXPECT_TRUE(input.WentUp(Key::MouseLeft));
  EXPECT_FALSE(input.WentDown(Key::MouseLeft));
}

}  // namespace
}  // namespace Engine
