#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "framework/sync/Command.h"

/// What the backend is told about the player.
namespace KT::Commands {

using Quarrow::ServerSync::Command;

/// The profile that opponents meet and other players see.
struct SyncBattlePlayerCommand final : Command {
  /// No favourite card.
  static constexpr int kInvalidId = -1;

  /// `deckDragonLevel` pairs the id of each card's model with its level, `towersLevel` each defence's type.
  SyncBattlePlayerCommand(std::string_view playerName,
                          const std::vector<std::pair<int, int>>& deckDragonLevel,
                          const std::vector<std::pair<std::string, int>>& towersLevel, int defensesUnlocked,
                          int cardsUnlocked, int favoriteCard, int userLevel);
};

struct SetUserNameCommand final : Command {
  explicit SetUserNameCommand(std::string_view userName);
};

struct StartMaintutorial final : Command {
  StartMaintutorial() : Command("start_main_tutorial") {}
};

struct ForceSeasonEndCommand final : Command {
  ForceSeasonEndCommand(std::string_view currentSeasonId, std::int64_t userId);
};

/// Which advertisement brought the player.
struct AttributeInstallCommand final : Command {
  AttributeInstallCommand(std::string_view advertiserPlatform, std::string_view parameters);
};

}  // namespace KT::Commands
