#include "engine/net/udp/UdpHost.h"

#include <enet/enet.h>

#include <algorithm>
#include <limits>
#include <map>
#include <mutex>

#include "engine/net/NameLookup.h"

namespace Engine {
namespace {

constexpr std::size_t kChannels = 2;
/// The id of a connection that was begun here.
constexpr int kOnlyConnection = 1;
/// Milliseconds that a connection lasts at least, however few repetitions it is allowed.
constexpr enet_uint32 kShortestTimeout = 5000;
/// That are kept free for newcomers while others ask for connections and don't follow them up.
constexpr std::size_t kFreePlaces = 64;
/// That ENet knows of at least. A burst of newcomers takes many at once.
constexpr std::size_t kFewestPlaces = 256;
/// In milliseconds. Only a first repetition on a quick link comes sooner.
constexpr enet_uint32 kShortestRepetitionWait = 500;

/// The host is empty, for any address, or needs no lookup.
bool ReadAddress(const std::string& host, int port, ENetAddress& address) {
  static const bool isReady = enet_initialize() == 0;
  if (!isReady || port < 0 || port > 65535) return false;
  address = {ENET_HOST_ANY, static_cast<enet_uint16>(port)};
  const char* digits = host == "localhost" ? "127.0.0.1" : host.c_str();
  return host.empty() || enet_address_set_host_ip(&address, digits) == 0;
}

}  // namespace

struct UdpHost::Socket {
  explicit Socket(ENetHost* host) : Host(host), Places(host->peerCount), UnconfirmedBytes(Places) {
    Host->maximumPacketSize = kLargestMessage;
    Host->maximumWaitingData = 4 * kLargestMessage;
  }
  ~Socket() {
    Host->peerCount = Places;
    enet_host_destroy(Host);
  }

  static std::unique_ptr<Socket> Open(const ENetAddress* address, int connections) {
    ENetHost* host = enet_host_create(address, static_cast<std::size_t>(connections), kChannels, 0, 0);
    return host ? std::make_unique<Socket>(host) : nullptr;
  }

  int GetId(const ENetPeer* peer) const { return static_cast<int>(peer - Host->peers) + 1; }
  ENetPeer* Find(int connection) const {
    const bool exists = connection >= 1 && static_cast<std::size_t>(connection) <= Host->peerCount;
    return exists ? &Host->peers[connection - 1] : nullptr;
  }

  /// Calls ENet at this socket's own time. ENet has one clock for the process, which runs with the system's
  /// but can be set, so it is set for each call.
  template <class Call>
  void AtOwnTime(Call call) {
    static std::mutex clock;
    const std::lock_guard lock(clock);
    enet_time_set(Time);
    Host->serviceTime = Time;
    call();
    // The clock ran on during the call, and must never seem to go back.
    Time = Host->serviceTime;
  }

  void Advance(double now) {
    if (LastNow == now) return;
    if (LastNow && now > *LastNow) Time += ToNetworkTime(now) - ToNetworkTime(*LastNow);
    LastNow = now;
    std::size_t free = Places;
    std::size_t lastTaken = 0;
    for (ENetPeer& peer : std::span(Host->peers, Host->peerCount)) {
      if (peer.state == ENET_PEER_STATE_DISCONNECTED) continue;
      --free;
      lastTaken = static_cast<std::size_t>(GetId(&peer));
      PaceRepetitions(peer);
    }
    // ENet goes through all places that it knows of with each call, however few are taken.
    Host->peerCount = std::min(Places, std::max(2 * lastTaken, kFewestPlaces));
    if (free < std::min(kFreePlaces, Places / 2)) KeepPlacesFree(free);
  }

