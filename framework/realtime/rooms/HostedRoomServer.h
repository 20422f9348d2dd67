#pragma once

#include "engine/net/rooms/Room.h"
#include "framework/realtime/transport/DelegateList.h"
#include "framework/realtime/transport/INetworkServer.h"

namespace Quarrow::Network {

/// The transport of a match's host that runs inside the room service, as actor 0 of one room:
///
///     service.OnRoomCreated = [&](Engine::Room& room) {
///       transport = Make<HostedRoomServer>(room);
///       host = Make<LockstepNetworkServer>(*transport, matchmaking, nullptr);
///       transport->Start();
///       return true;
///     };
///
/// Clients are known by their actor numbers, and their pings are answered here. It stops when the room
/// closes, and the room closes when it stops or is destroyed.
class HostedRoomServer final : public INetworkServer, public Engine::IRoomHost, public Engine::Watched {
 public:
  explicit HostedRoomServer(Engine::Room& room);
  ~HostedRoomServer() override;

  bool IsRunning() const override { return _running; }
  /// The room's name.
  std::string GetId() const override { return _id; }
  void Start() override;
  void Stop() override;
  void Fail(const Base::Error& error) override;
  void AddDelegate(INetworkServerDelegate* delegate) override { _delegates.Add(delegate); }
  void RemoveDelegate(INetworkServerDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { _receiver = receiver; }
  int GetTimestamp() const override;
  bool IsLatencySupported() const override { return true; }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override;

 private:
  void OnActorJoined(int actor) override;
  void OnActorLeft(int actor) override;
  void OnEvent(const Engine::RoomEvent& event) override;
  void OnRoomClosed() override { Stop(); }
  void Send(const NetworkMessageData& data, const std::vector<std::uint8_t>& body);

  Engine::Ref<Engine::Room> _room;
  std::string _id;
  DelegateList<INetworkServerDelegate> _delegates;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  bool _running = false;
};

}  // namespace Quarrow::Network
