#include "engine/core/Console.h"
#include "engine/scene/Component.h"

namespace {

/// The first thing that runs. It says what the client waits for.
class SplashScene : public Engine::Component {
  void OnStart() override {
    Engine::Console::Write(Engine::LogKind::Message, "Waiting for a backend to log in to");
  }
};

const Engine::Registration scene([] { Engine::Register<SplashScene>("SplashScene"); });

}  // namespace
