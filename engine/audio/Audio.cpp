#include "engine/audio/Audio.h"

#include "engine/core/Console.h"
#include "engine/resources/Assets.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<SoundBank>("SoundBank");
  Register<AudioPlayer>("AudioPlayer");
  Register<AudioSource>("AudioSource");
});

template <class T>
const T* FindNamed(const std::vector<T>& all, std::string_view name) {
  const auto found = std::find_if(all.begin(), all.end(), [name](const T& one) { return one.Name == name; });
  return found == all.end() ? nullptr : &*found;
}

Ref<AudioPlayer>& Instance() {
  static Ref<AudioPlayer> instance;
  return instance;
}

}  // namespace

const SoundGroup* SoundBank::FindGroup(std::string_view name) const {
  return FindNamed(_groups, name);
}
const Playlist* SoundBank::FindPlaylist(std::string_view name) const {
  return FindNamed(_playlists, name);
}

AudioPlayer* AudioPlayer::Get() {
  return Instance().Get();
}
Event<>& AudioPlayer::OnCreated() {
  static Event<> event;
  return event;
}
Event<>& AudioPlayer::OnDestroyed() {
  static Event<> event;
  return event;
}

void AudioPlayer::OnWake() {
  if (!_bank) _bank = Assets::Get().Load<SoundBank>("audio/bank");
  Instance() = this;
  OnCreated()();
}

void AudioPlayer::OnDestroy() {
  for (const std::shared_ptr<Sound>& sound : _sounds) sound->Stop();
  if (Get() != this) return;
  Instance() = nullptr;
  OnDestroyed()();
}

std::shared_ptr<Sound> AudioPlayer::Start(std::string name, const SoundClip& clip, float volume) {
  const auto sound = std::make_shared<Sound>();
  sound->_name = std::move(name);
  sound->_clip = clip;
  sound->_volume = volume * clip.Volume;
  sound->_pitch = clip.Pitch;
  sound->_begin = World::Get().GetTime().GetUnscaledNow();
  _sounds.push_back(sound);
  return sound;
}

std::shared_ptr<Sound> AudioPlayer::Play(std::string_view name, const SoundOptions& options) {
  const SoundGroup* group = _bank ? _bank->FindGroup(name) : nullptr;
  if (!group && !name.empty())
    Console::Write(LogKind::Error, "There is no sound \"" + std::string(name) + '"');
  if (!group || group->Clips.empty()) return nullptr;
  const auto sounds =
      std::count_if(_sounds.begin(), _sounds.end(), [name](const std::shared_ptr<Sound>& sound) {
        return !sound->IsDone() && !sound->IsMusic() && sound->GetName() == name;
      });
  if (sounds >= group->Most) return nullptr;
  const SoundClip* clip = FindNamed(group->Clips, options.Clip);
  if (options.Clip.empty()) clip = &group->Clips[_turns[group->Name]++ % group->Clips.size()];
  if (!clip) return nullptr;
  const std::shared_ptr<Sound> sound = Start(group->Name, *clip, group->Volume * options.Volume);
  if (options.Pitch > 0) sound->_pitch = options.Pitch;
  sound->_elapsed = -std::max(options.Delay, 0.f);
  sound->_begin -= static_cast<double>(sound->_elapsed);
  sound->_loops = group->Loops;
  return sound;
}

void AudioPlayer::StopGroup(std::string_view group) {
  for (const std::shared_ptr<Sound>& sound : _sounds) {
    if (!sound->IsMusic() && sound->GetName() == group) sound->Stop();
  }
}

void AudioPlayer::StopSounds() {
  for (const std::shared_ptr<Sound>& sound : _sounds) {
    if (!sound->IsMusic()) sound->Stop();
  }
}

void AudioPlayer::PlayNextOf(const Playlist& list) {
  const auto getClip = [&]() -> const SoundClip& { return list.Clips[_musicTurn % list.Clips.size()]; };
  _music = Start(list.Name, getClip(), list.Volume);
  _music->_isMusic = true;
  // A tune that follows itself stays the same sound, so that whoever plays it leaves no gap.
  const int clips = static_cast<int>(list.Clips.size());
  for (_musicTurn++; _music->_times < clips && getClip().Name == _music->_clip.Name; _musicTurn++)
    _music->_times++;
  _music->_loops = _music->_times == clips;
}

bool AudioPlayer::StartPlaylist(std::string_view name) {
  const Playlist* list = _bank ? _bank->FindPlaylist(name) : nullptr;
  if (!list) Console::Write(LogKind::Error, "There is no playlist \"" + std::string(name) + '"');
  if (!list || list->Clips.empty()) return false;
  StopPlaylists();
  _musicTurn = 0;
  PlayNextOf(*list);
  return true;
}

void AudioPlayer::StopPlaylists() {
  if (_music) _music->Stop();
  _music = nullptr;
}

void AudioPlayer::OnFrame() {
  if (_sounds.empty()) return;
  // What began in this frame hasn't sounded yet, however long the last one took.
  const double now = World::Get().GetTime().GetUnscaledNow();
  for (const std::shared_ptr<Sound>& sound : _sounds) {
    sound->_elapsed = static_cast<float>(now - sound->_begin);
    if (sound->HasPlayedOut()) sound->Stop();
  }
  std::erase_if(_sounds, [](const std::shared_ptr<Sound>& sound) { return sound->IsDone(); });
  if (!_music || !_music->IsDone()) return;
  if (const Playlist* list = _bank->FindPlaylist(_music->GetName())) PlayNextOf(*list);
}

void AudioSource::OnStart() {
  if (_playsAtOnce) Play();
}

void AudioSource::Play() {
  Stop();
  if (AudioPlayer* player = AudioPlayer::Get()) _sound = player->Play(_group);
}

void AudioSource::Stop() {
  if (_sound) _sound->Stop();
  _sound = nullptr;
}

}  // namespace Engine
