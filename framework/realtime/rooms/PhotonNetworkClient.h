#pragma once

#include "framework/core/scheduling/ScheduledAction.h"
#include "framework/realtime/rooms/PhotonNetworkBase.h"
#include "framework/realtime/transport/DelegateList.h"
#include "framework/realtime/transport/INetworkClient.h"

namespace Quarrow::Network {

/// A player in a room. It pings the server and reports when no answer comes, but leaves it to its delegates
/// to give up.
class PhotonNetworkClient final : public PhotonNetworkBase, public INetworkClient {
 public:
  /// The address of the backend that this client plays on, which the room is told.
  const std::string& GetBackendEnv() const { return _backendEnv; }
  void SetBackendEnv(std::string value) { _backendEnv = std::move(value); }
  /// Without one there are no pings.
  void SetScheduler(Utils::IUpdateScheduler* scheduler);
  /// Sends a ping, which counts as lost until the next pong.
  void Ping();

  std::uint8_t GetClientId() const override {
    return static_cast<std::uint8_t>(GetService().GetLocalActor());
  }
  bool IsConnected() const override { return GetState() == ConnState::Connected; }
  void Connect() override { DoConnect(); }
  void Disconnect() override;
  void AddDelegate(INetworkClientDelegate* delegate) override { _delegates.Add(delegate); }
  void RemoveDelegate(INetworkClientDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { _receiver = receiver; }
  int GetDelay(int networkTimestamp) const override;
  bool IsLatencySupported() const override { return true; }
  int GetLatency() const override { return GetService().GetRoundTripTime(); }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override {
    return CreateRoomMessage(data);
  }

 private:
  void OnNetworkError(const Base::Error& error) override;
  void OnConnected() override;
  void OnDisconnected() override;
  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override;
  void StartPings();
  void StopPings();
  void OnPingDue();

  std::string _backendEnv;
  Engine::Ref<Utils::IUpdateScheduler> _scheduler;
  DelegateList<INetworkClientDelegate> _delegates;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  std::shared_ptr<Utils::ScheduledAction> _pingAction;
  int _pendingPings = 0;
};

}  // namespace Quarrow::Network
