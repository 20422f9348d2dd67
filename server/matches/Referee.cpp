#include "server/matches/Referee.h"

#include "framework/realtime/lockstep/LockstepClient.h"
#include "game/battle/net/NetworkUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/TeamController.h"

namespace Server {

using Game::DeterministicBattle::Model::BattleDataModel;
using Game::Network::NetworkUtils::ParsePlayerInfo;

Referee::Referee(const GameData& game, const std::string& matchId, const ByTeam<Dic>& fighters,
                 std::string_view turns)
    : BaseBattleSimulator(static_cast<ISimulatorHost&>(*this)), _game(game) {
  BattleDataModel battle(BattleDataModel::BattleType::RTMP);
  battle.Init(matchId, ParsePlayerInfo(*fighters[0]), ParsePlayerInfo(*fighters[1]), {}, false);
  SetupBattle(battle, Game::DeterministicBattle::Model::ReadConfirmedTurns({turns.begin(), turns.end()}),
              false, false);
  // Nobody watches, so there is nothing to smooth.
  _client->GetClientConfig().RecoverGracefully = false;
}

bool Referee::HasEnded() const {
  return GetMap()->IsBattleEnded();
}

ByTeam<int> Referee::GetFlags() const {
  const auto& teams = GetMap()->GetTeams();
  return {teams[0]->GetObtainedBanners(), teams[1]->GetObtainedBanners()};
}

}  // namespace Server
