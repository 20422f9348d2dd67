/*
 * Checks the easing curves, the hand-drawn ones and the circular buffers against worked values. A
 * curve is called as (time, start, change, duration), so it runs from start to start + change;
 * Easing::ToFunction picks one by EaseType and gives null for the two values tried outside the
 * enum. The buffers keep the newest values up to their capacity and average over them.
 */
#include "framework/core/toolkit/Easing.h"

#include <gtest/gtest.h>

#include "framework/core/collections/CircularBuffer.h"

namespace Quarrow::Utils {
namespace {

TEST(Easing, EveryCurveLeadsFromStartToEnd) {
  for (const auto& [type, name] : Engine::GetEnumEntries<EaseType>()) {
    const Easing::Function curve = Easing::ToFunction(type);
    ASSERT_TRUE(curve) << name;
    // The tolerance leaves room for the exponential curves, which do not quite meet their ends:
    // InExpo starts at 2^-10 of the change, here 3 / 1024 = 0.0029 off.
    EXPECT_NEAR(curve(0, 2, 3, 4), 2, 0.004) << name;
    EXPECT_NEAR(curve(4, 2, 3, 4), 5, 0.004) << name;
  }
  EXPECT_EQ(Easing::ToFunction(static_cast<EaseType>(32)), nullptr);
  EXPECT_EQ(Easing::ToFunction(static_cast<EaseType>(-1)), nullptr);
}

TEST(Easing, CurvesHaveTheirShape) {
  // Each row is a type, a share of the duration and the value there. InCirc at 0.6 gives 1 -
  // sqrt(1 - 0.36) = 0.2, and InOutCirc at 0.3 is half of that.
  const std::tuple<EaseType, float, float> values[] = {{EaseType::Linear, 0.25f, 0.25f},
                                                       {EaseType::InSine, 0.5f, 0.29289f},
                                                       {EaseType::OutSine, 0.5f, 0.70711f},
                                                       {EaseType::InOutSine, 0.25f, 0.14645f},
                                                       {EaseType::InQuad, 0.5f, 0.25f},
                                                       {EaseType::OutQuad, 0.5f, 0.75f},
                                                       {EaseType::InOutQuad, 0.75f, 0.875f},
                                                       {EaseType::InCubic, 0.5f, 0.125f},
                                                       {EaseType::OutCubic, 0.5f, 0.875f},
                                                       {EaseType::InOutCubic, 0.75f, 0.9375f},
                                                       {EaseType::InQuart, 0.5f, 0.0625f},
                                                       {EaseType::OutQuart, 0.5f, 0.9375f},
                                                       {EaseType::InOutQuart, 0.75f, 0.96875f},
                                                       {EaseType::InQuint, 0.5f, 0.03125f},
                                                       {EaseType::OutQuint, 0.5f, 0.96875f},
                                                       {EaseType::InOutQuint, 0.75f, 0.984375f},
                                                       {EaseType::InExpo, 0.5f, 0.03125f},
                                                       {EaseType::OutExpo, 0.5f, 0.96875f},
                                                       {EaseType::InOutExpo, 0.25f, 0.015625f},
                                                       {EaseType::InCirc, 0.6f, 0.2f},
                                                       {EaseType::OutCirc, 0.4f, 0.8f},
                                                       {EaseType::InOutCirc, 0.3f, 0.1f},
                                                       {EaseType::InElastic, 0.85f, -0.35355f},
                                                       {EaseType::OutElastic, 0.15f, 1.35355f},
                                                       {EaseType::InOutElastic, 0.5f, 0.5f},
                                                       {EaseType::InBack, 0.42f, -0.10000f},
                                                       {EaseType::OutBack, 0.58f, 1.10000f},
                                                       {EaseType::InOutBack, 0.25f, -0.09968f},
                                                       {EaseType::OutBounce, 0.54545456f, 0.75f},
                                                       {EaseType::OutBounce, 1 / 2.75f, 1},
                                                       {EaseType::InBounce, 0.45454544f, 0.25f},
                                                       {EaseType::InOutBounce, 0.5f, 0.5f},
                                                       {EaseType::OutKorvaxBounce, 4 / 9.0f, 1.5144f}};
  for (const auto& [type, share, value] : values) {
    EXPECT_NEAR(Easing::ToFunction(type)(share * 2, 0, 1, 2), value, 0.0002) << Engine::GetEnumName(type);
  }
  // Only one curve takes a time near 0 for the start.
  EXPECT_EQ(Easing::ToFunction(EaseType::InElastic)(0.00005f, 1, 1, 1), 1);
  EXPECT_NE(Easing::ToFunction(EaseType::OutElastic)(0.00005f, 1, 1, 1), 1);
  EXPECT_NEAR(Easing::ToFunction(EaseType::InExpo)(0.00001f, 0, 1, 1), 1 / 1024.0f, 1e-6);
  // A blend without a duration writes its end, not NaN.
  EXPECT_EQ(Easing::ToFunction(EaseType::OutQuad)(0, 2, 3, 0), 5);
}

TEST(Easing, GoesOnBehindTheEnd) {
  EXPECT_FLOAT_EQ(Easing::Linear(1.1f, 0, 1, 1), 1.1f);
  // Time past the duration is not clamped here. OutQuad is a parabola with its top at 1, so at 1.5
  // it has come back down to 1.5 * (2 - 1.5) = 0.75.
  EXPECT_FLOAT_EQ(Easing::OutQuad(1.5f, 0, 1, 1), 0.75f);
  // A time this near the end is taken for the end itself; the change of 1000 would make even a
  // small remainder visible.
  EXPECT_EQ(Easing::InElastic(0.99995f, 2, 1000, 1), 1002);
}

TEST(Easing, FollowsPointsDrawnByHand) {
  const std::vector<EasePoint> line = {{0, 0}, {1, 1}};
  // The arguments are time, duration and points. 1 / 4 falls on the line at 0.25, 5 / 4 stays at
  // the last point, no points give 0, and a single point gives its y.
  EXPECT_EQ(Easing::Custom(1, 4, line), 0.25f);
  EXPECT_EQ(Easing::Custom(5, 4, line), 1);
  EXPECT_EQ(Easing::Custom(1, 4, {}), 0);
  EXPECT_EQ(Easing::Custom(1, 4, {{0.5f, 7}}), 7);

  std::vector<EasePoint> curve = {{0, 0}, {0.3f, 0.8f}, {1, 1}};
  // Turns the curve round in place: a point becomes (1 - x, 1 - y), and the order is reversed so
  // that x still rises.
  Easing::InvertCustom(curve);
  EXPECT_EQ(curve[0].x, 0);
  EXPECT_FLOAT_EQ(curve[1].x, 0.7f);
  EXPECT_FLOAT_EQ(curve[1].y, 0.2f);
}

TEST(CircularBuffer, AveragesTheNewest) {
  FloatCircularBuffer buffer(3);
  EXPECT_EQ(buffer.GetAverage(), 0);
  // Capacity 3 leaves 3, 4 and 5, so the average is 4 and that of the newest two 4.5. Asking for
  // more than is held uses what there is.
  for (int i = 1; i <= 5; i++) buffer.Add(static_cast<float>(i));
  EXPECT_EQ(buffer.GetCount(), 3);
  EXPECT_EQ(buffer.GetAverage(), 4);
  EXPECT_EQ(buffer.GetAverage(2), 4.5f);
  EXPECT_EQ(buffer.GetAverage(10), 4);
  EXPECT_EQ(buffer.GetAverage(-1), 0);
  // The index names a slot, wrapped by the capacity, not an age. The values 4 and 5 overwrote
  // slots 0 and 1, so index 4 reads slot 4 % 3 = 1.
  EXPECT_EQ(buffer.GetItemAt(4), 5);
  EXPECT_EQ(buffer.GetItemAt(0), 4);
  EXPECT_THROW(buffer.GetItemAt(-1), std::out_of_range);
  buffer.Reset();
  EXPECT_EQ(buffer.GetCount(), 0);

  IntCircularBuffer whole(2);
  whole.Add(-3);
  whole.Add(0);
  // Integer division cuts towards zero: -3 / 2 is -1.
  EXPECT_EQ(whole.GetAverage(), -1);

  Vector3CircularBuffer moves(2);
  moves.Add({3, 4, 0});
  moves.Add({-3, -4, 0});
  // This is the mean of the lengths, (5 + 5) / 2, not the length of the mean, which is zero
  // because the moves cancel out.
  EXPECT_EQ(moves.GetAverageMagnitude(), 5);
  EXPECT_EQ(moves.GetAverage(), Engine::Vector3());
  EXPECT_THROW(IntCircularBuffer(0).Add(1), Engine::DivideByZeroError);
}

}  // namespace
}  // namespace Quarrow::Utils
