#pragma once

#include <string>

namespace Quarrow::Social {

/// What chat rooms and alliances know of the local player.
struct IPlayerData {
  virtual ~IPlayerData() = default;

  virtual std::string GetId() const = 0;
  virtual std::string GetName() const = 0;
  virtual int GetLevel() const = 0;
};

}  // namespace Quarrow::Social
