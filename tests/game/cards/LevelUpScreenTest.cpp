/*
 * Tests the animated level-up screen by playing time forward and reading the labels of its rows.
 * The fixture starts the whole animation in its constructor, so each test begins at time zero with
 * the counting still ahead. The resource test uses a presenter of its own beside that screen.
 */
#include "game/cards/levelup/LevelUpPresenters.h"
#include "tests/game/cards/CardsFixture.h"

namespace KT {
namespace {

using BuildMap::UI::Vuzazozuzar::Presenters::VuzazozuzarDetailViewLevelUpPresenter;
using testing::ElementsAre;

class LevelUpScreen : public CardsFixture {
 protected:
  LevelUpScreen() {
    // The second stat has no increment and gets no row, which is why the tests read three rows for
    // four stats.
    Screen.SetStats({Stat(120, 12), Stat(7, 0), Stat(40, 4, 60, 6), Stat(10, -1, 15, 0)},
                    {.DelayBetween = 0.2f}, "", "");
    Screen.ShowScreenDragon(20, false);
    Screen.EnableTweens(Note("counted"));
  }

  // A stat whose second value is zero shows a single number; otherwise it reads as a range such as
  // "40-60".
  VuzazozuzarDetailStatPresenter* Stat(int value, int increment, int value2 = 0, int increment2 = 0) {
    auto& stat = Add<VuzazozuzarDetailStatPresenter>(R"({"template": "ui/stat"})");
    std::tie(stat.StatValue, stat.IncrementStat, stat.StatValue2, stat.IncrementStat2) =
        std::tuple(Fix64(value), Fix64(increment), Fix64(value2), Fix64(increment2));
    return &stat;
  }

  std::vector<std::string> Read(const char* label) const {
    std::vector<std::string> texts;
    for (SceneObject* row : Screen.GetObject()->FindBelow("gridStats")->GetChildren())
      texts.push_back(row->FindBelow(label)->Get<Label>()->GetText());
    return texts;
  }

  // Members are initialised before the constructor body runs, so the screen already exists when
  // the body fills it.
  VuzazozuzarDetailViewLevelUpPresenter& Screen =
      Add<VuzazozuzarDetailViewLevelUpPresenter>(R"({"template": "BuildMap/GUI/LevelUpCard"})");
};

TEST_F(LevelUpScreen, StatsThatChangeCountToTheirNewValues) {
  EXPECT_THAT(Read("currentStatPoints"), ElementsAre("120", "40-60", "10-15"));
  // A second increment of zero is left out, and a negative one brings its own sign: 10-15 with -1
  // and 0 shows "-1" and ends at "9-15".
  EXPECT_THAT(Read("incrementStat"), ElementsAre("+12", "+4-6", "-1"));
  // The last row waits for 0.8 s, slides for one, and counts for another.
  Play(2.6);
  EXPECT_THAT(Heard, ElementsAre());
  // The count ends at 0.8 + 1 + 1 = 2.8 s, between the checks at 2.6 s and 3.1 s.
  Play(0.5);
  EXPECT_THAT(Heard, ElementsAre("counted"));
  EXPECT_THAT(Read("currentStatPoints"), ElementsAre("132", "44-66", "9-15"));
}

TEST_F(LevelUpScreen, ASkipShowsTheEndAndTellsNobody) {
  Play(1.5);
  Screen.SkipAnimation();
  // This runs well past 2.8 s, so a callback that survived the skip would have been heard.
  Play(3);
  EXPECT_THAT(Read("currentStatPoints"), ElementsAre("132", "44-66", "9-15"));
  EXPECT_EQ(Screen.LabelProgressBar->GetText(), "0/20");
  EXPECT_THAT(Heard, ElementsAre());
}

TEST_F(LevelUpScreen, AResourceFlashesAndItsGhostVanishes) {
  auto& resource = Add<BuildMap::UI::Vuzazozuzar::Presenters::VuzazozuzarDetailViewResourceLevelUpPresenter>(
      R"({"template": "BuildMap/GUI/LevelUpResource"})");
  resource.InitRuneInfo(nullptr, "7", 7);
  resource.Flash({.FlashTime = 0.2f, .PulseTime = 0.4f});
  const SceneObject& rune = *resource.GetObject()->FindBelow("runeTexture");
  // The ghost is a child of the rune: still there at 0.4 s, gone by 0.8 s.
  Play(0.4);
  EXPECT_EQ(rune.GetChildCount(), 1);
  Play(0.4);
  EXPECT_EQ(rune.GetChildCount(), 0);
  EXPECT_FALSE(resource.GetObject()->FindBelow("flash")->IsActive());
}

}  // namespace
}  // namespace KT
