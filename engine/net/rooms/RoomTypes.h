#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

/// What both ends of the room service speak of. Players meet in a room, where each is an actor with a number
/// from 1 to 255, and raise events for each other. The service itself and the host of a room are actor 0.
namespace Engine {

inline constexpr int kHostActor = 0;
inline constexpr int kDefaultRoomPort = 7350;
/// Events with this code or a higher one come from the service alone.
inline constexpr std::uint8_t kFirstServiceEvent = 200;
/// The service tells a player in a text why it refused something.
inline constexpr std::uint8_t kErrorInfoEvent = 251;
/// Names the actor who hosts the match. Where the service has a host for the room, nobody can set a property.
inline constexpr char kServerRoomProperty[] = "server";

/// Why a player didn't get into a room.
namespace RoomErrorCode {
inline constexpr int GameDoesNotExist = 32758;
inline constexpr int NoRandomMatchFound = 32760;
inline constexpr int ServerFull = 32762;
inline constexpr int GameClosed = 32764;
inline constexpr int GameFull = 32765;
inline constexpr int GameIdAlreadyExists = 32766;
}  // namespace RoomErrorCode

using RoomEventContent = std::variant<std::vector<std::uint8_t>, std::string>;
using RoomProperty = std::variant<std::int32_t, std::string>;
using RoomProperties = std::map<std::string, RoomProperty, std::less<>>;

struct RoomEvent {
  std::uint8_t Code = 0;
  RoomEventContent Content;
  /// Written by the service, whatever the sender claims.
  int Sender = kHostActor;
};

struct RoomEventOptions {
  bool IsReliable = true;
  /// Without any, the event goes to everybody else in the room, the host included. In a room of the service's
  /// own host, a player's events reach only the host.
  std::vector<int> TargetActors;
};

struct RoomOptions {
  /// Only such a room is joined at random.
  bool IsVisible = true;
  bool IsOpen = true;
  /// The seats; the host takes none. 0 sets no limit.
  std::uint8_t MaxPlayers = 0;
  /// Milliseconds for which the room waits when its last player has left.
  int EmptyRoomTtl = 0;

  // Our service keeps no seats for absent players, no events, no user ids and no list in the lobby, and it
  // chooses the host itself, so it has no use for the rest.
  int PlayerTtl = 0;
  bool CleanupCacheOnLeave = true;
  bool PublishUserId = false;
  std::vector<std::string> PropertiesForLobby;
  std::vector<std::string> Plugins;
};

}  // namespace Engine
