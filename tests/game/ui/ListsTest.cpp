#include "engine/ui/Script.h"
#include "game/events/Dispatch.h"
#include "game/ui/cards/KTDragDropDeckCard.h"
#include "game/ui/cards/ReplicatorWidget.h"
#include "game/ui/lists/ScrollHelpers.h"
#include "game/ui/lists/ScrollListViewPresenter.h"
#include "game/ui/lists/UICenterOnChild.h"
#include "game/ui/lists/UIWrapGrid.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

class Lists : public WidgetFixture {
 protected:
  /// Cells of 100 in a window of 520 × 310, with a line of items to spare. Each item is named by its index.
  UIWrapGrid& AddGrid(int count, const std::string& settings) {
    auto& grid = Add<UIWrapGrid>(
        R"({"template": "ui/wrap_grid", "size": [526, 316], "cellWidth": 100, "cellHeight": 100, )" +
        settings + "}");
    for (int i = grid.CalculateVisibleElements() + grid.GetGrid().GetMaxPerLine(); i > 0; i--)
      Engine::Create("item", grid.GetObject())->Add<Widget>();
    grid.OnInitializeItem = [](SceneObject& item, int index) { item.SetName(std::to_string(index)); };
    grid.Initialize(count);
    grid.ForceRefresh(true);
    return grid;
  }

  /// The indexes that the window shows, each of which must stand at its own place.
  static std::vector<int> GetSeen(const UIWrapGrid& grid) {
    std::vector<int> seen;
    for (const Widget* item : grid.GetObject()->FindAllBelow<Widget>()) {
      if (item->GetObject() == grid.GetObject() || grid.GetPanel().GetVisibleShare(*item) < 0.2f) continue;
      seen.push_back(std::stoi(item->GetObject()->GetName()));
      EXPECT_EQ(grid.GetElementIfVisible(seen.back()), item->GetObject());
    }
    std::ranges::sort(seen);
    return seen;
  }
};

TEST_F(Lists, AGridCountsThePartialLineAlongButNotAcross) {
  EXPECT_EQ(AddGrid(0, R"("columns": 0)").CalculateVisibleElements(), 20);
  EXPECT_EQ(
      AddGrid(0, R"("columns": 0, "movement": "Horizontal", "start": "Left")").CalculateVisibleElements(),
      18);
}

TEST_F(Lists, TenThousandItemsTakeAHandfulOfObjects) {
  UIWrapGrid& grid = AddGrid(10000, R"("columns": 3)");
  EXPECT_EQ(grid.GetObject()->GetChildCount(), 15);
  EXPECT_THAT(GetSeen(grid), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8));
  grid.ScrollToElement(4500);
  EXPECT_THAT(GetSeen(grid), ElementsAre(4497, 4498, 4499, 4500, 4501, 4502, 4503, 4504, 4505));
  EXPECT_FALSE(grid.GetScrollView().IsRestricted());

  grid.Initialize(10000);
  EXPECT_FLOAT_EQ(grid.ScrollToElement(9999, {.MaxTime = 1, .Arrived = Note("there"), .WantsDelay = true}),
                  1.2f);
  Play(1.5);
  EXPECT_THAT(GetSeen(grid), ElementsAre(9993, 9994, 9995, 9996, 9997, 9998, 9999));
  EXPECT_THAT(Heard, ElementsAre("there"));
  EXPECT_TRUE(grid.GetScrollView().IsRestricted());

  grid.Initialize(2);
  grid.ForceRefresh(true);
  EXPECT_THAT(GetSeen(grid), ElementsAre(0, 1));
  grid.Initialize(50);
  grid.ForceRefresh(true);
  EXPECT_THAT(GetSeen(grid), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8));
}

TEST_F(Lists, CostlyItemsAreFilledOnceAndALineInEachFrame) {
  UIWrapGrid& grid = AddGrid(100, R"("columns": 3)");
  std::vector<int> filled;
  const auto fill = [&filled](SceneObject& item, int index) {
    item.SetName(std::to_string(index));
    filled.push_back(index);
  };
  grid.OnInitializeItem = {&grid, fill};
  grid.ShowInTurn(100, 31, 3);
  EXPECT_THAT(GetSeen(grid), ElementsAre(30, 31, 32));
  Play(0.5);
  EXPECT_THAT(GetSeen(grid), ElementsAre(27, 28, 29, 30, 31, 32, 33, 34, 35));
  EXPECT_EQ(filled.size(), 15u);

  // What is scrolled into view meanwhile doesn't wait.
  grid.ShowInTurn(100, 0, 3);
  grid.ScrollToElement(61);
  Play(0.5);
  EXPECT_THAT(GetSeen(grid), ElementsAre(57, 58, 59, 60, 61, 62, 63, 64, 65));
  EXPECT_FALSE(grid.IsFilling());
}

