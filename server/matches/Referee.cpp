#include "server/matches/Referee.h"

#include "framework/realtime/lockstep/LockstepClient.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/net/NetworkUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/TeamController.h"
#include "game/model/battle/DeterministicBattleUtils.h"
#include "game/model/towers/BattleTowerModel.h"

namespace Server {

using namespace Game::Network::Commands;
using Game::DeterministicBattle::Controller::TeamController;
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

std::optional<Referee::Order> Referee::Describe(const Quarrow::Lockstep::ILockstepCommand* command) const {
  const auto describeCard = [this](const auto& card) {
    return Order{card.TeamIdx, Game::DeterministicBattle::DeterministicBattleUtils::GetManaCost(
                                   _game, card.CardID, card.MirrorCardID)};
  };
  if (const auto* dragon = dynamic_cast<const AddCardToMapCommand*>(command)) return describeCard(*dragon);
  if (const auto* spell = dynamic_cast<const AddSpellCardToMapCommand*>(command)) return describeCard(*spell);
  if (const auto* emote = dynamic_cast<const Game::Network::Commands::AddEmoteCommand*>(command))
    return Order{emote->TeamIdx};
  const auto* defense = dynamic_cast<const ActivateDefenseCommand*>(command);
  if (!defense) return std::nullopt;
  const TeamController& side = *Engine::At(GetMap()->GetTeams(), defense->TeamIdx);
  const std::string& tower = Engine::At(side.GetRegisteredDefenses(), defense->DefenseSlot).ID;
  return Order{defense->TeamIdx, Engine::Require(_game.GetBattleTowers().FindByTowerID(tower))->ManaCost};
}

int Referee::GetMana(std::size_t team, int milliseconds) const {
  const TeamController& side = *GetMap()->GetTeams()[team];
  const auto& model = *side.GetModel();
  const bool isSoonFast = side.GetMillisToMultiplyMana() <= milliseconds;
  const int speed = isSoonFast ? side.GetManaRefillMP() : model.GetManaGenerationMultiplier();
  const int points = (side.GetMillisSinceLastMana() + milliseconds * speed / 100) / side.GetMillisToMana();
  const int toLastMinute =
      GetMap()->GetBattleDuration() - GetMap()->GetElapsedTime() - MapController::kDoubleManaTime;
  const bool isPointGranted = toLastMinute > 0 && toLastMinute <= milliseconds;
  // What mates gave may have begun above the limit.
  const int room = std::max(model.GetMaxMana() - model.GetMana(), 0);
  return model.GetMana() + std::min(points + (isPointGranted ? 1 : 0), room);
}

}  // namespace Server
