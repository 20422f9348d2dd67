/*
 * Converts between where an area lies and how its four sides are anchored to a target, first for
 * widgets and panels and at the end for canvas rectangles. Anchoring in place measures both
 * rectangles, lets `Placement::Keep` choose the anchors or take given ones, and puts the remaining
 * distance into offsets, so that nothing moves. The calls that take ready `AnchorProperties` or a
 * point skip the measuring and can move the area. Nothing is kept between calls: the interface's
 * root, its camera and the canvas are looked up anew.
 */
#include "framework/gui/animation/support/AnchorUtility.h"

#include <cmath>

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Widget.h"

namespace Quarrow::GUIAnimation::AnchorUtility {

using namespace Engine;

namespace {

constexpr std::string_view kAnchoredTag = "Anchored";

Vector2 GetMin(const Rect& rect) {
  return {rect.X, rect.Y};
}

Vector2 GetMax(const Rect& rect) {
  return {rect.X + rect.Width, rect.Y + rect.Height};
}

Vector2 GetPoint(const Rect& rect, Vector2 shares) {
  return {rect.X + rect.Width * shares.X, rect.Y + rect.Height * shares.Y};
}

// The inverse of `GetPoint`. A side without length has no shares, so it counts as the middle,
// which also avoids a division by zero.
Vector2 GetShares(const Rect& rect, Vector2 point) {
  return {rect.Width == 0 ? 0.5f : (point.X - rect.X) / rect.Width,
          rect.Height == 0 ? 0.5f : (point.Y - rect.Y) / rect.Height};
}

/// The first quarter goes to the near side, the second to the middle, and all the rest to the far side.
Vector2 GetClosestSides(Vector2 shares) {
  const auto choose = [](float share) { return share < 0.25f ? 0 : share > 0.5f ? 1 : 0.5f; };
  return {choose(shares.X), choose(shares.Y)};
}

UIRoot& GetRoot() {
  return *Require(Find<UIRoot>());
}

Area& GetFirstArea(const SceneObject& object) {
  return *Require(object.FindBelow<Area>(Search::Everything));
}

// Without `isRecursive` these are the areas on the object itself, and none from below it.
std::vector<Area*> GetAreas(const SceneObject& object, bool isRecursive) {
  return isRecursive ? object.FindAllBelow<Area>(Search::Everything) : object.GetAll<Area>();
}

/// A rectangle and the one that it is anchored to, in the coordinates in which its offsets count.
struct Placement {
  Rect Own;
  Rect Target;

