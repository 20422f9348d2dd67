#pragma once

#include "framework/realtime/rooms/PhotonNetworkBase.h"
#include "framework/realtime/transport/DelegateList.h"
#include "framework/realtime/transport/INetworkServer.h"

namespace Quarrow::Network {

/// The host of a match as one of a room's actors, for a room that the service doesn't host itself.
class PhotonNetworkServer final : public PhotonNetworkBase, public INetworkServer {
 public:
  /// The server's actor in the room that the world's own service client is in.
  static int GetPhotonPlayerId() { return GetServerActor(Engine::RoomClient::Get()); }

  bool IsRunning() const override { return GetState() == ConnState::Connected; }
  /// The room's name.
  std::string GetId() const override { return GetService().GetRoomName(); }
  void Start() override { DoConnect(); }
  void Stop() override { DoDisconnect(); }
  void Fail(const Base::Error& error) override;
  void AddDelegate(INetworkServerDelegate* delegate) override { _delegates.Add(delegate); }
  void RemoveDelegate(INetworkServerDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { _receiver = receiver; }
  int GetTimestamp() const override { return GetService().GetServerTimestamp(); }
  bool IsLatencySupported() const override { return true; }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override {
    return CreateRoomMessage(data);
  }

 private:
  void OnNetworkError(const Base::Error& error) override;
  void OnConnected() override;
  void OnDisconnected() override;
  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override;
  void OnPlayerConnected(int actor) override;
  void OnPlayerDisconnected(int actor) override;

  DelegateList<INetworkServerDelegate> _delegates;
  Engine::Ref<INetworkMessageReceiver> _receiver;
};

}  // namespace Quarrow::Network