  /// Whoever has asked for the most connections without following them up loses them first.
  void KeepPlacesFree(std::size_t free) const {
    std::map<enet_uint32, std::vector<ENetPeer*>> halfOpen;
    for (ENetPeer& peer : std::span(Host->peers, Host->peerCount)) {
      if (peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT) halfOpen[peer.address.host].push_back(&peer);
    }
    const auto count = [](const auto& entry) { return entry.second.size(); };
    for (; free < kFreePlaces && !halfOpen.empty(); ++free) {
      const auto most = std::ranges::max_element(halfOpen, {}, count);
      enet_peer_reset(most->second.back());
      most->second.pop_back();
      if (most->second.empty()) halfOpen.erase(most);
    }
  }

  /// ENet doubles the wait before each repetition, so that four losses in a row would stall a battle for
  /// seconds and then end the connection. Our messages are few and small, and may be repeated at an even
  /// pace.
  void PaceRepetitions(ENetPeer& peer) const {
    const enet_uint32 wait =
        std::max(kShortestRepetitionWait, peer.roundTripTime + 2 * peer.roundTripTimeVariance);
    ENetList* unanswered = &peer.sentReliableCommands;
    int repetitions = 0;
    for (auto* node = enet_list_begin(unanswered); node != enet_list_end(unanswered);
         node = enet_list_next(node)) {
      auto& command = *reinterpret_cast<ENetOutgoingCommand*>(node);
      command.roundTripTimeout = std::min(command.roundTripTimeout, wait);
      repetitions = std::max(repetitions, command.sendAttempts - 1);
    }
    peer.nextTimeout = Time;
    const enet_uint32 timeout = repetitions > ResendAllowance ? kShortestTimeout : kTimeoutMillis;
    enet_peer_timeout(&peer, 0, timeout, timeout);
  }

  ENetHost* const Host;
  /// Of which ENet mostly knows a part.
  const std::size_t Places;
  /// By connection.
  std::vector<std::size_t> UnconfirmedBytes;
  std::optional<double> LastNow;
  /// In milliseconds; ENet takes 0 for "never".
  enet_uint32 Time = 1;
  int ResendAllowance = std::numeric_limits<int>::max();
};

struct UdpHost::Lookup {
  NameLookup Name;
  int Port;
  /// Whether the connection waits for it.
  bool IsAwaited;
  std::optional<double> Start{};
};

UdpHost::UdpHost() = default;

UdpHost::~UdpHost() {
  Close();
}

bool UdpHost::Listen(const std::string& address, int port, int maxConnections) {
  Close();
  ENetAddress local;
  if (ReadAddress(address, port, local)) _socket = Socket::Open(&local, maxConnections);
  return IsOpen();
}

int UdpHost::Connect(const std::string& address, int port, int maximumTransferUnit) {
  Close();
  if (address.empty() || port < 0 || port > 65535) return 0;
  if (_remoteName != address) _remoteAddress.clear();
  _remoteName = address;
  ENetAddress remote;
  const bool isNumber = ReadAddress(address, port, remote);
  const bool isKnown = isNumber || (!_remoteAddress.empty() && ReadAddress(_remoteAddress, port, remote));
  _socket = Socket::Open(nullptr, 1);
  if (!_socket) return 0;
  if (maximumTransferUnit > 0) {
    _socket->Host->mtu = static_cast<enet_uint32>(
        std::clamp<int>(maximumTransferUnit, ENET_PROTOCOL_MINIMUM_MTU, ENET_PROTOCOL_MAXIMUM_MTU));
    enet_peer_reset(_socket->Host->peers);
  }
  // The server may have moved since, which the next attempt then knows.
  if (!isNumber) _lookup.reset(new Lookup{NameLookup(address), port, !isKnown});
  if (isKnown && !enet_host_connect(_socket->Host, &remote, kChannels, 0)) {
    Close();
    return 0;
  }
  return kOnlyConnection;
}

void UdpHost::Close(std::uint32_t cause) {
  if (!_socket) return;
  for (int connection = 1; _socket->Find(connection); ++connection) Disconnect(connection, cause);
  _lookup.reset();
  _socket.reset();
}

std::optional<UdpHost::Incident> UdpHost::FollowLookup(double now) {
  if (!_lookup->Start) _lookup->Start = now;
  if (!_lookup->Name.IsDone() && (now - *_lookup->Start) * 1000 < kTimeoutMillis) return {};
  const auto lookup = std::move(_lookup);
  ENetAddress remote;
  const auto isUsable = [&](const std::string& address) {
    return ReadAddress(address, lookup->Port, remote);
  };
  const std::vector<std::string> addresses = lookup->Name.GetAddresses();
  const auto found = std::ranges::find_if(addresses, isUsable);
  if (found != addresses.end()) _remoteAddress = *found;
  if (!lookup->IsAwaited) return {};
  if (found != addresses.end() && enet_host_connect(_socket->Host, &remote, kChannels, 0)) return {};
  return Incident{Incident::Kind::Disconnected, kOnlyConnection};
}

int UdpHost::GetPort() const {
  return _socket ? _socket->Host->address.port : 0;
}

std::optional<UdpHost::Incident> UdpHost::Poll(double now) {
  using Kind = Incident::Kind;
  if (!_socket) return {};
  if (_lookup) {
    if (auto failure = FollowLookup(now)) return failure;
  }
  _socket->Advance(now);
  ENetEvent event;
  int result = 0;
  _socket->AtOwnTime([&] { result = enet_host_service(_socket->Host, &event, 0); });
  if (result < 0) return Incident{Kind::SocketFailed};
  if (result == 0) return {};

  Incident incident{Kind::Received, _socket->GetId(event.peer)};
  if (event.type == ENET_EVENT_TYPE_CONNECT) {
    incident.What = Kind::Connected;
    // Messages that may get lost are few and small, so none is dropped to spare a slow link.
    enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                 ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
  } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
    incident.What = Kind::Disconnected;
    incident.Cause = event.data;
  } else {
    incident.Message.assign(event.packet->data, event.packet->data + event.packet->dataLength);
    enet_packet_destroy(event.packet);
  }
  return incident;
}

