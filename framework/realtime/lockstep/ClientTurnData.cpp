#include "framework/realtime/lockstep/ClientTurnData.h"

#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/Format.h"
#include "framework/realtime/lockstep/ServerTurnData.h"

namespace Quarrow::Lockstep {

const ClientTurnData ClientTurnData::Empty;

ClientCommandData::ClientCommandData(std::shared_ptr<const ILockstepCommand> command,
                                     std::shared_ptr<ILockstepCommandLogic> finish, std::uint8_t playerNum)
    : _command(std::move(command)),
      _finish(std::move(finish)),
      _playerNum(playerNum),
      _id(Utils::RandomUtils::GenerateUint()) {}

void ClientCommandData::Deserialize(const LockstepCommandFactory& factory, IO::IReader& reader) {
  _id = reader.ReadUInt32();
  _playerNum = reader.ReadByte();
  const std::int32_t length = reader.ReadInt32();
  _command = length > 0 ? factory.Read(reader) : nullptr;
}

void ClientCommandData::Serialize(const LockstepCommandFactory& factory, IO::IWriter& writer) const {
  ToServer(factory).Serialize(writer);
}

ServerCommandData ClientCommandData::ToServer(const LockstepCommandFactory& factory) const {
  IO::SystemBinaryWriter writer;
  if (_command) factory.Write(writer, *_command);
  return {_id, _playerNum, writer.GetBytes()};
}

void ClientCommandData::Finish() const {
  if (_finish && _command) _finish->Apply(*_command, _playerNum);
}

bool ClientCommandData::Apply(const CommandClass& commandClass, ILockstepCommandLogic& logic) const {
  if (!commandClass.Matches(*Engine::Require(_command))) return false;
  logic.Apply(*_command, _playerNum);
  return true;
}

std::string ClientCommandData::ToString() const {
  const ILockstepCommand* command = _command.get();
  return Utils::Format("[ClientCommandData:{0} {1} {2}]", _id, int{_playerNum},
                       command ? Engine::Readable(typeid(*command).name()) : "");
}

void ClientTurnData::Deserialize(const LockstepCommandFactory& factory, IO::IReader& reader) {
  _commands.clear();
  for (int count = reader.ReadByte(); count > 0; --count) {
    const auto command = std::make_shared<ClientCommandData>();
    command->Deserialize(factory, reader);
    _commands.push_back(command);
  }
}

void ClientTurnData::Serialize(const LockstepCommandFactory& factory, IO::IWriter& writer) const {
  ToServer(factory).Serialize(writer);
}

ServerTurnData ClientTurnData::ToServer(const LockstepCommandFactory& factory) const {
  ServerTurnData turn;
  for (const auto& command : _commands) {
    if (command) turn.AddCommand(command->ToServer(factory));
  }
  return turn;
}

std::string ClientTurnData::ToString() const {
  return Utils::Format("[ClientTurnData:{0}]", GetCommandCount());
}

}  // namespace Quarrow::Lockstep
