#pragma once

#include <string>

#include "engine/scene/SceneObject.h"

namespace Quarrow::GUIAnimation {

/// How anchors are chosen for something that is to stay where it is.
enum class AnchorMode : int {
  /// At the parent's centre.
  Disabled = 0,
  /// At its own corners.
  CurrentPosition = 1,
  /// At the side or the middle that its centre is close to.
  ClosestSide = 2,
  /// The same for each corner by itself.
  Custom = 3
};
BOOST_DESCRIBE_ENUM(AnchorMode, Disabled, CurrentPosition, ClosestSide, Custom)

/// The anchors of four sides. Min is left and bottom, Max is right and top. An anchor is a share of the
/// target's rectangle, and an offset counts from there in units of the interface.
struct AnchorProperties {
  Engine::Vector2 AnchorMin{0.5f, 0.5f};
  Engine::Vector2 AnchorMax{0.5f, 0.5f};
  Engine::Vector2 OffsetMin;
  Engine::Vector2 OffsetMax;

  friend bool operator==(const AnchorProperties&, const AnchorProperties&) = default;
};
BOOST_DESCRIBE_STRUCT(AnchorProperties, (), (AnchorMin, AnchorMax, OffsetMin, OffsetMax))

/// The anchors of widgets and panels, which are both called areas here. A `parent` stands for the nearest
/// area on it or above; null stands for the first area of the interface's root.
namespace AnchorUtility {

using Engine::SceneObject;
using Engine::Vector2;

/// All zeros, and false, for an object without an area.
bool GetAnchors(const SceneObject& object, AnchorProperties& anchors);
/// For the first area on the object or below it. Its targets stay.
AnchorProperties SetAnchors(SceneObject& object, const AnchorProperties& anchors);
/// Anchors the area without moving it. An object without one passes the call on to its children, if
/// `isRecursive`, and gives centre anchors.
AnchorProperties SetAnchors(SceneObject& object, SceneObject* parent, AnchorMode mode, bool isRecursive);
/// The same with given anchors. Here `isRecursive` always goes on to the children.
void SetAnchors(SceneObject& object, SceneObject* parent, Vector2 anchorMin, Vector2 anchorMax,
                bool isRecursive);
/// Shifts the anchors so that their middle is this point.
void SetToAnchoredPosition(SceneObject& object, Vector2 point);

/// With `isRecursive`, objects that are tagged "Anchored" keep theirs.
void RemoveAnchors(SceneObject& object, bool isRecursive);
/// Places the areas by their anchors now.
void Update(SceneObject& object, bool isRecursive);
void UpdateAndRemoveAnchors(SceneObject& object, bool isRecursive);

/// The target of the left side, or null.
SceneObject* GetAnchorParent(const SceneObject& object);
bool IsFullyAnchored(const SceneObject& object);
bool CanBeAnchorParent(const SceneObject& object);
/// A panel can only while it clips.
bool CanBeAnchored(const SceneObject& object);

/// A point of the world in shares of the area on the interface's root; with a `root`, of the nearest one on
/// it or above.
Engine::Vector3 GetNormalizedPosition(const Engine::Vector3& position, const SceneObject* root = nullptr);
/// The centre and half the size of the object's first area, in the same shares.
void GetNormalizedPositionSize(const SceneObject& object, Vector2& normPos, Vector2& normSize);

/// The size for which timelines are written. Under a root that fits the width, it is as wide as the root's
/// manual height.
Vector2 GetCanvasSize();
Vector2 GetCanvasScale();
// Between that size and the world, in which the interface is 2 high.
Vector2 ToPixels(Vector2 clipSpace);
Vector2 ToClipSpace(Vector2 pixels);

/// Gives it a widget, unless it has one.
SceneObject& ConvertTransformToRectTransform(SceneObject& object);
/// A new object with a widget of 1 by 1, so that it can be anchored.
SceneObject* CreatePivotTransform(std::string name, SceneObject* parent = nullptr);
inline SceneObject* CreateParentTransform(std::string name, SceneObject* parent = nullptr) {
  return CreatePivotTransform(std::move(name), parent);
}
/// Widgets need nothing for it.
inline void SetStretchedAnchors(SceneObject&) {}

// The same for rectangles on canvases, which are anchored to the rectangle of their parent.
bool GetAnchorsNative(const SceneObject& object, AnchorProperties& anchors);
AnchorProperties SetAnchorsNative(SceneObject& object, const AnchorProperties& anchors);
AnchorProperties SetAnchorsNative(SceneObject& object, Vector2 anchorMin, Vector2 anchorMax);
AnchorProperties SetAnchorsNative(SceneObject& object, AnchorMode mode);
void SetStretchedAnchorsNative(SceneObject& object);
Vector2 GetCanvasScaleNative();
bool CanBeAnchoredNative(const SceneObject& object);
inline bool CanBeAnchorParentNative(const SceneObject& object) {
  return CanBeAnchoredNative(object);
}

}  // namespace AnchorUtility
}  // namespace Quarrow::GUIAnimation
