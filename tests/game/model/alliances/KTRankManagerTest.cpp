/*
 * Checks the rank rules in tables, where 0 is the highest rank and 3 the lowest, and the answers
 * to unknown codes. Simple queries return false for those, while comparing ranks and asking for an
 * unknown access type throw.
 */
#include "game/model/alliances/KTRankManager.h"

#include <gtest/gtest.h>

namespace KT::Social::Alliances {
namespace {

using Quarrow::Social::InvalidAccessTypeException;
using Quarrow::Social::InvalidRankException;
using Quarrow::Social::RankPermission;

TEST(KTRankManager, LeadsUpAndDownTheRanks) {
  const KTRankManager ranks;
  struct {
    int Rank, Up, Down, PromotedTo;
    // Moving up stops at 0 and moving down at 3. PromotedTo does not reach rank 0, which gets 1
    // instead, and only ranks 0 and 1 manage members.
    bool Manages;
  } const cases[] = {{0, 0, 1, 1, true}, {1, 0, 2, 1, true}, {2, 1, 3, 2, false}, {3, 2, 3, 3, false}};
  for (const auto& [rank, up, down, promotedTo, manages] : cases) {
    EXPECT_EQ(ranks.GetPromoted(rank), up) << rank;
    EXPECT_EQ(ranks.GetDemoted(rank), down) << rank;
    EXPECT_EQ(ranks.GetPromotedTo(rank), promotedTo) << rank;
    EXPECT_EQ(ranks.HasPermission(rank, RankPermission::Members), manages) << rank;
  }
  // Takes the old rank before the new one, so a falling number is a promotion; an unchanged rank
  // has no message.
  EXPECT_EQ(ranks.GetRankChangeMessageTid(3, 2), "socialFramework.ChatPlayerPromoted");
  EXPECT_EQ(ranks.GetRankChangeMessageTid(1, 2), "socialFramework.ChatPlayerDemoted");
  EXPECT_EQ(ranks.GetRankChangeMessageTid(2, 2), "");
}

TEST(KTRankManager, NamesTheCodeThatItDoesNotKnow) {
  const KTRankManager ranks;
  EXPECT_FALSE(ranks.Exists(-1));
  EXPECT_FALSE(ranks.HasPermission(7, static_cast<RankPermission>(5)));
  const std::pair<int, int> cases[] = {{5, 9}, {9, 1}};
  for (const auto& [first, second] : cases) {
    // Caught by hand, since both the stored rank and the text are checked. In the case of 5 and 9
    // both are unknown, and the first is the one named.
    try {
      ranks.Compare(first, second);
      ADD_FAILURE();
    } catch (const InvalidRankException& error) {
      EXPECT_EQ(error.Rank, first);
      EXPECT_EQ(error.what(), "Invalid member Rank " + std::to_string(first));
    }
  }
  EXPECT_THROW(KTAccesTypeManager().IsPublic(3), InvalidAccessTypeException);
  EXPECT_FALSE(KTAccesTypeManager().AcceptsCandidates(2));
}

}  // namespace
}  // namespace KT::Social::Alliances
