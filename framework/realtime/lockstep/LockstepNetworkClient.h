#pragma once

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "framework/realtime/lockstep/LockstepClient.h"
#include "framework/realtime/lockstep/LockstepMessages.h"
#include "framework/realtime/lockstep/TurnCushion.h"
#include "framework/realtime/transport/INetworkClient.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::Lockstep {

/// Ties a lockstep client to the host of its match: sends the local commands and the player's notices, and
/// hands on the turns that the host confirms. While it lives, the lockstep client waits for those.
///
/// After each connection the host sends the set-up anew, and the owner asks again for `SendPlayerReady`. The
/// host gives no answer while the player's old connection still counts as alive: a returning player asks
/// until `StartScheduled`.
class LockstepNetworkClient final : public virtual IDisposable,
                                    public Network::INetworkMessageReceiver,
                                    public Network::INetworkClientDelegate,
                                    public Engine::Watched {
 public:
  using Error = Base::Error;
  using NetworkMessageData = Network::NetworkMessageData;

  /// All three stay the caller's; the factory has to outlive this object.
  LockstepNetworkClient(Network::INetworkClient& client, LockstepClient& clientLockstep,
                        const LockstepCommandFactory& factory);
  ~LockstepNetworkClient() override;

  /// With the time at which the lockstep clock starts.
  Engine::Event<int> StartScheduled;
  Engine::Event<> PlayerReadySent;
  Engine::Event<const std::shared_ptr<Attr>&> PlayerFinishSent;
  Engine::Event<const std::shared_ptr<Attr>&> EndReceived;
  Engine::Event<const Error&> ErrorProduced;

  Network::INetworkClient* GetNetwork() const { return _network.Get(); }
  LockstepClient* GetLockstep() const { return _lockstep.Get(); }
  const LockstepCommandFactory& GetCommandFactory() const { return _commandFactory; }
  const std::string& GetMatchId() const { return _matchId; }
  void SetMatchId(std::string value) { _matchId = std::move(value); }
  /// The player's token in the match: a secret, at first a random one.
  const std::string& GetPlayerId() const { return _playerId; }
  void SetPlayerId(std::string value) { _playerId = std::move(value); }
  /// By which analytics know the player.
  const std::string& GetUserId() const { return _userId; }
  void SetUserId(std::string value) { _userId = std::move(value); }
  const std::string& GetClientVersion() const { return _clientVersion; }
  void SetClientVersion(std::string value) { _clientVersion = std::move(value); }
  std::uint8_t GetPlayerNumber() const { return _lockstep->GetPlayerNumber(); }
  void SetPlayerNumber(std::uint8_t value) { _lockstep->SetPlayerNumber(value); }
  const std::vector<std::string>& GetPlayerIds() const { return _playerIds; }
  bool IsRunning() const { return _network->IsConnected() && _lockstep->IsRunning(); }
  bool IsFromHost(const NetworkMessageData& data) const;
  /// Without one there are no analytics.
  void SetSendTrack(ServerEvents::TrackEventDelegate value) { _sendTrack = std::move(value); }

  /// Gets the messages that aren't handled here. Null leaves none.
  void RegisterReceiver(INetworkMessageReceiver* receiver) { _receiver = receiver; }
  /// Waits for the connection and the set-up where they are missing.
  void SendPlayerReady();
  void TrySendPlayerReady();
  /// Only while the battle runs.
  void SendPlayerFinish(const std::shared_ptr<Attr>& data);
  /// How the connection was, for analytics. Needs a `NetworkStatsClient`.
  void SendNetworkStats();
  void SendBattleTrack(const std::string& eventName, const std::shared_ptr<Attributes::AttrDic>& battle);
  void Dispose() override;

  void OnClientConnected() override { _clientSetupReceived = false; }
  void OnClientDisconnected() override { _clientSetupReceived = false; }
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnNetworkError(const Error& error) override { ErrorProduced(error); }
  /// Throws for a body that can't be read.
  void OnMessageReceived(const NetworkMessageData& data, IO::IReader& reader) override;

  void OnCommandAdded(const ClientCommandData& command);
  void OnLockstepStarts(bool reconnect);

 private:
  void ReceiveTurn(IO::IReader& reader);
  void ReceiveSetup(IO::IReader& reader);
  void ReceiveStart(IO::IReader& reader);
  void ReceiveEnd(IO::IReader& reader);

  Engine::Ref<Network::INetworkClient> _network;
  const LockstepCommandFactory& _commandFactory;
  Engine::Ref<LockstepClient> _lockstep;
  std::optional<TurnCushion> _cushion;
  ServerEvents::TrackEventDelegate _sendTrack;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  bool _sendPlayerReadyPending = false;
  bool _clientSetupReceived = false;
  std::string _matchId;
  std::string _playerId;
  /// The lockstep client forgets its turns when the battle has ended, and the result may still be to come.
  int _finishedTurn = 0;
  std::string _userId;
  std::string _clientVersion;
  std::vector<std::string> _playerIds;
};

}  // namespace Quarrow::Lockstep
