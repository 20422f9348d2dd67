#include "framework/core/math/RandomUtils.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/ai/AISpellAim.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/sim/MapController.h"
#include "game/model/ZIZCombatConsts.h"

namespace KT {
namespace {

using namespace ZIZCombatConsts;
using namespace ::Game::DeterministicBattle::Controller;
using AISpellAim::StateSpells;
using BoardGeometry::ToGame;

constexpr int kTile = BattleLaneController::kTileSize;
constexpr int kHalfTile = BattleLaneController::kHalfTileSize;
constexpr int kLastTile = BattleLaneController::kLength - kTile;

const SpellModel& SpellOf(const UnitCard& spell) {
  return *Engine::Require(BattleCards::AsSpell(spell->BaseModelRef));
}

}  // namespace

UnitCard AIBattleTeamController::FindSpell(std::string_view behavior) const {
  for (const UnitCard& spell : _possibleSpells) {
    if (SpellOf(spell).BehaviorSet.find(behavior) != std::string::npos) return spell;
  }
  return nullptr;
}

void AIBattleTeamController::PrepareSpell(const UnitCard& spell, const Fix64Vector& target) {
  _preparedSpell = AIUnitToSpawn{.UnitToSpawn = spell, .PosX = target.x, .PosY = target.y};
}

void AIBattleTeamController::PrepareSpellInLane(const UnitCard& spell, const Fix64Vector& point, int laneId) {
  const Vector3 place = AISpellAim::GetParticlePosition(point, laneId);
  const bool isOneLane = _battleController->IsSpecialUnit(BattleController::ESpecialUnits::TORNADO);
  PrepareSpell(spell, ToGame(BoardGeometry::GetSpellPosition(
                          place.X, place.Z, SpellOf(spell).GetBehaviorSetModel(), isOneLane)));
}

bool AIBattleTeamController::IsHandFree() const {
  return _battleController->GetEnemyDrops().IsHandFree();
}

void AIBattleTeamController::SpawnSpell() {
  if (_preparedSpell) SpawnUnit(*_preparedSpell);
}

// ---- defending ----

bool AIBattleTeamController::CanIUseDamage() {
  for (const char* behavior : {SpellArrows, SpellFireball, SpellTornado, SpellEarthSpikesArrows, SpellVenom,
                               SpellZap, SpellEarthSpikes}) {
    const UnitCard spell = FindSpell(behavior);
    if (!spell) continue;
    const auto place = AISpellAim::GetBestPositionForSpawnSpell(*_battleController->GetMap(), SpellOf(spell),
                                                                StateSpells::Defending, behavior);
    if (!place) continue;
    PrepareSpell(spell, ToGame(*place));
    return true;
  }
  return false;
}

bool AIBattleTeamController::CanIUseStone() {
  const UnitCard spell = FindSpell(SpellStone);
  if (!spell || !IsThereLosingLaneWithNoDefense() || !IsThreatWorthDefending()) return false;
  for (const BattleDragonController* dragon : GetChosenLane().Player.Dragons) {
    // Too late.
    if (dragon->GetPosition().x >= kLastTile) return false;
    if (dragon->GetModel()->GetMoves() != MovementMode::Ground) continue;
    const int lane = GetChosenLane().Lane->GetID();
    PrepareSpellInLane(spell, {kLastTile + kHalfTile, lane * kTile + kHalfTile, 0}, lane);
    return true;
  }
  return false;
}

bool AIBattleTeamController::CanIUseRejuvenation() {
  const UnitCard spell = FindSpell(SpellRejuvenation);
  const auto* lane =
      spell ? AISpellAim::FindLaneToHeal(*_battleController->GetMap(), SpellOf(spell)) : nullptr;
  if (lane) PrepareSpellInLane(spell, {0, lane->GetID() * kTile + kHalfTile, 0}, lane->GetID());
  return lane != nullptr;
}

// ---- attacking ----

bool AIBattleTeamController::CanIUseRage() {
  const UnitCard spell = FindSpell(SpellRage);
  if (!spell) return false;
  const auto place = AISpellAim::GetBestPositionForSpawnSpell(*_battleController->GetMap(), SpellOf(spell),
                                                              StateSpells::Attacking, {});
  // Only in front of the player's castle.
  if (!place || ToGame({std::floor(place->X), 0, 0}).x >= 2 * kTile) return false;
  PrepareSpell(spell, ToGame(*place));
  return true;
}

bool AIBattleTeamController::CanSpawnSproutEgg() {
  return AISpellAim::CanSpawnSproutEgg(*_battleController->GetMap());
}

bool AIBattleTeamController::CanIUseSproutEggToAttack() {
  const UnitCard spell = FindSpell(SpellFreeSpawn);
  if (!spell || !CanSpawnSproutEgg()) return false;
  const std::optional<int> lane = GetBestLaneForAI(true);
  if (lane) PrepareSpell(spell, {kHalfTile, *lane * kTile - kHalfTile, 0});
  return lane.has_value();
}

bool AIBattleTeamController::CanIUseDamageOnCastle() {
  UnitCards spells;
  for (const char* behavior : {SpellArrows, SpellFireball, SpellEarthSpikesArrows, SpellVenom, SpellZap}) {
    if (UnitCard spell = FindSpell(behavior)) spells.push_back(std::move(spell));
  }
  if (spells.empty()) return false;
  constexpr int kCastle = ::Game::DeterministicBattle::DeterministicBattleUtils::kLeftCastleIdx;
  PrepareSpell(Engine::At(spells, Quarrow::Utils::RandomUtils::Range(0, static_cast<int>(spells.size()))),
               {kCastle, kCastle, 0});
  SpawnSpell();
  return true;
}

void AIBattleTeamController::SpawnAnySpell() {
  const SpellModel* best = nullptr;
  AISpellAim::Aim bestAim;
  for (const UnitCard& spell : _possibleSpells) {
    // A mirror card is among them only while it has nothing to copy.
    if (SpellOf(spell).BehaviorSet == SpellMirror) continue;
    const AISpellAim::Aim aim =
        AISpellAim::GetBestPositionForAnySpell(*_battleController->GetMap(), SpellOf(spell));
    if (best && aim.Dragons <= bestAim.Dragons) continue;
    best = &SpellOf(spell);
    bestAim = aim;
    PrepareSpell(spell, ToGame(aim.Point));
  }
  if (best) SpawnSpell();
}

}  // namespace KT
