/*
 * Runs the GUI controllers in a small world with a hand-moved clock: cameras and layers for
 * screens, a table that reuses its cells, and the way of touches to listeners. The fixtures build
 * their scene objects in code, on a screen of 1280 x 720 that the pixel values below rely on.
 * Layer changes are read at once, while scrolling and touches are followed by a RunFrame before
 * the result is read.
 */
#include <gmock/gmock.h>

#include <numeric>

#include "engine/render/Screen.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Project.h"
#include "engine/scene/World.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/gui/control/UILayersController.h"
#include "framework/gui/control/UISimpleTableController.h"
#include "framework/gui/input/ActionStandaloneInputModule.h"
#include "framework/gui/input/EventSystemsIntaller.h"
#include "framework/gui/input/Raycasters.h"

namespace Quarrow::GUIControl {
namespace {

using namespace Engine;
using namespace EventSystems;

class CanvasScreensTest : public testing::Test, public Watched {
 protected:
  CanvasScreensTest() {
    Screen::SetSize(1280, 720, 200);
    SetUpProject(world, Assets::Get());
  }
  ManualClock clock;
  World world{clock};
};

class LayersTest : public CanvasScreensTest {
 protected:
  LayersTest() {
    using enum UILayersController::UICameraData::CameraType;
    std::vector<UILayersController::UICameraData> pool;
    for (const auto type : {GUI2D, GUI3D, GUI2D}) {
      cameras.push_back(Create("camera")->Add<Camera>());
      pool.push_back({cameras.back()->GetObject(), UILayersController::LayerNames[pool.size()], type, 10});
    }
    SceneObject* object = Create("layers");
    // The object stays inactive until the cameras are set, so that the controller does not start
    // with an empty pool.
    object->SetIsActive(false);
    layers = object->Add<UILayersController>();
    layers->SetCameras(pool);
    object->SetIsActive(true);
  }
  static UIViewController& AddScreen(CanvasMode mode = CanvasMode::Camera, SceneObject* container = nullptr) {
    SceneObject* object = Create("screen");
    object->Add<CanvasRect>();
    object->Add<Canvas>()->SetMode(mode);
    auto* screen = object->Add<UIViewController>();
    // The container has to be known before AddLayers, which places the screen and its containers
    // together.
    if (container) screen->Add3DContainer(*container);
    screen->AddLayers();
    return *screen;
  }
  std::string GetCamerasInUse() const {
    std::string used;
    for (const Camera* camera : cameras) used += camera->IsRunning() ? 'x' : '-';
    return used;
  }

