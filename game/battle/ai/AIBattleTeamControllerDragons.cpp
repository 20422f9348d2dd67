#include "framework/core/math/RandomUtils.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleBoard.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/towers/DefenseController.h"

namespace KT {
namespace {

using namespace BoardGeometry;
using namespace ::Game::DeterministicBattle::Controller;
using State = AIDragonChoice::State;

constexpr float kFullMana = 10;
// Places along a lane.
constexpr int kEggLanding = 100;
constexpr int kLastColumn = 900;
/// From the computer's hand to the board, with the turn after the next one.
constexpr int kMillisToLand = 400;

/// Whether a stone, which stops both sides, stands in the lane where the test says.
template <class Test>
bool HasStoneAt(BattleLaneController& lane, Test test) {
  return std::ranges::any_of(lane.GetObstacles(), [&test](const ObstacleController* obstacle) {
    return obstacle->CanBeAttackedBothTeams() && test(obstacle->GetPosition().x);
  });
}

}  // namespace

// ---- which dragon ----

bool AIBattleTeamController::IsThereAProperRoleEmptyLane() {
  return IsPlaying() &&
         _dragons.DoIHaveDragonsWithRoles(_emptyLaneDefenseRoles, State::Defend, GetChosenLane());
}

bool AIBattleTeamController::IsThereAProperRoleNormalLane() {
  return IsPlaying() && _dragons.DoIHaveDragonsWithRoles(_fightDefenseRoles, State::Defend, GetChosenLane());
}

bool AIBattleTeamController::DoIHaveAnOpener() {
  return IsPlaying() && _dragons.DoIHaveDragonsWithRoles(_attackRoles, State::Attack, GetChosenLane());
}

bool AIBattleTeamController::IsThereAProperDragon() {
  return IsPlaying() && (_dragons.CheckRolesDragons(GetChosenLane(), AIDragonChoice::Role::AntiGroup) ||
                         _dragons.CheckRolesForRegularDragons(GetChosenLane()));
}

/// Otherwise the attackers are still far away, and the mana of a full bar does more in another lane.
bool AIBattleTeamController::CanDefendOrSave() {
  return GetEnergy() < kFullMana || CanDeployDefense(GetChosenLane());
}

/// Nobody turns round: an attacker that has passed the place by then would walk on to the castle.
bool AIBattleTeamController::WouldStandInTheWay() {
  const BattleDragonController* threat = _dragons.GetBestDragonToDefend();
  if (!_dragons.GetBestDragonToSpawn() || !threat || !threat->IsAlive()) return true;
  const EnemyDrops& drops = _battleController->GetEnemyDrops();
  // One that fights hardly moves on while the dragon lands, but may do so during a longer wait.
  const int millis = drops.GetLongestWait() + (threat->GetState() == DragonState::Moving ? kMillisToLand : 0);
  const float tiles = static_cast<float>(int(threat->GetModel()->GetSpeed()) * millis) / 1000 /
                      BattleLaneController::kTileSize;
  const float x =
      ToScene(threat->GetPosition(), _battleController->IsLeftsidePlayer()).X + tiles * kCellSizeX;
  return drops.GetLandingPlace(GetPositionColumnMeleeAndRanged(GetChosenLane())) >=
         std::min(x, kCastleDistance);
}

bool AIBattleTeamController::DoIHaveFullMana() {
  if (GetEnergy() < kFullMana) return false;
  if (!_dragons.SelectAnyDragon() && !CanIUseDamageOnCastle()) SpawnAnySpell();
  return true;
}

// ---- defending ----

void AIBattleTeamController::SpawnOnProperPlaceToDefendLane() {
  if (IsPlaying()) SpawnOnProperPlaceToDefendLosingLaneNoDefense();
}

void AIBattleTeamController::SpawnOnProperPlaceToDefendLosingLaneNoDefense() {
  const LaneData& lane = GetChosenLane();
  if (!CanDeployDefense(lane) || !_dragons.GetBestDragonToSpawn()) return;
  SpawnUnit({_dragons.GetBestDragonToSpawn(), lane.Lane->GetID() + 1, GetPositionColumnMeleeAndRanged(lane)});
}

/// The computer lets an attacker come until its towers can help.
bool AIBattleTeamController::CanDeployDefense(const LaneData& lane) {
  if (!lane.AI.Dragons.empty()) return true;
  const auto& towers = GetTeamController().GetDefenses();
  return std::ranges::any_of(lane.Player.Dragons, [&towers](const BattleDragonController* dragon) {
    const auto reaches = [dragon](const DefenseController* tower) {
      return !tower || tower->IsInRange(*dragon, tower->GetModel()->GetMaxRange());
    };
    return dragon->IsAlive() &&
           (std::ranges::all_of(towers, reaches) || ::Game::ZIZ::AI::IsAttackingCastle(*dragon));
  });
}

float AIBattleTeamController::GetPositionColumnMeleeAndRanged(const LaneData& lane) const {
  const BattleDragonController* threat = _dragons.GetBestDragonToDefend();
  if (!threat || !threat->GetModel()->IsAlive()) return kCastleDistance;
  const DragonModel& card = *BattleCards::AsDragon(_dragons.GetBestDragonToSpawn()->BaseModelRef);
  float x = ToScene(threat->GetPosition(), _battleController->IsLeftsidePlayer()).X;
  x += card.IsRanged ? static_cast<float>(int(card.GetBehaviorSetModel().GetEngineRange())) + kCellSizeX / 2
                     : kCellSizeX;
  return HasStoneAt(*lane.Lane, [](Fix64 at) { return at >= kLastColumn; }) ? x + 2 * kCellSizeX : x;
}

// ---- attacking ----

std::optional<int> AIBattleTeamController::GetBestLaneForAI(bool isEggSprouts) const {
  const Fix64 areaEdge = ToGame({GetXClamppedPosition(), 0, 0}).x;
  const auto isInTheWay = [=](Fix64 at) { return isEggSprouts ? at == kEggLanding : at >= areaEdge; };
  std::vector<BattleLaneController*> emptiest;
  for (BattleLaneController* lane : _battleController->GetMap()->GetLanes()) {
    if (HasStoneAt(*lane, isInTheWay)) continue;
    if (!emptiest.empty() && lane->GetDragons().size() < emptiest.front()->GetDragons().size())
      emptiest.clear();
    if (emptiest.empty() || lane->GetDragons().size() == emptiest.front()->GetDragons().size())
      emptiest.push_back(lane);
  }
  if (emptiest.empty()) return std::nullopt;
  const int drawn = Quarrow::Utils::RandomUtils::Range(0, static_cast<int>(emptiest.size()));
  return Engine::At(emptiest, drawn)->GetID() + 1;
}

std::optional<AIUnitToSpawn> AIBattleTeamController::PlanAttack() const {
  const std::optional<int> lane = GetBestLaneForAI(false);
  if (!lane || !_dragons.GetBestDragonToSpawn()) return std::nullopt;
  // As far forward as the obstacles allow, by the rule for the card that the player holds.
  const bool isForWall = _battleController->IsSpecialUnit(BattleController::ESpecialUnits::WALL);
  const float z = _battleController->GetBoard().GetLaneForId(*lane).GetZ();
  float x = GetXClamppedPosition();
  while (x < kCastleDistance && BattleBoard::IsThereObstacleInPos({x, 0, z}, isForWall)) x += kCellSizeX;
  return AIUnitToSpawn{_dragons.GetBestDragonToSpawn(), *lane, x};
}

void AIBattleTeamController::SpawnSingleOpenerOnProperPlaceToAttack() {
  if (!IsPlaying()) return;
  if (const std::optional<AIUnitToSpawn> order = PlanAttack()) SpawnUnit(*order);
}

void AIBattleTeamController::SpawnComboWithOpenerOnProperPlaceToAttack() {
  const std::optional<AIUnitToSpawn> opener = PlanAttack();
  const UnitCard& partner = _dragons.GetComboDragonToSpawn();
  if (!opener || !partner) return;
  const int cost = BattleCards::GetCost(opener->UnitToSpawn) + BattleCards::GetCost(partner);
  if (GetEnergy() >= static_cast<float>(cost))
    _battleController->GetEnemyDrops().DropComboUnit({*opener, {partner, opener->Lane, opener->Column}});
}

}  // namespace KT
