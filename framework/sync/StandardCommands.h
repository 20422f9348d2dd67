#pragma once

#include <span>
#include <string_view>

#include "framework/sync/Command.h"

/// The commands that the backend of every game knows.
namespace Quarrow::ServerSync {

/// Stores a value for the player, in place of one that waits in the same packet, whatever their keys.
class SyncCommand final : public Command {
 public:
  static constexpr const char* DefaultKey = "data";

  /// The tree itself is sent, some time later: the caller stops changing it.
  SyncCommand(std::string_view key, std::shared_ptr<Attr> value);
  SyncCommand(std::string_view key, std::string_view value);
  /// Bytes travel as Base64.
  SyncCommand(std::string_view key, std::span<const std::uint8_t> value);
  explicit SyncCommand(std::shared_ptr<Attr> value) : SyncCommand(DefaultKey, std::move(value)) {}
  explicit SyncCommand(std::string_view value) : SyncCommand(DefaultKey, value) {}
  explicit SyncCommand(std::span<const std::uint8_t> value) : SyncCommand(DefaultKey, value) {}
};

/// Carries an analytics event along with the player's commands.
class EventCommand final : public Command {
 public:
  EventCommand(std::string_view name, std::shared_ptr<Attr> data);
};

class PurchaseCommand final : public Command {
 public:
  PurchaseCommand(std::string_view receipt, std::string_view store);
};

class PushEnabledCommand final : public Command {
 public:
  PushEnabledCommand(std::string_view token, bool userAllowsNotification);
};

}  // namespace Quarrow::ServerSync
