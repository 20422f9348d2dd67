#pragma once

#include "engine/scene/Component.h"
#include "framework/core/Error.h"
#include "framework/core/IDisposable.h"
#include "framework/realtime/rooms/PhotonNetworkConfig.h"
#include "framework/realtime/transport/NetworkMessage.h"

namespace Quarrow::Network {

/// What the client and the server in a room have in common: the way from the service through its lobby into
/// the room, and the exchange of messages there. The server is the actor whom the room's property "server"
/// names, and otherwise the service's own host.
class PhotonNetworkBase : public Engine::Component, public Engine::IRoomListener, public virtual IDisposable {
 public:
  enum class ConnState : int { Disconnected = 0, Connecting = 1, Connected = 2, Disconnecting = 3 };
  /// The codes of the errors.
  enum class ErrorType : int {
    ConnectionError = 0,
    ConnectionLostError = 1,
    CreateRoomError = 2,
    JoinRoomError = 3,
    CustomAuthError = 4,
    UnresponsiveServerError = 5
  };

  PhotonNetworkConfig Config;

  ConnState GetState() const { return _state; }
  /// The world's own, unless another was set. It serves one endpoint at a time.
  Engine::RoomClient& GetService() const;
  void SetService(Engine::RoomClient* service) { _service = service; }

  /// Disconnects and destroys the component.
  void Dispose() override;
  void OnFrame() override { Config.CustomPhotonConfig.SendOutgoingCommands(GetService()); }

 protected:
  void DoConnect();
  /// Does nothing until the service is connected.
  void DoDisconnect();
  std::unique_ptr<INetworkMessage> CreateRoomMessage(const NetworkMessageData& data);
  void SendNetworkMessage(const NetworkMessageData& data, const std::vector<std::uint8_t>& body);
  /// Reliably, to all other actors.
  void RaiseText(std::uint8_t code, const std::string& text);
  void ReportError(ErrorType type, const std::string& message);
  static int GetServerActor(const Engine::RoomClient& service);

  virtual void OnNetworkError(const Base::Error& error) = 0;
  virtual void OnConnected() = 0;
  virtual void OnDisconnected();
  virtual void OnMessageReceived(const NetworkMessageData& data, IReader& reader) = 0;

 private:
  void OnDestroy() override;
  void OnConnectedToMaster() override;
  void OnJoinedLobby() override;
  void OnJoinedRoom() override;
  void OnLeftRoom() override;
  void OnRandomJoinFailed(int code, const std::string& message) override;
  void OnJoinRoomFailed(int code, const std::string& message) override;
  void OnCreateRoomFailed(int code, const std::string& message) override;
  void OnFailedToConnect(Engine::DisconnectCause cause) override;
  void OnConnectionFailed(Engine::DisconnectCause cause) override;
  void OnCustomAuthenticationFailed(const std::string& message) override;
  void OnDisconnectedFromService() override;
  void OnEventReceived(const Engine::RoomEvent& event);
  void JoinOrCreateRoom();

  mutable Engine::Ref<Engine::RoomClient> _service;
  ConnState _state = ConnState::Disconnected;
};

}  // namespace Quarrow::Network
