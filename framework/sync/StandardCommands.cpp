#include "framework/sync/StandardCommands.h"

#include "engine/core/Base64.h"
#include "framework/attributes/MakeDic.h"

namespace Quarrow::ServerSync {

using Attributes::MakeDic;

SyncCommand::SyncCommand(std::string_view key, std::shared_ptr<Attr> value)
    : Command("sync", MakeDic({{"key", key}, {"value", std::move(value)}}), /*unique=*/true) {}

SyncCommand::SyncCommand(std::string_view key, std::string_view value)
    : SyncCommand(key, Attributes::MakeValue(value)) {}

SyncCommand::SyncCommand(std::string_view key, std::span<const std::uint8_t> value)
    : SyncCommand(key, Engine::ToBase64(std::string(value.begin(), value.end()))) {}

EventCommand::EventCommand(std::string_view name, std::shared_ptr<Attr> data)
    : Command("event", MakeDic({{"type", name}, {"data", std::move(data)}}), /*unique=*/false,
              /*atomic=*/false) {}

PurchaseCommand::PurchaseCommand(std::string_view receipt, std::string_view store)
    : Command("purchase", MakeDic({{"receipt", receipt}, {"gateway", store}}), /*unique=*/false,
              /*atomic=*/false) {}

PushEnabledCommand::PushEnabledCommand(std::string_view token, bool userAllowsNotification)
    : Command("push_enabled",
              MakeDic({{"token", token}, {"user_allows_notification", userAllowsNotification}})) {}

}  // namespace Quarrow::ServerSync
