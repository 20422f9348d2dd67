#include "engine/physics/Collider.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Script.h"
#include "engine/ui/TapSeries.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DragItem.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextInput.h"
#include "engine/ui/controls/Toggle.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class TouchTest : public InterfaceFixture {
 protected:
  /// A widget that takes touches.
  Widget* AddTouchable(std::string name, Vector2 position, int depth, SceneObject* parent = nullptr) {
    Widget* widget = Add(std::move(name), position, 100, 100, parent);
    widget->SetDepth(depth);
    widget->GetObject()->Add<BoxCollider>();
    widget->SetFitsCollider(true);
    return widget;
  }
  std::string FindAt(Vector2 point) {
    const SceneObject* found = Pointer::Get().Find(point);
    return found ? found->GetName() : "";
  }
  void TapAfter(double pause, Vector2 place = {640, 360}) {
    RunFrames(10, pause / 10);
    MoveFinger(0, TouchPhase::Began, place);
    MoveFinger(0, TouchPhase::Ended, place);
  }
};

TEST_F(TouchTest, TheTopmostColliderTakesTheTouch) {
  Widget* low = AddTouchable("low", {0, 0}, 1);
  Widget* high = AddTouchable("high", {50, 0}, 2);
  SceneObject* window = Create("window", root->GetObject());
  Panel* panel = window->Add<Panel>();
  panel->SetDepth(1);
  AddTouchable("panel", {100, 0}, 0, window);
  const Vector2 center{640, 360};
  const Vector2 right = center + Vector2{75, 0};
  EXPECT_EQ(FindAt(center - Vector2{20, 0}), "low");
  EXPECT_EQ(FindAt(center + Vector2{20, 0}), "high");
  EXPECT_EQ(FindAt(right), "panel");
  EXPECT_EQ(FindAt({5, 5}), "");

  panel->SetClipping(Clipping::Hard);
  panel->SetWindow({90, -100, 100, 200});
  EXPECT_EQ(FindAt(right), "high") << "the panel's window doesn't reach so far";
  panel->SetClipping(Clipping::None);
  panel->SetAlpha(0);
  EXPECT_EQ(FindAt(right), "high");
  high->SetAlpha(0.01f);
  EXPECT_EQ(FindAt(right), "high") << "hardly seen, but in the way";
  high->GetObject()->Get<Collider>()->SetIsEnabled(false);
  EXPECT_EQ(FindAt(center + Vector2{20, 0}), "low");
  low->GetObject()->SetIsActive(false);
  EXPECT_EQ(FindAt(center), "");
}

TEST_F(TouchTest, ButtonsTellOfClicks) {
  int clicks = 0, sounds = 0;
  Widget* widget = AddTouchable("button", {}, 0);
  widget->SetColor({1, 0, 0, 1});
  Button* button = widget->GetObject()->Add<Button>();
  button->Clicked.Add({button, [&clicks, button] { clicks += Button::GetCurrent() == button; }});
  Pointer::Get().ButtonClicked.Add({button, [&sounds] { sounds++; }});
  Press("button");
  RunFrames(1);
  EXPECT_EQ(button->GetState(), ButtonState::Pressed);
  EXPECT_EQ(widget->GetColor(), button->GetNormalColor() * button->GetPressedColor()) << "in the same frame";
  RunFrames(1);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(Button::GetCurrent(), nullptr);
  Press("button", 3);
  RunFrames(4);
  EXPECT_EQ(clicks, 1);
  RunFrames(1);
  EXPECT_EQ(clicks, 2);

  button->SetIsEnabled(false);
  Press("button");
  RunFrames(5);
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(widget->GetColor(), button->GetNormalColor() * button->GetDisabledColor());
  button->SetIsEnabled(true);
  EXPECT_EQ(widget->GetColor(), (Color{1, 0, 0, 1}));
  EXPECT_THROW(Press("nobody"), ArgumentError);
  button->Clicked.Clear();
  Press("button");
  RunFrames(5);
  EXPECT_EQ(sounds, 2) << "neither one that is switched off nor one that tells nobody";
}