TEST_F(Lists, AListBeginsWithAllThatItsFirstItemsShow) {
  UIWrapGrid& grid = AddGrid(100, R"("columns": 3)");
  grid.OnInitializeItem = [](SceneObject& item, int) { item.Get<Widget>()->SetHeight(140); };
  grid.ShowInTurn(100, 0, 3);
  EXPECT_FLOAT_EQ(grid.GetPanel().GetVisibleShare(*grid.GetElementIfVisible(0)->Get<Widget>()), 1);
}

TEST_F(Lists, AGridWrapsSidewaysAndSpringsBackFromItsStart) {
  UIWrapGrid& grid = AddGrid(100, R"("movement": "Horizontal", "start": "Left")");
  grid.ScrollToElement(50, {.ForceCenter = true});
  EXPECT_THAT(GetSeen(grid), ElementsAre(48, 49, 50, 51, 52));
  grid.ForceRefresh(true);
  Engine::Drag({450, 360}, {850, 360});
  Play(3);
  EXPECT_THAT(GetSeen(grid), ElementsAre(0, 1, 2, 3, 4));
}

TEST_F(Lists, AListWithoutSpareItemsSpringsBackToo) {
  for (const auto& [count, way] : {std::pair{1, 80.f}, {1, -80.f}, {3, 80.f}, {3, -80.f}, {4, -80.f}}) {
    UIWrapGrid& grid = AddGrid(count, R"("columns": 1)");
    while (grid.GetObject()->GetChildCount() > count) Engine::Destroy(grid.GetObject()->GetChild(count));
    grid.ForceRefresh(true);
    const Vector3 place = grid.GetPanel().GetTransform().GetLocalPosition();
    Engine::Drag({640, 360}, {640, 360 + way});
    Play(1);
    EXPECT_EQ(grid.GetPanel().GetTransform().GetLocalPosition(), place) << count << way;
    Engine::Destroy(grid.GetScrollView().GetObject());
  }
}

TEST_F(Lists, ADeletedRowComesBackAtTheEnd) {
  UIWrapGrid& grid = AddGrid(20, R"("changes": {"items": {"relocateSiblings": true}})");
  grid.ScrollToElement(10);
  SceneObject& row = *grid.GetElementIfVisible(10);
  const int last = std::stoi(grid.GetObject()->GetChildren().back()->GetName());
  SceneObject* below = grid.GetElementIfVisible(11);
  grid.DeleteRow(row, 19);
  Play(0.5);
  EXPECT_EQ(grid.GetElementIfVisible(10), below);
  EXPECT_EQ(row.GetName(), std::to_string(last));
  EXPECT_EQ(row.GetTransform().GetLocalScale(), Vector3::One());
}

TEST_F(Lists, RowsThatAreDeletedFromALongListAreTheOnlyOnesMissing) {
  UIWrapGrid& grid = AddGrid(0, R"("changes": {"items": {"relocateSiblings": true}})");
  std::vector<std::string> letters;
  for (char letter = 'a'; letter < 'm'; letter++) letters.emplace_back(1, letter);
  const auto find = [&letters](int index) { return letters.at(static_cast<std::size_t>(index)); };
  grid.OnInitializeItem = {&grid, [&](SceneObject& item, int index) { item.SetName(find(index)); }};
  grid.Initialize(12);
  grid.ForceRefresh(true);
  for (const std::string deleted : {"i", "l", "ab", "k"}) {
    grid.ScrollToElement(static_cast<int>(std::ranges::find(letters, deleted) - letters.begin()) % 12);
    Play(2);
    SceneObject* row = grid.GetObject()->FindChild(deleted);
    std::erase_if(letters, [&](const std::string& letter) { return deleted.find(letter) != deleted.npos; });
    const int count = static_cast<int>(letters.size());
    row ? grid.DeleteRow(*row, count) : grid.DeleteRows(count);
    for (const int next : {0, count - 1, 0}) {
      Play(2);
      for (const SceneObject* item : grid.GetObject()->GetChildren()) {
        const int index = grid.GetIndexForElement(*item);
        EXPECT_TRUE(!item->IsActive() || item->GetName() == find(index)) << deleted << index;
      }
      grid.ScrollToElement(next);
    }
  }
}

