#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <functional>

#include "client/Client.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/events/Dispatch.h"
#include "server/Backend.h"
#include "tests/walks/runner/Inspector.h"

namespace KT {

/// The whole client and its backend in the test's process, for what a walk can't see or bring about. Targets
/// are written as in walks. A logged error or a bare text key fails the test.
class RunningClient : public testing::Test, public Engine::Watched {
 protected:
  static constexpr double kFrame = 1.0 / 30;

  explicit RunningClient(unsigned seed = 1);
  ~RunningClient() override;

  /// Logs a prepared player in, and plays until the first scene is ready.
  void Start(Server::Progress stage);

  void RunFrame(double seconds = kFrame);
  void Play(double seconds);
  /// In the background, while the date moves by so much.
  void StayAway(double seconds);
  /// Throws when it hasn't come true within so many seconds.
  void PlayUntil(const std::function<bool()>& isDone, double seconds = 15);

  static bool Sees(const std::string& target);
  void See(const std::string& target, double seconds = 15);
  /// The first active one; throws where there is none.
  static Engine::SceneObject& Get(const std::string& target);
  static std::string Read(const std::string& target);

  /// Waits until a finger reaches it, and puts one down there.
  void Hold(const std::string& target);
  /// To a point of a screen of 1280 by 720, counted from the top left.
  void Move(Engine::Vector2 point);
  void Release();
  void Press(const std::string& target);
  /// Again and again. Throws when it hasn't come true within a minute.
  void PressUntil(const std::string& target, const std::function<bool()>& isDone);

  /// The events of one type from now on.
  template <class Event>
  const std::vector<Event>& Record() {
    const auto events = std::make_shared<std::vector<Event>>();
    Listen<Event>({this, [events](const Event& event) { events->push_back(event); }});
    return *events;
  }

  Walks::Inspector Findings;
  std::unique_ptr<Server::Backend> Backend;
  /// Requests then wait, without failing.
  bool IsBackendStalled = false;

 private:
  static void Repeat(const std::function<void()>& act, const std::function<bool()>& isDone, double seconds);

  std::filesystem::path _storage;
  Engine::ManualClock _clock;
  std::unique_ptr<Client> _client;
  Engine::Vector2 _finger;
};

}  // namespace KT
