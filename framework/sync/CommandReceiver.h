#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "framework/sync/STCCommand.h"

namespace Quarrow::ServerSync {

/// Carries out the commands that the backend pushes. Each module registers those that it handles, by name.
class CommandReceiver final : public Engine::Watched {
 public:
  using CommandCallback = Engine::Callback<void(const STCCommand&)>;

  /// The listener hears of every command just before it is carried out. It replaces the one before.
  void SetListener(CommandCallback listener) { _onCommandExecuted = std::move(listener); }

  /// Throws for a name that is taken.
  void RegisterCommand(const std::string& name, std::shared_ptr<ISTCCommandFactory> factory);
  void RegisterCommand(const std::string& name, CommandCallback callback);
  /// For those who register at each login.
  void ReplaceCommand(const std::string& name, CommandCallback callback);
  void UnregisterCommand(const std::string& name) { _registeredCommands.erase(name); }

  /// Whether anybody knows the command. What carrying it out throws reaches the caller.
  bool Receive(const AttrDic& data, std::string& commandId);

 private:
  CommandCallback _onCommandExecuted;
  std::map<std::string, std::shared_ptr<ISTCCommandFactory>> _registeredCommands;
};

}  // namespace Quarrow::ServerSync