TEST_F(Lists, RowsThatAreDeletedAtOnceLeaveNoGap) {
  for (const auto& [first, second, pause] :
       {std::tuple{1, 0, 0.f}, {0, 1, 0.f}, {1, 0, 0.05f}, {0, 1, 0.05f}}) {
    UIWrapGrid& grid = AddGrid(4, R"("columns": 1)");
    std::vector<SceneObject*> rows;
    std::vector<Vector3> places;
    for (int i = 0; i < 4; i++) {
      rows.push_back(grid.GetElementIfVisible(i));
      places.push_back(rows[i]->GetTransform().GetLocalPosition());
    }
    grid.DeleteRow(*rows[first], 3);
    Play(pause);
    grid.DeleteRow(*rows[second], 2);
    Play(0.5);
    EXPECT_EQ(rows[2]->GetTransform().GetLocalPosition(), places[0]) << first << pause;
    EXPECT_EQ(rows[3]->GetTransform().GetLocalPosition(), places[1]) << first << pause;
  }
}

TEST_F(Lists, AListThatGetsTooShortForItsPlaceShowsItsEnd) {
  UIWrapGrid& grid = AddGrid(50, R"("columns": 1, "changes": {"items": {"relocateSiblings": true}})");
  grid.ScrollToElement(49);
  EXPECT_THAT(GetSeen(grid), ElementsAre(47, 48, 49));
  grid.DeleteRows(30);
  Play(0.5);
  EXPECT_THAT(GetSeen(grid), ElementsAre(27, 28, 29));
  grid.DeleteRows(5);
  Play(0.5);
  EXPECT_THAT(GetSeen(grid), ElementsAre(2, 3, 4));
  // One from the middle, and then the last ones.
  const std::vector<std::vector<int>> seen = {{}, {0}, {0, 1}, {0, 1, 2}, {1, 2, 3}};
  for (int count = 4; count >= 0; count--) {
    grid.DeleteRow(*grid.GetElementIfVisible(std::min(count, 3)), count);
    Play(0.5);
    // Those that have moved up have their old names.
    grid.ForceUpdate(count);
    EXPECT_THAT(GetSeen(grid), ElementsAreArray(seen.at(static_cast<std::size_t>(count))));
  }
}

TEST_F(Lists, AListThatIsHiddenWhileItReturnsToItsEndShowsItAfterwards) {
  UIWrapGrid& grid = AddGrid(50, R"("columns": 1)");
  grid.ScrollToElement(49);
  grid.DeleteRows(5);
  Play(0.05);
  SceneObject& view = *grid.GetPanel().GetObject();
  view.SetIsActive(false);
  Play(0.5);
  view.SetIsActive(true);
  EXPECT_THAT(GetSeen(grid), ElementsAre(2, 3, 4));
}

TEST_F(Lists, ALongDragPagesAmongTheActiveChildren) {
  auto& pages = Add<UICenterOnChild>(R"({"template": "ui/shelf", "cellWidth": 600,
    "changes": {"items": {"UICenterOnChild": {"nextPageThreshold": 50}}, "view": {"dragEffect": "Stop"}},
    "children": [{"name": "hidden", "active": false}, {"name": "a", "Widget": {}}, {"name": "b", "Widget": {}}, {"name": "c", "Widget": {}}]})");
  Play(0.1);
  pages.CenterOn(pages.GetObject()->FindChild("a"));
  for (const auto& [way, name] : {std::pair{-40.f, "a"}, {-60, "b"}, {-60, "c"}, {-60, "c"}, {60, "b"}}) {
    Play(2);
    Engine::Drag({640, 360}, {640 + way, 360});
    Play(2);
    ASSERT_EQ(pages.GetCenteredObject()->GetName(), name) << way;
    EXPECT_NEAR(Engine::FindOnScreen(*pages.GetCenteredObject()).X, 640, 1);
  }
}

TEST_F(Lists, ARecycledListIsCentredByItsOwner) {
  UIWrapGrid& grid = AddGrid(
      100,
      R"("changes": {"items": {"UICenterOnChild": {"nextPageThreshold": 20}}, "view": {"dragEffect": "Stop"}})");
  auto& pages = *grid.Get<UICenterOnChild>();
  int current = 30;
  pages.GetCurrentRealIndex = {this, [&] { return current; }};
  pages.GetNextIndex = {this, [&] { return current + 7; }};
  pages.GetRealIndex = {&grid, &UIWrapGrid::GetIndexForElement};
  pages.ForceCenterOnIndex = {
      this, [&](int index) { grid.ScrollToElement(current = index, {.ForceCenter = true}); }};
  Play(0.1);
  Engine::Drag({640, 360}, {640, 320});
  Play(1);
  EXPECT_THAT(GetSeen(grid), ElementsAre(36, 37, 38));
}

