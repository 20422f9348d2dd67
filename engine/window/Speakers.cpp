#include "engine/window/Speakers.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/audio/Audio.h"
#include "engine/core/Console.h"
#include "engine/resources/Assets.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

constexpr int kRate = 44100, kBufferFrames = 1024, kChannels = 24;
constexpr int kMusicFadeMilliseconds = 300;
/// Between two searches for a lost device.
constexpr int kSearchMilliseconds = 1000;
/// The mixer adds its channels up, and clips what is too much: this leaves room for a crowd.
constexpr float kLoudest = 0.65f * MIX_MAX_VOLUME;

/// Left and right.
using Frame = std::array<std::int16_t, 2>;

int GetVolume(const Sound& sound, bool isMuted) {
  return isMuted ? 0 : static_cast<int>(std::clamp(sound.GetVolume(), 0.f, 1.f) * kLoudest);
}

std::string ReadSound(const std::string& file) {
  const std::shared_ptr<TextResource> content = Assets::Get().LoadText(file);
  return content ? content->Text : std::string();
}

SDL_RWops* OpenStream(const std::string& content) {
  return SDL_RWFromConstMem(content.data(), static_cast<int>(content.size()));
}

void ReportUnreadable(const std::string& file) {
  Console::Write(LogKind::Error, "The sound file " + file + " can't be played: " + Mix_GetError());
}

/// The mixer knows no pitch, so the frames are played faster or slower.
std::vector<Frame> Resample(std::span<const Frame> frames, double pitch) {
  std::vector<Frame> result;
  for (double place = 0; place + 1 < static_cast<double>(frames.size()); place += pitch) {
    const auto before = static_cast<std::size_t>(place);
    const auto mix = [&](std::size_t side) {
      return static_cast<std::int16_t>(
          std::lerp(frames[before][side], frames[before + 1][side], place - std::floor(place)));
    };
    result.push_back({mix(0), mix(1)});
  }
  return result;
}

}  // namespace

struct Speakers::Recording {
  std::vector<Frame> Frames;
  Mix_Chunk Chunk{};
};

/// Music is decoded while it plays, from the content of its file.
struct Speakers::Tune {
  explicit Tune(const std::shared_ptr<Sound>& sound)
      : Played(sound),
        Content(ReadSound(sound->GetClip().File)),
        Music(Mix_LoadMUS_RW(OpenStream(Content), 1), Mix_FreeMusic) {}
  /// Freeing one that fades would block until it is silent.
  ~Tune() { Mix_HaltMusic(); }

  std::shared_ptr<Sound> Played;
  std::string Content;
  std::unique_ptr<Mix_Music, void (*)(Mix_Music*)> Music;
};

Speakers::Speakers() {
  Open();
}

Speakers::~Speakers() {
  Close();
}

void Speakers::Open() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
  // Trying to open a device where there is none makes the sound library fill the terminal with complaints.
  _isOpen = SDL_GetNumAudioDevices(0) != 0 &&
            Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, kBufferFrames, nullptr, 0) == 0;
  if (!_isOpen) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return;
  }
  _channels.resize(static_cast<std::size_t>(Mix_AllocateChannels(kChannels)));
}

