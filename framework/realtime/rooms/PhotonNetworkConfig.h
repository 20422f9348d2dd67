#pragma once

#include <optional>

#include "engine/net/rooms/RoomClient.h"

namespace Quarrow::Network {

/// The options of a room that this endpoint creates. Times are in milliseconds.
struct PhotonNetworkRoomConfig {
  bool IsVisible = true;
  bool IsOpen = true;
  std::uint8_t MaxPlayers = 2;
  int PlayerTtl = 0;
  int EmptyRoomTtl = 0;
  bool CleanupCache = true;
  bool PublishUserId = false;
  std::vector<std::string> CustomLobbyProperties;
  std::vector<std::string> Plugins;

  Engine::RoomOptions ToPhoton() const;
};

struct PhotonPingConfig {
  /// In seconds.
  int PingInterval = 3;
  int MaxLostPings = 3;
};

/// Tunes how the room service's client sends, for as long as an endpoint is connected. With intervals as long
/// as these, messages leave through the flush in the frame in which they were sent.
class CustomPhotonConfig {
 public:
  bool Enabled = false;
  int UpdateInterval = 100000;
  int UpdateIntervalOnSerialize = 100000;
  int MaximumTransferUnit = 1500;
  int SentCountAllowance = 10;
  int QuickResendAttempts = 0;

  void SetConfigBeforeConnection(Engine::RoomClient& service);
  void SetConfigOnJoinedRoom(Engine::RoomClient& service);
  void RestorePhotonConfig(Engine::RoomClient& service) const;
  void RegisterOutgoingCommand() { _hasPendingCommands = true; }
  void SendOutgoingCommands(Engine::RoomClient& service);

 private:
  /// The service's tuning as it is now, after its first one has been saved.
  Engine::RoomClient::SendTuning Save(const Engine::RoomClient& service);

  std::optional<Engine::RoomClient::SendTuning> _original;
  bool _hasPendingCommands = false;
};

/// Which room an endpoint enters, and where.
struct PhotonNetworkConfig {
  std::string GameVersion;
  /// Empty for any room that has a free seat.
  std::string RoomName;
  /// Creates the room where it doesn't exist.
  bool CreateRoom = true;
  Quarrow::Network::CustomPhotonConfig CustomPhotonConfig;
  PhotonNetworkRoomConfig RoomOptions;
  Engine::RoomRegion ForceRegion = Engine::RoomRegion::none;
  std::string ForceAppId;
  /// "host" or "host:port". Counts only together with `ForceAppId`.
  std::string ForceServer;
  Engine::RoomTransport Protocol = Engine::RoomTransport::Udp;
  PhotonPingConfig PingConfig;
};

}  // namespace Quarrow::Network
