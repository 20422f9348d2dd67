#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/realtime/lockstep/LockstepCommandFactory.h"

namespace Quarrow::Lockstep {

class ServerCommandData;
class ServerTurnData;

/// A command with the player for whom it acts. Two are equal by their id and player, whatever the command.
class ClientCommandData {
 public:
  ClientCommandData() = default;
  /// With a random id. `finish` runs once the command was applied or refused.
  ClientCommandData(std::shared_ptr<const ILockstepCommand> command,
                    std::shared_ptr<ILockstepCommandLogic> finish, std::uint8_t playerNum);

  /// Null for a record that came without a command.
  const std::shared_ptr<const ILockstepCommand>& GetCommand() const { return _command; }
  std::uint32_t GetId() const { return _id; }
  void SetId(std::uint32_t value) { _id = value; }
  std::uint8_t GetPlayerNum() const { return _playerNum; }

  /// The length of the command is written, but reading goes by what the command itself takes.
  void Deserialize(const LockstepCommandFactory& factory, IO::IReader& reader);
  void Serialize(const LockstepCommandFactory& factory, IO::IWriter& writer) const;
  ServerCommandData ToServer(const LockstepCommandFactory& factory) const;

  void Finish() const;
  /// Calls the logic where the command is of the class. Throws without a command.
  bool Apply(const CommandClass& commandClass, ILockstepCommandLogic& logic) const;

  friend bool operator==(const ClientCommandData& a, const ClientCommandData& b) {
    return a._id == b._id && a._playerNum == b._playerNum;
  }
  std::int32_t GetHashCode() const { return static_cast<std::int32_t>(_id); }
  std::string ToString() const;

 private:
  std::shared_ptr<const ILockstepCommand> _command;
  std::shared_ptr<ILockstepCommandLogic> _finish;
  std::uint8_t _playerNum = 0;
  std::uint32_t _id = 0;
};

/// The commands of one turn, in the order in which they are applied. Whoever submitted a command and the turn
/// that brings it share one object.
class ClientTurnData {
 public:
  using Commands = std::vector<std::shared_ptr<const ClientCommandData>>;
  static const ClientTurnData Empty;

  ClientTurnData() = default;
  explicit ClientTurnData(Commands commands) : _commands(std::move(commands)) {}

  int GetCommandCount() const { return static_cast<int>(_commands.size()); }
  const Commands& GetCommands() const { return _commands; }
  static bool IsNullOrEmpty(const ClientTurnData* turn) { return !turn || turn->_commands.empty(); }
  void AddCommand(std::shared_ptr<const ClientCommandData> command) {
    _commands.push_back(std::move(command));
  }
  void Clear() { _commands.clear(); }

  void Deserialize(const LockstepCommandFactory& factory, IO::IReader& reader);
  void Serialize(const LockstepCommandFactory& factory, IO::IWriter& writer) const;
  ServerTurnData ToServer(const LockstepCommandFactory& factory) const;
  std::string ToString() const;

 private:
  Commands _commands;
};

}  // namespace Quarrow::Lockstep
