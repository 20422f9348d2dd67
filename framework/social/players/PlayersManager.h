#pragma once

#include "framework/core/Error.h"
#include "framework/realtime/wamp/WAMPRequest.h"
#include "framework/social/players/SocialPlayer.h"

namespace Quarrow::Connection {
class ConnectionManager;
}

namespace Quarrow::Social {

class SocialManager;

/// Players in the order of their rank. Games derive their own from it.
class PlayersRanking {
 public:
  virtual ~PlayersRanking() = default;

  void Add(PlayerPtr player) { _players.push_back(std::move(player)); }
  /// The players from that position on move down by one. Above the first position is the first one.
  void InsertLocalPlayerInRanking(PlayerPtr localPlayer, int position);

  const std::vector<PlayerPtr>& GetPlayers() const { return _players; }
  /// -1 and null while the local player has no place.
  int GetPlayerPosition() const { return _playerPosition; }
  const PlayerPtr& GetLocalPlayer() const { return _localPlayer; }

 private:
  int _playerPosition = -1;
  PlayerPtr _localPlayer;
  std::vector<PlayerPtr> _players;
};

/// Reads rankings. Games override the hooks to add data of their own.
class PlayersDataFactory {
 public:
  virtual ~PlayersDataFactory() = default;

  std::shared_ptr<PlayersRanking> CreateRankingData(const AttrDic& dic) const;
  void ParseRankingData(PlayersRanking& ranking, const AttrDic& dic) const;

  void SetPlayerFactory(std::shared_ptr<const SocialPlayerFactory> value) {
    _playerFactory = std::move(value);
  }

 protected:
  virtual std::shared_ptr<PlayersRanking> CreateCustomRanking() const;
  virtual void ParseCustomRanking(PlayersRanking& /*ranking*/, const AttrDic& /*dic*/) const {}

 private:
  std::shared_ptr<const SocialPlayerFactory> _playerFactory;
};

/// Asks the backend for players.
class PlayersManager final : public Engine::Watched {
 public:
  using Request = std::shared_ptr<WAMP::WAMPRequest>;
  using PlayerCallback = Engine::Callback<void(const Base::Error&, const PlayerPtr&)>;
  using RankingCallback = Engine::Callback<void(const Base::Error&, const std::shared_ptr<PlayersRanking>&)>;

  /// Both outlive the manager.
  PlayersManager(Connection::ConnectionManager& connection, SocialManager& socialManager)
      : _connection(connection), _socialManager(socialManager) {}

  /// The extra data may be null. On an error the callback gets null.
  Request LoadUserInfo(const std::string& userId, const std::shared_ptr<AttrDic>& extraData,
                       PlayerCallback callback);
  Request LoadPlayersRanking(const std::shared_ptr<AttrDic>& extraData, RankingCallback callback);

  const std::shared_ptr<PlayersDataFactory>& GetFactory() const { return _factory; }
  void SetFactory(std::shared_ptr<PlayersDataFactory> value);

 private:
  Connection::ConnectionManager& _connection;
  SocialManager& _socialManager;
  std::shared_ptr<PlayersDataFactory> _factory;
};

}  // namespace Quarrow::Social
