#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "client/Client.h"
#include "engine/core/math/Vector.h"
#include "engine/scene/Time.h"
#include "tests/walks/runner/Act.h"
#include "tests/walks/runner/Channel.h"
#include "tests/walks/runner/Inspector.h"
#include "tests/walks/runner/Openings.h"

namespace Engine {
class Display;
class Offscreen;
enum class Key : int;
enum class TouchPhase : int;
}  // namespace Engine

namespace Walks {

/// The client and the hand that plays it, in a process of their own: a kill is a real one, and each start
/// begins with fresh memory. It performs the acts that the director sends, and runs a frame only when told
/// to.
class Player {
 public:
  struct Setup {
    Client::Setup Game;
    /// Seconds since 1970.
    double Date = 0;
    /// How many seconds the device's clock is ahead.
    double ClockError = 0;
    /// Where `picture` writes; empty for nowhere.
    std::filesystem::path Pictures;
    std::filesystem::path FailurePicture;
    /// Where the times of opening screens are kept; empty for nowhere.
    std::filesystem::path Openings;
    /// Of a prepared player; empty for whoever the storage says.
    std::string UserId;
    std::string SecurityToken;
  };

  Player(const Channel& director, Setup setup);
  ~Player();

  /// Returns after "quit", or when the director has gone.
  void Serve();

 private:
  void StoreIdentity() const;
  /// What there is to show.
  std::string Perform(const Act& act);
  std::string DescribeFailure(const std::string& reason);

  void Press(const Act& act);
  void Tap(const Act& act);
  void Drag(const Act& act);
  void Hold(const Act& act);
  void Move(const Act& act);
  void Release(const Act& act);
  void Pinch(const Act& act);
  void Rest(const Act& act);
  void Lift(const Act& act);
  void Type(const Act& act);
  void Strike(const Act& act);
  void Back(const Act& act);
  void Fight(const Act& act);
  void Wait(const Act& act);
  void See(const Act& act);
  void Gone(const Act& act);
  void Reopen(const Act& act);
  void Hear(const Act& act);
  void Miss(const Act& act);
  void CheckOpened(const Act& act);
  void GiveAccount(const Act& act);
  void Resize(const Act& act);
  void Visit(const Act& act);
  void Show(const Act& act);
  void SetStore(const Act& act);
  void SetNames(const Act& act);
  void SetClock(const Act& act);
  void Background(const Act& act);
  void Picture(const Act& act);
  void Allow(const Act& act);
  void Quit(const Act& act);

  /// Waits until a finger would reach the target, and it stands still.
  Engine::Vector2 AwaitReachable(const std::string& target, double seconds);
  /// A point "X,Y", or the middle of a visible target.
  Engine::Vector2 Locate(const std::string& place);
  void AwaitVisibility(const Act& act, bool isVisible);
  void Touch(Engine::TouchPhase phase, Engine::Vector2 point);
  void TapAt(Engine::Vector2 point);
  void MoveTo(Engine::Vector2 point);
  void StrikeKey(Engine::Key key);
  /// Runs a frame at that date, and keeps what it shows.
  void Draw(const std::filesystem::path& file, double date);
  void CloseDisplay();

  /// Lets time pass for everybody, and runs a frame without looking at what it did.
  void Advance(double seconds);
  /// Lets time pass for everybody else, and gives the new date.
  double AwaitFrame(double seconds);
  void NextFrame();
  void Pass(double seconds);
  void RunFrameAt(double date);

  const Channel& _director;
  Setup _setup;
  Engine::ManualClock _clock;
  Inspector _inspector;
  std::optional<Openings> _openings;
  std::unique_ptr<Engine::Offscreen> _offscreen;
  std::unique_ptr<Client> _client;
  std::unique_ptr<Engine::Display> _display;
  Engine::Vector2 _finger;
  Engine::Vector2 _thumb;
  int _frames = 0;
  /// The addresses that the device was asked to open.
  std::vector<std::string> _opened;
};

}  // namespace Walks
