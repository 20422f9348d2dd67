#include "game/battle/sim/TeamController.h"
#include "game/battle/units/towers/DefenseController.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/ProjectileView.h"
#include "game/battle/view/towers/DefenseView.h"
#include "tests/battles/GoldenBattle.h"
#include "tests/game/battle/view/ViewsFixture.h"

namespace Game::DeterministicBattle::View {
namespace {

using Scripted::GoldenBattle;
using Scripted::ScriptedBattle;

/// The golden battles' decks hold every dragon, spell and tower. They are played with the practice
/// configuration here, since their own names no figures and effects.
class GoldenViews : public ViewsFixture, public testing::WithParamInterface<int> {
 protected:
  static constexpr int kStepsInAFrame = 4;
  // The app is in the background meanwhile.
  static constexpr int kAwayFrom = 800;
  static constexpr int kAwayUntil = 1100;

  static void ExpectOneViewOfEach(MapController& map) {
    int dragons = 0, towers = 0;
    for (BattleLaneController* lane : map.GetLanes()) {
      for (const BattleDragonController* dragon : lane->GetDragons()) {
        EXPECT_TRUE(dragon->GetView());
        dragons += dragon->GetView() && !dragon->GetView()->IsDead();
      }
    }
    for (const TeamController* team : map.GetTeams()) towers += team->GetActiveDefensesCount();
    const auto views = Engine::FindAll<BattleDragonView>();
    EXPECT_EQ(std::ranges::count(views, false, &BattleDragonView::IsDead), dragons);
    EXPECT_EQ(std::ssize(Engine::FindAll<DefenseView>()), towers);
  }
};

TEST_P(GoldenViews, ChangeNoStepOfABattle) {
  GoldenBattle golden = GoldenBattle::ReadAll().at(static_cast<std::size_t>(GetParam()));
  SCOPED_TRACE(golden.Name);
  IsLeft = GetParam() % 2 == 0;
  std::vector<std::string> types;
  for (Scripted::Side& side : golden.Sides) {
    // The one card that goes by another type there.
    std::ranges::replace(side.Cards, "Emberling", "fire_01");
    types.insert(types.end(), side.Cards.begin(), side.Cards.end());
    types.insert(types.end(), side.Towers.begin(), side.Towers.end());
  }
  Preload(types);

  ScriptedBattle unseen(GetPractice(), golden.Sides);
  ScriptedBattle seen(GetPractice(), golden.Sides, GetCreator());
  for (int step = 1; !unseen.GetMap().IsBattleEnded(); step++) {
    const bool isAway = step > kAwayFrom && step <= kAwayUntil;
    DeterministicBattleViewsManager::SetDisableViewCreation(isAway);
    const std::size_t sounds = Sounds.size();
    unseen.Step();
    seen.Step();
    DeterministicBattleViewsManager::SetDisableViewCreation(false);
    ASSERT_TRUE(!isAway || Sounds.size() == sounds);
    if (step == kAwayUntil) {
      BattleViewsHelper::CreateNotSpawnedViews(seen.GetMap());
      const std::size_t views = Engine::FindAll<BattleView>().size();
      BattleViewsHelper::CreateNotSpawnedViews(seen.GetMap());
      EXPECT_EQ(Engine::FindAll<BattleView>().size(), views);
      RunFrames(1);
      ExpectOneViewOfEach(seen.GetMap());
    }
    if (!isAway && step % kStepsInAFrame == 0) {
      Clock.Advance(kStepsInAFrame * Scripted::kStep / 1000.);
      World.RunFrame();
      ASSERT_EQ(Count(BattleViewsHelper::kProjectileBundlePlaceholder) + Count("placeholder"), 0)
          << "step " << step;
    }
    ASSERT_EQ(seen.GetMap().GetHashCode(), unseen.GetMap().GetHashCode()) << "step " << step;
  }

  // Only the towers and the winners stay.
  for (int i = 0; i < 10; i++) Clock.Advance(0.5), World.RunFrame();
  EXPECT_EQ(Engine::Find<ProjectileView>(), nullptr);
  EXPECT_EQ(Count("Health"), 0);
  for (const BattleDragonView* dragon : Engine::FindAll<BattleDragonView>()) EXPECT_TRUE(dragon->IsLoaded());
}

INSTANTIATE_TEST_SUITE_P(All, GoldenViews, testing::Range(0, 12));

}  // namespace
}  // namespace Game::DeterministicBattle::View
