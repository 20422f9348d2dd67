#pragma once

#include <memory>
#include <string>

namespace Engine {
class Clock;
class World;
}  // namespace Engine

/// The game from its first scene to its orderly end. Whoever has it calls `RunFrame` until it has ended, with
/// a window or without.
class Client {
 public:
  struct Setup {
    std::string Scene = "splashscreen";
  };

  /// The clock must outlive the client.
  Client(const Engine::Clock& clock, const Setup& setup);
  ~Client();

  Engine::World& GetWorld() { return *_world; }

  /// False in the background, where nothing goes on, as on a phone.
  bool NeedsFrames() const;
  /// Does nothing while no frames are needed.
  void RunFrame();
  /// After `World::Quit`, once everything is saved.
  bool HasEnded() const;

 private:
  std::unique_ptr<Engine::World> _world;
};
