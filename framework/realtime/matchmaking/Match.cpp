/*
 * Turns a match into a dictionary and back, so that it can be stored and read again. Running isn't
 * among the written keys and parsing sets it to true, so a match that comes back from a dictionary
 * counts as running, whatever it was before.
 */
#include "framework/attributes/MakeDic.h"
#include "framework/core/text/Format.h"
#include "framework/realtime/matchmaking/IMatchmakingClient.h"

namespace Quarrow::Matchmaking {

void Match::ParseAttrDic(const Attributes::AttrDic& dic) {
  Id = dic.Get<std::string>("match_id");
  PlayerId = dic.Get<std::string>("token");
  Running = true;
  GameInfo = dic.Get("game_info");
  ServerInfo = dic.Get("server");
}

std::shared_ptr<Attributes::AttrDic> Match::ToAttrDic() const {
  return Attributes::MakeDic(
      {{"match_id", Id}, {"token", PlayerId}, {"game_info", GameInfo}, {"server", ServerInfo}});
}

std::string Match::ToString() const {
  return Utils::Format("[Match:{0}\nPlayerId={1} Running={2}\nGame={3} Server={4}]", Id, PlayerId, Running,
                       GameInfo ? GameInfo->ToString() : "", ServerInfo ? ServerInfo->ToString() : "");
}

}  // namespace Quarrow::Matchmaking
