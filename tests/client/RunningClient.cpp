#include "tests/client/RunningClient.h"

#include <unistd.h>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/net/Transfers.h"
#include "engine/platform/Device.h"
#include "engine/resources/Preferences.h"
#include "engine/ui/text/Label.h"
#include "framework/attributes/AttrValue.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/backend/login/LoginIdentity.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/dependency/Services.h"
#include "framework/core/math/RandomSeed.h"
#include "game/services/ServiceLocator.h"
#include "tests/walks/runner/Sight.h"

namespace KT {
namespace {

namespace Sight = Walks::Sight;
namespace TimeUtils = Quarrow::Utils::TimeUtils;
using Engine::TouchPhase;

constexpr double kFirstDate = 1800000000;
constexpr int kFramesOfAMove = 4;

double s_date = kFirstDate;

Quarrow::Utils::DateTime GetDate() {
  return TimeUtils::Epoch + TimeUtils::FromSeconds(s_date);
}

void StoreIdentity(const Server::PreparedPlayer& player) {
  using Quarrow::Attributes::MakeValue;
  using Quarrow::Login::LoginIdentity;
  auto& storage = *Engine::Require(
      Quarrow::Dependency::Services::GetInstance()->Resolve<Quarrow::Attributes::IAttrStorage>("persistent"));
  storage.Save(LoginIdentity::UserIdStorageKey, *MakeValue(std::to_string(player.UserId)));
  storage.Save(LoginIdentity::SecurityTokenStorageKey, *MakeValue(player.SecurityToken));
}

}  // namespace

RunningClient::RunningClient(unsigned seed)
    : _storage(std::filesystem::temp_directory_path() / ("running-client-" + std::to_string(getpid()))) {
  Engine::Console::SetIsPrinting(false);
  Engine::Folders::SetBelow(_storage);
  Quarrow::Utils::RandomUtils::SetSeed(seed);
  s_date = kFirstDate;
  TimeUtils::SetDeviceClock(GetDate);
  Backend = std::make_unique<Server::Backend>(Server::BackendOptions{.Clock = GetDate, .Seed = seed});
}

RunningClient::~RunningClient() {
  _client = nullptr;
  Quarrow::Utils::SingletonState::ResetAll();
  Engine::Preferences::Get().DeleteAll();
  Engine::Preferences::Get().Save();
  Engine::Preferences::AwaitDisk();
  std::error_code ignored;
  std::filesystem::remove_all(_storage, ignored);
}

void RunningClient::Start(Server::Progress stage) {
  const Server::PreparedPlayer player{.UserId = 1000, .SecurityToken = "token", .Stage = stage};
  Backend->Prepare(player);
  _client = std::make_unique<Client>(_clock, Client::Setup{.BackendUrl = Backend->GetUrl()});
  StoreIdentity(player);
  PlayUntil([] { return ServiceLocator::GetBuildMapController() || ServiceLocator::GetBattleController(); },
            30);
  Play(1);
}

// ---- time ----

void RunningClient::RunFrame(double seconds) {
  // Downloads take real time, which this clock would leave behind on a slow machine.
  if (!IsBackendStalled) Engine::Transfers::Await(std::chrono::seconds(10), [this] { Backend->Poll(); });
  s_date += seconds;
  _clock.Advance(seconds);
  if (!IsBackendStalled) Backend->Poll();
  _client->RunFrame();
  Findings.CheckLog();
}

void RunningClient::Play(double seconds) {
  for (auto frames = std::lround(seconds / kFrame); frames > 0; frames--) RunFrame();
  Findings.CheckScreen(s_date);
}

void RunningClient::StayAway(double seconds) {
  Engine::Activity::Pause();
  while (_client->NeedsFrames()) RunFrame();
  s_date += seconds;
  Engine::Activity::Resume();
}

void RunningClient::PlayUntil(const std::function<bool()>& isDone, double seconds) {
  Repeat([this] { RunFrame(); }, isDone, seconds);
}

void RunningClient::Repeat(const std::function<void()>& act, const std::function<bool()>& isDone,
                           double seconds) {
  for (const double end = s_date + seconds; !isDone(); act()) {
    if (s_date > end) throw std::runtime_error("It never happened. On the screen:\n" + Sight::List());
  }
}

// ---- eyes and fingers ----

bool RunningClient::Sees(const std::string& target) {
  return std::ranges::any_of(Sight::Find(target),
                             [](const auto* object) { return Sight::IsVisible(*object); });
}

void RunningClient::See(const std::string& target, double seconds) {
  PlayUntil([&] { return Sees(target); }, seconds);
}

Engine::SceneObject& RunningClient::Get(const std::string& target) {
  const auto found = Sight::Find(target);
  if (found.empty()) throw std::runtime_error("There is no " + target);
  return *found.front();
}

std::string RunningClient::Read(const std::string& target) {
  return Engine::Require(Get(target).FindBelow<Engine::Label>())->GetText();
}

void RunningClient::Hold(const std::string& target) {
  PlayUntil([&] { return Sees(target) && Sight::AimAt(Get(target)).Obstacle.empty(); });
  _finger = Sight::AimAt(Get(target)).Point;
  Engine::Input::Get().ReportTouch(0, TouchPhase::Began, _finger);
  RunFrame();
}

void RunningClient::Move(Engine::Vector2 point) {
  const Engine::Vector2 from = std::exchange(_finger, Sight::FromWalkPoint(point));
  for (int i = 1; i <= kFramesOfAMove; i++) {
    Engine::Input::Get().ReportTouch(0, TouchPhase::Moved,
                                     Lerp(from, _finger, static_cast<float>(i) / kFramesOfAMove));
    RunFrame();
  }
  RunFrame();
}

void RunningClient::Release() {
  Engine::Input::Get().ReportTouch(0, TouchPhase::Ended, _finger);
  Play(2 * kFrame);
}

void RunningClient::Press(const std::string& target) {
  Hold(target);
  Release();
}

void RunningClient::PressUntil(const std::string& target, const std::function<bool()>& isDone) {
  Repeat([&] { Press(target); }, isDone, 60);
}

}  // namespace KT
