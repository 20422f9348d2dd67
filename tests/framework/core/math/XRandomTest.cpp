#include "framework/core/math/XRandom.h"

#include <gtest/gtest.h>

#include "framework/core/math/CryptographyUtils.h"

namespace Quarrow::Utils {
namespace {

using KT::Fix64;

TEST(XRandom, DrawsTheAgreedNumbers) {
  XRandom::LinearCongruentialEngine engine(0);
  EXPECT_EQ(engine.Next(), 48271u);
  EXPECT_EQ(engine.Next(), 182605794u);
  EXPECT_EQ(engine.Next(), 1291394886u);
  XRandom stuck(4294967294u);
  EXPECT_EQ(stuck.Next(), 0u);

  EXPECT_EQ(XRandom(1).Range(10, 20), 11);
  EXPECT_EQ(XRandom(1).Range(-5, 5), -4);
  // The span wraps around to 4294967294.
  EXPECT_EQ(XRandom(1).Range(5u, 3u), 48276u);
  EXPECT_THROW(XRandom(1).Range(3, 3), Engine::ArgumentError);

  XRandom fixed(1);
  const std::int64_t step = (std::int64_t{48271} << 32) + 182605794;
  EXPECT_EQ(fixed.Range(Fix64(1), Fix64(4)), Fix64::FromRaw(Fix64::ONE + step % (3 * Fix64::ONE)));
  EXPECT_EQ(fixed.Next(), 1291394886u);
}

TEST(CryptographyUtils, CombinesHashes) {
  EXPECT_EQ(CryptographyUtils::HashCombine(0, 0), 486187739);
  EXPECT_EQ(CryptographyUtils::HashCombine(1, 0), 486187802);
  EXPECT_EQ(CryptographyUtils::HashCombine(-5, 7), -486187429);
}

}  // namespace
}  // namespace Quarrow::Utils
