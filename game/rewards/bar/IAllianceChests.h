#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "game/ui/presenters/IAllianceChestProgress.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT {

/// What the chest bar asks of the player's alliance. Its service holds a `Provided` of this; without one the
/// player is in none.
struct IAllianceChests : IAllianceChestProgress {
  /// A chest that waits among the alliance's gifts.
  struct Gift {
    std::string Id;
    /// The name of the chest's model.
    std::string Type;
    /// Its rewards, "level" and "max_level".
    std::shared_ptr<Quarrow::Attributes::AttrDic> Parameters;
  };

  virtual bool IsInAlliance() const = 0;
  /// The connection is up, and the alliance and its chest are loaded.
  virtual bool IsChestKnown() const = 0;
  /// The player's own, today.
  virtual int GetOwnChestContributions() const = 0;
  /// Until today's chest is handed out.
  virtual std::int64_t GetChestSecondsLeft() const = 0;
  virtual int CountChestsToOpen() const = 0;
  virtual std::optional<Gift> GetLastAllianceChestToOpen() const = 0;
  /// Has the backend delete a gift, and says whether it did.
  virtual void ClaimGift(const std::string& id, Engine::Callback<void(bool)> done) = 0;

  /// Any of the answers above may have changed.
  Engine::Event<> ChestChanged;
};

}  // namespace KT
