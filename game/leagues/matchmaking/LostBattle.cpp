#include "game/leagues/matchmaking/LostBattle.h"

#include "framework/attributes/AttrDic.h"
#include "framework/sync/CommandReceiver.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/progress/DonationsModel.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace KT::Model::Game::Leagues {
namespace {

constexpr char kCommand[] = "offline_match.lost";

void OnLostBattle(const Quarrow::ServerSync::STCCommand& command) {
  Model::User::UserData& player = *ServiceLocator::GetUserData();
  // The backend sends what the player has now, not at that battle's end: there may have been others since.
  player.SetTrophies(command.GetArgs()->Get<int>("trophies"));
  const LeagueModel& league = *Engine::Require(player.GetGameDataRef().GetLeagues().GetLeagueForName(
      command.GetArgs()->Get<std::string>("league"), player.GetTrophies()));
  if (league.LeagueIndex < player.GetCurrentLeagueId()) {
    // This belongs to the next battle, for which it may be known already.
    const int expected = std::exchange(player.ExpectedLeagueLose, league.LeagueIndex);
    player.PromoteOrDemoteRanks(false);
    player.ExpectedLeagueLose = expected;
  }
  Raise(Events::LeagueInfoChangedEvent());
  const Service<Model::User::DonationsModel> donations;
  if (donations && command.GetArgs()->Get<int>("extra_mana") == 0) donations->ConsumeBonusMana();
  Notify(Localize("HUD_BATTLE_LEFT_KEY"));
}

}  // namespace

void ListenForLostBattle() {
  ServiceLocator::GetCommandReceiver()->ReplaceCommand(kCommand, &OnLostBattle);
}

}  // namespace KT::Model::Game::Leagues
