#include "engine/animation/Clip.h"

#include "engine/render/models/ModelPart.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Clip>("Clip"); });

Track Reflect(Track track) {
  track.Path = GetOtherSide(track.Path);
  track.Delay += track.MirrorDelay;
  for (TrackKey& key : track.Keys) {
    if (track.Moves == TrackKind::Position) key.X = -key.X;
    if (track.Moves == TrackKind::Rotation) key.Y = -key.Y, key.Z = -key.Z;
  }
  return track;
}

}  // namespace

Vector3 Track::GetValue(float time) const {
  const auto next =
      std::find_if(Keys.begin(), Keys.end(), [time](const TrackKey& key) { return key.Time > time; });
  const auto get = [](const TrackKey& key) { return Vector3(key.X, key.Y, key.Z); };
  if (next == Keys.begin()) return get(*next);
  const TrackKey& from = *(next - 1);
  if (next == Keys.end()) return get(from);
  return Lerp(get(from), get(*next), Ease((time - from.Time) / (next->Time - from.Time)));
}

float Clip::GetPlace(float time) const {
  if (!_loops) return std::clamp(time, 0.f, _length);
  const float place = std::fmod(time, _length);
  return place < 0 ? place + _length : place;
}

void Clip::OnLoaded() {
  if (_length <= 0) throw FormatError("A clip lasts longer than 0 seconds");
  std::vector<Track> mirrored;
  for (Track& track : _tracks) {
    if (track.Keys.empty()) throw FormatError("A track has at least one key");
    for (TrackKey& key : track.Keys) {
      if (track.Moves == TrackKind::Scale && key.Y == 0 && key.Z == 0) key.Y = key.Z = key.X;
    }
    if (track.Mirror) mirrored.push_back(Reflect(track));
  }
  _tracks.insert(_tracks.end(), mirrored.begin(), mirrored.end());
}

}  // namespace Engine
