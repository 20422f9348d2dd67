#include "engine/net/rooms/Room.h"

#include "engine/core/Console.h"
#include "engine/net/rooms/RoomProtocol.h"
#include "engine/net/rooms/RoomService.h"

namespace Engine {

using namespace RoomProtocol;

namespace {

constexpr int kLastActor = 255;
/// So many of this size still fit into the message that lets a player in.
constexpr std::size_t kMostProperties = 64;
constexpr std::size_t kLongestProperty = 1024;

}  // namespace

Room::Room(RoomService& service, std::string name, RoomOptions options, std::string gameVersion)
    : _service(service),
      _name(std::move(name)),
      _options(std::move(options)),
      _gameVersion(std::move(gameVersion)) {}

std::vector<int> Room::GetActors() const {
  std::vector<int> actors;
  for (const Seat& seat : _seats) actors.push_back(seat.Actor);
  return actors;
}

int Room::GetTimestamp() const {
  return _service.GetTimestamp();
}

bool Room::IsFull() const {
  return std::ssize(_seats) >= (_options.MaxPlayers == 0 ? kLastActor : _options.MaxPlayers);
}

bool Room::HasExpired(double now) const {
  return _isClosing || (_emptySince && (now - *_emptySince) * 1000 >= _options.EmptyRoomTtl);
}

int Room::Enter(int connection) {
  const std::vector<int> others = GetActors();
  // A number comes round again only after all the others, so nobody is taken for one who has just left.
  do {
    _lastActor = _lastActor % kLastActor + 1;
  } while (std::ranges::count(others, _lastActor) > 0);
  const int actor = _lastActor;
  _seats.push_back({actor, connection});
  _emptySince.reset();

  WireWriter joined = Begin(Notice::Joined);
  joined.WriteText(_name).Write(static_cast<std::uint8_t>(actor));
  WriteActors(joined, _host.WasSet() ? std::vector<int>() : others);
  joined.Write(static_cast<std::uint8_t>(_properties.size()));
  for (const auto& [key, value] : _properties) WriteProperty(joined, key, value);
  _service._udp.Send(connection, UdpHost::kReliable, joined.GetBytes());
  SendToOthers(actor, Begin(Notice::ActorJoined).Write(static_cast<std::uint8_t>(actor)).GetBytes());
  if (_host) Guarded("A room's host", [&] { _host->OnActorJoined(actor); });
  return actor;
}

void Room::Leave(int actor, double now) {
  std::erase_if(_seats, [actor](const Seat& seat) { return seat.Actor == actor; });
  if (_seats.empty()) _emptySince = now;
  SendToOthers(actor, Begin(Notice::ActorLeft).Write(static_cast<std::uint8_t>(actor)).GetBytes());
  if (_host) Guarded("A room's host", [&] { _host->OnActorLeft(actor); });
}

void Room::Dismiss(int actor) {
  const auto seat = std::ranges::find(_seats, actor, &Seat::Actor);
  if (seat != _seats.end()) _service.Drop(seat->Connection, kUnavailable);
}

void Room::DismissOneOf(const std::vector<int>& actors) {
  std::map<std::string_view, int> counts;
  std::vector<const RoomService::Player*> players;
  for (const Seat& seat : _seats) {
    if (std::ranges::count(actors, seat.Actor) == 0) continue;
    players.push_back(&_service._players.at(seat.Connection));
    ++counts[players.back()->Address];
  }
  const auto getOrder = [&](const RoomService::Player* player) {
    return std::pair(-counts[player->Address], player->Arrival);
  };
  if (!players.empty()) Dismiss((*std::ranges::min_element(players, {}, getOrder))->Actor);
}

void Room::RaiseEvent(std::uint8_t code, RoomEventContent content, const RoomEventOptions& options) {
  Relay({code, std::move(content), kHostActor}, options);
}

void Room::Relay(const RoomEvent& event, const RoomEventOptions& options) {
  const auto isAddressed = [&](int actor) {
    return actor != event.Sender &&
           (options.TargetActors.empty() || std::ranges::count(options.TargetActors, actor) > 0);
  };
  if (_host.WasSet() && event.Sender != kHostActor) {
    if (_host && isAddressed(kHostActor)) Guarded("A room's host", [&] { _host->OnEvent(event); });
    return;
  }
  WireWriter message = Begin(Notice::Event);
  WriteEvent(message.Write(static_cast<std::uint8_t>(event.Sender)), event.Code, event.Content);
  const int channel = options.IsReliable ? UdpHost::kReliable : UdpHost::kUnreliable;
  for (const Seat& seat : _seats) {
    if (isAddressed(seat.Actor)) _service._udp.Send(seat.Connection, channel, message.GetBytes());
  }
}

bool Room::SetProperty(int actor, const std::string& key, const RoomProperty& value) {
  if (_host.WasSet()) return false;
  WireWriter message = Begin(Notice::Property);
  WriteProperty(message, key, value);
  if (message.GetBytes().size() > kLongestProperty) return false;
  if (_properties.size() >= kMostProperties && !_properties.contains(key)) return false;
  _properties[key] = value;
  SendToOthers(actor, message.GetBytes());
  return true;
}

void Room::SendToOthers(int actor, const std::vector<std::uint8_t>& message) {
  if (_host.WasSet()) return;
  for (const Seat& seat : _seats) {
    if (seat.Actor != actor) _service._udp.Send(seat.Connection, UdpHost::kReliable, message);
  }
}

}  // namespace Engine
