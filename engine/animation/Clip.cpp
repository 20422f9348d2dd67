#include "engine/animation/Clip.h"

namespace Engine {
namespace {

const Registration registration([] { Register<Clip>("Clip"); });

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
  for (const Track& track : _tracks) {
    if (track.Keys.empty()) throw FormatError("A track has at least one key");
  }
}

}  // namespace Engine