  // An offset is what is left between the corner and its anchor. With a target from 0 to 200 and
  // an own side from 10 to 50, anchors 0 and 1 give offsets 10 and -150, which lead back to 10 and
  // 50.
  AnchorProperties Keep(Vector2 anchorMin, Vector2 anchorMax) const {
    return {anchorMin, anchorMax, GetMin(Own) - GetPoint(Target, anchorMin),
            GetMax(Own) - GetPoint(Target, anchorMax)};
  }
  // Take a target of 200 by 100 at the origin and an own rectangle from (10, 10) to (50, 30). Its
  // corners have the shares (0.05, 0.1) and (0.25, 0.3), and its centre (0.15, 0.2). `ClosestSide`
  // puts both anchors at (0, 0) with offsets (10, 10) and (50, 30). `Custom` puts the max corner's
  // anchor at (0.5, 0.5) instead, with the offset (-50, -20). `CurrentPosition` anchors at the
  // corners themselves, which leaves no offsets.
  AnchorProperties Keep(AnchorMode mode) const {
    const Vector2 min = GetShares(Target, GetMin(Own)), max = GetShares(Target, GetMax(Own));
    const Vector2 middle =
        mode == AnchorMode::ClosestSide ? GetClosestSides((min + max) / 2) : Vector2{0.5f, 0.5f};
    if (mode == AnchorMode::CurrentPosition) return Keep(min, max);
    if (mode == AnchorMode::Custom) return Keep(GetClosestSides(min), GetClosestSides(max));
    return Keep(middle, middle);
  }
};

/// Each side keeps its target unless one is given.
void Write(Area& area, const AnchorProperties& anchors, SceneObject* target = nullptr) {
  const auto write = [&](Side side, float relative, float offset) {
    area.SetAnchor(side, target ? target : area.GetAnchor(side).Target.Get(), relative, offset);
  };
  write(Side::Left, anchors.AnchorMin.X, anchors.OffsetMin.X);
  write(Side::Right, anchors.AnchorMax.X, anchors.OffsetMax.X);
  write(Side::Bottom, anchors.AnchorMin.Y, anchors.OffsetMin.Y);
  write(Side::Top, anchors.AnchorMax.Y, anchors.OffsetMax.Y);
}

/// `how` is what `Placement::Keep` takes.
template <class... How>
AnchorProperties AnchorInPlace(Area& area, const SceneObject* parent, How... how) {
  // A parent with no area on it or above falls back to the root's first area, just as null does.
  const Area* target = parent ? parent->FindAbove<Area>() : nullptr;
  if (!target) target = &GetFirstArea(*GetRoot().GetObject());
  const SceneObject* above = area.GetObject()->GetParent();
  // Both rectangles have to be measured in the space of the area's parent, or their difference
  // would be no valid offset. An area at the top of the scene is measured in the world.
  const auto measure = [above](const Area& one) {
    return above ? one.GetBoundsIn(above->GetTransform()) : one.GetBoundsIn(Matrix());
  };
  const AnchorProperties anchors = Placement{measure(area), measure(*target)}.Keep(how...);
  Write(area, anchors, target->GetObject());
  return anchors;
}

CanvasRect& GetCanvasRect(const SceneObject& object) {
  return *Require(object.Get<CanvasRect>());
}

Placement PlaceNative(const SceneObject& object) {
  const CanvasRect& own = GetCanvasRect(object);
  return {own.GetPlace(), Require(own.GetOuter())->GetRect()};
}

}  // namespace

// ---- reading and writing

bool GetAnchors(const SceneObject& object, AnchorProperties& anchors) {
  // `anchors` is overwritten even where there is no area, so a caller can't keep earlier values in
  // it.
  const Area* area = object.Get<Area>();
  const auto read = [area](Side side) { return area ? area->GetAnchor(side) : Anchor(); };
  const Anchor left = read(Side::Left), right = read(Side::Right), bottom = read(Side::Bottom),
               top = read(Side::Top);
  anchors = {{left.Relative, bottom.Relative},
             {right.Relative, top.Relative},
             {static_cast<float>(left.Offset), static_cast<float>(bottom.Offset)},
             {static_cast<float>(right.Offset), static_cast<float>(top.Offset)}};
  return area != nullptr;
}

AnchorProperties SetAnchors(SceneObject& object, const AnchorProperties& anchors) {
  Write(GetFirstArea(object), anchors);
  return anchors;
}

// Each branch stops at the first object that has an area, and what lies below that one keeps its
// anchors. The results of the children are dropped. They get `object` as their parent, from which
// the search for a target climbs on upwards.
AnchorProperties SetAnchors(SceneObject& object, SceneObject* parent, AnchorMode mode, bool isRecursive) {
  if (Area* area = object.Get<Area>()) return AnchorInPlace(*area, parent, mode);
  if (isRecursive) {
    for (SceneObject* child : object.GetChildren()) SetAnchors(*child, &object, mode, true);
  }
  return {};
}

void SetAnchors(SceneObject& object, SceneObject* parent, Vector2 anchorMin, Vector2 anchorMax,
                bool isRecursive) {
  if (Area* area = object.Get<Area>()) AnchorInPlace(*area, parent, anchorMin, anchorMax);
  if (!isRecursive) return;
  for (SceneObject* child : object.GetChildren()) SetAnchors(*child, &object, anchorMin, anchorMax, true);
}

void SetToAnchoredPosition(SceneObject& object, Vector2 point) {
  Area& area = GetFirstArea(object);
  AnchorProperties anchors;
  GetAnchors(*area.GetObject(), anchors);
  const Vector2 shift = point - (anchors.AnchorMin + anchors.AnchorMax) / 2;
  anchors.AnchorMin += shift;
  anchors.AnchorMax += shift;
  Write(area, anchors);
}

void RemoveAnchors(SceneObject& object, bool isRecursive) {
  for (Area* area : GetAreas(object, isRecursive)) {
    // The tag protects an area in a recursive call only. A direct call clears the anchors of a
    // tagged object too.
    if (!isRecursive || area->GetObject()->GetTag() != kAnchoredTag) area->ClearAnchors();
  }
}

void Update(SceneObject& object, bool isRecursive) {
  for (Area* area : GetAreas(object, isRecursive)) area->UpdateAnchors();
  // The panel is refreshed after all areas have their places, so that it takes them in together.
  if (Panel* panel = object.FindAbove<Panel>()) panel->Refresh();
}

void UpdateAndRemoveAnchors(SceneObject& object, bool isRecursive) {
  // The order matters: once the anchors are cleared, there is nothing left to place the areas by.
  Update(object, isRecursive);
  RemoveAnchors(object, isRecursive);
}

// ---- questions

SceneObject* GetAnchorParent(const SceneObject& object) {
  const Area* area = object.Get<Area>();
  return area ? area->GetAnchor(Side::Left).Target.Get() : nullptr;
}

bool IsFullyAnchored(const SceneObject& object) {
  const Area* area = object.Get<Area>();
  return area && area->IsFullyAnchored();
}

bool CanBeAnchorParent(const SceneObject& object) {
  return object.Get<Area>() != nullptr;
}

bool CanBeAnchored(const SceneObject& object) {
  const Area* area = object.Get<Area>();
  // The cast of a null area gives null, so the area needs no check before this line.
  const auto* panel = dynamic_cast<const Panel*>(area);
  return area && (!panel || panel->GetClipping() != Clipping::None);
}

// ---- the screen

Vector3 GetNormalizedPosition(const Vector3& position, const SceneObject* root) {
  const SceneObject& top = *GetRoot().GetObject();
  const Area* screen = root ? top.FindAbove<Area>() : top.Get<Area>();
  return GetShares(Require(screen)->GetBoundsIn(Matrix()), position.Flat());
}

void GetNormalizedPositionSize(const SceneObject& object, Vector2& normPos, Vector2& normSize) {
  const Rect own = GetFirstArea(object).GetBoundsIn(Matrix());
  const Vector2 min = GetNormalizedPosition(GetMin(own)).Flat(),
                max = GetNormalizedPosition(GetMax(own)).Flat();
  // Corners at 0.2 and 0.6 give the centre 0.4 and the size 0.2, which is half of the full extent.
  normPos = (min + max) / 2;
  normSize = (max - min) / 2;
}

// Screen pixels count directly under flexible scaling, and otherwise give just the aspect. With
// 1920 by 1080 pixels and a manual height of 720, a root that fits the height gives 1280 by 720,
// and one that fits the width 720 by 405. Fitting the width is asked first, so it wins where both
// are set. With neither, the manual size is taken as it is.
Vector2 GetCanvasSize() {
  const UIRoot& root = GetRoot();
  const UICamera* camera = root.GetObject()->FindBelow<UICamera>();
  const Vector2 pixels =
      camera ? GetMax(camera->GetCamera()->GetPixels()) - GetMin(camera->GetCamera()->GetPixels())
             : Screen::GetSize();
  if (root.GetScaling() == Scaling::Flexible) return pixels;
  const auto height = static_cast<float>(root.GetManualHeight());
  const float aspect = pixels.X / pixels.Y;
  if (root.FitsWidth()) return {height, height / aspect};
  return {root.FitsHeight() ? aspect * height : static_cast<float>(root.GetManualWidth()), height};
}

Vector2 GetCanvasScale() {
  const Vector2 size = GetCanvasSize();
  return {size.X / static_cast<float>(GetRoot().GetManualWidth()),
          size.Y / static_cast<float>(GetRoot().GetManualHeight())};
}

// Both axes are scaled by half the height, so proportions stay. At a canvas height of 720, a
// distance of 1 becomes 360, and `ToClipSpace` turns that back into 1.
Vector2 ToPixels(Vector2 clipSpace) {
  return clipSpace * (GetCanvasSize().Y / 2);
}

Vector2 ToClipSpace(Vector2 pixels) {
  return pixels / (GetCanvasSize().Y / 2);
}

// ---- new objects

SceneObject& ConvertTransformToRectTransform(SceneObject& object) {
  object.GetOrAdd<Widget>();
  return object;
}

SceneObject* CreatePivotTransform(std::string name, SceneObject* parent) {
  SceneObject* pivot = Create(std::move(name), parent);
  if (parent) pivot->SetLayer(parent->GetLayer());
  pivot->Add<Widget>()->SetSize(1, 1);
  return pivot;
}

// ---- on canvases

bool GetAnchorsNative(const SceneObject& object, AnchorProperties& anchors) {
  const CanvasRect& rect = GetCanvasRect(object);
  anchors = {rect.GetAnchorMin(), rect.GetAnchorMax(), rect.GetOffsetMin(), rect.GetOffsetMax()};
  return true;
}

// Gives what the rectangle reports after the change, which needn't equal what was passed in.
AnchorProperties SetAnchorsNative(SceneObject& object, const AnchorProperties& anchors) {
  GetCanvasRect(object).SetAnchors(anchors.AnchorMin, anchors.AnchorMax, anchors.OffsetMin,
                                   anchors.OffsetMax);
  AnchorProperties taken;
  GetAnchorsNative(object, taken);
  return taken;
}

AnchorProperties SetAnchorsNative(SceneObject& object, Vector2 anchorMin, Vector2 anchorMax) {
  return SetAnchorsNative(object, PlaceNative(object).Keep(anchorMin, anchorMax));
}

// `Custom` ends at the centre here, as `Disabled` does, unlike for widgets.
AnchorProperties SetAnchorsNative(SceneObject& object, AnchorMode mode) {
  const Placement placement = PlaceNative(object);
  if (mode != AnchorMode::ClosestSide)
    return SetAnchorsNative(
        object, placement.Keep(mode == AnchorMode::CurrentPosition ? mode : AnchorMode::Disabled));

  // The middle third of the outer rectangle counts as its centre.
  const auto choose = [](float share) {
    // A share from 0.335 to 0.665 is the centre. In an outer rectangle from -100 to 100, a local
    // position of 60 has the share 0.8, so it goes to the far side.
    return std::abs(2 * share - 1) <= 0.33f ? 0.5f : share > 0.5f ? 1 : 0;
  };
  // The object's local position decides here, not the middle of its rectangle as for widgets.
  const Vector2 shares = GetShares(placement.Target, object.GetTransform().GetLocalPosition().Flat());
  const Vector2 side{choose(shares.X), choose(shares.Y)};
  return SetAnchorsNative(object, side, side);
}

// The offsets stay while the anchors change, so the rectangle can grow: in an outer width of 200,
// offsets -50 and 50 around the centre span 100, and afterwards 300.
void SetStretchedAnchorsNative(SceneObject& object) {
  CanvasRect& rect = GetCanvasRect(object);
  rect.SetAnchors({0, 0}, {1, 1}, rect.GetOffsetMin(), rect.GetOffsetMax());
}

Vector2 GetCanvasScaleNative() {
  const float scale = Require(Find<Canvas>())->GetTransform().GetLocalScale().X;
  return {scale, scale};
}

bool CanBeAnchoredNative(const SceneObject& object) {
  return object.Get<CanvasRect>() != nullptr;
}

}  // namespace Quarrow::GUIAnimation::AnchorUtility
