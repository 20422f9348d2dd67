#include "framework/social/players/PlayersManager.h"

#include <algorithm>

#include "framework/attributes/MakeDic.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/social/players/SocialManager.h"

namespace Quarrow::Social {

using WAMP::Args;
using WAMP::Kwargs;

void PlayersRanking::InsertLocalPlayerInRanking(PlayerPtr localPlayer, int position) {
  _playerPosition = std::max(position, 0);
  _localPlayer = std::move(localPlayer);
  const int place = std::min(_playerPosition, static_cast<int>(_players.size()));
  _players.insert(_players.begin() + place, _localPlayer);
}

std::shared_ptr<PlayersRanking> PlayersDataFactory::CreateCustomRanking() const {
  return std::make_shared<PlayersRanking>();
}

std::shared_ptr<PlayersRanking> PlayersDataFactory::CreateRankingData(const AttrDic& dic) const {
  auto ranking = CreateCustomRanking();
  ParseRankingData(*ranking, dic);
  ParseCustomRanking(*ranking, dic);
  return ranking;
}

void PlayersDataFactory::ParseRankingData(PlayersRanking& ranking, const AttrDic& dic) const {
  const auto players = dic.Get("ranking")->AsDic();
  for (const auto& [key, player] : players->GetEntries())
    ranking.Add(_playerFactory->CreateSocialPlayer(*player->AsDic()));
  if (!dic.Has("me") || !dic.Has("my_rank")) return;
  ranking.InsertLocalPlayerInRanking(_playerFactory->CreateSocialPlayer(*dic.Get("me")->AsDic()),
                                     dic.Get<int>("my_rank"));
}

void PlayersManager::SetFactory(std::shared_ptr<PlayersDataFactory> value) {
  _factory = std::move(value);
  if (_factory) _factory->SetPlayerFactory(_socialManager.GetPlayerFactory());
}

PlayersManager::Request PlayersManager::LoadUserInfo(const std::string& userId,
                                                     const std::shared_ptr<AttrDic>& extraData,
                                                     PlayerCallback callback) {
  const Kwargs arguments = Attributes::MakeDic({{"player_id", userId}});
  if (extraData) arguments->Set("extra_data", extraData);
  return _connection.Call(
      "alliance.member.info", {}, arguments,
      {this, [this, callback](const Base::Error& error, const Args&, const Kwargs& reply) {
         PlayerPtr player;
         if (!error.HasError())
           player = _socialManager.GetPlayerFactory()->CreateSocialPlayer(
               *Connection::ConnectionManager::GetResult(reply));
         callback(error, player);
       }});
}

PlayersManager::Request PlayersManager::LoadPlayersRanking(const std::shared_ptr<AttrDic>& extraData,
                                                           RankingCallback callback) {
  const Kwargs arguments =
      Attributes::MakeDic({{"user_id", Engine::Require(_socialManager.GetLocalPlayer())->GetUid()}});
  if (extraData) arguments->Set("extra_data", extraData);
  return _connection.Call(
      "players.ranking", {}, arguments,
      {this, [this, callback](const Base::Error& error, const Args&, const Kwargs& reply) {
         std::shared_ptr<PlayersRanking> ranking;
         if (!error.HasError())
           ranking = _factory->CreateRankingData(*Connection::ConnectionManager::GetResult(reply));
         callback(error, ranking);
       }});
}

}  // namespace Quarrow::Social
