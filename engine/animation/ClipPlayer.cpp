#include "engine/animation/ClipPlayer.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<ClipPlayer>("ClipPlayer"); });

}  // namespace

int ClipPlayer::Find(std::string_view name) const {
  for (std::size_t i = 0; i < _clips.size(); i++) {
    if (_clips[i].Plays && (name.empty() || _clips[i].Name == name)) return static_cast<int>(i);
  }
  return -1;
}

std::shared_ptr<Clip> ClipPlayer::GetClip(std::string_view name) const {
  const int found = Find(name);
  return found < 0 ? nullptr : At(_clips, found).Plays;
}

float ClipPlayer::GetLength(std::string_view name) const {
  const std::shared_ptr<Clip> clip = GetClip(name);
  return clip ? clip->GetLength() : 0;
}

void ClipPlayer::AddClip(std::string name, std::shared_ptr<Clip> clip) {
  _clips.push_back({std::move(name), std::move(clip)});
}

bool ClipPlayer::Play(std::string_view name) {
  const int found = Find(name);
  if (found < 0) return false;
  _playing = found;
  At(_clips, found).Time = 0;
  return true;
}

void ClipPlayer::Stop() {
  _playing = -1;
}

void ClipPlayer::Rewind() {
  if (_playing >= 0) At(_clips, _playing).Time = 0;
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
  return _playing >= 0 && (name.empty() || At(_clips, _playing).Name == name);
}

void ClipPlayer::SetSpeed(float speed, std::string_view name) {
  const int found = Find(name);
  if (found >= 0) At(_clips, found).Speed = speed;
}

float ClipPlayer::GetShare(std::string_view name) const {
  const int found = Find(name);
  return found < 0 ? 0 : At(_clips, found).Time / At(_clips, found).Plays->GetLength();
}

void ClipPlayer::SetShare(float share, std::string_view name) {
  const int found = Find(name);
  if (found >= 0) At(_clips, found).Time = share * At(_clips, found).Plays->GetLength();
}

void ClipPlayer::Show(std::string_view name) {
  const int found = Find(name);
  if (found < 0) return;
  const Rig::Playing shown{At(_clips, found).Plays, At(_clips, found).Time};
  _rig.Show(*GetObject(), {&shown, 1});
}

void ClipPlayer::OnEnable() {
  Animated::OnEnable();
  if (!_playsAtOnce) return;
  // One from a pool may have been put away in the middle of its clip.
  if (_playing < 0) Play();
  Rewind();
}

void ClipPlayer::Advance(float seconds) {
  if (_playing < 0) return;
  Entry& entry = At(_clips, _playing);
  const float before = entry.Time;
  entry.Time += seconds * entry.Speed;
  const std::string name = entry.Name;
  Pass(*entry.Plays, before, entry.Time);
  if (!entry.Plays->Loops() && (entry.Speed < 0 ? entry.Time <= 0 : entry.Time >= entry.Plays->GetLength()))
    Stop();
  Show(name);
}

}  // namespace Engine
