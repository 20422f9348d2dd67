#pragma once

#include <array>

#include "engine/scene/SceneObject.h"

namespace Engine {

enum class Side : int { Left, Right, Bottom, Top };
BOOST_DESCRIBE_ENUM(Side, Left, Right, Bottom, Top)

/// One of the nine points of a rectangle. That of a widget stands where its object does.
enum class Pivot : int { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
BOOST_DESCRIBE_ENUM(Pivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

/// In shares of the size, from the bottom left.
Vector2 GetShares(Pivot pivot);

/// How far within another area the sides of one lie. Files give one number for all four, or some of them:
/// `{"left": 20, "right": 20}`.
struct Margins {
  std::optional<int> Left, Right, Bottom, Top;
};
BOOST_DESCRIBE_STRUCT(Margins, (), (Left, Right, Bottom, Top))
void ReadValue(Margins& margins, const Data& data, FieldReader& reader);

/// Ties one side of an area to another object.
struct Anchor {
  Ref<SceneObject> Target;
  /// From 0, the target's left or bottom side, to 1, its right or top one.
  float Relative = 0;
  int Offset = 0;
};
BOOST_DESCRIBE_STRUCT(Anchor, (), (Target, Relative, Offset))

/// The bottom left, top left, top right and bottom right corner.
using Corners = std::array<Vector3, 4>;

/// A rectangle of the user interface: what panels and widgets have in common.
///
/// Sizes are whole units of its object. Sides with an anchor follow their target: they are placed anew when
/// the target moves against this area's parent, so that anything else, a tween say, may move the area
/// meanwhile. Sides without one stay where they are. Classes that override a hook of an area call it too.
///
/// Templates tie an area to the next one above it in two short ways: "anchor" names the point of that area
/// from which the object's position counts, and "fill" anchors sides to the same sides of it.
class Area : public Component {
 public:
  /// Everything below is seen through it too.
  virtual float GetAlpha() const = 0;
  virtual void SetAlpha(float alpha) = 0;
  /// With all areas above.
  float GetShownAlpha() const;
  /// What is fainter is neither seen nor touched.
  static constexpr float kFaintest = 0.001f;

  /// In the coordinates of its object.
  virtual Rect GetRect() const = 0;
  Corners GetWorldCorners() const;
  /// What surrounds it in other coordinates, to which the matrix leads from those of the world.
  Rect GetBoundsIn(const Matrix& toLocal) const;
  /// The same for the coordinates of another object. What lies above both plays no part, so that a popup can
  /// be laid out while its scale is 0.
  Rect GetBoundsIn(const Transform& other) const;

  const Anchor& GetAnchor(Side side) const { return _anchors[static_cast<std::size_t>(side)]; }
  /// The offset is taken to the nearest whole unit.
  void SetAnchor(Side side, SceneObject* target, float relative, float offset = 0);
  /// All four sides, each at the same side of the target; none for null.
  void FillTarget(SceneObject* target);
  /// The area keeps its present place.
  void ClearAnchors();
  bool IsAnchored() const;
  bool IsFullyAnchored() const;
  /// Places the area by its anchors now; the frame does so as well.
  void UpdateAnchors();

  void OnBuilt(const GivenFields& given) override;
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  /// Takes up a rectangle given in the coordinates of the parent.
  virtual void Fill(float left, float bottom, float right, float top) = 0;
  /// The rectangle as it is before any scrolling.
  virtual Rect GetHomeRect() const { return GetRect(); }
  /// This area and all below it look different.
  void MarkAllChanged();
  /// Others may be anchored to it.
  void MarkResized();

 private:
  friend class Interface;
  using Edges = std::array<float, 4>;

  Area* FindOuter() const;
  void Settle();
  void FollowPoint();
  std::uint32_t GetAnchorVersion() const;
  Edges GetEdges() const;
  Edges GetAnchoredEdges() const;
  void FollowAnchors(bool isForced);

  std::array<Anchor, 4> _anchors;
  std::optional<Pivot> _anchor;
  Vector2 _anchorPoint;  // where that point was when the object last followed it
  Margins _fill;         // becomes anchors as soon as there is an area above
  Edges _lastAnchored{};
  bool _isFollowing = false;  // the interface looks after its anchors

  BOOST_DESCRIBE_CLASS(Area, (), (SetAlpha), (), (_anchors, _anchor, _anchorPoint, _fill))
};

/// How much is seen through the panel and the widget on an object.
float GetAlphaOf(const SceneObject& object);

/// What surrounds the widgets of an object and of the active ones below it, in the coordinates of another
/// object. Empty, at the object's place, where there are none. What lies above may be inactive, or of scale
/// 0.
Rect GetBounds(const SceneObject& object, const Transform& relativeTo);

}  // namespace Engine
