#pragma once

#include "engine/resources/Resource.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// One recording.
struct SoundClip {
  std::string Name;
  /// The path of its file.
  std::string File;
  /// How long it sounds.
  float Seconds = 1;
  float Volume = 1;
  float Pitch = 1;
};
BOOST_DESCRIBE_STRUCT(SoundClip, (), (Name, File, Seconds, Volume, Pitch))

/// What is asked for by one name: each time another of its clips sounds.
struct SoundGroup {
  std::string Name;
  std::vector<SoundClip> Clips;
  float Volume = 1;
  bool Loops = false;
  /// How many may sound at once; a further one isn't played.
  int Most = 8;
};
BOOST_DESCRIBE_STRUCT(SoundGroup, (), (Name, Clips, Volume, Loops, Most))

/// Music: its clips one after the other, from the first again behind the last. One that follows itself has no
/// gap.
struct Playlist {
  std::string Name;
  std::vector<SoundClip> Clips;
  float Volume = 1;
};
BOOST_DESCRIBE_STRUCT(Playlist, (), (Name, Clips, Volume))

class SoundBank final : public Resource {
 public:
  SoundBank() = default;
  SoundBank(std::vector<SoundGroup> groups, std::vector<Playlist> playlists)
      : _groups(std::move(groups)), _playlists(std::move(playlists)) {}

  const SoundGroup* FindGroup(std::string_view name) const;
  const Playlist* FindPlaylist(std::string_view name) const;

 private:
  std::vector<SoundGroup> _groups;
  std::vector<Playlist> _playlists;
  BOOST_DESCRIBE_CLASS(SoundBank, (), (), (), (_groups, _playlists))
};

/// Something that sounds, or is about to.
class Sound final : public Awaited {
 public:
  /// The name of its group or playlist.
  const std::string& GetName() const { return _name; }
  const SoundClip& GetClip() const { return _clip; }
  float GetVolume() const { return _volume; }
  float GetPitch() const { return _pitch; }
  bool Loops() const { return _loops; }
  /// How often it sounds before it ends, unless it loops.
  int GetTimes() const { return _times; }
  bool IsMusic() const { return _isMusic; }
  /// Whether its delay isn't over yet.
  bool IsScheduled() const { return _elapsed < 0; }
  bool IsDone() const override { return _isDone; }
  /// Whether it came to its end, and wasn't stopped before.
  bool HasPlayedOut() const {
    return !_loops && _elapsed * _pitch >= _clip.Seconds * static_cast<float>(_times);
  }
  void Stop() { _isDone = true; }

 private:
  friend class AudioPlayer;
  std::string _name;
  SoundClip _clip;
  float _volume = 1;
  float _pitch = 1;
  /// In seconds, without the game's time scale.
  double _begin = 0;
  float _elapsed = 0;
  int _times = 1;
  bool _loops = false;
  bool _isMusic = false;
  bool _isDone = false;
};

/// How a group is played, where it isn't as usual.
struct SoundOptions {
  float Volume = 1;
  /// 0 leaves that of the clip.
  float Pitch = 0;
  float Delay = 0;
  /// The name of one of its clips; otherwise they take turns.
  std::string Clip = {};
};

/// Plays sounds and music by name, in real time. A program has one, on any object of its scenes. It keeps
/// what sounds now; whoever has loudspeakers makes it heard. Unless it is given a bank, it has the one that
/// the build makes.
class AudioPlayer final : public Component {
 public:
  /// Null where there is none.
  static AudioPlayer* Get();
  static Event<>& OnCreated();
  static Event<>& OnDestroyed();

  bool HasGroup(std::string_view group) const { return _bank && _bank->FindGroup(group); }
  /// Null when too much of it sounds, and for an unknown name, which is logged as an error unless it is
  /// empty.
  std::shared_ptr<Sound> Play(std::string_view group, const SoundOptions& options = {});
  void StopGroup(std::string_view group);
  void StopSounds();

  /// In place of the music that plays, at its first clip. False, and an error in the log, when there is no
  /// such list.
  bool StartPlaylist(std::string_view name);
  void StopPlaylists();
  /// The name of the list that plays, or nothing.
  std::string GetPlaylist() const { return _music ? _music->GetName() : std::string(); }

  // What is muted goes on unheard.
  void SetIsMusicMuted(bool isMuted) { _isMusicMuted = isMuted; }
  bool IsMusicMuted() const { return _isMusicMuted; }
  void SetAreSoundsMuted(bool areMuted) { _areSoundsMuted = areMuted; }
  bool AreSoundsMuted() const { return _areSoundsMuted; }

  /// All that sounds or waits, music included, the oldest first.
  const std::vector<std::shared_ptr<Sound>>& GetSounds() const { return _sounds; }

  void SetBank(std::shared_ptr<SoundBank> bank) { _bank = std::move(bank); }

  void OnWake() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  std::shared_ptr<Sound> Start(std::string name, const SoundClip& clip, float volume);
  void PlayNextOf(const Playlist& list);

  std::shared_ptr<SoundBank> _bank;
  std::vector<std::shared_ptr<Sound>> _sounds;
  std::shared_ptr<Sound> _music;
  std::size_t _musicTurn = 0;
  std::map<std::string, std::size_t, std::less<>> _turns;
  bool _isMusicMuted = false;
  bool _areSoundsMuted = false;

  BOOST_DESCRIBE_CLASS(AudioPlayer, (), (), (), (_bank, _isMusicMuted, _areSoundsMuted))
};

/// Plays one group from its object.
class AudioSource final : public Component {
 public:
  void SetGroup(std::string name) { _group = std::move(name); }
  void Play();
  void Stop();
  bool IsPlaying() const { return _sound && !_sound->IsDone(); }

  void OnStart() override;
  void OnDisable() override { Stop(); }

 private:
  std::string _group;
  bool _playsAtOnce = false;
  std::shared_ptr<Sound> _sound;

  BOOST_DESCRIBE_CLASS(AudioSource, (), (Play, Stop), (), (_group, _playsAtOnce))
};

}  // namespace Engine
