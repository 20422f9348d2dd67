#pragma once

#include <optional>

#include "engine/core/Ref.h"
#include "engine/net/rooms/RoomTypes.h"

namespace Engine {

class RoomService;

/// What runs a match inside the service. Implementers are `Watched`.
class IRoomHost {
 public:
  virtual ~IRoomHost() = default;
  virtual void OnActorJoined(int actor) = 0;
  virtual void OnActorLeft(int actor) = 0;
  virtual void OnEvent(const RoomEvent& event) = 0;
  /// The room was empty for too long, or was closed. It is gone after this call.
  virtual void OnRoomClosed() = 0;
};

/// A room as the service keeps it. It belongs to the service; its host holds a `Ref`.
///
/// Where there is a host, players speak to it alone and hear nothing of each other, so that none of them can
/// get between another one and the host.
class Room final : public Watched {
 public:
  Room(RoomService& service, std::string name, RoomOptions options, std::string gameVersion);

  const std::string& GetName() const { return _name; }
  const RoomOptions& GetOptions() const { return _options; }
  /// The creator's options are only a wish: a host that knows better sets its own.
  void SetOptions(RoomOptions options) { _options = std::move(options); }
  /// In the order in which they came.
  std::vector<int> GetActors() const;
  /// The service's clock, in milliseconds that wrap around.
  int GetTimestamp() const;

  void SetHost(IRoomHost* host) { _host = host; }
  /// Ends that player's connection, as a time-out would. Not while the player is entering.
  void Dismiss(int actor);
  /// Dismisses one of them, so that others find a place: from the address that has the most of them, whoever
  /// has been in rooms for longest. Entering again makes nobody new.
  void DismissOneOf(const std::vector<int>& actors);
  /// Sends an event as actor 0.
  void RaiseEvent(std::uint8_t code, RoomEventContent content, const RoomEventOptions& options = {});
  /// At the service's next poll, those who are still here are sent what was raised and then disconnected.
  void Close() { _isClosing = true; }

 private:
  friend class RoomService;

  struct Seat {
    int Actor;
    int Connection;
  };

  bool IsFull() const;
  bool HasExpired(double now) const;
  int Enter(int connection);
  void Leave(int actor, double now);
  void Relay(const RoomEvent& event, const RoomEventOptions& options);
  /// False where the room refuses it.
  bool SetProperty(int actor, const std::string& key, const RoomProperty& value);
  void SendToOthers(int actor, const std::vector<std::uint8_t>& message);

  RoomService& _service;
  std::string _name;
  RoomOptions _options;
  std::string _gameVersion;
  RoomProperties _properties;
  std::vector<Seat> _seats;
  Ref<IRoomHost> _host;
  int _lastActor = 0;
  std::optional<double> _emptySince;
  bool _isClosing = false;
};

}  // namespace Engine
