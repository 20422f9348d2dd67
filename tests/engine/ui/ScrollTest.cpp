#include "engine/physics/Collider.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Script.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/WrapContent.h"
#include "engine/ui/text/Label.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

class ScrollTest : public InterfaceFixture {
 protected:
  ScrollTest() {
    SceneObject* object = Create("list", root->GetObject());
    panel = object->Add<Panel>();
    panel->SetClipping(Clipping::Hard);
    panel->SetWindow({-100, -200, 200, 400});
    view = object->Add<ScrollView>();
    rows = Create("rows", object);
    Widget* surface = Add("surface", {}, 200, 400);
    surface->GetObject()->Add<BoxCollider>();
    surface->SetFitsCollider(true);
    surface->GetObject()->Add<DragScroll>()->SetScrollView(view);
  }
  void AddRows(int count) {
    for (int i = 0; i < count; i++) Add<Label>("row", {0, -50.f * i}, 200, 50, rows);
  }
  float GetTop() { return rows->GetChild(0)->Get<Widget>()->GetWorldCorners()[1].Y * 360; }

  Panel* panel;
  ScrollView* view;
  SceneObject* rows;
};

TEST_F(ScrollTest, AThousandRowsTakeTenWidgets) {
  AddRows(10);
  auto* wrap = rows->Add<WrapContent>();
  int most = 0;
  wrap->Placed.Add({wrap, [&most](SceneObject& row, int index) {
                      row.Get<Label>()->SetText("Row " + std::to_string(index));
                      most = std::max(most, index);
                    }});
  wrap->SetItemSize(50);
  wrap->SetCount(1000);
  wrap->Reset();
  view->ResetPosition();

  const auto expectFull = [&] {
    RunFrames(1);
    float shown = 0;
    for (const Widget* row : panel->GetWidgets()) shown += panel->GetVisibleShare(*row);
    EXPECT_NEAR(shown, 8, 0.01f) << "the window is full of rows";
  };
  expectFull();
  Drag({640, 250}, {640, 500}, 4);
  RunFrames(6);
  EXPECT_GT(most, 10);
  expectFull();
  RunFrames(40);
  expectFull();
  panel->GetTransform().SetLocalPosition({0, 50 * 500, 0});
  expectFull();
  panel->GetTransform().SetLocalPosition({0, 50 * 2000, 0});
  view->Scroll(0);
  EXPECT_EQ(most, 999);
  expectFull();
}

TEST_F(ScrollTest, WhatIsDraggedTooFarSpringsBack) {
  AddRows(10);
  view->ResetPosition();
  EXPECT_NEAR(GetTop(), 200, 0.1f);
  int starts = 0, stops = 0;
  view->DragStarted.Add({view, [&starts] { starts++; }});
  view->Stopped.Add({view, [&stops] { stops++; }});
  Drag({640, 500}, {640, 300}, 4);
  RunFrames(5);
  EXPECT_TRUE(view->IsDragging());
  EXPECT_LT(GetTop(), 150);
  RunFrames(20);
  EXPECT_NEAR(GetTop(), 200, 0.5f);
  EXPECT_EQ(starts, 1);
  EXPECT_EQ(stops, 1);

  view->SetDragAmount(0, 1);
  EXPECT_NEAR(GetTop(), 300, 0.1f);
  Drag({640, 500}, {640, 460}, 2);
  RunFrames(3);
  const float dragged = GetTop();
  EXPECT_NEAR(dragged, 260, 1);
  RunFrames(3);
  EXPECT_LT(GetTop(), dragged) << "it glides on";

  view->SetDragsOnlyIfNeeded(true);
  for (int i = 0; i < 5; i++) Destroy(rows->GetChild(0));
  view->ResetPosition();
  Drag({640, 500}, {640, 300}, 2);
  RunFrames(3);
  EXPECT_NEAR(GetTop(), 200, 0.1f);
}

TEST_F(ScrollTest, WhoeverMovesAListMeansTheNextTap) {
  AddRows(20);
  view->ResetPosition();
  int clicks = 0;
  const auto touch = [this](TouchPhase phase, Vector2 place) {
    Input::Get().ReportTouch(0, phase, place);
    RunFrames(1, 0.02);
  };
  for (const bool moves : {false, true}) {
    for (const int depth : {1, 2}) {
      Widget* row = Add("row", {}, 100, 100);
      row->SetDepth(depth);
      row->GetObject()->Add<BoxCollider>();
      row->SetFitsCollider(true);
      row->GetObject()->Add<Button>()->Clicked.Add({row, [&clicks, row] {
                                                      clicks++;
                                                      row->GetObject()->SetIsActive(false);
                                                    }});
    }
    for (int tap = 0; tap < 2; tap++) {
      touch(TouchPhase::Began, {640, 360});
      touch(TouchPhase::Ended, {640, 360});
      if (!moves) continue;
      touch(TouchPhase::Began, {640, 500});
      touch(TouchPhase::Moved, {640, 450});
      touch(TouchPhase::Ended, {640, 400});
    }
    EXPECT_EQ(std::exchange(clicks, 0), moves ? 2 : 1);
    Destroy(root->GetObject()->FindChild("row"));
    RunFrames(10);
  }
}

