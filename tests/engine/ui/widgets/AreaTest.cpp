#include "engine/ui/Interface.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class AreaTest : public InterfaceFixture {
 protected:
  std::vector<std::string> GetShown(const Panel& panel) {
    std::vector<std::string> names;
    for (const Widget* widget : panel.GetWidgets()) {
      if (widget->GetAppearance().IsVisible) names.push_back(widget->GetObject()->GetName());
    }
    return names;
  }
};

TEST_F(AreaTest, TheScreenIsTwoWorldUnitsHigh) {
  Widget* widget = Add("w", {100, 50}, 200, 100);
  const Corners corners = widget->GetWorldCorners();
  ExpectNear(corners[0], {0, 0, 0});
  ExpectNear(corners[2], {200 / 360.f, 100 / 360.f, 0});
  ExpectNear(corners[3], {200 / 360.f, 0, 0});

  struct Case {
    Scaling Style;
    bool FitsWidth, FitsHeight;
    Vector2 Size;
  };
  Screen::SetSize(2000, 1000);
  for (const Case& c : {Case{Scaling::Flexible, false, false, {2000, 1000}},
                        Case{Scaling::Constrained, false, true, {1600, 800}},
                        Case{Scaling::Constrained, true, false, {1000, 500}},
                        Case{Scaling::Constrained, true, true, {1600, 800}},
                        Case{Scaling::ConstrainedOnMobiles, false, false, {1000, 500}}}) {
    root->SetScaling(c.Style, 1000, 800, c.FitsWidth, c.FitsHeight);
    EXPECT_EQ(UIRoot::GetScreenSize(), c.Size);
    EXPECT_FLOAT_EQ(root->GetTransform().GetLocalScale().Y, 2 / c.Size.Y);
  }
}

TEST_F(AreaTest, ANewPivotLeavesTheWidgetInPlace) {
  Widget* widget = Add("w", {10, 20}, 100, 60);
  const Vector3 corner = widget->GetWorldCorners()[0];
  widget->SetPivot(Pivot::BottomLeft);
  ExpectNear(widget->GetTransform().GetLocalPosition(), {-40, -10, 0});
  ExpectNear(widget->GetWorldCorners()[0], corner);
}

TEST_F(AreaTest, AnchoredSidesFollowAndOthersStay) {
  Widget* target = Add("target", {0, 0}, 200, 100);
  Widget* widget = Add("w", {300, 0}, 50, 50);
  widget->SetAnchor(Side::Left, target->GetObject(), 1, 10.5f);
  RunFrames(1);
  EXPECT_EQ(widget->GetWidth(), 325 - 111);
  EXPECT_EQ(widget->GetHeight(), 50);
  widget->FillTarget(target->GetObject());
  EXPECT_EQ(widget->GetWidth(), 200);
  target->GetTransform().SetLocalPosition({50, 0, 0});
  target->SetHeight(80);
  RunFrames(1);
  EXPECT_EQ(widget->GetHeight(), 80);
  ExpectNear(widget->GetTransform().GetLocalPosition(), {50, 0, 0});

  widget->GetTransform().SetLocalPosition({0, 7, 0});
  RunFrames(1);
  ExpectNear(widget->GetTransform().GetLocalPosition(), {0, 7, 0});
  Screen::SetSize(1400, 720);
  widget->FillTarget(root->GetObject());
  Screen::SetSize(1280, 720);
  RunFrames(1);
  EXPECT_EQ(widget->GetWidth(), 1280);

  widget->FillTarget(target->GetObject());
  Destroy(target->GetObject());
  Destroy(widget->GetObject());
  RunFrames(2);
}

TEST_F(AreaTest, AnchorsHaveMovedWhenAScreenOfAnotherShapeIsAnnounced) {
  Widget* widget = Add("w", {}, 100, 100);
  widget->FillTarget(root->GetObject());
  std::vector<int> widths;
  Interface::Get().ScreenResized.Add({widget, [&] { widths.push_back(widget->GetWidth()); }});
  RunFrames(1);
  for (const Vector2& size : {Vector2(960, 720), Vector2(1920, 1440), Vector2(1600, 720)}) {
    Screen::SetSize(static_cast<int>(size.X), static_cast<int>(size.Y));
    RunFrames(1);
  }
  EXPECT_THAT(widths, ElementsAre(960, 1600));
}