void Speakers::Close() {
  if (!std::exchange(_isOpen, false)) return;
  Mix_HaltChannel(-1);
  _channels.clear();
  _tune.reset();
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Speakers::Lose() {
  // While the sound server restarts, another driver would take the sound card from it.
  if (_isOpen) SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
  Close();
  _nextSearch = SDL_GetTicks64() + kSearchMilliseconds;
}

void Speakers::Follow(bool isPaused) {
  if (_nextSearch && SDL_GetTicks64() >= *_nextSearch) {
    _nextSearch.reset();
    Open();
    if (!_isOpen) Lose();
  }
  if (!_isOpen) return;
  if (std::exchange(_isPaused, isPaused) != isPaused) {
    (isPaused ? Mix_Pause : Mix_Resume)(-1);
    (isPaused ? Mix_PauseMusic : Mix_ResumeMusic)();
  }
  if (isPaused) return;
  for (std::size_t i = 0; i < _channels.size(); i++) {
    if (!_channels[i] || !_channels[i]->IsDone()) continue;
    // The mixer began later than the player, after a long frame much later, and has the end still to play.
    if (_channels[i]->HasPlayedOut() && Mix_Playing(static_cast<int>(i))) continue;
    Mix_HaltChannel(static_cast<int>(i));
    _channels[i] = nullptr;
  }
  const AudioPlayer* player = AudioPlayer::Get();
  if (!player) return FollowMusic(nullptr, false);
  const bool isTimeStopped = World::Get().GetTime().GetScale() == 0;
  std::shared_ptr<Sound> music;
  for (const std::shared_ptr<Sound>& sound : player->GetSounds()) {
    if (sound->IsDone() || sound->IsScheduled()) continue;
    if (sound->IsMusic()) {
      music = sound;
    } else {
      // What lasts as long as something happens is silent while the game's time stands still.
      FollowEffect(sound, player->AreSoundsMuted() || (sound->Loops() && isTimeStopped));
    }
  }
  FollowMusic(music, player->IsMusicMuted());
}

void Speakers::FollowEffect(const std::shared_ptr<Sound>& sound, bool isMuted) {
  auto place = std::ranges::find(_channels, sound);
  const bool isNew = place == _channels.end();
  if (isNew) place = std::ranges::find(_channels, nullptr);
  if (place == _channels.end()) return;
  const auto channel = static_cast<int>(place - _channels.begin());
  Mix_Volume(channel, GetVolume(*sound, isMuted));
  if (!isNew) return;
  *place = sound;
  if (Mix_Chunk* chunk = Load(sound->GetClip().File, sound->GetPitch()))
    Mix_PlayChannel(channel, chunk, sound->Loops() ? -1 : 0);
}

void Speakers::FollowMusic(const std::shared_ptr<Sound>& sound, bool isMuted) {
  if (_tune && sound) Mix_VolumeMusic(GetVolume(*_tune->Played, isMuted));
  if (_tune && _tune->Played == sound) return;
  // The mixer is a little behind the player, and after a pause a lot: the next tune of a list waits for it.
  const bool isNext =
      _tune && sound && _tune->Played->HasPlayedOut() && _tune->Played->GetName() == sound->GetName();
  if (_tune && Mix_PlayingMusic()) {
    // Any other one waits until this one has faded away.
    if (!isNext) Mix_FadeOutMusic(kMusicFadeMilliseconds);
    return;
  }
  if (!sound) return _tune.reset();
  _tune = std::make_unique<Tune>(sound);
  Mix_VolumeMusic(GetVolume(*sound, isMuted));
  if (!_tune->Music || Mix_FadeInMusic(_tune->Music.get(), sound->Loops() ? -1 : sound->GetTimes(),
                                       isNext ? 0 : kMusicFadeMilliseconds) != 0)
    ReportUnreadable(sound->GetClip().File);
}

Mix_Chunk* Speakers::Load(const std::string& file, float pitch) {
  std::unique_ptr<Recording>& recording = _recordings[{file, pitch}];
  if (!recording) {
    recording = std::make_unique<Recording>();
    const std::unique_ptr<Mix_Chunk, void (*)(Mix_Chunk*)> read(
        Mix_LoadWAV_RW(OpenStream(ReadSound(file)), 1), Mix_FreeChunk);
    if (!read) ReportUnreadable(file);
    if (read)
      recording->Frames = Resample({reinterpret_cast<const Frame*>(read->abuf), read->alen / sizeof(Frame)},
                                   std::max(pitch, 0.1f));
    recording->Chunk = {.abuf = reinterpret_cast<Uint8*>(recording->Frames.data()),
                        .alen = static_cast<Uint32>(std::span(recording->Frames).size_bytes()),
                        .volume = MIX_MAX_VOLUME};
  }
  return recording->Frames.empty() ? nullptr : &recording->Chunk;
}

}  // namespace Engine
