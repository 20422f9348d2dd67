#pragma once

#include "engine/core/Callback.h"
#include "engine/net/rooms/RoomTypes.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/realtime/transport/NetworkMessage.h"

/// How the framework's messages travel as the events of a room: the type is the event's code, and the body
/// its content.
namespace Quarrow::Network {

/// The codes that the transport keeps for itself.
namespace PhotonMsgType {
inline constexpr std::uint8_t PingMessageType = 196;
inline constexpr std::uint8_t PongMessageType = 197;
inline constexpr std::uint8_t BackendEnv = 198;
inline constexpr std::uint8_t Fail = 199;
inline constexpr std::uint8_t Lowest = PingMessageType;
}  // namespace PhotonMsgType

class PhotonNetworkMessage final : public INetworkMessage {
 public:
  using Endpoint = Engine::Callback<void(const NetworkMessageData&, const std::vector<std::uint8_t>&)>;

  /// Throws for one of the transport's own types.
  PhotonNetworkMessage(const NetworkMessageData& data, Endpoint endpoint)
      : _data(data), _endpoint(std::move(endpoint)) {
    if (data.MessageType >= PhotonMsgType::Lowest) throw Engine::ArgumentError("Message type is too big.");
  }

  IWriter& GetWriter() override { return _writer; }
  void Send() override { _endpoint(_data, _writer.GetBytes()); }

 private:
  NetworkMessageData _data;
  Endpoint _endpoint;
  IO::SystemBinaryWriter _writer;
};

/// How the host addresses a message: to the client that it names, or to all.
inline Engine::RoomEventOptions AddressToClients(const NetworkMessageData& data) {
  Engine::RoomEventOptions options{.IsReliable = !data.Unreliable};
  if (data.ClientId != 0) options.TargetActors = {data.ClientId};
  return options;
}

}  // namespace Quarrow::Network
