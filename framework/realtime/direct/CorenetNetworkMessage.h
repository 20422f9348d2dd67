#pragma once

#include "engine/net/direct/DirectNetwork.h"
#include "framework/core/Error.h"
#include "framework/core/io/SimpleReader.h"
#include "framework/core/io/SimpleWriter.h"
#include "framework/realtime/transport/NetworkMessage.h"

/// How the framework's messages travel as those of the engine's direct connections.
namespace Quarrow::Network {

namespace CorenetMsgType {
/// The server gives up; holds the error's text.
inline constexpr int Fail = Engine::DirectMessageType::FirstFree;
inline constexpr int Highest = Fail;
/// The engine's types of the framework's messages that are handled.
inline constexpr int First = Highest + 1;
inline constexpr int Last = 254;
/// The framework's type of one of the engine's.
constexpr std::uint8_t ConvertType(int type) {
  return static_cast<std::uint8_t>(type - First);
}
}  // namespace CorenetMsgType

class CorenetNetworkReader final : public IO::SimpleReader {
 public:
  explicit CorenetNetworkReader(Engine::WireReader& reader) : _reader(reader) {}

  bool ReadBoolean() override { return _reader.ReadFlag(); }
  std::uint8_t ReadByte() override { return _reader.Read<std::uint8_t>(); }
  double ReadDouble() override { return _reader.Read<double>(); }
  std::int16_t ReadInt16() override { return _reader.Read<std::int16_t>(); }
  std::int32_t ReadInt32() override { return _reader.Read<std::int32_t>(); }
  std::int64_t ReadInt64() override { return _reader.Read<std::int64_t>(); }
  float ReadSingle() override { return _reader.Read<float>(); }
  std::string ReadString() override { return _reader.ReadText(); }
  std::uint16_t ReadUInt16() override { return _reader.Read<std::uint16_t>(); }
  std::uint32_t ReadUInt32() override { return _reader.Read<std::uint32_t>(); }
  std::uint64_t ReadUInt64() override { return _reader.Read<std::uint64_t>(); }

 private:
  Engine::WireReader& _reader;
};

class CorenetNetworkWriter final : public IO::SimpleWriter {
 public:
  explicit CorenetNetworkWriter(Engine::WireWriter& writer) : _writer(writer) {}

  using SimpleWriter::Write;
  void Write(bool value) override { _writer.WriteFlag(value); }
  void Write(std::string_view value) override { _writer.WriteText(value); }
  void Write(std::int8_t value) override { _writer.Write(value); }
  void Write(std::uint8_t value) override { _writer.Write(value); }
  void Write(char16_t value) override { _writer.Write(value); }
  void Write(std::int16_t value) override { _writer.Write(value); }
  void Write(std::uint16_t value) override { _writer.Write(value); }
  void Write(std::int32_t value) override { _writer.Write(value); }
  void Write(std::uint32_t value) override { _writer.Write(value); }
  void Write(std::int64_t value) override { _writer.Write(value); }
  void Write(std::uint64_t value) override { _writer.Write(value); }
  void Write(float value) override { _writer.Write(value); }
  void Write(double value) override { _writer.Write(value); }

 private:
  Engine::WireWriter& _writer;
};

class CorenetNetworkMessage final : public INetworkMessage {
 public:
  /// With the channel.
  using Sender = Engine::Callback<void(int, const Engine::WireWriter&)>;

  CorenetNetworkMessage(const NetworkMessageData& data, Sender sender)
      : _message(Engine::StartDirectMessage(data.MessageType + CorenetMsgType::First)),
        _channel(data.Unreliable ? Engine::UdpHost::kUnreliable : Engine::UdpHost::kReliable),
        _sender(std::move(sender)) {
    constexpr int kHighestType = 207;
    if (data.MessageType > kHighestType) throw Engine::ArgumentError("Message type is too big.");
  }

  /// Throws once the message was sent.
  IWriter& GetWriter() override { return _writer.value(); }
  void Send() override {
    _writer.reset();
    _sender(_channel, _message);
  }

 private:
  Engine::WireWriter _message;
  std::optional<CorenetNetworkWriter> _writer{_message};
  int _channel;
  Sender _sender;
};

}  // namespace Quarrow::Network
