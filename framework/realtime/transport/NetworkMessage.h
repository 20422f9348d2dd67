#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "framework/core/io/INetworkShareable.h"

/// Messages between the players of a match and its host. Each is a header and a body in the binary form of
/// `Quarrow::IO`; a transport carries both, whatever they mean.
namespace Quarrow::Network {

using IO::INetworkShareable;
using IO::IReader;
using IO::IWriter;

struct NetworkMessageData {
  std::uint8_t MessageType = 0;
  /// May get lost on the way.
  bool Unreliable = false;
  /// On the host, the client that a message comes from or goes to; 0 stands for all clients, and on a client
  /// for the host.
  std::uint8_t ClientId = 0;
  /// The bytes of the body, once it has arrived.
  std::int32_t MessageLength = 0;

  /// The length doesn't count.
  friend bool operator==(const NetworkMessageData& a, const NetworkMessageData& b) {
    return a.MessageType == b.MessageType && a.Unreliable == b.Unreliable && a.ClientId == b.ClientId;
  }
  std::int32_t GetHashCode() const;
  std::string ToString() const;
};

/// A message on its way out: write its body, then send it.
class INetworkMessage {
 public:
  virtual ~INetworkMessage() = default;
  virtual IWriter& GetWriter() = 0;
  virtual void Send() = 0;
};

class INetworkMessageSender {
 public:
  virtual ~INetworkMessageSender() = default;
  virtual std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) = 0;
};

/// The one that reads the bodies.
class INetworkMessageReceiver {
 public:
  virtual ~INetworkMessageReceiver() = default;
  virtual void OnMessageReceived(const NetworkMessageData& data, IReader& reader) = 0;
};

inline namespace NetworkMessageSenderExtensions {

void SendMessage(INetworkMessageSender& sender, const NetworkMessageData& data,
                 const INetworkShareable& object);
/// The bytes as they are, without a length of their own.
void SendMessage(INetworkMessageSender& sender, const NetworkMessageData& data,
                 std::span<const std::uint8_t> body);

}  // namespace NetworkMessageSenderExtensions
}  // namespace Quarrow::Network
