#pragma once

#include "framework/core/Error.h"
#include "framework/realtime/transport/NetworkMessage.h"

namespace Quarrow::Network {

/// Hears of the host's clients. Implementers are `Engine::Watched`.
class INetworkServerDelegate {
 public:
  virtual ~INetworkServerDelegate() = default;
  virtual void OnServerStarted() = 0;
  virtual void OnServerStopped() = 0;
  virtual void OnClientConnected(std::uint8_t clientId) = 0;
  virtual void OnClientDisconnected(std::uint8_t clientId) = 0;
  virtual void OnMessageReceived(const NetworkMessageData& data) = 0;
  virtual void OnNetworkError(const Base::Error& error) = 0;
};

/// The host's end of all connections.
class INetworkServer : public INetworkMessageSender {
 public:
  virtual bool IsRunning() const = 0;
  /// Names the match.
  virtual std::string GetId() const = 0;
  virtual void Start() = 0;
  virtual void Stop() = 0;
  /// Tells every client why the host gives up.
  virtual void Fail(const Base::Error& error) = 0;
  virtual void AddDelegate(INetworkServerDelegate* delegate) = 0;
  virtual void RemoveDelegate(INetworkServerDelegate* delegate) = 0;
  /// There is one receiver; null leaves none.
  virtual void RegisterReceiver(INetworkMessageReceiver* receiver) = 0;
  /// Milliseconds of the clock that `INetworkClient::GetDelay` compares with.
  virtual int GetTimestamp() const = 0;
  virtual bool IsLatencySupported() const = 0;
};

}  // namespace Quarrow::Network
