#pragma once

#include <memory>
#include <string>
#include <thread>

#include "engine/core/Watched.h"

namespace Engine {
class Clock;
class World;
}  // namespace Engine
namespace Server {
class Backend;
}

/// The game from its first scene to its orderly end. Whoever has it calls `RunFrame` until it has ended, with
/// a window or without.
///
/// A phone lets an app finish its requests when it goes to the background. So does this: after a pause, and
/// after `World::Quit`, frames go on until the last save has been answered, for five seconds at most.
class Client final : public Engine::Watched {
 public:
  struct Setup {
    std::string Scene = "splashscreen";
    /// Without an address the client runs the practice backend itself, which keeps its books beside the
    /// player's storage.
    std::string BackendUrl;
    /// That backend then has a thread of its own, so that no frame waits for its disk. Otherwise it gets its
    /// turn in each frame, as it has to where frames don't take the time that they stand for.
    bool HasBackendThread = false;
  };

  /// The clock must outlive the client.
  Client(const Engine::Clock& clock, const Setup& setup);
  ~Client() override;

  Engine::World& GetWorld() { return *_world; }

  /// False in the background, where nothing goes on.
  bool NeedsFrames() const;
  /// Runs no frame of the game while none is needed.
  void RunFrame();
  bool IsEnding() const;
  bool HasEnded() const { return _state == State::Ended; }

 private:
  enum class State : int { Playing, Pausing, Paused, Ending, Ended };

  void FollowWorld();
  /// Enters `Pausing` or `Ending`, which is over when the backend has answered.
  void BeginSending(State state);
  void EndSending();

  const Engine::Clock& _clock;
  std::unique_ptr<Server::Backend> _backend;
  /// Runs the backend, and ends before it. None where frames do.
  std::jthread _backendThread;
  std::unique_ptr<Engine::World> _world;
  State _state = State::Playing;
  double _sendingDeadline = 0;
  /// Guards the callback of the sending that is waited for.
  std::unique_ptr<Engine::Watched> _sending;
};
