#pragma once

#include <functional>
#include <memory>

#include "engine/net/PeerAccounts.h"
#include "engine/net/rooms/Room.h"
#include "engine/net/udp/UdpHost.h"

namespace Engine {

class Clock;
class WireReader;

/// The service's end of the rooms: it seats players, relays their events and keeps the clock that they share.
/// It needs no world and no thread, and does nothing between two calls of `Poll`.
class RoomService final {
 public:
  /// Listens at once, and throws where it can't. Port 0 takes a free one. The clock must outlive the service.
  explicit RoomService(const Clock& clock, const std::string& address = "127.0.0.1", int port = 0,
                       std::shared_ptr<PeerAccounts> accounts = std::make_shared<PeerAccounts>());
  ~RoomService();

  /// Is asked when a player creates a room, before that player enters it, and may give the room a host. False
  /// refuses the room: the player hears that the game doesn't exist.
  std::function<bool(Room&)> OnRoomCreated;

  int GetPort() const { return _udp.GetPort(); }
  /// With an application id, clients that name another one fail to authenticate.
  void SetAppId(std::string value) { _appId = std::move(value); }
  /// False ends all connections as a time-out would, and refuses new ones.
  void SetIsReachable(bool value);
  /// Makes a room for players who will only join it. Throws when the name is taken.
  Room& OpenRoom(const std::string& name, RoomOptions options);
  /// Null where there is none.
  Room* FindRoom(std::string_view name) const;
  /// In milliseconds that wrap around.
  int GetTimestamp() const;

  /// Handles all that has arrived or is due, and sends what results from it.
  void Poll();
  /// Sends what hosts have raised since the last poll.
  void Flush() { _udp.Flush(); }

 private:
  friend class Room;

  struct Player {
    std::unique_ptr<PeerAccounts::Peer> Account;
    std::string Address;
    bool IsWelcome = false;
    std::string GameVersion;
    Room* InRoom = nullptr;
    int Actor = 0;
    /// The lower, the earlier it entered its first room. 0 before.
    std::int64_t Arrival = 0;
  };

  void Handle(const UdpHost::Incident& incident);
  void Receive(int connection, Player& player, WireReader& reader);
  void Greet(int connection, Player& player, WireReader& reader);
  void Join(int connection, Player& player, WireReader& reader);
  Room* FindRandomRoom(const Player& player) const;
  /// Null where the room is refused.
  Room* CreateRoom(std::string name, RoomOptions options, const Player& creator);
  void Leave(Player& player);
  void Drop(int connection, std::uint32_t cause);
  void CloseRoom(const std::string& name);

  const Clock& _clock;
  UdpHost _udp;
  std::shared_ptr<PeerAccounts> _accounts;
  std::string _appId;
  bool _isReachable = true;
  std::map<int, Player> _players;
  std::map<std::string, std::shared_ptr<Room>, std::less<>> _rooms;
  int _unnamedRooms = 0;
  std::int64_t _arrivals = 0;
};

}  // namespace Engine
