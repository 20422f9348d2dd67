#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Quarrow::Attributes {
class AttrDic;
}

/// What the tracker's shortcuts are told.
namespace Quarrow::ServerEvents {

using Attributes::AttrDic;

/// The player has reached a step of a funnel.
struct FunnelOperation {
  std::string Step;
  std::string Type;
  bool AutoCompleted = false;
  /// It is tracked as a system event.
  bool System = false;
  std::shared_ptr<AttrDic> AdditionalData;
};

/// The player has earned or spent something.
struct ResourceOperation {
  /// The resource's key, such as "gold".
  std::string ResourceName;
  std::string ResourceTrackName;
  int ResourceId = 0;
  std::string ResourceRarityName;
  int ResourceRarityId = 0;
  /// Negative for spending.
  int Amount = 0;
  std::string Category;
  std::string Subcategory;
  std::string ItemId;
  std::shared_ptr<AttrDic> AdditionalData;
  /// What the amount would have been without a limit, where that differs.
  std::optional<int> PotentialAmount;
  bool IsExcessLost = false;

  int GetPotentialAmount() const { return PotentialAmount.value_or(Amount); }
  int GetLostAmount() const { return IsExcessLost ? GetPotentialAmount() - Amount : 0; }
};

}  // namespace Quarrow::ServerEvents
