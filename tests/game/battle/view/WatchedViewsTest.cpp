#include "tests/battles/ViewWatcher.h"

#include <gtest/gtest.h>

namespace Game::DeterministicBattle::Scripted {
namespace {

/// `tools/battles watch` does the same for as many as one likes.
TEST(WatchedViews, ShowWhatHappensInARandomBattle) {
  Findings findings;
  WatchViews(7, findings);
  EXPECT_EQ(findings.ToString(), "");
}

}  // namespace
}  // namespace Game::DeterministicBattle::Scripted
