#pragma once

#include <functional>
#include <set>

#include "engine/core/Watched.h"
#include "game/battle/driver/Forward.h"
#include "game/model/battle/PlayerInfo.h"
#include "tests/client/Tactics.h"

namespace Months {

/// Fights the battle whose scene has been loaded to its end, as fast as the machine can: the battle's own
/// simulation and the computer's own play, with few frames and without views and fingers.
class QuickBattle final : public Engine::Watched {
 public:
  QuickBattle(KT::BattleController& battle, Testing::Tactics tactics);

  /// `runFrame` runs one frame of the game, which is so many seconds long. The computer thinks in it. `look`
  /// is called after each step of the battle.
  void Fight(const std::function<void(double seconds)>& runFrame, const std::function<void()>& look);

 private:
  using Card = ::Game::DeterministicBattle::Info::Card;

  /// What happens on the board in so many of the turns in which both sides' commands are collected.
  void PlayTurns(int count, const std::function<void()>& look);
  /// The computer judges the lanes by the hits that it sees, and here no view shows them.
  void ShowHits();
  void Move();
  bool BuildTower();
  void PlayCard();
  bool CanPlay(const Card& card) const;

  KT::BattleController& _battle;
  KT::MapController& _map;
  KT::TeamController& _side;
  Testing::Tactics _tactics;
  /// Of the player's area at the start. Each banner adds one.
  int _columns;
  /// Whose hits are shown.
  std::set<const ::Game::DeterministicBattle::Controller::BattleDragonController*> _dragons;
};

}  // namespace Months