TEST_F(ScrollTest, AThumbThatSlipsMovesNoList) {
  AddRows(20);
  view->ResetPosition();
  SceneObject* touched = Pointer::Get().Find({640, 360});
  std::string heard;
  touched->Add<Button>()->Clicked.Add(
      {touched, [&heard] { heard += Pointer::Get().IsSecondClick() ? "again " : "new "; }});
  for (const float slip : {0.f, 20.f, 0.f}) {
    MoveFinger(0, TouchPhase::Began, {640, 360});
    MoveFinger(0, TouchPhase::Moved, {640, 360 + slip});
    MoveFinger(0, TouchPhase::Ended, {640, 360 + slip});
  }
  EXPECT_EQ(heard, "new again ");
}

TEST_F(ScrollTest, AFlickWithinALongFrameGlidesNoFurtherThanAnother) {
  AddRows(200);
  const auto flick = [this](double frame) {
    view->ResetPosition();
    Input::Get().ReportTouch(0, TouchPhase::Began, {640, 200});
    Input::Get().ReportTouch(0, TouchPhase::Moved, {640, 500});
    Input::Get().ReportTouch(0, TouchPhase::Ended, {640, 500});
    RunFrames(1, frame);
    RunFrames(100, 0.02);
    return GetTop() - 200;
  };
  EXPECT_GT(flick(0.1), 400);
  EXPECT_LT(flick(0.3), 400);
}

TEST_F(ScrollTest, ATapStopsAListButLeavesNoGap) {
  AddRows(20);
  view->ResetPosition();
  const auto tap = [this] {
    MoveFinger(0, TouchPhase::Began, {640, 300});
    const float held = GetTop();
    RunFrames(5);
    EXPECT_EQ(GetTop(), held);
    MoveFinger(0, TouchPhase::Ended, {640, 300});
    RunFrames(40);
    return held;
  };
  Drag({640, 500}, {640, 300}, 4);
  RunFrames(6);
  EXPECT_LT(tap(), 190);
  EXPECT_NEAR(GetTop(), 200, 0.5f);

  Drag({640, 300}, {640, 500}, 4);
  RunFrames(6);
  EXPECT_EQ(tap(), GetTop()) << "within its ends";
}

TEST_F(ScrollTest, IsSentNoFurtherThanAFingerCouldLeaveIt) {
  AddRows(10);
  view->ResetPosition();
  const Vector3 top = panel->GetTransform().GetLocalPosition();
  for (const auto& [wanted, kept] : {std::pair{-70.f, 0.f}, {70.f, 70.f}, {170.f, 100.f}})
    EXPECT_NEAR(view->KeepWithin(top + Vector3(0, wanted, 0)).Y, top.Y + kept, 0.1f) << wanted;
}

TEST_F(ScrollTest, TwoThumbsTakeTurns) {
  AddRows(20);
  view->ResetPosition();
  MoveFinger(0, TouchPhase::Began, {640, 300});
  MoveFinger(0, TouchPhase::Moved, {640, 340});
  MoveFinger(1, TouchPhase::Began, {640, 200});
  MoveFinger(1, TouchPhase::Ended, {640, 200});
  MoveFinger(0, TouchPhase::Moved, {640, 380});
  EXPECT_NEAR(GetTop(), 280, 1) << "the other one has only tapped";
  MoveFinger(1, TouchPhase::Began, {640, 200});
  MoveFinger(0, TouchPhase::Ended, {640, 380});
  EXPECT_FALSE(view->IsDragging());
  const float before = GetTop();
  MoveFinger(1, TouchPhase::Moved, {640, 260});
  EXPECT_NEAR(GetTop(), before + 60, 1);
  MoveFinger(1, TouchPhase::Ended, {640, 260});
  EXPECT_FALSE(view->IsDragging());
}

TEST_F(ScrollTest, GridsAndTablesLayOutWithinTheCall) {
  struct Case {
    Arrangement Direction;
    int PerLine;
    Pivot At;
    Vector2 First, Last;
  };
  AddRows(5);
  rows->GetChild(1)->SetIsActive(false);
  Grid* grid = rows->Add<Grid>();
  grid->SetCell(10, 20);
  const auto place = [&](int child) {
    return rows->GetChild(child)->GetTransform().GetLocalPosition().Flat();
  };
  for (const Case& c : {Case{Arrangement::Horizontal, 0, Pivot::TopLeft, {0, 0}, {30, 0}},
                        Case{Arrangement::Horizontal, 3, Pivot::TopLeft, {0, 0}, {0, -20}},
                        Case{Arrangement::Vertical, 3, Pivot::TopLeft, {0, 0}, {10, 0}},
                        Case{Arrangement::Horizontal, 0, Pivot::Top, {-15, 0}, {15, 0}},
                        Case{Arrangement::Vertical, 0, Pivot::Bottom, {0, 60}, {0, 0}}}) {
    grid->SetArrangement(c.Direction);
    grid->SetMaxPerLine(c.PerLine);
    grid->SetPivot(c.At);
    grid->Reposition();
    EXPECT_EQ(place(0), c.First);
    EXPECT_EQ(place(4), c.Last);
  }
  Destroy(rows->GetChild(0));
  grid->Reposition();
  EXPECT_EQ(place(1), Vector2(0, 40)) << "the destroyed one is gone at once";

  auto* table = rows->Add<Table>();
  table->SetColumns(1);
  rows->GetChild(1)->Get<Widget>()->SetHeight(100);
  table->SetIsEnabled(false);
  table->Reposition();
  ExpectNear(place(1), {100, -50, 0});
  ExpectNear(place(2), {100, -125, 0});
}

}  // namespace
}  // namespace Engine