  std::vector<Camera*> cameras;
  UILayersController* layers;
};

TEST_F(LayersTest, LaysScreensAndTheirContainersOverEachOther) {
  SceneObject* container = Create("model");
  // The model takes the 3D camera above its screen, which pushes the second screen on to the third
  // camera. Once the model is gone, both screens share the first camera and the others are
  // switched off.
  AddScreen(CanvasMode::Camera, container);
  const Canvas& second = *AddScreen().Get<Canvas>();
  EXPECT_EQ(Layers::GetName(container->GetLayer()), "GUILevel1");
  EXPECT_EQ(Layers::GetName(second.GetObject()->GetLayer()), "GUILevel2");
  EXPECT_EQ(second.GetOrder(), 1);
  EXPECT_EQ(GetCamerasInUse(), "xxx");

  Destroy(container);
  EXPECT_EQ(second.GetCamera(), cameras[0]);
  EXPECT_EQ(GetCamerasInUse(), "x--");
}

TEST_F(LayersTest, ACanvasInTheWorldFillsItsCameraAndSharesItOnlyWithItsContainers) {
  cameras[0]->SetProjection(Projection::Orthographic);
  SceneObject* container = Create("model");
  const Transform& placed = AddScreen(CanvasMode::World, container).GetTransform();
  // The scale fits the canvas to the camera's view, so x to y is 1280 / 720 = 1.778; z takes the
  // factor of x.
  EXPECT_LT((placed.GetLocalScale() - Vector3(0.1778f, 0.1f, 0.1778f)).GetLength(), 1e-3);
  EXPECT_EQ(Layers::GetName(container->GetLayer()), "UI");
  // Camera 0 is kept by the canvas in the world and camera 1 is for 3D, so the next screen gets
  // camera 2.
  EXPECT_EQ(AddScreen().Get<Canvas>()->GetCamera(), cameras[2]);
}

TEST_F(LayersTest, EachSceneBringsItsScreensBack) {
  SceneObject* scene = Create("scene");
  const Canvas& base = *AddScreen().Get<Canvas>();
  layers->DisplayScene(scene);
  const Canvas& own = *AddScreen().Get<Canvas>();
  EXPECT_TRUE(!base.IsEnabled() && own.IsEnabled());
  layers->DisplayScene(nullptr);
  EXPECT_TRUE(base.IsEnabled() && !own.IsEnabled());
  // Removing a scene does not destroy its screens; the hidden one is enabled again.
  layers->RemoveScene(*scene);
  EXPECT_TRUE(own.IsEnabled());
}

TEST_F(LayersTest, AScreenIsMovedAndSizedAsAWhole) {
  UIViewController& screen = AddScreen();
  screen.Get<CanvasRect>()->SetSize({640, 360});
  Create("content", screen.GetObject())->Add<CanvasRect>();
  // 1280 / 640 gives a factor of 2, so 100 x 50 on the screen is 50 x 25 in the canvas. A size of
  // 0 leaves its axis alone: x stays 2, while y becomes 180 / 360 = 0.5.
  screen.SetScreenPosition({100, 50});
  EXPECT_EQ(screen.GetPosition(), Vector2(50, 25));
  screen.SetSize({0, 180});
  EXPECT_EQ(screen.GetScreenSizeFactor(), Vector2(2, 0.5f));
}

struct NumberCell final : UITableBaseCellControllerOf<int> {
  void UpdateData(const int& number) override { Number = number; }
  int Number = 0;
};

TEST_F(CanvasScreensTest, ATableHasCellsOnlyForWhatIsInView) {
  SceneObject* object = Create("table");
  object->Add<CanvasRect>()->SetSize({100, 300});
  auto* content = Create("content", object)->Add<CanvasRect>();
  content->SetPivot({0.5f, 1});
  content->GetTransform().SetLocalPosition({0, 150, 0});
  Stack* layout = content->GetObject()->Add<Stack>();
  layout->SetSpacing(10);
  layout->SetPadding({.Top = 20, .Bottom = 20});
  object->Add<ScrollRect>()->SetContent(content);
  auto* table = object->Add<UISimpleTableController<NumberCell, int>>();
  SceneObject* prefab = Create("Cell");
  prefab->Add<CanvasRect>()->SetSize({100, 50});
  table->SetCellPrefab(prefab->Add<NumberCell>());

  std::vector<int> numbers(100);
  std::iota(numbers.begin(), numbers.end(), 0);
  table->UpdateTableData(numbers);
  // 100 rows of 50, 99 gaps of 10 and 20 at either end: 5000 + 990 + 40.
  EXPECT_EQ(content->GetSize().Y, 6030);
  // A range is the first row and a count. Row i reaches from 20 + 60 * i to 70 + 60 * i, and
  // touching the view is enough: at 250 row 3 ends at exactly 250. 10000 is cut to 5950, where row
  // 98 ends, so rows 98 and 99 remain.
  const std::pair<float, Range> cases[] = {{0, {0, 5}},     {65, {0, 6}},    {250, {3, 6}},
                                           {3000, {49, 6}}, {2900, {48, 6}}, {10000, {98, 2}}};
  for (const auto& [position, range] : cases) {
    table->SetScrollPosition(position);
    world.RunFrame();
    EXPECT_EQ(table->GetVisibleElementRange(), range) << position;
    int index = range.From;
    for (const NumberCell* cell : table->GetVisibleCells()) {
      EXPECT_EQ(cell->Number, index);
      // The position is that of the cell's middle: 20 padding + 25 half height = 45, then 60 a
      // row, downwards from the pivot at the top.
      EXPECT_EQ(cell->GetTransform().GetLocalPosition().Y, -45 - 60 * index++);
    }
  }
  EXPECT_EQ(table->GetScrollPosition(), 5950);
  // The longest range above has six rows. The search includes cells not in use now, so scrolling
  // made no more than that.
  EXPECT_EQ(object->FindAllBelow<NumberCell>(Search::Everything).size(), 6u);

  table->UpdateTableData({});
  EXPECT_TRUE(table->IsEmpty() && table->GetVisibleCells().empty());
}

class PointersTest : public CanvasScreensTest {
 protected:
  PointersTest() {
    SceneObject* eye = Create("camera");
    eye->Add<Camera>()->SetProjection(Projection::Orthographic);
    caster = eye->Add<PhysicsRaycasterCustomSort>();
  }
  static SceneObject* AddBox(Vector3 position, float width = 1) {
    SceneObject* box = Create("box");
    box->GetTransform().SetPosition(position);
    box->Add<BoxCollider>()->SetSize({width, 1, 1});
    return box;
  }
  PhysicsRaycasterCustomSort* caster;
};

TEST_F(PointersTest, TheSecondPassRaisesWhatTheInterfaceDoesNotKeep) {
  Dependency::DependencyContainer container;
  Dependency::Install<EventSystemsIntaller>(container);
  const Ref<EventSystem> system = Dependency::Resolve<EventSystem>(container);
  IPointerEventDispatcher& pointers = *system->Get<ActionStandaloneInputModule>();
  std::string heard;
  // name is copied into the listener because the loop variable is gone by the time the listener is
  // called.
  for (const auto& [event, name] : {std::pair{&pointers.OnPointerDown, "down"},
                                    {&pointers.OnPointerClick, "click"},
                                    {&pointers.OnDragMain, "main"},
                                    {&pointers.OnDrag, "drag"}})
    event->Add({this, [&, name = name](const PointerEvent& pointer) {
                  heard += name + std::to_string(pointer.Id);
                }});
  const auto touch = [&](int id, TouchPhase phase, float x) {
    Input::Get().ReportTouch(id, phase, {x, 360});
    world.RunFrame();
    return std::exchange(heard, {});
  };
  using enum TouchPhase;

  // The box on the UI layer keeps the touch in the middle of the screen, so the listeners hear
  // nothing; at x = 100 the touch misses the box.
  AddBox({0, 0, 5})->SetLayer(Layers::Find("UI"));
  EXPECT_EQ(touch(0, Began, 640), "");
  EXPECT_EQ(touch(0, Ended, 640), "");
  EXPECT_EQ(touch(0, Began, 100), "down0");
  EXPECT_EQ(touch(0, Ended, 100), "click0");

  touch(1, Began, 100);
  touch(2, Began, 900);
  // The touch that began last is the main one. When it ends, the one still held takes its place.
  EXPECT_EQ(touch(2, Moved, 1000), "main2drag2");
  EXPECT_EQ(touch(1, Moved, 200), "drag1");
  touch(2, Ended, 1000);
  EXPECT_EQ(touch(1, Moved, 300), "main1drag1");

  container.Dispose();
  EXPECT_FALSE(system);
}

TEST_F(PointersTest, TheCustomCasterFindsOnlyTheBestHit) {
  struct Important final : Component, ITouchPrioritizable {
    int GetTouchPriority() const override { return 5; }
  };
  // All three boxes lie across the ray through the middle of the screen, so the sort type alone
  // decides. near is closest at z = 2, centred is 0.2 off the middle against 1 and 2, and
  // important is the farthest but has the only priority.
  SceneObject* near = AddBox({2, 0, 2}, 6);
  SceneObject* centred = AddBox({0.2f, 0, 5});
  SceneObject* important = AddBox({1, 0, 10}, 6);
  important->Add<Important>();

  using enum PhysicsRaycasterCustomSort::SortType;
  for (const auto& [sortType, best] :
       {std::pair{Priority, important}, {DistanceToCenter, centred}, {Distance, near}}) {
    caster->SetSortType(sortType);
    PointerEvent event;
    event.Position = {640, 360};
    const std::vector<PointerHit> hits = EventSystem::CastAll(event);
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].Object.Get(), best);
  }
}

}  // namespace
}  // namespace Quarrow::GUIControl
