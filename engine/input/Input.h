#pragma once

#include <array>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Watched.h"
#include "engine/core/math/Vector.h"

namespace Engine {

class World;

enum class TouchPhase : int { Began = 0, Moved = 1, Stationary = 2, Ended = 3, Cancelled = 4 };

/// What one finger does in this frame.
struct Touch {
  /// The same from beginning to end.
  int Id = 0;
  TouchPhase Phase = TouchPhase::Began;
  /// In pixels from the bottom left of the screen.
  Vector2 Position;
  Vector2 Delta;
  /// Seconds since the finger was last reported.
  float DeltaTime = 0;
  /// 2 for the second of two quick taps at one place, and so on.
  int TapCount = 1;

  bool IsMouse() const;
  /// Neither ended nor cancelled.
  bool IsDown() const { return Phase <= TouchPhase::Stationary; }
};

/// The mouse is a finger while its left button is down; this is its id.
inline constexpr int kMouseTouch = -1;

inline bool Touch::IsMouse() const {
  return Id == kMouseTouch;
}

// clang-format off
enum class Key : int {
  /// The back key of a phone, escape elsewhere.
  Back,
  Enter, Backspace, Delete, Left, Right, Home, End, LeftAlt,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  MouseLeft, MouseRight, MouseMiddle
};
// clang-format on

/// What fingers, mouse and keys do in this frame. Anyone may ask, as often as they like; what touches mean
/// for buttons and lists is the affair of the user interface.
class Input final : public Watched {
 public:
  /// That of the present world.
  static Input& Get();
  explicit Input(World& world);

  /// In the order in which the fingers came down.
  const std::vector<Touch>& GetTouches() const { return _touches; }
  /// The last one, if it has just come down, wherever others rest; or null.
  const Touch* GetLanded() const {
    return !_touches.empty() && _touches.back().Phase == TouchPhase::Began ? &_touches.back() : nullptr;
  }
  /// One that has just been lifted, wherever others rest; or null.
  const Touch* GetLifted() const;
  /// Since a finger was last lifted, anywhere.
  double GetSecondsSinceTap() const;
  /// Where the mouse is, or the finger that moved last.
  Vector2 GetPointer() const { return _pointer; }

  bool IsDown(Key key) const { return _keys[Place(key)].IsDown; }
  bool WentDown(Key key) const { return _keys[Place(key)].WentDown; }
  bool WentUp(Key key) const { return _keys[Place(key)].WentUp; }
  /// How often it went down in this frame, the repeats of a held key included.
  int CountStrokes(Key key) const { return _keys[Place(key)].Strokes; }
  /// "Mouse X", "Mouse Y" and "Mouse ScrollWheel": how far each moved in this frame. Others stand still.
  float GetAxis(std::string_view name) const;
  /// What a keyboard wrote in this frame.
  const std::string& GetTyped() const { return _typed; }

  /// When a frame's input has been read, before the game looks at it.
  static Event<Input&>& OnRead();
  /// Hides the keys and the text of this frame from the game, and the fingers that came down in it until they
  /// leave: they were meant for something that lies over it.
  void Swallow();

  // ---- what a window, a test or a script reports for the next frame ----

  /// For one frame a finger is seen where it comes down. Where it goes meanwhile, and that it leaves, is seen
  /// in the next one.
  void ReportTouch(int id, TouchPhase phase, Vector2 position);
  void ReportMouse(Vector2 position);
  void ReportWheel(float turn) { _next.Wheel += turn; }
  /// A key that is down already repeats.
  void ReportKey(Key key, bool isDown);
  void ReportTyped(std::string_view text) { _next.Typed += text; }

 private:
  struct KeyState {
    bool IsDown = false, WentDown = false, WentUp = false;
    int Strokes = 0;
  };
  struct TouchReport {
    int Id;
    TouchPhase Phase;
    Vector2 Position;
  };
  struct Reports {
    std::vector<TouchReport> Touches;
    std::vector<std::pair<Key, bool>> Keys;
    Vector2 MouseMove;
    float Wheel = 0;
    std::string Typed;
  };

  static std::size_t Place(Key key) { return static_cast<std::size_t>(key); }
  void BeginFrame();
  bool Apply(const TouchReport& report);
  int CountTaps(Vector2 position) const;

  World& _world;
  std::vector<Touch> _touches;
  std::array<KeyState, static_cast<std::size_t>(Key::MouseMiddle) + 1> _keys{};
  Vector2 _pointer;
  Vector2 _mouse;
  Vector2 _mouseMove;
  float _wheel = 0;
  std::string _typed;
  Touch _lastTap;
  double _lastTapTime = -std::numeric_limits<double>::infinity();
  Reports _next;
};

}  // namespace Engine
