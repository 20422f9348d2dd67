#include "engine/physics/Collider.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "tests/support/TouchedWorld.h"

namespace Quarrow::TileMap {
namespace {

namespace MultiTouchInput = Touches::MultiTouchInput;
using Services::MapTouchController;
using Texts = std::vector<std::string>;

using MultiTouchInputTest = TouchedWorld;

TEST_F(MultiTouchInputTest, TheMouseIsFingerZeroAndZMirrorsIt) {
  Engine::Input& input = Engine::Input::Get();
  const auto& touches = MultiTouchInput::GetTouches();
  input.ReportMouse({100, 200});
  Frames();
  EXPECT_TRUE(touches.empty());

  input.ReportKey(Engine::Key::MouseLeft, true);
  Frames();
  ASSERT_EQ(touches.size(), 1u);
  EXPECT_EQ(touches[0].fingerId, 0);
  EXPECT_EQ(touches[0].phase, Phase::Began);

  input.ReportKey(Engine::Key::Z, true);
  input.ReportMouse({110, 200});
  Frames();
  ASSERT_EQ(touches.size(), 2u);
  EXPECT_EQ(touches[1].phase, Phase::Moved);
  EXPECT_EQ(touches[1].position, (Vector2{890, 800}));
  EXPECT_EQ(touches[1].deltaPosition, (Vector2{-10, 0}));

  input.ReportKey(Engine::Key::Z, false);
  Frames();
  ASSERT_EQ(touches.size(), 2u);
  EXPECT_EQ(touches[0].phase, Phase::Stationary);
  EXPECT_EQ(touches[1].phase, Phase::Ended);
}

TEST_F(MultiTouchInputTest, EachNewTouchTakesBackOneCancellation) {
  Touch(Phase::Began, {});
  MultiTouchInput::CancelTouch(0);
  MultiTouchInput::CancelTouch(0);
  for (const bool isCancelled : {true, true, false}) {
    Touch(Phase::Ended, {});
    EXPECT_EQ(MultiTouchInput::GetTouches().at(0).cancelled, isCancelled);
    Touch(Phase::Began, {});
    EXPECT_FALSE(MultiTouchInput::GetTouches().at(0).cancelled);
  }
}

/// Two buildings on a floor, under a roof that takes no touches.
class MapTouchTest : public TouchedWorld {
 protected:
  static constexpr Vector2 kLeft{300, 500}, kRight{700, 500}, kGround{500, 800};

  MapTouchTest() {
    AddCamera("camera");
    AddBox("floor", {0, -1, 0}, 200).Add<Touches::Floor>();
    AddBox("roof", {0, 20, 0}, 200);
    AddBuilding("left", -20);
    AddBuilding("right", 20);
    Frames();
  }

  Engine::SceneObject& AddBox(const std::string& name, const Vector3& place, float width) {
    Engine::SceneObject& object = *Engine::Create(name, Map->GetObject());
    object.GetTransform().SetPosition(place);
    object.Add<Engine::BoxCollider>()->SetSize({width, 1, width});
    return object;
  }

  void AddBuilding(const std::string& name, float x) {
    Building& building = *AddBox(name, {x, 0, 0}, 10).Add<Building>();
    Map->AddBuildingToMap(building);
    AddListener<BuildingSelectedEvent>(
        building.GetEventDispatcher(),
        {this, [this, name](const auto& e) { Heard.push_back((e.selected ? "+" : "-") + name); }});
  }

  void Poll() override { Dispatcher.Update(); }
  bool IsIdle() const {
    return Map->GetStateMachine().GetCurrentStateId() == MapTouchController::State::IDLE;
  }

  Touches::TouchDispatcher Dispatcher{Engine::kEndless, ~0u};
  MapTouchController* Map = Engine::Create("map")->Add<MapTouchController>();
  Texts Heard;
};

TEST_F(MapTouchTest, TapsMoveTheSelectionAndEndIt) {
  Tap(kLeft);
  EXPECT_FALSE(IsIdle());
  Tap(kRight);
  Tap(kRight);
  EXPECT_TRUE(IsIdle());
  Tap(kLeft);
  Tap(kGround);
  EXPECT_TRUE(IsIdle());
  EXPECT_EQ(Heard, (Texts{"+left", "-left", "-left", "+right", "-right", "+left", "-left"}));
}

TEST_F(MapTouchTest, ATapMayMoveTwelvePixels) {
  for (const float way : {12.5f, 12.f}) {
    Touch(Phase::Began, kLeft);
    Touch(Phase::Moved, kLeft + Vector2{way, 0});
    Touch(Phase::Ended, kLeft + Vector2{way, 0});
    EXPECT_EQ(Heard.size(), way == 12 ? 1u : 0u);
  }
}

TEST_F(MapTouchTest, ADragOverTheGroundKeepsTheSelection) {
  Tap(kLeft);
  Touch(Phase::Began, kGround);
  Touch(Phase::Moved, kGround + Vector2{50, 0});
  Touch(Phase::Ended, kGround + Vector2{50, 0});
  Tap(kGround);
  EXPECT_EQ(Heard, Texts{"+left"}) << "nor does a tap count so soon after it";
  Frames(10);
  Tap(kGround);
  EXPECT_TRUE(IsIdle());
}

TEST_F(MapTouchTest, BlockedCancelledAndRefusedFingersSelectNothing) {
  Map->SetBlockSelection(true);
  Tap(kLeft);
  Map->SetBlockSelection(false);

  Touch(Phase::Began, kLeft);
  MultiTouchInput::CancelTouch(0);
  Touch(Phase::Ended, kLeft);

  // A button that is gone when the finger is lifted.
  Dispatcher.TouchEnabled = [](Vector2) { return false; };
  Touch(Phase::Began, kLeft);
  Dispatcher.TouchEnabled = {};
  Touch(Phase::Ended, kLeft);
  EXPECT_TRUE(Heard.empty());

  Tap(kLeft);
  EXPECT_EQ(Heard, Texts{"+left"});
}

}  // namespace
}  // namespace Quarrow::TileMap
