#include "client/Client.h"

#include "engine/resources/Assets.h"
#include "engine/resources/Preferences.h"
#include "engine/resources/Project.h"
#include "engine/scene/World.h"
#include "framework/core/dependency/Services.h"

Client::Client(const Engine::Clock& clock, const Setup& setup)
    : _world(std::make_unique<Engine::World>(clock)) {
  Engine::SetUpProject(*_world, Engine::Assets::Get());
  _world->GetScenes().Load(setup.Scene);
}

Client::~Client() {
  using Quarrow::Dependency::Services;
  // The services end while everything that they use still stands.
  _world->End();
  if (Services* services = Services::IsAwakened() ? Services::GetInstance() : nullptr) services->Dispose();
  _world.reset();
  Engine::Preferences::Get().Save();
}

bool Client::NeedsFrames() const {
  return !_world->IsPaused();
}

void Client::RunFrame() {
  if (NeedsFrames()) _world->RunFrame();
}

bool Client::HasEnded() const {
  return _world->IsQuitting();
}
