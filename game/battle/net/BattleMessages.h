#pragma once

#include <string>

#include "framework/core/io/INetworkShareable.h"

/// The messages that players exchange beside those of the lockstep protocol.
namespace Game::Network::Messages {

using Quarrow::IO::INetworkShareable;
using Quarrow::IO::IReader;
using Quarrow::IO::IWriter;

/// How the battle ended for the sender.
class EndBattleMessage final : public INetworkShareable {
 public:
  static constexpr std::uint8_t MessageType = 123;

  EndBattleMessage() = default;
  EndBattleMessage(std::uint8_t player1Points, std::uint8_t player2Points, int castleHealth1,
                   int castleHealth2)
      : _player1Points(player1Points),
        _player2Points(player2Points),
        _castleHealth1(castleHealth1),
        _castleHealth2(castleHealth2) {}

  /// The banners that a player took.
  std::uint8_t GetPlayer1Points() const { return _player1Points; }
  std::uint8_t GetPlayer2Points() const { return _player2Points; }
  bool RequiresSync() const { return false; }

  void Deserialize(IReader& reader) override {
    _player1Points = reader.ReadByte();
    _player2Points = reader.ReadByte();
    _castleHealth1 = reader.ReadInt32();
    _castleHealth2 = reader.ReadInt32();
  }
  void Serialize(IWriter& writer) const override {
    writer.Write(_player1Points);
    writer.Write(_player2Points);
    writer.Write(_castleHealth1);
    writer.Write(_castleHealth2);
  }

 private:
  std::uint8_t _player1Points = 0;
  std::uint8_t _player2Points = 0;
  std::int32_t _castleHealth1 = 0;
  std::int32_t _castleHealth2 = 0;
};

/// The state of the sender's battle at a turn. It is read, but the game never sends it.
class HashBattleMessage final : public INetworkShareable {
 public:
  static constexpr std::uint8_t MessageType = 124;

  HashBattleMessage() = default;
  HashBattleMessage(int turn, int hash) : _turn(turn), _hash(hash) {}

  int GetTurn() const { return _turn; }
  int GetHash() const { return _hash; }

  void Deserialize(IReader& reader) override {
    _turn = reader.ReadInt32();
    _hash = reader.ReadInt32();
  }
  void Serialize(IWriter& writer) const override {
    writer.Write(_turn);
    writer.Write(_hash);
  }

 private:
  std::int32_t _turn = 0;
  std::int32_t _hash = 0;
};

/// The code of the error with which the host turns a player away who is in the battle on another device.
inline constexpr int kPlayedElsewhere = 4005;

/// Shows the host, as soon as the sender is in the room, whose place it takes. It is ready much later.
struct PlayerTokenMessage final : INetworkShareable {
  static constexpr std::uint8_t MessageType = 125;

  PlayerTokenMessage() = default;
  explicit PlayerTokenMessage(std::string token) : Token(std::move(token)) {}
  void Deserialize(IReader& reader) override { Token = reader.ReadString(); }
  void Serialize(IWriter& writer) const override { writer.Write(Token); }

  std::string Token;
};

class StartBattleMessage final : public INetworkShareable {
 public:
  bool RequiresSync() const { return false; }
  void Deserialize(IReader&) override {}
  void Serialize(IWriter&) const override {}
};

}  // namespace Game::Network::Messages