bool UdpHost::Send(int connection, int channel, std::span<const std::uint8_t> message) {
  ENetPeer* peer = _socket ? _socket->Find(connection) : nullptr;
  if (!peer || (channel != kReliable && channel != kUnreliable)) return false;
  const enet_uint32 flags = channel == kReliable ? ENET_PACKET_FLAG_RELIABLE : 0;
  ENetPacket* packet = enet_packet_create(message.data(), message.size(), flags);
  if (!packet) return false;
  std::size_t& unconfirmed = _socket->UnconfirmedBytes[peer->incomingPeerID];
  unconfirmed += message.size();
  packet->userData = &unconfirmed;
  packet->freeCallback = [](ENetPacket* freed) {
    *static_cast<std::size_t*>(freed->userData) -= freed->dataLength;
  };
  if (enet_peer_send(peer, static_cast<enet_uint8>(channel), packet) == 0) return true;
  enet_packet_destroy(packet);
  return false;
}

void UdpHost::Flush() {
  if (_socket) _socket->AtOwnTime([this] { enet_host_flush(_socket->Host); });
}

void UdpHost::Disconnect(int connection, std::uint32_t cause) {
  ENetPeer* peer = _socket ? _socket->Find(connection) : nullptr;
  if (!peer || peer->state == ENET_PEER_STATE_DISCONNECTED) return;
  Flush();
  _socket->AtOwnTime([&] { enet_peer_disconnect_now(peer, cause); });
}

std::string UdpHost::GetAddress(int connection) const {
  const ENetPeer* peer = _socket ? _socket->Find(connection) : nullptr;
  char digits[16] = {};
  if (peer) enet_address_get_host_ip(&peer->address, digits, sizeof digits);
  return digits;
}

std::size_t UdpHost::CountWaitingBytes(int connection) const {
  const ENetPeer* peer = _socket ? _socket->Find(connection) : nullptr;
  return peer ? _socket->UnconfirmedBytes[peer->incomingPeerID] + peer->totalWaitingData : 0;
}

void UdpHost::SetResendAllowance(int count) {
  if (_socket) _socket->ResendAllowance = count;
}

}  // namespace Engine
