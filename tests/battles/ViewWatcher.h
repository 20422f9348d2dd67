#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/battle/sim/MapController.h"
#include "tests/battles/Findings.h"

namespace Engine {
class SceneObject;
}

namespace Game::DeterministicBattle::View {
class BattleDragonView;
}

namespace Game::DeterministicBattle::Scripted {

/// Looks at what a battle shows, and reports whatever tells a player something else than the simulation does.
class ViewWatcher {
 public:
  /// The battle is the one of that seed, and new.
  ViewWatcher(const Controller::MapController& map, int seed, Findings& findings);

  /// After each frame, which shows one more step.
  void Look();
  /// Some seconds after the battle, when only the towers and the winners should be left.
  void LookBack();

 private:
  /// What the watcher remembers of a dragon's view.
  struct Dragon {
    Fix64Vector Place;
    Scripted::Doubts Doubts;
  };

  void Look(const Controller::BattleDragonController& dragon, View::BattleDragonView& view);
  /// Whether each copy comes from its pool as the first one did.
  void LookAtCopy(const Engine::SceneObject& copy);
  /// Reports what has been wrong for so long.
  void Doubt(const View::BattleDragonView& view, bool isWrong, std::string_view what, int seconds = 1);

  const Controller::MapController& _map;
  int _seed;
  Findings& _findings;
  int _step = 0;
  // By the ids of their objects.
  std::map<int, Dragon> _dragons;
  std::map<int, int> _lastSeen;
  /// How the first copy of each name looked.
  std::map<std::string, std::string> _looks;
};

/// Plays the random battle of a seed with views, and once more without: both have to agree. Only one thread
/// may do so at a time.
void WatchViews(int seed, Findings& findings);

}  // namespace Game::DeterministicBattle::Scripted