TEST_F(AreaTest, PanelsShowWhatIsBelowThemUpToTheNextPanel) {
  Panel* back = root->GetObject()->Get<Panel>();
  Widget* group = Add("group", {}, 100, 100);
  Widget* child = Add("child", {}, 10, 10, group->GetObject());
  Widget* front = Add("front", {}, 10, 10);
  group->SetDepth(2);
  SceneObject* popup = Create("popup", root->GetObject());
  Panel* own = popup->Add<Panel>();
  Add("text", {}, 10, 10, popup);
  RunFrames(1);
  EXPECT_THAT(GetShown(*back), ElementsAre("child", "front", "group"));
  EXPECT_THAT(GetShown(*own), ElementsAre("text"));

  group->SetAlpha(0.5f);
  child->SetAlpha(0.5f);
  back->SetAlpha(0.5f);
  own->SetAlpha(0);
  front->GetObject()->SetParent(popup);
  RunFrames(1);
  EXPECT_FLOAT_EQ(child->GetAppearance().Alpha, 0.125f);
  EXPECT_FLOAT_EQ(child->GetShownAlpha(), 0.125f);
  popup->Add<Widget>()->SetAlpha(0.5f);
  own->SetAlpha(0.5f);
  RunFrames(1);
  EXPECT_FLOAT_EQ(popup->FindBelow("text")->Get<Widget>()->GetAppearance().Alpha, 0.125f);
  own->SetAlpha(0);
  RunFrames(1);
  EXPECT_THAT(GetShown(*own), ElementsAre());
  EXPECT_EQ(own->GetWidgets().size(), 3u);

  const std::uint32_t version = child->GetAppearance().Version;
  RunFrames(2);
  EXPECT_EQ(child->GetAppearance().Version, version) << "nothing changed";
  Destroy(own);
  Destroy(child->GetObject());
  RunFrames(1);
  EXPECT_EQ(back->GetWidgets().size(), 4u);
}

TEST_F(AreaTest, AScrolledPanelMovesBehindItsWindow) {
  SceneObject* list = Create("list", root->GetObject());
  Panel* panel = list->Add<Panel>();
  panel->SetClipping(Clipping::Soft);
  panel->SetWindow({-100, -50, 200, 100});
  panel->SetIsScrolled(true);
  int moves = 0;
  panel->WindowMoved.Add({panel, [&moves](Panel&) { moves++; }});
  const Widget* row = Add("row", {0, 0}, 200, 100, list);
  const Vector3 corner = panel->GetWorldCorners()[0];
  EXPECT_EQ(panel->GetVisibleShare(*row), 1.f);

  list->GetTransform().SetLocalPosition({0, 25, 0});
  EXPECT_EQ(moves, 1);
  ExpectNear(panel->GetWorldCorners()[0], corner);
  EXPECT_NEAR(panel->GetVisibleShare(*row), 0.75f, 0.001f);
  EXPECT_EQ(panel->GetRect(), (Rect{-100, -75, 200, 100}));
  list->GetTransform().SetLocalScale({0.5f, 0.5f, 1});
  const Vector3 smaller = panel->GetWorldCorners()[0];
  list->GetTransform().SetLocalPosition({0, 45, 0});
  ExpectNear(panel->GetWorldCorners()[0], smaller);
  EXPECT_EQ(std::exchange(moves, 1), 2);

  root->GetTransform().SetLocalPosition({1, 0, 0});
  EXPECT_EQ(moves, 1) << "the window moved along";
  list->GetTransform().SetLocalPosition({0, 150, 0});
  RunFrames(1);
  EXPECT_FALSE(row->GetAppearance().IsVisible);
}

}  // namespace
}  // namespace Engine