TEST_F(TouchTest, OneOfTwoFingersClicks) {
  std::string clicked;
  for (const int i : {0, 1}) {
    Button* button = AddTouchable("button", {i * 200.f, 0}, 0)->GetObject()->Add<Button>();
    button->Clicked.Add({button, [&clicked, i] { clicked += std::to_string(i); }});
  }
  const auto touch = [](int finger, TouchPhase phase) {
    Input::Get().ReportTouch(finger, phase, {640 + finger * 200.f, 360});
  };
  for (const int framesBetween : {0, 1, 2}) {
    touch(0, TouchPhase::Began);
    touch(1, TouchPhase::Began);
    RunFrames(1);
    touch(0, TouchPhase::Ended);
    RunFrames(framesBetween);
    touch(1, TouchPhase::Ended);
    RunFrames(3);
    clicked += ' ';
  }
  EXPECT_EQ(clicked, "0 0 01 ");
}

TEST_F(TouchTest, FurtherTapsArentMeantForWhatTheFirstHasUncovered) {
  std::string clicked;
  for (const int depth : {0, 1, 2}) {
    Button* button = AddTouchable("button", {}, depth)->GetObject()->Add<Button>();
    button->Clicked.Add({button, [this, &clicked, depth, button] {
                           clicked += std::to_string(depth);
                           button->GetObject()->SetIsActive(false);
                           // As on a slow phone, which lays out in the next frame what has come up.
                           clock.Advance(1);
                           world.Post([this] { clock.Advance(1); });
                         }});
  }
  float wander = 0;
  for (const double pause : {0.0, 0.0, 0.2, 0.2, 0.6, 0.25, 0.25, 0.25, 0.25}) {
    TapAfter(pause, {640 + wander, 360});
    wander = 30 - wander;  // almost 4 mm
    clicked += ' ';
  }
  EXPECT_EQ(clicked, "2    1    0 ") << "after a pause, and at the latest after a second and a half";
}

TEST_F(TouchTest, ATapOnWhatGoesMeanwhileIsOneOfThem) {
  bool isClicked = false;
  Button* uncovered = AddTouchable("uncovered", {}, 0)->GetObject()->Add<Button>();
  uncovered->Clicked.Add({uncovered, [&isClicked] { isClicked = true; }});
  SceneObject* cover = AddTouchable("cover", {}, 1)->GetObject();
  Button* button = AddTouchable("button", {}, 2)->GetObject()->Add<Button>();
  button->Clicked.Add({button, [button] { button->GetObject()->SetIsActive(false); }});
  TapAfter(0);
  RunFrames(2);
  MoveFinger(0, TouchPhase::Began, {640, 360});
  cover->SetIsActive(false);
  MoveFinger(0, TouchPhase::Ended, {640, 360});
  TapAfter(0.2);
  EXPECT_FALSE(isClicked);
}

TEST_F(TouchTest, ASecondClickIsKnown) {
  Widget* widget = AddTouchable("button", {}, 0);
  Button* button = widget->GetObject()->Add<Button>();
  std::string heard;
  button->Clicked.Add({button, [&heard] { heard += Pointer::Get().IsSecondClick() ? "again " : "new "; }});
  for (const double pause : {0.0, 0.2, 0.2, 0.7}) TapAfter(pause);
  EXPECT_EQ(heard, "new again again new ");

  heard.clear();
  SceneObject* cover = AddTouchable("cover", {}, 1)->GetObject();
  cover->Add<Button>();
  for (const bool isCovered : {true, false}) {
    cover->SetIsActive(isCovered);
    for (int tap = 0; tap < 7; tap++) TapAfter(0.25);
  }
  EXPECT_TRUE(heard.starts_with("again")) << "also where something has covered it for seconds";
  EXPECT_FALSE(Pointer::Get().IsSecondClick()) << "nobody is told of one now";
}

TEST_F(TouchTest, TheSceneHearsOfTheFirstQuickTap) {
  int heard = 0;
  for (int tap = 0; tap < 10; tap++) {
    TapAfter(0.2);
    heard += TapSeries::Get().TakeOnScene({640, 360});
  }
  EXPECT_EQ(heard, 1) << "the others would let go of a building again";
  TapAfter(0.6);
  EXPECT_TRUE(TapSeries::Get().TakeOnScene({640, 360}));
}

