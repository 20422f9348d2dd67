/*
 * Holds and writes the host's form of commands and turns, in which a command is an id, a player
 * number and bytes that stay unread. Only ToClient has those bytes interpreted, through the
 * factory it is given. A turn is written as a count byte followed by its commands in order.
 */
#include "framework/realtime/lockstep/ServerTurnData.h"

#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/core/text/Format.h"
#include "framework/realtime/lockstep/ClientTurnData.h"

namespace Quarrow::Lockstep {

const ServerTurnData ServerTurnData::Empty;

void ServerCommandData::Deserialize(IO::IReader& reader) {
  _id = reader.ReadUInt32();
  _playerNumber = reader.ReadByte();
  const std::int32_t length = reader.ReadInt32();
  // A length of zero or less means no command, and nothing more is read for it.
  _command = length > 0 ? reader.ReadBytes(length) : std::vector<std::uint8_t>();
  if (length > 0 && _command.size() != static_cast<std::size_t>(length))
    throw Engine::FormatError("A command is shorter than it says");
}

void ServerCommandData::Serialize(IO::IWriter& writer) const {
  const auto length = static_cast<std::int32_t>(_command.size());
  writer.Write(_id);
  writer.Write(_playerNumber);
  writer.Write(length);
  writer.Write(_command, length);
}

// Converts by writing the command out and reading it back as a ClientCommandData, so both classes
// have to agree on the byte layout.
ClientCommandData ServerCommandData::ToClient(const LockstepCommandFactory& factory) const {
  IO::SystemBinaryWriter writer;
  Serialize(writer);
  IO::SystemBinaryReader reader(writer.GetBytes());
  ClientCommandData command;
  command.Deserialize(factory, reader);
  return command;
}

std::string ServerCommandData::ToString() const {
  return Utils::Format("[ServerCommandData:{0} {1}]", _id, int{_playerNumber});
}

void ServerTurnData::Deserialize(IO::IReader& reader) {
  _commands.clear();
  for (int count = reader.ReadByte(); count > 0; --count)
    _commands.push_back(IO::Read<ServerCommandData>(reader));
  throw Engine::NotImplementedError("A turn of the host is never read back");
}

void ServerTurnData::Serialize(IO::IWriter& writer) const {
  // AddCommand and the constructor don't check the number, so it is checked here: cast to a byte,
  // 256 would become 0.
  if (_commands.size() > kMaxCommands)
    throw Engine::InvalidOperationError("A turn can't carry more than 255 commands");
  writer.Write(static_cast<std::uint8_t>(_commands.size()));
  for (const ServerCommandData& command : _commands) command.Serialize(writer);
}

// One unreadable command makes the whole conversion throw, so no partly filled turn is returned.
ClientTurnData ServerTurnData::ToClient(const LockstepCommandFactory& factory) const {
  ClientTurnData turn;
  for (const ServerCommandData& command : _commands)
    turn.AddCommand(std::make_shared<ClientCommandData>(command.ToClient(factory)));
  return turn;
}

std::string ServerTurnData::ToString() const {
  return Utils::Format("[ServerTurnData:{0}]", GetCommandCount());
}

}  // namespace Quarrow::Lockstep
