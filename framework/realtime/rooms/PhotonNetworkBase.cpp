/*
 * Takes an endpoint from connecting through the lobby into a room, and turns room events into
 * messages for the derived class. The service's callbacks drive the steps, and the connection
 * callbacks test _state first, so one that arrives in the wrong phase does nothing. Failures go to
 * OnNetworkError, while OnDisconnected undoes the event subscription and the send tuning.
 */
#include "framework/realtime/rooms/PhotonNetworkBase.h"

#include "engine/scene/SceneObject.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/text/StringUtils.h"
#include "framework/core/toolkit/PerfInfo.h"
#include "framework/realtime/rooms/RoomMessages.h"

namespace Quarrow::Network {

using Engine::RoomClient;

namespace {

std::string GetName(Engine::DisconnectCause cause) {
  return boost::describe::enum_to_string(cause, "");
}

}  // namespace

RoomClient& PhotonNetworkBase::GetService() const {
  // Tests whether the reference was ever set, so the world's client is fetched only for an
  // endpoint that was given no other.
  if (!_service.WasSet()) _service = &RoomClient::Get();
  return *_service;
}

void PhotonNetworkBase::Dispose() {
  Engine::Destroy(this);
}

void PhotonNetworkBase::OnDestroy() {
  if (!_service || _state == ConnState::Disconnected) return;
  // An attempt ends as well: nobody would be left to end the connection that it makes.
  _service->RemoveListener(this);
  _service->Disconnect();
  // The listener is already gone, so the cleanup has to be called here. The qualified call skips
  // the derived overrides, and with them their calls to delegates.
  PhotonNetworkBase::OnDisconnected();
}

// ---- into the room ----

void PhotonNetworkBase::DoConnect() {
  RoomClient& service = GetService();
  service.AddListener(this);
  // A service that is already in use keeps its settings, and _state stays as it was.
  if (service.GetState() != RoomClient::State::Disconnected) return;
  _state = ConnState::Connecting;
  service.Settings.Transport = Config.Protocol;
  // Has to come before the connect calls below, and when enabled it also saves the tuning that
  // OnDisconnected puts back.
  Config.CustomPhotonConfig.SetConfigBeforeConnection(service);
  // Captures a copy of the reference and not this component, so the function can outlive the
  // endpoint and gives 0 once the client is gone.
  Profiling::PerfInfo::RoundTripTime = [client = _service] {
    return client ? client->GetRoundTripTime() : 0;
  };

  // A forced server needs an app id as well; without one, the region decides. Parts that the text
  // leaves out come from the defaults: a port that is still 0 after parsing becomes the default
  // port.
  if (!Config.ForceServer.empty() && !Config.ForceAppId.empty()) {
    RoomClient::Server server;
    Utils::StringUtils::ParseServer(Config.ForceServer, server.Address, server.Port);
    if (server.Address.empty()) server.Address = service.Settings.Default.Address;
    if (server.Port == 0) server.Port = service.Settings.Default.Port;
    service.ConnectToMaster(server, Config.ForceAppId, Config.GameVersion);
  } else if (Config.ForceRegion == Engine::RoomRegion::none) {
    service.ConnectUsingSettings(Config.GameVersion);
  } else {
    if (!Config.ForceAppId.empty()) service.Settings.AppId = Config.ForceAppId;
    service.ConnectToRegion(Config.ForceRegion, Config.GameVersion);
  }
}

void PhotonNetworkBase::OnConnectedToMaster() {
  // With AutoJoinLobby set, the service enters the lobby by itself, so no request is made here.
  if (_state == ConnState::Connecting && !GetService().Settings.AutoJoinLobby) GetService().JoinLobby();
}

void PhotonNetworkBase::OnJoinedLobby() {
  if (_state != ConnState::Connecting) return;
  if (Config.RoomName.empty()) {
    // If no random room can be joined, OnRandomJoinFailed goes on to JoinOrCreateRoom.
    GetService().JoinRandomRoom();
  } else {
    JoinOrCreateRoom();
  }
}

void PhotonNetworkBase::OnRandomJoinFailed(int, const std::string&) {
  if (_state == ConnState::Connecting) JoinOrCreateRoom();
}

void PhotonNetworkBase::JoinOrCreateRoom() {
  if (!Config.CreateRoom) {
    GetService().JoinRoom(Config.RoomName);
  } else if (Config.RoomName.empty()) {
    // OnJoinedLobby tries a random room first, so an empty name gets here only after that has
    // failed.
    GetService().CreateRoom({}, Config.RoomOptions.ToPhoton());
  } else {
    GetService().JoinOrCreateRoom(Config.RoomName, Config.RoomOptions.ToPhoton());
  }
}

void PhotonNetworkBase::OnJoinedRoom() {
  if (_state != ConnState::Connecting) return;
  // Set before OnConnected, since the derived classes test for Connected there, as the server does
  // before it announces a player.
  _state = ConnState::Connected;
  GetService().OnEvent.Add({this, &PhotonNetworkBase::OnEventReceived});
  Config.CustomPhotonConfig.SetConfigOnJoinedRoom(GetService());
  OnConnected();
}

// ---- failures and the way out ----

void PhotonNetworkBase::ReportError(ErrorType type, const std::string& message) {
  OnNetworkError(Base::Error(static_cast<int>(type), message));
}

void PhotonNetworkBase::OnJoinRoomFailed(int code, const std::string& message) {
  if (_state == ConnState::Connecting)
    ReportError(ErrorType::JoinRoomError, Utils::Format("Failed to join: {0} {1}", code, message));
}

void PhotonNetworkBase::OnFailedToConnect(Engine::DisconnectCause cause) {
  if (_state == ConnState::Connecting)
    ReportError(ErrorType::ConnectionError, "Failed to connect: " + GetName(cause));
}

void PhotonNetworkBase::OnCreateRoomFailed(int code, const std::string& message) {
  if (_state != ConnState::Connecting) return;
  ReportError(ErrorType::CreateRoomError, Utils::Format("Failed to create room: {0} {1}", code, message));
  // Does nothing if the service isn't connected, so OnDisconnected is called directly as well. It
  // leaves _state at Disconnected, and a later notice from the service is then ignored.
  DoDisconnect();
  OnDisconnected();
}

void PhotonNetworkBase::OnConnectionFailed(Engine::DisconnectCause cause) {
  if (_state != ConnState::Connected) return;
  ReportError(ErrorType::ConnectionLostError, "Connection lost: " + GetName(cause));
  OnDisconnected();
}

void PhotonNetworkBase::OnCustomAuthenticationFailed(const std::string& message) {
  if (_state != ConnState::Connected) return;
  ReportError(ErrorType::CustomAuthError, "Custom Authentication failed: " + message);
  OnDisconnected();
}

void PhotonNetworkBase::OnLeftRoom() {
  // During a disconnect that this endpoint began, _state is already Disconnecting, so leaving the
  // room doesn't start a second one.
  if (_state == ConnState::Connected) DoDisconnect();
}

void PhotonNetworkBase::DoDisconnect() {
  if (GetService().GetState() != RoomClient::State::Connected) return;
  // Changed before the call, so that callbacks meant for Connecting or Connected do nothing from
  // here on. OnDisconnectedFromService completes the change to Disconnected.
  _state = ConnState::Disconnecting;
  GetService().Disconnect();
}

void PhotonNetworkBase::OnDisconnectedFromService() {
  if (_state != ConnState::Disconnected) OnDisconnected();
}

// Overrides call this first, so _state is already Disconnected when their delegates are told.
void PhotonNetworkBase::OnDisconnected() {
  GetService().OnEvent.Remove({this, &PhotonNetworkBase::OnEventReceived});
  _state = ConnState::Disconnected;
  Config.CustomPhotonConfig.RestorePhotonConfig(GetService());
}

// ---- messages ----

int PhotonNetworkBase::GetServerActor(const RoomClient& service) {
  const auto property = service.GetRoomProperties().find(Engine::kServerRoomProperty);
  if (property == service.GetRoomProperties().end()) return Engine::kHostActor;
  const auto* actor = std::get_if<std::int32_t>(&property->second);
  return actor ? *actor : Engine::kHostActor;
}

std::unique_ptr<INetworkMessage> PhotonNetworkBase::CreateRoomMessage(const NetworkMessageData& data) {
  return std::make_unique<PhotonNetworkMessage>(
      data, PhotonNetworkMessage::Endpoint(this, &PhotonNetworkBase::SendNetworkMessage));
}

void PhotonNetworkBase::SendNetworkMessage(const NetworkMessageData& data,
                                           const std::vector<std::uint8_t>& body) {
  RoomClient& service = GetService();
  const int server = GetServerActor(service);
  Engine::RoomEventOptions options = AddressToClients(data);
  // A client's message goes to the server alone, whatever ClientId it carries. The server keeps
  // the targets from AddressToClients: ClientId 3 reaches actor 3, and ClientId 0 names no target
  // and so reaches all.
  if (service.GetLocalActor() != server) options.TargetActors = {server};
  service.RaiseEvent(data.MessageType, body, options);
  // Marks that something waits to be sent; OnFrame flushes it when the custom tuning is enabled.
  Config.CustomPhotonConfig.RegisterOutgoingCommand();
}

void PhotonNetworkBase::RaiseText(std::uint8_t code, const std::string& text) {
  GetService().RaiseEvent(code, text);
  Config.CustomPhotonConfig.RegisterOutgoingCommand();
}

void PhotonNetworkBase::OnEventReceived(const Engine::RoomEvent& event) {
  const RoomClient& service = GetService();
  const bool isFromServer = event.Sender == Engine::kHostActor || event.Sender == GetServerActor(service);
  // Another player must not answer for the server, nor end this player's match.
  const bool isServersOwn = event.Code > PhotonMsgType::PingMessageType;
  // From another player, codes up to 196 pass and 197 and above are dropped. The sender must also
  // still be listed among the room's other actors.
  if (!isFromServer && (isServersOwn || std::ranges::count(service.GetOtherActors(), event.Sender) == 0))
    return;
  if (event.Code == PhotonMsgType::BackendEnv) return;

  if (event.Code == PhotonMsgType::Fail || event.Code == Engine::kErrorInfoEvent) {
    const auto* text = std::get_if<std::string>(&event.Content);
    if (!text) return;
    // The error is reported before the disconnect begins, so the delegates learn the reason first.
    // A failure event without text is ignored and ends nothing.
    OnNetworkError(Base::Error::FromString(*text));
    return DoDisconnect();
  }
  const auto* body = std::get_if<std::vector<std::uint8_t>>(&event.Content);
  if (!body) return;
  IO::SystemBinaryReader reader(*body);
  // The server is presented as client 0 whatever its actor number: with the server at actor 4, an
  // event from 4 gets ClientId 0 and one from actor 2 keeps 2.
  OnMessageReceived({.MessageType = event.Code,
                     .ClientId = static_cast<std::uint8_t>(isFromServer ? 0 : event.Sender),
                     .MessageLength = static_cast<std::int32_t>(body->size())},
                    reader);
}

}  // namespace Quarrow::Network
