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
namespace DeterministicBattleUtils = Game::DeterministicBattle::DeterministicBattleUtils;
using Game::DeterministicBattle::Controller::BattleLaneController;
using Game::DeterministicBattle::Controller::TeamController;
using Game::DeterministicBattle::Model::BattleDataModel;
using Game::Network::NetworkUtils::ParsePlayerInfo;

namespace {

constexpr std::size_t kFlags = 3;
constexpr int kNotTaken = -1;

}  // namespace

Referee::Referee(const GameData& game, const std::string& matchId, const ByTeam<Dic>& fighters,
                 std::string_view turns)
    : BaseBattleSimulator(static_cast<ISimulatorHost&>(*this)), _game(game) {
  BattleDataModel battle(BattleDataModel::BattleType::RTMP);
  battle.Init(matchId, ParsePlayerInfo(*fighters[0]), ParsePlayerInfo(*fighters[1]), {}, false);
  SetupBattle(battle, Game::DeterministicBattle::Model::ReadConfirmedTurns({turns.begin(), turns.end()}),
              false, false);
  // Nobody watches, so there is nothing to smooth.
  _client->GetClientConfig().RecoverGracefully = false;
  for (const std::size_t team : {0u, 1u}) {
    _fighterIds[team] = fighters[team]->Get<std::string>("id");
    GetMap()->GetTeams()[team]->OnBannerEarned.Add(
        {this, [this, team](const auto&) { _flagTimes[team].push_back(GetMap()->GetElapsedTime() / 1000); }});
  }
}

void Referee::StrikeCastle(std::size_t team, int health) {
  TeamController& side = *GetMap()->GetTeams()[team];
  side.Hit({side.GetModel()->GetCurrentHealth() - health, -1, {}});
}

bool Referee::HasEnded() const {
  return GetMap()->IsBattleEnded();
}

ByTeam<int> Referee::GetFlags() const {
  const auto& teams = GetMap()->GetTeams();
  return {teams[0]->GetObtainedBanners(), teams[1]->GetObtainedBanners()};
}

Dic Referee::DescribeCourse() const {
  const Dic castles = MakeDic();
  ByTeam<std::vector<int>> flagTimes = _flagTimes;
  for (const std::size_t team : {0u, 1u}) {
    flagTimes[team].resize(kFlags, kNotTaken);
    castles->SetValue(_fighterIds[team],
                      GetMap()->GetTeams()[team]->GetModel()->GetCurrentHealth().ToString());
  }
  return MakeDic(
      {{"duration", GetMap()->GetElapsedTime() / 1000},
       {"castles_health", castles},
       {"obtained_banners_time", MakeList(flagTimes, [](const auto& times) { return MakeList(times); })}});
}

std::optional<Referee::Order> Referee::Describe(const Quarrow::Lockstep::ILockstepCommand* command) const {
  const auto getSide = [this](std::size_t team) -> const TeamController& {
    return *Engine::At(GetMap()->GetTeams(), team);
  };
  const auto describeCard = [this](const auto& card) {
    const auto* model = _game.FindUnitById(card.CardID);
    if (model && card.Level > model->GetMaxLevel()) throw Engine::ArgumentError("No card has this level");
    return Order{card.TeamIdx, DeterministicBattleUtils::GetManaCost(_game, card.CardID, card.MirrorCardID)};
  };
  if (const auto* dragon = dynamic_cast<const AddCardToMapCommand*>(command)) {
    const int fromCastle =
        dragon->TeamIdx == 0 ? dragon->Column : BattleLaneController::kNumColumns - 1 - dragon->Column;
    if (fromCastle < 0 ||
        fromCastle >= DeterministicBattleUtils::kOwnColumns + getSide(dragon->TeamIdx).GetObtainedBanners())
      throw Engine::ArgumentError("No dragon lands so near to the enemy's castle");
    return describeCard(*dragon);
  }
  if (const auto* spell = dynamic_cast<const AddSpellCardToMapCommand*>(command)) return describeCard(*spell);
  if (const auto* emote = dynamic_cast<const Game::Network::Commands::AddEmoteCommand*>(command))
    return Order{emote->TeamIdx};
  const auto* defense = dynamic_cast<const ActivateDefenseCommand*>(command);
  if (!defense) return std::nullopt;
  const TeamController& side = getSide(defense->TeamIdx);
  const std::string& tower = Engine::At(side.GetRegisteredDefenses(), defense->DefenseSlot).ID;
  return Order{defense->TeamIdx, Engine::Require(_game.GetBattleTowers().FindByTowerID(tower))->ManaCost,
               defense->DefenseSlot};
}

int Referee::GetMana(std::size_t team) const {
  return GetMap()->GetTeams()[team]->GetModel()->GetMana();
}

bool Referee::HasTower(std::size_t team, std::size_t slot) const {
  return GetMap()->GetTeams()[team]->GetDefenses()[slot] != nullptr;
}

int Referee::CountFreePlatforms(std::size_t team) const {
  const TeamController& side = *GetMap()->GetTeams()[team];
  return side.GetLostBanners() + 1 - side.GetActiveDefensesCount();
}

}  // namespace Server
