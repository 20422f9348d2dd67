#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct Mix_Chunk;

namespace Engine {

class Sound;

/// Makes heard what the `AudioPlayer` plays. Without a sound card it does nothing.
class Speakers {
 public:
  Speakers();
  ~Speakers();
  Speakers(const Speakers&) = delete;
  Speakers& operator=(const Speakers&) = delete;

  /// Begins and ends sounds as the player has since the last call. A paused client is silent.
  void Follow(bool isPaused);
  /// The device has gone, as it does when the system's sound server restarts. Looks for it until it is back.
  void Lose();

 private:
  struct Recording;
  struct Tune;

  void Open();
  void Close();
  void FollowEffect(const std::shared_ptr<Sound>& sound, bool isMuted);
  void FollowMusic(const std::shared_ptr<Sound>& sound, bool isMuted);
  /// Null, and an error in the log the first time, where it can't be read.
  Mix_Chunk* Load(const std::string& file, float pitch);

  bool _isOpen = false;
  bool _isPaused = false;
  /// While the device is lost, in milliseconds since the start.
  std::optional<std::uint64_t> _nextSearch;
  /// What each channel of the mixer plays.
  std::vector<std::shared_ptr<Sound>> _channels;
  std::map<std::pair<std::string, float>, std::unique_ptr<Recording>> _recordings;
  std::unique_ptr<Tune> _tune;
};

}  // namespace Engine
