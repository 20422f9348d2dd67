#include "game/battle/sim/BattleUtils.h"

#include "game/battle/sim/MapController.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/levels/XPModel.h"

namespace Game::DeterministicBattle::DeterministicBattleUtils {

namespace {

Fix64 SnapToTile(Fix64 along) {
  const int whole = int(along);
  return whole - whole % kModelTileSize + kModelTileSize / 2;
}

}  // namespace

int PosToColumn(const Fix64Vector& position) {
  return int(position.x) / kModelTileSize;
}

int PosToLane(const Fix64Vector& position) {
  return int(position.y) / kModelTileSize;
}

Fix64Vector SnapToTile(const Fix64Vector& position) {
  return {SnapToTile(position.x), SnapToTile(position.y), position.z};
}

Fix64Vector GetSpellCastlePosition(int fakeColumn) {
  if (fakeColumn == kLeftCastleIdx) return {-100, 200, 225};
  if (fakeColumn == kRightCastleIdx) return {1100, 200, 225};
  return Fix64Vector::zero;
}

Fix64Vector GetTowerPos(const GameData& gameData, int slot, int teamIdx) {
  const auto& constants = gameData.GetZIZCombat().ZIZConstants;
  const bool isLeft = teamIdx == 0;
  switch (slot) {
    case 0:
      return isLeft ? constants.Tower1PlayerPosition : constants.Tower1EnemyPosition;
    case 1:
      return isLeft ? constants.Tower2PlayerPosition : constants.Tower2EnemyPosition;
    case 2:
      return isLeft ? constants.Tower3PlayerPosition : constants.Tower3EnemyPosition;
    default:
      return Fix64Vector::zero;
  }
}

void SetPlayerHealth(Controller::MapController& map, int teamID, int level) {
  const auto& levels = map.GetGameData().GetXPModel();
  Engine::At(map.GetTeams(), teamID)->SetHealth(levels.XPLevels.GetHealthByLevel(std::max(level, 1)));
}

std::unique_ptr<Controller::MapController> CreateBattle(const BattleContext& context,
                                                        std::string_view matchId,
                                                        const std::array<Info::PlayerInfo, 2>& players,
                                                        int flags, Engine::Callback<void()> onBattleEnded) {
  auto map = std::make_unique<Controller::MapController>(context, flags, std::move(onBattleEnded));
  // Before the hands are dealt.
  map->SeedRandom(matchId);
  map->GetGameEvents().Add("RANDOM - INIT - controller initialised with seed: {0}",
                           map->GetRandomController().GetMatchSeed());
  for (int id = 0; id < 2; ++id) {
    const Info::PlayerInfo& player = players[static_cast<std::size_t>(id)];
    Model::TeamModel* team = map->GetTeams()[static_cast<std::size_t>(id)]->GetModel();
    team->SetMana(team->GetMana() + player.ExtraMana);
    map->SetDefenses(player.Defenses, id);
    map->SetDeck(player.Deck.Cards, id);
    SetPlayerHealth(*map, id, player.Level);
  }
  return map;
}

}  // namespace Game::DeterministicBattle::DeterministicBattleUtils
