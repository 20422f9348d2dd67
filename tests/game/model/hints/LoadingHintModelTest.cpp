/*
 * Checks how loading hints are filtered by level and arena and drawn by weight. The fixture holds
 * five hints, of which 4 and 5 are tied to arenas. A plain filter leaves those two out, and
 * further conditions narrow or extend what is left.
 */
#include "game/model/hints/LoadingHintModel.h"

#include <gmock/gmock.h>

namespace KT::Model::Game::Hints {
namespace {

std::shared_ptr<LoadingHintModel> Hint(int id, int minLevel, int maxLevel, std::vector<int> introArenas = {},
                                       std::vector<int> outroArenas = {}) {
  auto hint = std::make_shared<LoadingHintModel>();
  hint->Id = id;
  hint->Weight = 1;
  hint->MinLevel = minLevel;
  hint->MaxLevel = maxLevel;
  // Even ids are the hints for the way into combat, which is why the filter for a loaded arena
  // leaves only 2.
  hint->CombatIntro = id % 2 == 0;
  hint->CombatIntroIDs = std::move(introArenas);
  hint->CombatOutroIDs = std::move(outroArenas);
  return hint;
}

class LoadingHints : public testing::Test {
 protected:
  LoadingHints() {
    _hints.SetInternalData({Hint(1, 1, 5), Hint(2, 5, 5), Hint(3, 6, 9), Hint(4, 1, 9, {203}, {203, 204}),
                            Hint(5, 1, 9, {}, {204})});
  }
  static std::vector<int> GetIds(const LoadingHintModelCollection& hints) {
    std::vector<int> ids;
    for (const LoadingHintModel& hint : hints) ids.push_back(hint.Id);
    return ids;
  }

  LoadingHintModelCollection _hints;
};

TEST_F(LoadingHints, AreNarrowedToWhatIsLoaded) {
  using testing::ElementsAre;
  LoadingHintModelCollection& general = _hints.GetFilter().GetCollection();
  EXPECT_THAT(GetIds(general), ElementsAre(1, 2, 3));
  // The later level replaces the earlier one; both ends of a range count, so 5 matches hints 1 and
  // 2.
  EXPECT_THAT(GetIds(_hints.GetFilter().ByCastleLevel(8).ByCastleLevel(5).GetCollection()),
              ElementsAre(1, 2));
  EXPECT_THAT(GetIds(_hints.GetFilter().ByArenaIsLoaded(true).GetCollection()), ElementsAre(2));
  EXPECT_THAT(GetIds(_hints.GetFilter().IsDownloaded(true).GetCollection()), ElementsAre());
  // {2, 3} stands for the id 203. Hint 4 lists it for both intro and outro and so appears twice.
  EXPECT_THAT(GetIds(_hints.GetFilter().ByArenaId({2, 3}).GetCollection()), ElementsAre(1, 2, 3, 4, 4));
  EXPECT_EQ(&_hints.GetFilter().GetCollection(), &general);
}

TEST_F(LoadingHints, ArePickedByWeight) {
  for (int i = 1; i < _hints.GetCount(); ++i) _hints[i].Weight = 0;
  for (int draw = 0; draw < 20; ++draw) EXPECT_EQ(_hints.GetRandom()->Id, 1);
  _hints[2].Weight = 1;
  int picks = 0;
  for (int draw = 0; draw < 2000; ++draw) picks += _hints.GetRandom()->Id == 3;
  // Two equal weights give 1000 picks on average with a deviation of about 22, so 200 leaves ample
  // room.
  EXPECT_NEAR(picks, 1000, 200);

  EXPECT_EQ(LoadingHintModelCollection().GetRandom(), nullptr);
  for (LoadingHintModel& hint : _hints) hint.Weight = 0;
  EXPECT_EQ(_hints.GetRandom(), nullptr);
}

}  // namespace
}  // namespace KT::Model::Game::Hints