TEST_F(TouchTest, OneToggleOfAGroupIsOn) {
  std::vector<Toggle*> toggles;
  for (int i = 0; i < 2; i++) {
    Toggle* toggle =
        AddTouchable("toggle" + std::to_string(i), {i * 200.f, 0}, 0)->GetObject()->Add<Toggle>();
    toggle->SetGroup(3);
    toggles.push_back(toggle);
  }
  int sounds = 0;
  Pointer::Get().ButtonClicked.Add({toggles[0], [&sounds] { sounds++; }});
  Press("toggle0");
  RunFrames(2);
  Press("toggle1");
  RunFrames(2);
  Press("toggle1");
  RunFrames(2);
  EXPECT_FALSE(toggles[0]->IsOn());
  EXPECT_TRUE(toggles[1]->IsOn()) << "one stays on";
  EXPECT_EQ(sounds, 2) << "the last press changes nothing";
}

TEST_F(TouchTest, ASliderFollowsTheFinger) {
  Slider* slider = AddTouchable("slider", {}, 0)->GetObject()->Add<Slider>();
  std::vector<float> values;
  slider->Changed.Add({slider, [&values] { values.push_back(ProgressBar::GetCurrent()->GetValue()); }});
  Drag({640 - 25, 360}, {640 + 75, 360}, 2);
  RunFrames(4);
  EXPECT_THAT(values, ElementsAre(testing::FloatNear(0.25f, 0.001f), testing::FloatNear(0.75f, 0.001f), 1));
}

TEST_F(TouchTest, ItemsAreDroppedIntoContainers) {
  SceneObject* item = AddTouchable("item", {}, 5)->GetObject();
  item->Add<DragItem>();
  SceneObject* slot = AddTouchable("slot", {200, 0}, 0)->GetObject();
  slot->Add<DropContainer>();
  Drag({640, 360}, {840, 360}, 4);
  RunFrames(3);
  ExpectNear(item->GetTransform().GetLocalPosition(), {100, 0, 0});
  RunFrames(4);
  EXPECT_EQ(item->GetParent(), slot);
  EXPECT_TRUE(item->Get<Collider>()->IsEnabled());

  item->Get<DragItem>()->SetClonesOnDrag(true);
  Drag({840, 360}, {840, 100}, 4);
  RunFrames(3);
  EXPECT_EQ(slot->GetChildCount(), 2);
  RunFrames(4);
  EXPECT_EQ(slot->GetChildCount(), 1) << "the copy was dropped nowhere";
  ExpectNear(item->GetTransform().GetPosition(), slot->GetTransform().GetPosition());
}

TEST_F(TouchTest, AnotherFingerOnADraggedItemDoesNotDropIt) {
  SceneObject* item = AddTouchable("item", {}, 5)->GetObject();
  item->Add<DragItem>();
  MoveFinger(1, TouchPhase::Began, {630, 360});
  MoveFinger(0, TouchPhase::Began, {640, 360});
  MoveFinger(0, TouchPhase::Moved, {740, 360});
  MoveFinger(1, TouchPhase::Moved, {600, 360});
  MoveFinger(1, TouchPhase::Ended, {600, 360});
  EXPECT_TRUE(item->Get<DragItem>()->IsDragging());
  ExpectNear(item->GetTransform().GetLocalPosition(), {100, 0, 0});
  MoveFinger(0, TouchPhase::Ended, {740, 360});
  EXPECT_FALSE(item->Get<DragItem>()->IsDragging());
}

TEST_F(TouchTest, TextIsTypedIntoTheSelectedInput) {
  SceneObject* object = AddTouchable("input", {}, 0)->GetObject();
  Label* label = Add<Label>("text", {}, 100, 40, object);
  TextInput* input = object->Add<TextInput>();
  input->SetDefaultText("Your name");
  input->SetLimit(4);
  Type("a");
  RunFrames(1);
  EXPECT_EQ(label->GetText(), "Your name");
  Press("input");
  RunFrames(2);
  Type("[é龍xyz");
  RunFrames(1);
  EXPECT_EQ(input->GetValue(), "[é龍x");
  Input::Get().ReportKey(Key::Left, true);
  RunFrames(1);
  Input::Get().ReportKey(Key::Backspace, true);
  RunFrames(1);
  EXPECT_EQ(label->GetText(), "[éx");
  Press({5, 5});
  RunFrames(2);
  EXPECT_FALSE(input->IsSelected());
}

}  // namespace
}  // namespace Engine
