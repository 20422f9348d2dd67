#pragma once

#include <optional>

#include "engine/core/Callback.h"
#include "framework/realtime/transport/NetworkMessage.h"

/// A WebSocket's message as the framework's transports know messages: its body is one text.
namespace Quarrow::WebSockets {

/// Gives the whole text each time, and throws when it is asked for anything else.
class WebSocketsTextReader final : public IO::IReader {
 public:
  explicit WebSocketsTextReader(std::string content) : _content(std::move(content)) {}
  std::string ReadString() override { return _content; }

  bool ReadBoolean() override { Refuse(); }
  std::uint8_t ReadByte() override { Refuse(); }
  std::vector<std::uint8_t> ReadBytes(std::int32_t) override { Refuse(); }
  double ReadDouble() override { Refuse(); }
  std::int16_t ReadInt16() override { Refuse(); }
  std::int32_t ReadInt32() override { Refuse(); }
  std::int64_t ReadInt64() override { Refuse(); }
  float ReadSingle() override { Refuse(); }
  std::uint16_t ReadUInt16() override { Refuse(); }
  std::uint32_t ReadUInt32() override { Refuse(); }
  std::uint64_t ReadUInt64() override { Refuse(); }

 private:
  [[noreturn]] static void Refuse() { throw Engine::NotImplementedError("Only a text can be read"); }

  std::string _content;
};

/// Takes one text, and throws when it is given more or anything else.
class WebSocketsTextWriter final : public IO::IWriter {
 public:
  using IWriter::Write;
  void Write(std::string_view value) override {
    if (_content) throw Engine::InvalidOperationError("Writer content is already set");
    _content = value;
  }
  std::string ToString() const { return _content.value_or(""); }

  void Write(bool) override { Refuse(); }
  void Write(std::span<const std::uint8_t>, std::int32_t, std::int32_t) override { Refuse(); }
  void Write(std::span<const std::uint8_t>, std::int32_t) override { Refuse(); }
  void Write(std::int8_t) override { Refuse(); }
  void Write(std::uint8_t) override { Refuse(); }
  void Write(char16_t) override { Refuse(); }
  void Write(std::int16_t) override { Refuse(); }
  void Write(std::uint16_t) override { Refuse(); }
  void Write(std::int32_t) override { Refuse(); }
  void Write(std::uint32_t) override { Refuse(); }
  void Write(std::int64_t) override { Refuse(); }
  void Write(std::uint64_t) override { Refuse(); }
  void Write(float) override { Refuse(); }
  void Write(double) override { Refuse(); }

 private:
  [[noreturn]] static void Refuse() { throw Engine::NotImplementedError("Only a text can be written"); }

  std::optional<std::string> _content;
};

class WebSocketNetworkMessage final : public Network::INetworkMessage {
 public:
  using Sender = Engine::Callback<void(const Network::NetworkMessageData&, std::string)>;

  WebSocketNetworkMessage(const Network::NetworkMessageData& data, Sender sender)
      : _data(data), _sender(std::move(sender)) {}
  IO::IWriter& GetWriter() override { return _writer; }
  void Send() override { _sender(_data, _writer.ToString()); }

 private:
  Network::NetworkMessageData _data;
  Sender _sender;
  WebSocketsTextWriter _writer;
};

}  // namespace Quarrow::WebSockets
