#pragma once

#include <string>
#include <unordered_map>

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
  /// What the watcher remembers of somebody.
  struct Subject {
    /// It has struck, shot or healed since the last look.
    bool HasActed = false;
    /// Whom it attacked then.
    const Controller::BattleEntityController* Target = nullptr;
    Fix64 TargetHealth;
    bool HasTargetInReach = false;
    /// An obstacle's own, then.
    Fix64 Health;
    /// It is an obstacle, and somebody has hurt or healed it since the look before.
    bool IsTouched = false;
    /// Where it stood when it last came forward.
    Fix64Vector Place;
    Scripted::Doubts Doubts;
  };

  void Look(Controller::BattleDragonController& dragon);
  void Look(const Controller::DefenseController& tower);
  void LookAtPace(const Controller::BattleDragonController& dragon);
  void LookForEndless();
  Subject& Meet(Controller::BattleDragonController& dragon);
  /// Whether it has moved on, or hurt or healed somebody, since the last look.
  bool IsActive(Controller::BattleDragonController& dragon);
  /// Reports what goes on for longer than a player would understand.
  void Doubt(const Controller::BattleEntityController& entity, bool isWrong, int seconds, const char* what);
  void HearOfHit(const Model::HitInfo& hit);

  Controller::MapController& _map;
  int _seed;
  Findings& _findings;
  int _step = 0;
  /// Somebody takes part who leaves a per cent of slow on whom it freezes, for good.
  bool _hasMarks = false;
  std::unordered_map<const Controller::BattleEntityController*, Subject> _subjects;
  /// By their instance id.
  std::unordered_map<int, Subject*> _dragons;
};

/// Plays the random battle of a seed, and once more beside it: both have to agree.
void WatchBattle(const KT::Model::Game::GameData& data, int seed, Findings& findings);

}  // namespace Game::DeterministicBattle::Scripted
