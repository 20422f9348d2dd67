#pragma once

#include "framework/core/Error.h"
#include "framework/realtime/transport/NetworkMessage.h"

namespace Quarrow::Network {

/// Hears of a client's connection. Implementers are `Engine::Watched`, as receivers of messages are.
class INetworkClientDelegate {
 public:
  virtual ~INetworkClientDelegate() = default;
  virtual void OnClientConnected() = 0;
  virtual void OnClientDisconnected() = 0;
  virtual void OnMessageReceived(const NetworkMessageData& data) = 0;
  virtual void OnNetworkError(const Base::Error& error) = 0;
};

/// A player's end of the connection to the host. What it sends goes to the host.
class INetworkClient : public INetworkMessageSender {
 public:
  /// 0 while the host knows no such client.
  virtual std::uint8_t GetClientId() const = 0;
  virtual bool IsConnected() const = 0;
  virtual void Connect() = 0;
  virtual void Disconnect() = 0;
  virtual void AddDelegate(INetworkClientDelegate* delegate) = 0;
  virtual void RemoveDelegate(INetworkClientDelegate* delegate) = 0;
  /// There is one receiver; null leaves none.
  virtual void RegisterReceiver(INetworkMessageReceiver* receiver) = 0;
  /// Milliseconds since that timestamp of the host.
  virtual int GetDelay(int networkTimestamp) const = 0;
  virtual bool IsLatencySupported() const = 0;
  /// Milliseconds; -1 when unknown.
  virtual int GetLatency() const = 0;
};

}  // namespace Quarrow::Network
