#pragma once

#include <string>
#include <vector>

#include "framework/core/io/INetworkShareable.h"

namespace Quarrow::Lockstep {

class ClientCommandData;
class ClientTurnData;
class LockstepCommandFactory;

/// A command as the host sees it: bytes that only the players understand.
class ServerCommandData final : public IO::INetworkShareable {
 public:
  ServerCommandData() = default;
  ServerCommandData(std::uint32_t id, std::uint8_t playerNumber, std::vector<std::uint8_t> command)
      : _id(id), _playerNumber(playerNumber), _command(std::move(command)) {}

  std::uint32_t GetId() const { return _id; }
  void SetId(std::uint32_t value) { _id = value; }
  std::uint8_t GetPlayerNumber() const { return _playerNumber; }
  void SetPlayerNumber(std::uint8_t value) { _playerNumber = value; }
  /// The type byte and the body; empty when there is no command.
  const std::vector<std::uint8_t>& GetCommand() const { return _command; }

  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;
  /// Throws for a command that the factory can't read.
  ClientCommandData ToClient(const LockstepCommandFactory& factory) const;
  std::string ToString() const;

 private:
  std::uint32_t _id = 0;
  std::uint8_t _playerNumber = 0;
  std::vector<std::uint8_t> _command;
};

/// The commands that the host received during one turn, in their order.
class ServerTurnData final : public IO::INetworkShareable {
 public:
  /// The count travels as one byte.
  static constexpr int kMaxCommands = 255;
  static const ServerTurnData Empty;

  ServerTurnData() = default;
  explicit ServerTurnData(std::vector<ServerCommandData> commands) : _commands(std::move(commands)) {}

  int GetCommandCount() const { return static_cast<int>(_commands.size()); }
  const std::vector<ServerCommandData>& GetCommands() const { return _commands; }
  static bool IsNullOrEmpty(const ServerTurnData* turn) { return !turn || turn->_commands.empty(); }
  void AddCommand(ServerCommandData command) { _commands.push_back(std::move(command)); }
  void Clear() { _commands.clear(); }

  /// Takes the bytes and throws: players read turns as `ClientTurnData`.
  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;
  ClientTurnData ToClient(const LockstepCommandFactory& factory) const;
  std::string ToString() const;

 private:
  std::vector<ServerCommandData> _commands;
};

}  // namespace Quarrow::Lockstep
