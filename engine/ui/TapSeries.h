#pragma once

#include <limits>

#include "engine/core/Ref.h"
#include "engine/core/math/Vector.h"

namespace Engine {

class SceneObject;
class World;

/// What comes of a tap. A second click follows another one in haste, and may end a double click.
enum class TapKind { Unmeant, Click, SecondClick, DoubleClick };

/// A click, and the taps that follow it in haste: at its place, each within half a second after the one
/// before. Nobody sees so soon what a tap has changed, so all of them are meant for what the first has hit:
/// - As long as that is there, each of them clicks it. A button that would undo or repeat the first click
///   asks `Pointer::IsSecondClick`.
/// - Whatever has come up in its place gets none of them.
///
/// Whoever pauses or moves a list has seen what is there, and the next tap is meant for that. So is one of
/// those who drum on it for more than a second and a half, or they would believe that the game hangs.
class TapSeries final : public Watched {
 public:
  static TapSeries& Get();
  explicit TapSeries(World& world);

  /// The next tap is meant, however soon it comes: whoever works through a list, or leaves one page after
  /// another, knows what the click brings up.
  void End();
  /// What was clicked last closes only now, so nobody has seen yet what lies below.
  void Restart();

  /// Whether a tap there is meant for what has gone. Null is the scene behind the interface.
  bool IsUnmeant(const SceneObject* tapped, Vector2 place) const;
  /// A tap on that scene. Returns whether it is the first one there.
  bool TakeOnScene(Vector2 place);

  // ---- for the pointer ----

  /// A finger leaves, after it has moved a list or an item so far.
  void Lift(Vector2 place, Vector2 moved);
  /// That was a tap on an object.
  TapKind Take(SceneObject& tapped, Vector2 place);

 private:
  static constexpr double kNever = std::numeric_limits<double>::infinity();

  void BeginFrame();
  void Begin(SceneObject* clicked, Vector2 place);
  bool IsHasty() const;
  /// Whether a tap there would be one of the series.
  bool Has(Vector2 place) const;

  World& _world;
  /// Null for the scene.
  Ref<SceneObject> _clicked;
  Vector2 _place;
  double _sinceClick = kNever;
  double _sinceTap = kNever;
  int _framesUnseen = 0;
  bool _wasDouble = false;
};

}  // namespace Engine
