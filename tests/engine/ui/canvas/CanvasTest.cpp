#include "engine/core/Console.h"
#include "engine/physics/Collider.h"
#include "engine/ui/canvas/Canvas.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class CanvasTest : public InterfaceFixture {
 protected:
  static CanvasRect* AddRect(SceneObject* parent, Vector2 size) {
    auto* rect = Create("rect", parent)->Add<CanvasRect>();
    rect->SetSize(size);
    return rect;
  }
};

TEST_F(CanvasTest, StacksAndScrollsRectangles) {
  CanvasRect* window = AddRect(nullptr, {100, 100});
  CanvasRect* content = AddRect(window->GetObject(), {100, 300});
  auto* stack = content->GetObject()->Add<Stack>();
  stack->SetSpacing(10);
  stack->SetPadding({0, 0, 5, 5});
  const CanvasRect* first = AddRect(content->GetObject(), {100, 50});
  CanvasRect* second = AddRect(content->GetObject(), {100, 50});
  second->GetObject()->Add<StackItem>()->SetPreferred({-1, 80});
  stack->Reposition();
  EXPECT_EQ(first->GetTransform().GetLocalPosition(), Vector3(0, 120, 0));
  EXPECT_EQ(second->GetTransform().GetLocalPosition(), Vector3(0, 45, 0));

  auto* scroll = window->GetObject()->Add<ScrollRect>();
  scroll->SetContent(content);
  std::vector<float> heard;
  scroll->Moved.Add({scroll, [&heard](const Vector2& share) { heard.push_back(share.Y); }});
  EXPECT_EQ(scroll->GetShare().Y, 0.5f);
  scroll->SetShare({0, 1});
  scroll->SetShare({0, 1});
  EXPECT_EQ(content->GetTransform().GetLocalPosition(), Vector3(0, -100, 0));
  EXPECT_THAT(heard, ElementsAre(1));
}

class Heard final : public Component, public PointerListener {
 public:
  void OnPointerDown(PointerEvent&) override { All.push_back("down"); }
  void OnPointerUp(PointerEvent&) override { All.push_back("up"); }
  void OnPointerClick(PointerEvent&) override { All.push_back("click"); }
  void OnBeginDrag(PointerEvent&) override { All.push_back("drag"); }
  void OnEndDrag(PointerEvent&) override { All.push_back("drop"); }
  std::vector<std::string> All;
};

class Faulty final : public Component, public PointerListener {
 public:
  void OnPointerUp(PointerEvent&) override { throw FormatError("up"); }
};

TEST_F(CanvasTest, TellsListenersOfPointersOnColliders) {
  Camera::GetAll()[0]->GetObject()->Add<PhysicsCaster>();
  SceneObject* system = Create("events");
  system->Add<PointerInput>();
  system->Add<EventSystem>();
  SceneObject* top = Create("top");
  top->Add<Faulty>();
  auto* heard = top->Add<Heard>();
  Create("part", top)->Add<BoxCollider>();
  Console::SetIsPrinting(false);
  MoveFinger(1, TouchPhase::Began, {640, 360});
  MoveFinger(1, TouchPhase::Ended, {640, 360});
  EXPECT_THAT(std::exchange(heard->All, {}), ElementsAre("down", "up", "click"));
  MoveFinger(1, TouchPhase::Began, {640, 360});
  MoveFinger(1, TouchPhase::Moved, {740, 360});
  MoveFinger(1, TouchPhase::Ended, {740, 360});
  EXPECT_THAT(std::exchange(heard->All, {}), ElementsAre("down", "drag", "up", "drop"));
  MoveFinger(1, TouchPhase::Began, {20, 360});
  EXPECT_THAT(heard->All, ElementsAre());
  Console::SetIsPrinting(true);
}

}  // namespace
}  // namespace Engine
