#include "framework/sync/CommandReceiver.h"

namespace Quarrow::ServerSync {
namespace {

class CallbackSTCCommand final : public STCCommand {
 public:
  using Callback = CommandReceiver::CommandCallback;

  class Factory final : public ISTCCommandFactory {
   public:
    Factory(std::string name, Callback callback) : _name(std::move(name)), _callback(std::move(callback)) {}
    std::unique_ptr<STCCommand> Create(const AttrDic& data) override {
      return std::make_unique<CallbackSTCCommand>(_name, data, _callback);
    }

   private:
    std::string _name;
    Callback _callback;
  };

  CallbackSTCCommand(std::string name, const AttrDic& data, Callback callback)
      : STCCommand(std::move(name), data), _callback(std::move(callback)) {}
  void Exec() override { _callback(*this); }

 private:
  Callback _callback;
};

}  // namespace

void CommandReceiver::RegisterCommand(const std::string& name, std::shared_ptr<ISTCCommandFactory> factory) {
  if (!factory) throw Engine::ArgumentError("Invalid Command Factory");
  if (name.empty()) throw Engine::ArgumentError("Invalid command name");
  if (!_registeredCommands.emplace(name, std::move(factory)).second) {
    throw Engine::InvalidOperationError("Already registered STC Command");
  }
}

void CommandReceiver::RegisterCommand(const std::string& name, CommandCallback callback) {
  RegisterCommand(name, std::make_shared<CallbackSTCCommand::Factory>(name, std::move(callback)));
}

void CommandReceiver::ReplaceCommand(const std::string& name, CommandCallback callback) {
  UnregisterCommand(name);
  RegisterCommand(name, std::move(callback));
}

bool CommandReceiver::Receive(const AttrDic& data, std::string& commandId) {
  commandId = STCCommand::GetId(data);
  const auto found = _registeredCommands.find(STCCommand::GetName(data));
  if (found == _registeredCommands.end()) return false;
  const std::shared_ptr<ISTCCommandFactory> factory = found->second;
  const std::unique_ptr<STCCommand> command = factory->Create(data);
  _onCommandExecuted(*Engine::Require(command));
  command->Exec();
  return true;
}

}  // namespace Quarrow::ServerSync
