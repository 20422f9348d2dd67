#pragma once

#include <memory>

#include "engine/core/Watched.h"
#include "game/battle/driver/Forward.h"

namespace KT {

/// What a training battle asks of the tutorials. Without this service the computer plays it as any other.
class IBattleTutorial {
 public:
  virtual ~IBattleTutorial() = default;
  /// The scripted opponent, which the battle lets go of at its end.
  virtual std::shared_ptr<Engine::Watched> CreateOpponent(BattleController& battle) = 0;
  virtual void StartMainTutorial() = 0;
  /// Cancels the running tutorial and removes its view, for tools that take the game over.
  virtual void Abort() {}
};

}  // namespace KT
