#pragma once

#include <optional>
#include <string>

namespace Walks {

/// What the director of a walk and the process of a player tell each other.
struct Message {
  enum class Kind : char {
    // To the player.
    Act,    // perform the line in `Text`
    Frame,  // run one frame at the date `Seconds`, or fail where the backend has refused what `Text` says
    // To the director.
    NeedsFrame,  // let `Seconds` pass for everybody
    Done,        // with what there is to show in `Text`
    Failed       // with the reason in `Text`
  };

  Kind Is = Kind::Done;
  double Seconds = 0;
  std::string Text;
};

/// One end of a socket between two processes.
class Channel {
 public:
  explicit Channel(int socket) : _socket(socket) {}
  ~Channel();
  Channel(const Channel&) = delete;
  Channel& operator=(const Channel&) = delete;

  void Send(const Message& message) const;
  /// Waits for the next message; no value once the other process has ended.
  std::optional<Message> Receive() const;

 private:
  int _socket;
};

}  // namespace Walks
