#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/realtime/lockstep/LockstepConfig.h"

namespace Quarrow::Attributes {
class Attr;
}

/// The messages of a match. Unless told otherwise, the host sends them to one client.
namespace Quarrow::Lockstep {

using Attributes::Attr;

namespace LockstepMsgType {

/// From a client: one `ServerCommandData`.
inline constexpr std::uint8_t Command = 2;
/// A `ClientTurnData` with commands.
inline constexpr std::uint8_t Turn = 3;
inline constexpr std::uint8_t EmptyTurns = 4;
inline constexpr std::uint8_t ClientSetup = 5;
/// From a client.
inline constexpr std::uint8_t PlayerReady = 6;
inline constexpr std::uint8_t ClientStart = 7;
/// From a client: an `AttrMessage` with its result.
inline constexpr std::uint8_t PlayerFinish = 8;
/// An `AttrMessage` with the player's part of the final result.
inline constexpr std::uint8_t ClientEnd = 9;
inline constexpr std::uint8_t ClientConnectionStatus = 10;
/// An `AttrMessage` without data.
inline constexpr std::uint8_t MatchIsOver = 11;

}  // namespace LockstepMsgType

/// What every client has to share, sent as soon as it is connected.
struct ClientSetupMessage final : IO::INetworkShareable {
  ClientSetupMessage() = default;
  ClientSetupMessage(const LockstepConfig& config, const LockstepGameParams& gameParams)
      : Config(config), GameParams(gameParams) {}
  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;

  LockstepConfig Config;
  LockstepGameParams GameParams;
};

/// The player is ready, or returns to a match that runs.
struct PlayerReadyMessage final : IO::INetworkShareable {
  PlayerReadyMessage() = default;
  PlayerReadyMessage(std::string playerId, int currentTurn, std::string version)
      : PlayerId(std::move(playerId)), CurrentTurn(currentTurn), Version(std::move(version)) {}
  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;

  /// The secret by which the host knows the player.
  std::string PlayerId;
  /// How many turns the client has already.
  int CurrentTurn = 0;
  std::string Version;
};

struct ClientStartMessage final : IO::INetworkShareable {
  ClientStartMessage() = default;
  ClientStartMessage(int serverTimestamp, int startTime, std::vector<std::string> playerIds)
      : ServerTimestamp(serverTimestamp), StartTime(startTime), PlayerIds(std::move(playerIds)) {}
  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;

  int ServerTimestamp = 0;
  /// What the clients' clock showed at that moment.
  int StartTime = 0;
  /// By player number; empty for all but the one who gets the message.
  std::vector<std::string> PlayerIds;
};

struct EmptyTurnsMessage final : IO::INetworkShareable {
  EmptyTurnsMessage() = default;
  explicit EmptyTurnsMessage(int emptyTurns) : EmptyTurns(emptyTurns) {}
  void Deserialize(IO::IReader& reader) override { EmptyTurns = reader.ReadByte(); }
  void Serialize(IO::IWriter& writer) const override { writer.Write(static_cast<std::uint8_t>(EmptyTurns)); }

  /// At most 255.
  int EmptyTurns = 0;
};

/// Another player dropped out or came back.
struct ClientChangedConnectionStatusMessage final : IO::INetworkShareable {
  ClientChangedConnectionStatusMessage() = default;
  ClientChangedConnectionStatusMessage(std::uint8_t clientId, bool connected)
      : CliendId(clientId), Connected(connected) {}
  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;

  std::uint8_t CliendId = 0;
  bool Connected = false;
};

/// A tree as JSON, or nothing.
struct AttrMessage final : IO::INetworkShareable {
  AttrMessage() = default;
  explicit AttrMessage(std::shared_ptr<Attr> data) : Data(std::move(data)) {}
  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;

  std::shared_ptr<Attr> Data;
};

/// The same on the wire, for those who think of the result.
struct PlayerFinishedMessage final : IO::INetworkShareable {
  PlayerFinishedMessage() = default;
  explicit PlayerFinishedMessage(std::shared_ptr<Attr> result) : Result(std::move(result)) {}
  void Deserialize(IO::IReader& reader) override { Result = IO::Read<AttrMessage>(reader).Data; }
  void Serialize(IO::IWriter& writer) const override { AttrMessage(Result).Serialize(writer); }

  std::shared_ptr<Attr> Result;
};

}  // namespace Quarrow::Lockstep
