#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/player/Forward.h"
#include "game/utils/Service.h"

/// What the player's state asks of the services above it. Each implementer holds a `Provided` of the
/// interface for as long as it lives. Tools and tests run without them, with the effect that each one names.
namespace KT::Model::User {

/// Sends the local player's state to the backend. Without one nothing is sent and the callback runs at once.
struct IUserDataSaver {
  virtual ~IUserDataSaver() = default;
  /// The callback, which may be empty, runs when the packet with the state has been flushed.
  virtual void ForceSaveUserData(Action callback) = 0;
};

/// Without one the player is in no alliance.
struct IAllianceMembership {
  virtual ~IAllianceMembership() = default;
  /// Empty outside an alliance.
  virtual std::string GetAllianceId() const = 0;
  virtual std::string GetAllianceName() const { return {}; }
  /// The number of its badge; -1 outside an alliance.
  virtual int GetAllianceAvatar() const { return -1; }
  /// Nothing outside an alliance, and until its data is loaded.
  virtual std::optional<int> GetLoadedAllianceLevel() const = 0;
};

bool HasAlliance();
std::optional<int> GetLoadedAllianceLevel();

/// The parts of opening chests that changes of the state set off. Without one they are left out.
struct IChestOpenings {
  virtual ~IChestOpenings() = default;
  /// Repairs two chests that claim the same slot.
  virtual void CheckChestStatus() = 0;
  /// Grants the rewards as those of the chest; `sync` saves the state afterwards.
  virtual void SaveRewards(std::vector<RewardModel>& rewards, std::shared_ptr<Chests::ChestInstance> chest,
                           bool sync) = 0;
  virtual void OpenLeagueRankChestFromLogin(std::shared_ptr<Chests::ChestInstance> chest) = 0;
};

/// Without one nothing is downloaded ahead of time.
struct IArenaPreloader {
  virtual ~IArenaPreloader() = default;
  virtual void PreloadArenas(const LeagueModel& league) = 0;
};

}  // namespace KT::Model::User
