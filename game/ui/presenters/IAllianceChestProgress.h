#pragma once

namespace KT {

/// What the shared widgets show of today's chest of the player's alliance. The alliance's service holds a
/// `Provided` of it; without one, both numbers are 0.
struct IAllianceChestProgress {
  virtual ~IAllianceChestProgress() = default;
  virtual int GetTotalChestContributions() const = 0;
  virtual int GetMinContributionsPerMember() const = 0;
};

}  // namespace KT
