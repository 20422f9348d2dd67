#pragma once

#include <string_view>

#include "framework/sync/Command.h"

/// Unlocking and opening chests. The backend draws what is inside.
namespace KT::Commands {

using Quarrow::ServerSync::Command;

struct UnlockTreasureChestCommand final : Command {
  explicit UnlockTreasureChestCommand(int slot);
};
struct OpenTreasureChestCommand final : Command {
  OpenTreasureChestCommand(int slot, bool withGems);
};

struct UnlockTutorialChestCommand final : Command {
  UnlockTutorialChestCommand(int slot, int battleId);
};
struct OpenTrainingChestCommand final : Command {
  explicit OpenTrainingChestCommand(int battleId);
};

struct OpenShopChestCommand final : Command {
  OpenShopChestCommand(std::string_view nameId, std::string_view source);
};
struct OpenMissionsChestCommand final : Command {
  OpenMissionsChestCommand(std::string_view nameId, std::string_view source);
};
/// `type` is the chest's level.
struct OpenMilestoneChestCommand final : Command {
  OpenMilestoneChestCommand(std::string_view nameId, std::string_view source, std::string_view type);
};
struct OpenSpecialChestCommand final : Command {
  enum class ChestType : int { Dragon = 0, Mystery = 1 };
  explicit OpenSpecialChestCommand(ChestType chestType);
};
struct OpenLeagueRankingChestCommand final : Command {
  OpenLeagueRankingChestCommand();
};

}  // namespace KT::Commands
