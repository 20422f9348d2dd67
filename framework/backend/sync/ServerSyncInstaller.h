#pragma once

#include "framework/backend/sync/CommandQueue.h"
#include "framework/core/dependency/Installer.h"

namespace Quarrow::ServerSync {

/// Binds the command queue with its bridge to scripts, and the receiver of pushed commands.
class ServerSyncInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData : CommandQueueSettings {
    /// A queue that drops every command.
    bool UseEmpty = false;
    BOOST_DESCRIBE_CLASS(SettingsData, (CommandQueueSettings), (UseEmpty), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<CommandQueue> CreateCommandQueue();
  void SetupCommandQueue(CommandQueue& queue);
};

}  // namespace Quarrow::ServerSync
