#pragma once

#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "framework/realtime/matchmaking/IMatchmakingClient.h"
#include "framework/realtime/transport/INetworkClient.h"

namespace Quarrow::Lockstep {
class LockstepNetworkClient;
}
namespace Quarrow::Network {
class PhotonNetworkClient;
}

/// Those who hand a match that was found on to the clients that play it. Their owner adds them to the
/// matchmaking client's delegates.
namespace Quarrow::Matchmaking {

/// Hears of nothing but the match.
class MatchDelegate : public IMatchmakingClientDelegate, public virtual IDisposable, public Engine::Watched {
 public:
  void OnWaiting(int) final {}
  void OnStopped(bool) final {}
  void OnError(const Base::Error&) final {}

 protected:
  explicit MatchDelegate(IMatchmakingClient& matchmaking) : _matchmaking(&matchmaking) {}
  void ClearMatch();

 private:
  Engine::Ref<IMatchmakingClient> _matchmaking;
};

/// Points the room's client at the match's room. A failure there makes matchmaking forget the match.
class PhotonMatchmakingClientDelegate final : public MatchDelegate, public Network::INetworkClientDelegate {
 public:
  PhotonMatchmakingClientDelegate(Network::PhotonNetworkClient& network, IMatchmakingClient& matchmaking);
  void Dispose() override;
  void OnMatched(const Match& match) override;

  void OnClientConnected() override {}
  void OnClientDisconnected() override {}
  void OnMessageReceived(const Network::NetworkMessageData&) override {}
  void OnNetworkError(const Base::Error&) override { ClearMatch(); }

 private:
  Engine::Ref<Network::PhotonNetworkClient> _network;
};

/// Gives the lockstep client the match's id and the player's token. Once the player has finished, matchmaking
/// forgets the match.
class LockstepMatchmakingClientDelegate final : public MatchDelegate {
 public:
  LockstepMatchmakingClientDelegate(Lockstep::LockstepNetworkClient& lockstep,
                                    IMatchmakingClient& matchmaking);
  void Dispose() override;
  void OnMatched(const Match& match) override;

 private:
  void OnPlayerFinishSent(const std::shared_ptr<Attributes::Attr>&) { ClearMatch(); }

  Engine::Ref<Lockstep::LockstepNetworkClient> _lockstep;
};

}  // namespace Quarrow::Matchmaking
