#pragma once

#include "engine/tween/Curve.h"

namespace Engine {

/// What a track of a clip changes: the local placement of an object, whether it is active, or whatever one of
/// its methods does with a number ("SetAlpha").
enum class TrackKind : int { Position, Rotation, Scale, Active, Method };
BOOST_DESCRIBE_ENUM(TrackKind, Position, Rotation, Scale, Active, Method)

/// One value over time, or three: angles are in degrees, flags are 0 or 1. A scale of one value goes for all
/// directions.
struct TrackKey {
  float Time = 0;
  float X = 0;
  float Y = 0;
  float Z = 0;
};
BOOST_DESCRIBE_STRUCT(TrackKey, (), (Time, X, Y, Z))

struct Track {
  /// From the animated object down. Its first name is found at any depth; nothing is the object itself.
  std::string Path;
  TrackKind Moves = TrackKind::Rotation;
  std::string Method;
  /// From each key to the next.
  Easing Ease = Engine::Ease::InOutSine;
  std::vector<TrackKey> Keys;
  /// Seconds by which it follows its keys, as a tail follows the body.
  float Delay = 0;
  /// Adds the mirror image, for the joint in whose name "Left" and "Right" have changed places.
  bool Mirror = false;
  /// Seconds by which the mirror image follows: half a stride for a leg.
  float MirrorDelay = 0;

  /// Level before the first key and behind the last one.
  Vector3 GetValue(float time) const;
};
BOOST_DESCRIBE_STRUCT(Track, (), (Path, Moves, Method, Ease, Keys, Delay, Mirror, MirrorDelay))

/// Calls a method that a component of the animated object lists.
struct ClipEvent {
  float Time = 0;
  std::string Method;
  std::string Text;
};
BOOST_DESCRIBE_STRUCT(ClipEvent, (), (Time, Method, Text))

/// A movement, written down. Its tracks move, turn and scale an object from where it rests, so that one clip
/// fits figures of any posture:
///
///     {"type": "Clip", "length": 0.8, "loops": true, "events": [[0.4, "DoDamage"]],
///      "tracks": [{"path": "Neck/Head", "moves": "Rotation", "keys": [[0, 0], [0.4, 30], [0.8, 0]]}]}
class Clip final : public Resource {
 public:
  Clip() = default;
  Clip(float length, bool loops, std::vector<Track> tracks, std::vector<ClipEvent> events = {})
      : _length(length), _loops(loops), _tracks(std::move(tracks)), _events(std::move(events)) {}

  float GetLength() const { return _length; }
  bool Loops() const { return _loops; }
  const std::vector<Track>& GetTracks() const { return _tracks; }
  const std::vector<ClipEvent>& GetEvents() const { return _events; }

  /// The time within the clip after so many seconds of playing.
  float GetPlace(float time) const;
  void OnLoaded() override;

 private:
  float _length = 1;
  bool _loops = false;
  std::vector<Track> _tracks;
  std::vector<ClipEvent> _events;

  BOOST_DESCRIBE_CLASS(Clip, (), (), (), (_length, _loops, _tracks, _events))
};

}  // namespace Engine
