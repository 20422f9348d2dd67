#pragma once

#include <map>
#include <string>

#include "game/battle/sim/MapController.h"
#include "tests/battles/Findings.h"

namespace Game::DeterministicBattle::Scripted {

/// Watches a battle as a player would, and reports whoever doesn't do its job.
class Watcher {
 public:
  /// The battle is the one of that seed, and new. It mustn't be stepped after the watcher has gone.
  Watcher(Controller::MapController& map, int seed, Findings& findings);
  Watcher(const Watcher&) = delete;
  Watcher& operator=(const Watcher&) = delete;

  /// After each step of the battle.
  void Look();

 private:
  /// What the watcher remembers of a dragon.
  struct Dragon {
    void Strike() { Idle = 0; }

    Fix64Vector Position;
    /// For so many steps it has neither walked nor hurt anybody.
    int Idle = 0;
  };

  void Look(Controller::BattleDragonController& dragon);
  void HearOfHit(const Model::HitInfo& hit);
  void Report(const Controller::BattleDragonController& dragon, const std::string& what);

  Controller::MapController& _map;
  int _seed;
  Findings& _findings;
  int _step = 0;
  /// By their instance id.
  std::map<int, Dragon> _dragons;
};

}  // namespace Game::DeterministicBattle::Scripted
