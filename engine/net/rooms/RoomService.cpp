/*
 * Seats players in rooms and passes on what they send. Poll takes incidents from the UDP host,
 * Handle finds the player of the connection and charges its account, and Receive decodes the
 * request and answers it or hands it to the player's room. Players are kept by connection and
 * rooms by name, and a player holds a bare pointer to its room, so a closing room drops its
 * players before it goes. Every way out of the service leads through Drop, which also empties the
 * seat.
 */
#include "engine/net/rooms/RoomService.h"

#include "engine/core/Console.h"
#include "engine/net/rooms/RoomProtocol.h"
#include "engine/scene/Time.h"

namespace Engine {

using namespace RoomProtocol;

namespace {

/// More than there are places in the accounts, so that newcomers get as far as to take one from the idle.
constexpr int kMostConnections = 1024;
/// More than handling one takes. Measured times would blame players for a busy machine.
constexpr auto kMessagePrice = std::chrono::microseconds(50);
constexpr std::size_t kMostRooms = 1024;
constexpr std::size_t kLongestName = 256;
constexpr int kLongestEmptyRoomTtl = 10 * 60 * 1000;

const char* Explain(int code) {
  switch (code) {
    case RoomErrorCode::NoRandomMatchFound:
      return "No match found";
    case RoomErrorCode::ServerFull:
      return "Server full";
    case RoomErrorCode::GameClosed:
      return "Game closed";
    case RoomErrorCode::GameFull:
      return "Game full";
    case RoomErrorCode::GameIdAlreadyExists:
      return "A game with this name exists already";
    default:
      return "Game does not exist";
  }
}

// Serves room names, application ids and game versions alike. The FormatError ends the connection
// in Handle.
std::string ReadName(WireReader& reader) {
  std::string name = reader.ReadText();
  if (name.size() > kLongestName) throw FormatError("The name is too long");
  return name;
}

}  // namespace

RoomService::RoomService(const Clock& clock, const std::string& address, int port,
                         std::shared_ptr<PeerAccounts> accounts)
    : _clock(clock), _accounts(std::move(accounts)) {
  if (!_udp.Listen(address, port, kMostConnections))
    throw InvalidOperationError("The room service can't listen on " + address + ":" + std::to_string(port));
}

RoomService::~RoomService() {
  // Hosts aren't called: their owner may be half gone.
  _udp.Close(kUnavailable);
}

void RoomService::SetIsReachable(bool value) {
  // Drop takes its player out of the map, so the loop below begins anew each time instead of
  // holding an iterator.
  _isReachable = value;
  while (!value && !_players.empty()) Drop(_players.begin()->first, kUnavailable);
}

Room& RoomService::OpenRoom(const std::string& name, RoomOptions options) {
  if (FindRoom(name)) throw DuplicateKeyError("There is a room of this name");
  // The right side of the assignment is evaluated first, so a Room that throws while it is made
  // leaves no empty entry under the name.
  return *(_rooms[name] = Make<Room>(*this, name, std::move(options), ""));
}

Room* RoomService::FindRoom(std::string_view name) const {
  const auto found = _rooms.find(name);
  return found == _rooms.end() ? nullptr : found->second.get();
}

int RoomService::GetTimestamp() const {
  return static_cast<int>(ToNetworkTime(_clock.GetSeconds()));
}

void RoomService::Poll() {
  const double now = _clock.GetSeconds();
  // The bound keeps a flood of messages from holding up the accounts, the expired rooms and the
  // flush below. What is left over waits for the next call.
  for (int i = 0; i < UdpHost::kMostIncidentsInTurn; ++i) {
    const auto incident = _udp.Poll(now);
    if (!incident || incident->What == UdpHost::Incident::Kind::SocketFailed) break;
    Handle(*incident);
  }
  for (const auto& [connection, player] : _players)
    player.Account->SetBytes(_udp.CountWaitingBytes(connection));
  // An account's callback drops its player and so changes _players, which must not happen inside
  // the loop above.
  _accounts->Balance();
  // CloseRoom erases from _rooms, which would invalidate the iterator of the loop, so the names
  // are gathered first.
  std::vector<std::string> expired;
  for (const auto& [name, room] : _rooms) {
    if (room->HasExpired(now)) expired.push_back(name);
  }
  for (const std::string& name : expired) CloseRoom(name);
  _udp.Flush();
}

void RoomService::Handle(const UdpHost::Incident& incident) {
  using Kind = UdpHost::Incident::Kind;
  const int connection = incident.Connection;
  if (incident.What == Kind::Connected) {
    const std::string address = _udp.GetAddress(connection);
    _players[connection] = {.Account = std::make_unique<PeerAccounts::Peer>(
                                *_accounts, address, [this, connection] { Drop(connection, kUnavailable); }),
                            .Address = address};
    if (!_isReachable) Drop(connection, kUnavailable);
    return;
  }
  const auto player = _players.find(connection);
  // Drop forgets a player at once, so a later incident of its connection has nobody to act for.
  if (player == _players.end()) return;
  if (incident.What == Kind::Disconnected) return Drop(connection, kUnavailable);
  PeerAccounts::Peer& account = *player->second.Account;
  account.NoteLife();
  // Charged before the message is read, so that a malformed one costs as much as any other. At
  // this price, 20,000 messages come to one second.
  if (!account.Affords(kMessagePrice)) return Drop(connection, kDismissed);
  try {
    WireReader reader(incident.Message);
    Receive(connection, player->second, reader);
  } catch (const FormatError&) {
    Drop(connection, kDismissed);
  }
}

void RoomService::Receive(int connection, Player& player, WireReader& reader) {
  const auto send = [&](const WireWriter& message, int channel = UdpHost::kReliable) {
    _udp.Send(connection, channel, message.GetBytes());
  };
  // Needs a player who is in a room, which both callers check first.
  const auto refuse = [&](const char* text) {
    player.InRoom->RaiseEvent(kErrorInfoEvent, text, {.TargetActors = {player.Actor}});
  };
  const auto request = reader.Read<Request>();
  if (request == Request::Greet) return Greet(connection, player, reader);
  // Before a greeting has succeeded, other requests are ignored without an answer.
  if (!player.IsWelcome) return;
  switch (request) {
    case Request::Time:
      // The client's time goes back unchanged, so the client can tell the round trip: sent at 1000
      // and back at 1080 makes 80 ms. A repeated answer would come late and distort that, so a
      // lost one stays lost.
      return send(Begin(Notice::Time).Write(reader.Read<std::uint32_t>()).Write(GetTimestamp()),
                  UdpHost::kUnreliable);
    case Request::JoinLobby:
      return send(Begin(Notice::JoinedLobby));
    case Request::Join:
      return Join(connection, player, reader);
    case Request::Leave:
      Leave(player);
      return send(Begin(Notice::Left));
    case Request::Raise: {
      const RoomEventOptions options{reader.ReadFlag(), ReadActors(reader)};
      // The sender is the actor that the service assigned, never a number from the message. The
      // event is read before the room is checked, so a malformed one ends the connection even
      // outside a room.
      const RoomEvent event = ReadEvent(reader, player.Actor);
      if (!player.InRoom) return;
      if (event.Code >= kFirstServiceEvent) return refuse("This event is the service's own");
      return player.InRoom->Relay(event, options);
    }
    case Request::SetProperty: {
      const auto [key, value] = ReadProperty(reader);
      if (player.InRoom && !player.InRoom->SetProperty(player.Actor, key, value))
        refuse("This property can't be set");
      return;
    }
    default:
      throw FormatError("Unknown request");
  }
}

void RoomService::Greet(int connection, Player& player, WireReader& reader) {
  const std::string appId = ReadName(reader);
  player.GameVersion = ReadName(reader);
  const auto clientTime = reader.Read<std::uint32_t>();
  // A failed greeting doesn't drop the connection. The client hears the answer and may greet
  // again.
  player.IsWelcome = _appId.empty() || appId == _appId;
  const WireWriter answer = player.IsWelcome
                                ? Begin(Notice::Welcome).Write(clientTime).Write(GetTimestamp())
                                : Begin(Notice::AuthenticationFailed).WriteText("Unknown application id");
  _udp.Send(connection, UdpHost::kReliable, answer.GetBytes());
}

void RoomService::Join(int connection, Player& player, WireReader& reader) {
  const auto way = reader.Read<JoinWay>();
  const std::string name = ReadName(reader);
  const RoomOptions options = ReadOptions(reader);
  // Any byte can be read as a JoinWay, so 4 and above are turned away here, before the value
  // steers anything.
  if (way > JoinWay::ExistingOrCreate) throw FormatError("Unknown way to join");
  const auto refuse = [&](int code) {
    _udp.Send(
        connection, UdpHost::kReliable,
        Begin(Notice::Refused).Write(way).Write<std::int32_t>(code).WriteText(Explain(code)).GetBytes());
  };
  // The old seat is given up before the new room is sought. A player can thus enter the same room
  // again even if it was full, but is in no room when the join is refused.
  Leave(player);

  Room* room = way == JoinWay::Random ? FindRandomRoom(player) : FindRoom(name);
  if (room) {
    if (way == JoinWay::Create) return refuse(RoomErrorCode::GameIdAlreadyExists);
    if (room->_isClosing) return refuse(RoomErrorCode::GameDoesNotExist);
    if (!room->_options.IsOpen) return refuse(RoomErrorCode::GameClosed);
    if (room->IsFull()) return refuse(RoomErrorCode::GameFull);
  } else {
    if (way == JoinWay::Random) return refuse(RoomErrorCode::NoRandomMatchFound);
    if (way == JoinWay::Existing) return refuse(RoomErrorCode::GameDoesNotExist);
    if (_rooms.size() >= kMostRooms) return refuse(RoomErrorCode::ServerFull);
    // Only Create and ExistingOrCreate get this far, and no room has the wanted name.
    room = CreateRoom(name, options, player);
    if (!room) return refuse(RoomErrorCode::GameDoesNotExist);
  }
  // Given once and kept through later rooms. Counting starts at 1, so 0 still means that no room
  // was entered.
  if (player.Arrival == 0) player.Arrival = ++_arrivals;
  player.InRoom = room;
  player.Actor = room->Enter(connection);
  player.Account->SetIsPlayer(true);
}

// Takes the first fitting room in the order of names, not a random one, so newcomers fill one room
// before the next. Names compare as text: "room-10" comes before "room-2".
Room* RoomService::FindRandomRoom(const Player& player) const {
  for (const auto& [name, room] : _rooms) {
    // The seats of a hosted room are meant for those who were told its name.
    const bool isOffered = room->_options.IsVisible && room->_options.IsOpen && !room->_host.WasSet();
    if (isOffered && !room->_isClosing && !room->IsFull() && room->_gameVersion == player.GameVersion)
      return room.get();
  }
  return nullptr;
}

Room* RoomService::CreateRoom(std::string name, RoomOptions options, const Player& creator) {
  while (name.empty() || _rooms.contains(name)) name = "room-" + std::to_string(++_unnamedRooms);
  // A wish for 1,800,000 ms is cut to 600,000, so that abandoned rooms don't hold their places for
  // long.
  options.EmptyRoomTtl = std::min(options.EmptyRoomTtl, kLongestEmptyRoomTtl);
  const auto room = Make<Room>(*this, name, std::move(options), creator.GameVersion);
  // With a callback the room counts as refused until the callback returns true. It enters _rooms
  // only after that, so FindRoom doesn't know it during the call, and a refused one is simply
  // released.
  bool isAccepted = !OnRoomCreated;
  if (OnRoomCreated) Guarded("Making a room's host", [&] { isAccepted = OnRoomCreated(*room); });
  if (!isAccepted) return nullptr;
  _rooms[name] = room;
  return room.get();
}

void RoomService::Leave(Player& player) {
  // The pointer is cleared before the room is told, so a second Leave does nothing.
  if (Room* room = std::exchange(player.InRoom, nullptr)) room->Leave(player.Actor, _clock.GetSeconds());
}

void RoomService::Drop(int connection, std::uint32_t cause) {
  _udp.Disconnect(connection, cause);
  // The player is out of the map before its room hears of it, so a nested Drop of this connection
  // finds nobody. The extracted node keeps the player alive until Leave is done.
  if (auto player = _players.extract(connection)) Leave(player.mapped());
}

void RoomService::CloseRoom(const std::string& name) {
  // The name must exist, since an empty node has nothing mapped. This pointer keeps the room alive
  // while its players, who still point to it, are dropped.
  const std::shared_ptr<Room> room = _rooms.extract(name).mapped();
  // The host may still have a last word for those who are here.
  if (room->_host) Guarded("A room's host", [&] { room->_host->OnRoomClosed(); });
  // Cleared before the players go, so the room has no host while they leave. The loop below ends
  // only because each Drop gives up the front seat through Leave.
  room->_host = nullptr;
  while (!room->_seats.empty()) Drop(room->_seats.front().Connection, kDismissed);
}

}  // namespace Engine
