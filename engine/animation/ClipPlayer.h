#pragma once

#include "engine/animation/Animated.h"

namespace Engine {

/// Plays one of a few clips by name. Without a name, the first one is meant.
class ClipPlayer final : public Animated {
 public:
  struct Entry {
    std::string Name;
    std::shared_ptr<Clip> Plays;
    float Speed = 1;
    float Time = 0;
  };

  /// Null when it has none of this name.
  std::shared_ptr<Clip> GetClip(std::string_view name = {}) const;
  /// In seconds, on an inactive object too; 0 for an unknown name.
  float GetLength(std::string_view name = {}) const;
  void AddClip(std::string name, std::shared_ptr<Clip> clip);

  /// From its beginning, in place of the one that plays. False for an unknown name.
  bool Play(std::string_view name = {});
  /// Leaves the pose as it is; the next `Play` begins anew.
  void Stop();
  /// The clip that plays goes on from its beginning.
  void Rewind();
  bool IsPlaying(std::string_view name = {}) const;

  void SetSpeed(float speed, std::string_view name = {});
  /// How far a clip has come; more than 1 after a full round.
  float GetShare(std::string_view name = {}) const;
  void SetShare(float share, std::string_view name = {});
  /// Shows the pose in which a clip stands, without playing it.
  void Show(std::string_view name = {});

  void OnEnable() override;

 private:
  void Advance(float seconds) override;
  void PlayFirst() { Play(); }
  int Find(std::string_view name) const;

  std::vector<Entry> _clips;
  bool _playsAtOnce = true;
  int _playing = -1;

  BOOST_DESCRIBE_CLASS(ClipPlayer, (Animated), (Stop, Rewind), (), (PlayFirst, _clips, _playsAtOnce))
};
BOOST_DESCRIBE_STRUCT(ClipPlayer::Entry, (), (Name, Plays, Speed))

}  // namespace Engine
