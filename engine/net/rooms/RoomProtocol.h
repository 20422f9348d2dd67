#pragma once

#include "engine/net/rooms/RoomTypes.h"
#include "engine/net/udp/Wire.h"

/// The messages between the room service and its clients. Each begins with its kind; what follows stands
/// beside the kind. Actors travel as one byte.
namespace Engine::RoomProtocol {

enum class Request : std::uint8_t {
  Greet = 1,    // application id, game version, the client's time
  Time,         // the client's time
  JoinLobby,    //
  Join,         // way, room name, options
  Leave,        //
  Raise,        // reliable, target actors, code, content
  SetProperty,  // key, value
};

enum class Notice : std::uint8_t {
  Welcome = 1,           // the client's time, the service's time
  Time,                  // the same
  AuthenticationFailed,  // text
  JoinedLobby,           //
  Joined,                // room name, own actor, other actors, count of properties, keys and values
  Refused,               // way, code, text
  Left,                  //
  ActorJoined,           // actor
  ActorLeft,             // actor
  Event,                 // sender, code, content
  Property,              // key, value
};

enum class JoinWay : std::uint8_t { Random, Existing, Create, ExistingOrCreate };

/// Why the service ends a connection: on purpose, or because it can't go on.
inline constexpr std::uint32_t kDismissed = 1;
inline constexpr std::uint32_t kUnavailable = 2;

template <class Kind>
WireWriter Begin(Kind kind) {
  WireWriter writer;
  writer.Write(kind);
  return writer;
}

void WriteActors(WireWriter& writer, const std::vector<int>& actors);
std::vector<int> ReadActors(WireReader& reader);
void WriteOptions(WireWriter& writer, const RoomOptions& options);
RoomOptions ReadOptions(WireReader& reader);
/// Its code and content.
void WriteEvent(WireWriter& writer, std::uint8_t code, const RoomEventContent& content);
RoomEvent ReadEvent(WireReader& reader, int sender);
void WriteProperty(WireWriter& writer, std::string_view key, const RoomProperty& value);
std::pair<std::string, RoomProperty> ReadProperty(WireReader& reader);

}  // namespace Engine::RoomProtocol
