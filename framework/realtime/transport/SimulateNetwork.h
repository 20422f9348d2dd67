#pragma once

#include <deque>

#include "framework/realtime/transport/LocalNetwork.h"
#include "framework/realtime/transport/NetworkWrappers.h"

namespace Quarrow::Network {

/// A link that can hold messages back, in either direction, and release them later: all at once, or one by
/// one. Wraps a client or a server; whoever uses the wrapper notices nothing.
class SimulateNetworkBase : public INetworkMessageReceiver, public Engine::Watched {
 public:
  bool IsReceptionBlocked() const { return _blockReception; }
  bool IsEmissionBlocked() const { return _blockEmission; }
  /// Unblocking releases everything that was held back, in its order.
  void SetBlockReception(bool value);
  void SetBlockEmission(bool value);

  /// Release the oldest message; false when there is none.
  bool ReceiveNextMessage();
  bool SendNextMessage();
  /// Drops all messages that are held back.
  void ClearSimulationData();

  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override;

 protected:
  explicit SimulateNetworkBase(INetworkMessageSender& inner) : _inner(inner) {}

  std::unique_ptr<INetworkMessage> CreateOutgoing(const NetworkMessageData& data);
  void SetReceiver(INetworkMessageReceiver* receiver) { _receiver = receiver; }
  virtual void NotifyDelegates(const NetworkMessageData& data) = 0;

 private:
  class HeldMessage;
  struct MessageInfo {
    NetworkMessageData Data;
    std::vector<std::uint8_t> Body;
  };

  void Receive(const NetworkMessageData& data, IReader& reader);

  INetworkMessageSender& _inner;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  std::deque<MessageInfo> _received;
  std::deque<MessageInfo> _sent;
  bool _blockReception = false;
  bool _blockEmission = false;
};

class SimulateNetworkClient final : public ClientWrapper<SimulateNetworkBase> {
 public:
  /// The client stays the caller's.
  explicit SimulateNetworkClient(INetworkClient& client) : ClientWrapper(client) {}
  explicit SimulateNetworkClient(LocalNetworkServer* server);

  void Connect() override;
  void Disconnect() override;

 private:
  explicit SimulateNetworkClient(std::unique_ptr<INetworkClient> client);

  std::unique_ptr<INetworkClient> _owned;
};

class SimulateNetworkServer final : public ServerWrapper<SimulateNetworkBase> {
 public:
  /// The server stays the caller's.
  explicit SimulateNetworkServer(INetworkServer& server) : ServerWrapper(server) {}

  void Start() override;
  void Stop() override;
};

}  // namespace Quarrow::Network