TEST_F(Lists, AScrollListLaysOutParksAndShowsItsChildren) {
  auto& list = Add<BuildMap::UI::Common::Presenters::ScrollListViewPresenter>(
      R"({"Panel": {}, "ScrollView": {"movement": "Horizontal"}, "ScrollListViewPresenter": {}, "UIDraggableScrollView": {}})");
  std::vector<BaseViewPresenter*> rows;
  for (const char* width : {"100", "200", "50"}) {
    rows.push_back(&Add<BaseViewPresenter>(std::string(R"({"BaseViewPresenter": {}, "Widget": {"width": )") +
                                           width + "}}"));
    EXPECT_TRUE(list.AddChild(*rows.back()));
  }
  EXPECT_FALSE(list.AddChild(*rows[0]));
  EXPECT_FALSE(list.AddChild(list));
  list.ShowChildrensWithDelay(0.1f, rows[1]);
  EXPECT_EQ(rows[2]->GetTransform().GetLocalPosition().X, 450);
  EXPECT_TRUE(rows[1]->IsShown() && !rows[0]->IsShown());
  Play(0.1);
  EXPECT_TRUE(rows[0]->IsShown() && !rows[2]->IsShown());

  list.DisableChild(*rows[0]);
  EXPECT_FALSE(rows[0]->GetObject()->IsActive());
  list.EnableAll();
  EXPECT_EQ(list.GetEnabledChildren().back().Get(), rows[0]);
  list.ViewPresenterRemoved.Add([](BaseViewPresenter& row) { Engine::Destroy(row.GetObject()); });
  list.Clear();
  EXPECT_TRUE(list.GetEnabledChildren().empty());
}

TEST_F(Lists, ACarouselShapesItsItemsWithoutDrifting) {
  SceneObject& view = Add(
      R"({"Panel": {}, "ScrollView": {"movement": "Horizontal"}, "UIScrollViewElementTransformModifier": {},
    "children": [{"name": "a"}, {"name": "b", "position": [100, 0]}, {"name": "c", "position": [400, 0]}]})");
  Play(0.5);
  EXPECT_EQ(view.GetChild(0)->GetTransform().GetLocalPosition(), Vector3(100, 0, 0));
  EXPECT_NEAR(view.GetChild(1)->GetTransform().GetLocalScale().X, 1.707, 0.001);
  EXPECT_NEAR(view.GetChild(2)->GetTransform().GetLocalPosition().Y, 100, 0.001);
}

TEST_F(Lists, CopiesMakeRoomForALargerFirstOne) {
  auto& row = Add<ReplicatorWidget>(R"({"ReplicatorWidget": {"template": "ui/spinner", "separation": [40, 0],
    "firstInstanceScale": 1.5, "instancesCount": 2}})");
  Play(0.05);
  ASSERT_EQ(row.GetClones().size(), 2u);
  const Ref<SceneObject> far = row.GetClones()[0];
  EXPECT_EQ(far->GetTransform().GetLocalPosition().X, 25);
  EXPECT_EQ(row.GetClones()[1]->GetTransform().GetLocalPosition().X, -25);
  row.RefreshInstances(false);
  EXPECT_TRUE(far);
}

TEST_F(Lists, ACardHandsItsDragToACloneOnceTheTutorialIsOver) {
  const std::string json = R"({"Widget": {}, "KTDragDropDeckCard": {}})";
  auto& card = Add<KTDragDropDeckCard>(json);
  card.InitDragAndDrop({}, card.GetObject(), Engine::DragRestriction::None, true);
  SceneObject& slot = Add(
      R"({"position": [300, 0], "KTDragDropDeckContainer": {}, "children": [{"Widget": {}, "BoxCollider": {}}]})");
  KTDragDropDeckCard* clone = nullptr;
  Listen<Events::CardDragStart>({this, [&](const Events::CardDragStart& start) {
                                   clone = &Add<KTDragDropDeckCard>(json);
                                   clone->InitializeDragForClonedObject({}, clone->GetObject(), start);
                                 }});
  const auto& drops = Record<Events::CardDragEnd>();

  Engine::Drag({640, 360}, {940, 360});
  Play(1);
  EXPECT_FALSE(clone);
  Graduate();
  Engine::Drag({640, 360}, {940, 360});
  Play(1);
  ASSERT_EQ(drops.size(), 1u);
  EXPECT_EQ(drops[0].Container.Get(), &slot);
  EXPECT_EQ(card.GetTransform().GetLocalPosition(), Vector3());
  EXPECT_GT(clone->GetTransform().GetLocalPosition().X, 200);
}

}  // namespace
}  // namespace KT
