#pragma once

#include <string>

#include "game/utils/Service.h"

/// The ids by which analytics tie the events of one battle together. Each implementer holds a `Provided` of
/// its interface for as long as it lives; without one the id is empty.
namespace KT::Tracking {

struct IConnectAttempt {
  virtual ~IConnectAttempt() = default;
  /// From the press of the battle button to the end of that battle; empty otherwise.
  virtual std::string GetConnectAttemptUID() const = 0;
};

struct IRunningBattle {
  virtual ~IRunningBattle() = default;
  virtual std::string GetBattleUID() const = 0;
};

inline std::string GetConnectAttemptUID() {
  const Service<IConnectAttempt> attempt;
  return attempt ? attempt->GetConnectAttemptUID() : std::string();
}

inline std::string GetBattleUID() {
  const Service<IRunningBattle> battle;
  return battle ? battle->GetBattleUID() : std::string();
}

}  // namespace KT::Tracking
