#include "game/leagues/matchmaking/MissedDuel.h"

#include "framework/attributes/AttrDic.h"
#include "framework/sync/CommandReceiver.h"
#include "game/battle/net/NetworkUtils.h"
#include "game/battle/screen/result/ZIZVictoryDefeatController.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/map/HomeMap.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/utils/texts/Localize.h"

namespace KT::Model::Game::Leagues {
namespace {

using BuildMap::UI::ZIZ::ZIZVictoryDefeatController;
using Model::User::UserData;
using Quarrow::Attributes::AttrDic;

constexpr char kDuelEnded[] = "duel.ended";

void ShowResult(const std::string& matchId, const AttrDic& result) {
  using ::Game::Network::NetworkUtils::ParsePlayerInfo;
  UserData& player = *ServiceLocator::GetUserData();
  player.Player = ParsePlayerInfo(*result.Get("player")->AsDic());
  player.Opponent = ParsePlayerInfo(*result.Get("opponent")->AsDic());

  // For the starter missions it counts like any other.
  Events::BattleFinishedEvent finished;
  finished.RTMPMatch = true;
  Raise(finished);

  const auto screen = Make<ZIZVictoryDefeatController>(matchId);
  screen->SetMissedFinishState(result.Get<int>("flags_won"), result.Get<int>("flags_lost"),
                               result.Get<int>("trophies"), result.Get<std::string>("chest"));
  screen->OnBackToIslandButtonClicked.Add([] { MapCover::Wake(); });
  MapCover::Clear();
  screen->ShowView();
}

bool IsMapFree() {
  return HomeMap::IsFree() && !IsVisitingOtherPlayers() && !BuildMap::UI::HUD::IsTutorialRunning();
}

Routine ShowWhenMapIsFree(Ref<UserData> player, std::string matchId, std::shared_ptr<AttrDic> result) {
  while (player && !IsMapFree()) co_yield NextFrame{};
  // The battle's own scene may have shown the result meanwhile, and a restart asks again.
  if (!player || std::ranges::count(player->SeenDuels, matchId) > 0) co_return;
  if (result->GetCount() > 0) {
    ShowResult(matchId, *result);
  } else {
    BuildMap::UI::ZIZ::BattleReport::CloseDuel(matchId, {});
    Notify(Localize("HUD_DUEL_BROKEN_OFF_KEY"));
  }
}

void OnDuelEnded(const Quarrow::ServerSync::STCCommand& command) {
  ServiceLocator& game = *ServiceLocator::GetInstance();
  const std::string matchId = command.GetArgs()->Get<std::string>("match_id");
  // During a visit, the player's own state isn't at hand.
  if (IsVisitingOtherPlayers() || game.RunsRoutine(kDuelEnded)) return;
  game.Run(ShowWhenMapIsFree(ServiceLocator::GetUserData().Get(), matchId,
                             command.GetArgs()->Get("result")->AsDic()),
           kDuelEnded);
}

}  // namespace

void ListenForMissedDuels() {
  ServiceLocator::GetCommandReceiver()->ReplaceCommand(kDuelEnded, &OnDuelEnded);
}

}  // namespace KT::Model::Game::Leagues
