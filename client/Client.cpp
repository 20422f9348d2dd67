#include "client/Client.h"

#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/Memory.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Preferences.h"
#include "engine/resources/Project.h"
#include "engine/scene/World.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/dependency/Services.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "game/boot/GameManager.h"
#include "server/Backend.h"

namespace {

constexpr double kLongestSending = 5;

/// Throws where the disk fails: later that would end the loading without a word, and the player would wait.
void CheckSettings() {
  for (const char* file : {"preferences.json", "storage.json"})
    Engine::ReadFile(Engine::Folders::Get().Persistent / file);
}

}  // namespace

Client::Client(const Engine::Clock& clock, const Setup& setup)
    : _clock(clock), _world(std::make_unique<Engine::World>(clock)) {
  Engine::SetUpMemory();
  CheckSettings();
  if (setup.BackendUrl.empty()) {
    // It keeps to the client's clock, which runs on when the device's is set.
    _backend = std::make_unique<Server::Backend>(
        Server::BackendOptions{.DataFolder = Engine::Folders::Get().Persistent / "practice",
                               .Clock = &Quarrow::Utils::TimeUtils::GetDeviceNow,
                               .Country = Engine::Device::Get().Country});
  }
  Quarrow::Base::EnvironmentSettings::GetInstance().SetEnvironmentUrl(_backend ? _backend->GetUrl()
                                                                               : setup.BackendUrl);
  Engine::SetUpProject(*_world, Engine::Assets::Get());
  _world->GetScenes().Load(setup.Scene);
  if (_backend && setup.HasBackendThread)
    _backendThread = std::jthread([this](std::stop_token stop) { _backend->Run(stop); });
}

Client::~Client() {
  using Quarrow::Dependency::Services;
  // Each ends while everything that it uses still stands.
  _world->End();
  if (KT::GameManager* game = KT::GameManager::FindExistingInstance()) {
    game->CloseScenes();
    // No answer may reach what belonged to a screen.
    _world->Free();
    game->DestroyServices();
  }
  if (Services* services = Services::IsAwakened() ? Services::GetInstance() : nullptr) services->Dispose();
  _world.reset();
  Engine::Preferences::Get().Save();
  Engine::Preferences::AwaitDisk();
}

bool Client::NeedsFrames() const {
  return _state != State::Paused || !_world->IsPaused() || _world->IsQuitting();
}

bool Client::IsEnding() const {
  return _world->IsQuitting();
}

void Client::RunFrame() {
  FollowWorld();
  if (_backend && !_backendThread.joinable()) _backend->Poll();
  if (_state != State::Paused && _state != State::Ended) _world->RunFrame();
}

void Client::FollowWorld() {
  if (_sending && _clock.GetSeconds() >= _sendingDeadline) EndSending();
  if (_state == State::Ending || _state == State::Ended) return;
  if (_world->IsQuitting()) {
    if (_world->IsPaused()) Engine::Activity::Resume();
    BeginSending(State::Ending);
  } else if (!_world->IsPaused()) {
    _state = State::Playing;
    _sending = nullptr;
  } else if (_state == State::Playing) {
    BeginSending(State::Pausing);
  }
}

void Client::BeginSending(State state) {
  _state = state;
  _sendingDeadline = _clock.GetSeconds() + kLongestSending;
  _sending = std::make_unique<Engine::Watched>();
  const Engine::Callback<void()> finish(_sending.get(), [this] { EndSending(); });
  KT::GameManager* game = KT::GameManager::FindExistingInstance();
  if (!game) {
    EndSending();
  } else if (state == State::Ending) {
    game->SaveAndFinishSending(finish);
  } else {
    game->FinishSending(finish);
  }
}

void Client::EndSending() {
  _sending = nullptr;
  // Nobody sees this frame, and a phone in the background may run out of power.
  Engine::Preferences::AwaitDisk();
  _state = _state == State::Ending ? State::Ended : State::Paused;
}
