/*
 * Passes a found match on to the client that will play it: as room settings for Photon, as ids for
 * lockstep. Both delegates subscribe to their client in the constructor and unsubscribe in
 * Dispose. The client's own events flow the other way: a network error or a finished player clears
 * the match from matchmaking.
 */
#include "framework/realtime/matchmaking/MatchmakingClientDelegates.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "framework/attributes/AttrDic.h"
#include "framework/realtime/lockstep/LockstepNetworkClient.h"
#include "framework/realtime/rooms/PhotonNetworkClient.h"

namespace Quarrow::Matchmaking {

void MatchDelegate::ClearMatch() {
  if (_matchmaking) _matchmaking->Clear();
}

PhotonMatchmakingClientDelegate::PhotonMatchmakingClientDelegate(Network::PhotonNetworkClient& network,
                                                                 IMatchmakingClient& matchmaking)
    : MatchDelegate(matchmaking), _network(&network) {
  network.AddDelegate(this);
}

void PhotonMatchmakingClientDelegate::Dispose() {
  if (_network) _network->RemoveDelegate(this);
}

// Only fills in the configuration and doesn't connect. A match read from a dictionary has Running
// set, so CreateRoom becomes false for it.
void PhotonMatchmakingClientDelegate::OnMatched(const Match& match) {
  Network::PhotonNetworkConfig& config = _network->Config;
  config.RoomName = match.Id;
  config.CreateRoom = !match.Running;
  // Without server data the region, server and app id keep the values they had before.
  if (!match.ServerInfo) return;
  const auto server = match.ServerInfo->AsDic();
  // The lookup compares names exactly, so "EU" has to become "eu" first. The classic locale keeps
  // the result independent of the user's language settings.
  const std::string region = boost::to_lower_copy(server->Get<std::string>("region"), std::locale::classic());
  // A text that names no region changes nothing.
  boost::describe::enum_from_string(region.c_str(), config.ForceRegion);
  if (server->ContainsKey("addr")) config.ForceServer = server->Get<std::string>("addr");
  if (server->ContainsKey("app_id")) config.ForceAppId = server->Get<std::string>("app_id");
}

LockstepMatchmakingClientDelegate::LockstepMatchmakingClientDelegate(
    Lockstep::LockstepNetworkClient& lockstep, IMatchmakingClient& matchmaking)
    : MatchDelegate(matchmaking), _lockstep(&lockstep) {
  lockstep.PlayerFinishSent.Add({this, &LockstepMatchmakingClientDelegate::OnPlayerFinishSent});
}

// Remove has to name the same object and method that the constructor added.
void LockstepMatchmakingClientDelegate::Dispose() {
  if (_lockstep)
    _lockstep->PlayerFinishSent.Remove({this, &LockstepMatchmakingClientDelegate::OnPlayerFinishSent});
}

void LockstepMatchmakingClientDelegate::OnMatched(const Match& match) {
  _lockstep->SetPlayerId(match.PlayerId);
  _lockstep->SetMatchId(match.Id);
}

}  // namespace Quarrow::Matchmaking
