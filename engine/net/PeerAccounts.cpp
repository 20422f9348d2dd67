#include "engine/net/PeerAccounts.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Errors.h"

namespace Engine {
namespace {

/// What a player costs, as a part of what a stranger would for the same.
constexpr double kPlayersPrice = 0.1;
/// A player may be silent for that much longer than a stranger.
constexpr auto kPlayersPatience = std::chrono::minutes(2);
/// Whoever has less than this part of all gives way to nobody who has even less. It leaves room for three
/// strangers' connections, which is what a client has while it starts.
constexpr double kModestShare = 0.0035;
/// Work counts for about so long.
constexpr std::chrono::duration<double> kMemory = std::chrono::seconds(10);
/// Seconds of work in that time that make nobody wait.
constexpr double kFreeWork = 0.1;

}  // namespace

double PeerAccounts::Work::Get(Clock::time_point now) const {
  return _seconds * std::exp((_addedAt - now) / kMemory);
}

void PeerAccounts::Work::Add(double seconds) {
  const auto now = Clock::now();
  _seconds = Get(now) + seconds;
  _addedAt = now;
}

void PeerAccounts::Balance() {
  while (_peers.size() > _limits.Connections)
    Dismiss([](const Peer&) -> std::size_t { return 1; }, _limits.Connections);
  while (_bytes > _limits.Bytes) Dismiss([](const Peer& peer) { return peer._bytes; }, _limits.Bytes);

  const auto now = Clock::now();
  if (now - _sweptAt < kMemory) return;
  _sweptAt = now;
  std::erase_if(_accounts, [&](const auto& entry) {
    return entry.second.Peers == 0 && now - entry.second.Work.GetLastTime() > kMemory;
  });
}

void PeerAccounts::Dismiss(Measure measure, std::size_t limit) {
  for (auto& [address, account] : _accounts) account.Share = 0;
  for (const Peer* peer : _peers)
    peer->_account->Share += static_cast<double>(measure(*peer)) * peer->GetPrice();

  const double modest = kModestShare * static_cast<double>(limit);
  const auto now = Clock::now();
  Peer* chosen = nullptr;
  const auto goesBefore = [&](const Peer& one, const Peer& other) {
    const bool isUnused = one.IsUnused(now);
    if (isUnused != other.IsUnused(now)) return isUnused;
    if (isUnused) return one._livedAt < other._livedAt;
    const double share = std::max(one._account->Share, modest);
    const double otherShare = std::max(other._account->Share, modest);
    return share != otherShare ? share > otherShare : one.GetPatienceEnd() < other.GetPatienceEnd();
  };
  for (Peer* peer : _peers) {
    if (measure(*peer) > 0 && (!chosen || goesBefore(*peer, *chosen))) chosen = peer;
  }
  const auto leave = std::move(Require(chosen)->_leave);
  chosen->Close();
  leave();
}

PeerAccounts::Peer::Peer(PeerAccounts& accounts, const std::string& address, std::function<void()> leave)
    : _accounts(accounts), _account(&accounts._accounts[address]), _leave(std::move(leave)) {
  ++_account->Peers;
  accounts._peers.push_back(this);
}

void PeerAccounts::Peer::Close() {
  if (!_account) return;
  SetBytes(0);
  --std::exchange(_account, nullptr)->Peers;
  std::erase(_accounts._peers, this);
}

void PeerAccounts::Peer::SetBytes(std::size_t bytes) {
  if (!_account) return;
  _accounts._bytes += bytes - std::exchange(_bytes, bytes);
}

void PeerAccounts::Peer::Charge(Clock::duration work) {
  if (!_account) return;
  _account->Work.Add(GetPrice() * std::chrono::duration<double>(work).count());
}

double PeerAccounts::Peer::GetOverdraft(Clock::time_point now) const {
  return _account ? std::max(0.0, _account->Work.Get(now) - kFreeWork) : 0;
}

bool PeerAccounts::Peer::Affords(Clock::duration work) {
  _ownWork.Add(GetPrice() * std::chrono::duration<double>(work).count());
  return _ownWork.Get(Clock::now()) <= kFreeWork;
}

double PeerAccounts::Peer::GetPrice() const {
  return _isPlayer ? kPlayersPrice : 1;
}

PeerAccounts::Clock::time_point PeerAccounts::Peer::GetPatienceEnd() const {
  return _isPlayer && !_isSpare ? _livedAt + kPlayersPatience : _livedAt;
}

bool PeerAccounts::Peer::IsUnused(Clock::time_point now) const {
  return _isSpare && _bytes == 0 && now - _livedAt > _accounts._limits.Rest;
}

}  // namespace Engine
