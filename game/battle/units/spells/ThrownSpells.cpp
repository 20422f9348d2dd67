/*
 * Carries out spells that launch projectiles and act on landing. The spell's OnDoDamage event
 * starts FireProjectile, which launches through Throw; each landing comes back through OnExplode,
 * which applies the effect and decides when the spell dies. The fireball supplies this course and
 * the other spells override single stages of it: arrows count their landings, the free spawn swaps
 * the effect, and the stone keeps the spell alive until its wall is gone. Throw launches from the
 * spell's current position, so that has to be set beforehand.
 */
#include "game/battle/units/spells/ThrownSpells.h"

#include <array>

#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "game/battle/units/projectiles/ProjectileController.h"
#include "game/battle/units/spells/SpellLanes.h"

namespace Game::DeterministicBattle::Controller {

// ---- fireball ----

FireballSpellBehaviourController::FireballSpellBehaviourController(BattleSpellController* spell,
                                                                   std::string_view name, Fix64 damage,
                                                                   int range, int rangeY,
                                                                   const SpellFlight& flight)
    : SpellBehaviourController(spell, name),
      _range(range),
      _verticalTilesAffected(CountSpellTiles(rangeY)),
      _flight(flight),
      _damage(damage) {
  AddProperty(BehaviourProperty::Attack);
  AddProperty(BehaviourProperty::DoDamage);
  GetModel()->SetRange(range);
  GetModel()->SetSpeed(flight.Speed);
  // A pointer to a virtual method still dispatches by the object's real type, so this one
  // subscription also runs the FireProjectile of a derived spell. Derived constructors need not
  // subscribe again.
  spell->OnDoDamage.Add(this, &FireballSpellBehaviourController::FireProjectile);
}

void FireballSpellBehaviourController::FireProjectile() {
  const Fix64Vector& target = GetModel()->GetTargetPosition();
  // The spell moves to the start of the flight first, because Throw launches from there. The
  // target position is a separate value of the model and stays the aim.
  GetModel()->SetPosition(_flight.Start);
  _projectilleController = Throw(target, target, std::nullopt, true);
}

ProjectileController* FireballSpellBehaviourController::Throw(const Fix64Vector& aim,
                                                              const Fix64Vector& hitPosition,
                                                              std::optional<int> delayMillis,
                                                              bool updateRotation) {
  // A projectile flies at an entity, not at a point, so a bare one is set down at the aim to serve
  // as its target.
  auto* target = GetMap().Make<BattleEntityController>();
  target->GetModel()->SetPosition(aim);
  const HitInfo hit{_damage, -1, hitPosition};
  const auto onExplode =
      ProjectileController::ExplosionCallback::Unguarded(this, &FireballSpellBehaviourController::OnExplode);
  // Only the straight projectile is told about updateRotation; on an arc the argument has no
  // effect. The arc in turn is the one that needs the firing angle.
  if (_flight.IsLinear) {
    return GetMap().Launch<ProjectileController>(GetSpell(), target, hit, _flight.Speed, false, delayMillis,
                                                 onExplode, updateRotation);
  }
  return GetMap().Launch<ParabollicProjectileController>(GetSpell(), target, hit, _flight.Speed, false,
                                                         _flight.FiringAngle, delayMillis, onExplode);
}

// BaseExplode comes before the kill, while the spell still has its lane and target to read. Spells
// with a single landing can replace BaseExplode alone and keep this ending.
void FireballSpellBehaviourController::OnExplode(const Fix64Vector& /*explosionPosition*/) {
  BaseExplode();
  GetSpell()->Kill();
}

void FireballSpellBehaviourController::BaseExplode() {
  if (GetModel()->IsTargetingCastle()) {
    // A castle takes one hit, with no test of range or lanes.
    GetMap().GetEnemyOf(*GetModel()->GetTeam())->Hit({_damage, -1, GetModel()->GetTargetPosition()});
  } else {
    ExplodeVsUnits();
  }
}

// The distance is measured from the target position, not from where the spell stands, which may be
// the far start of the flight. It must be below the range: with a range of 300, a dragon at 299 is
// hit and one at exactly 300 is not.
bool FireballSpellBehaviourController::IsVictim(const BattleDragonController& dragon) const {
  return !GetSpell()->IsSameTeam(dragon) && GetModel()->CanTarget(*dragon.GetModel()) &&
         GetSpell()->DistanceToPosition(GetModel()->GetTargetPosition(), dragon) < _range;
}

// Obstacles are not put to the CanTarget test that dragons must pass; attack points are ruled out
// by their kind instead.
bool FireballSpellBehaviourController::IsVictim(const ObstacleController& obstacle) const {
  return !GetSpell()->IsSameTeam(obstacle) && !obstacle.Is(EntityKind::AttackPoint) &&
         GetSpell()->DistanceToPosition(GetModel()->GetTargetPosition(), obstacle) < _range;
}

void FireballSpellBehaviourController::ExplodeVsUnits() {
  const HitInfo blast{_damage, -1, GetModel()->GetTargetPosition()};
  // Generic, so that the same loop picks the IsVictim overload for dragons or for obstacles. It
  // goes by index and reads the size anew each turn, which keeps it within bounds should a hit
  // change the list.
  const auto hitVictims = [&](const auto& units) {
    for (std::size_t i = 0; i < units.size(); ++i) {
      if (IsVictim(*units[i])) units[i]->Hit(blast);
    }
  };
  // With three tiles and the spell in lane 2, the span starts at lane 1; in lane 0 it is held at
  // 0.
  for (BattleLaneController* lane : GetSpellLanes(*GetModel()->GetLane(), _verticalTilesAffected)) {
    hitVictims(lane->GetDragons());
    hitVictims(lane->GetObstacles());
  }
}

// Needs _projectilleController, so a spell that calls this must have stored the result of Throw.
// Dragons are visited lane by lane upwards, and isForced carries over from one to the next, so the
// order of the visit affects the outcome.
void FireballSpellBehaviourController::PushBackBehaviour(bool affectSameTeam, bool doRotateAnimation,
                                                         int pushTime, int distancePushed) {
  const BattleLaneController& own = *GetModel()->GetLane();
  const int count = _verticalTilesAffected;
  // When both sides are affected the lanes start at the spell's own. That matches DropStone, which
  // also builds its wall from that lane upwards.
  const bool isAround =
      !affectSameTeam && count >= 2 && count % 2 != 0 && count < MapController::kNumLanes && own.GetID() > 0;

  // A caster's own first column leaves no room behind it.
  const int edge = GetModel()->GetTeam()->IsLeftsidePlayer() ? 1 : 9;
  // Taken from the spell's own position. For a stone this is straight above the target, so the
  // column is the same.
  bool isForced = own.PositionToColumn(int(GetModel()->GetPosition().x)) == edge;

  for (BattleLaneController* lane : GetLanesFrom(GetMap(), own.GetID() - (isAround ? 1 : 0), count)) {
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      BattleDragonController* dragon = dragons[i];
      const bool isOwn = GetSpell()->IsSameTeam(*dragon);
      // Measured from the projectile where it landed, again with the range itself excluded.
      if ((isOwn && !affectSameTeam) || !GetModel()->CanTarget(*dragon->GetModel()) ||
          _projectilleController->DistanceTo(*dragon) >= _range) {
        continue;
      }
      // If isForced is already set, own dragons are still pushed by their position and only the
      // enemy's are driven back.
      bool isDrivenBack = isForced && !isOwn;
      if (!isForced) {
        // Looked up until the first stone is found. The dragon that finds it is driven back
        // whichever side it is on, and from then on isForced stays set for the remaining dragons
        // and lanes.
        isForced = GetMap().IsThereAnyStoneInFrontOfMe(*dragon, *lane, BattleLaneController::kTileSize);
        isDrivenBack = isForced;
      }
      const bool pushingForward = !isDrivenBack && dragon->IsBehindMe(*_projectilleController);
      // Forward is +1 for the left side and -1 for the right. A left dragon pushed forward
      // compares true with true and gets 1; pushed back it gets -1. A right dragon pushed back
      // compares false with false and gets 1, towards its own castle.
      const int direction = dragon->GetTeamModel()->IsLeftsidePlayer() == pushingForward ? 1 : -1;
      auto* push = Attach<JumpBackBehaviourController>(dragon, GetBehaviourName(), pushTime, distancePushed,
                                                       direction, pushingForward, isForced);
      if (doRotateAnimation) GetMap().Announce(push);
    }
  }
}

// ---- arrows ----

namespace {

/// Scatters the arrows of a volley, by turns along and across the lanes.
constexpr std::array<int, 15> kFakeRandomPoints = {-40, -25, -35, 20,  -30, 15,  -20, -10,
                                                   10,  40,  5,   -35, 25,  -15, -35};
constexpr int kDelayBetweenArrows = 30;
/// Straight arrows come from behind and above.
constexpr int kXOffset = 300;
// Despite the name this goes into z, the height; see FireAtTile.
constexpr int kYOffset = 1300;

/// From the aim to a tile of the volley: the first one is the aim's own, the others lie by turns before and
/// behind it.
int GetTileOffset(int index, bool isBetweenTiles) {
  // The indices 0, 1, 2, 3, 4 give 0, -1, 1, -2, 2 tiles, so a volley grows evenly around the aim.
  const int tiles = index % 2 != 0 ? -(index + 1) / 2 : index / 2;
  return tiles * BattleLaneController::kTileSize + (isBetweenTiles ? BattleLaneController::kHalfTileSize : 0);
}

// Tile centres lie half a tile past a multiple of the tile size, so a coordinate that is such a
// multiple is on a border. The half tile added for it brings the offsets back onto centres: rows 0
// and 1 then land half a tile above and below the aim.
bool IsBetweenTiles(Fix64 along) {
  return int(along) % BattleLaneController::kTileSize == 0;
}

}  // namespace

ArrowsSpellBehaviourController::ArrowsSpellBehaviourController(BattleSpellController* spell,
                                                               std::string_view name, int damage, int range,
                                                               int rangeY, const SpellFlight& flight,
                                                               int castleLanes, int arrowsPerTile)
    : FireballSpellBehaviourController(spell, name, damage, range, rangeY, flight),
      _castleLanes(castleLanes),
      _arrowsPerTile(arrowsPerTile) {}

// Walks a fixed table from its start for each spell, so equal volleys scatter equally. An arrow
// draws twice, for x and then y. As the table has an odd length, the roles swap after one round:
// the first arrow gets -40 and -25, the eighth gets -35 and, from the start again, -40.
Fix64 ArrowsSpellBehaviourController::GetFakeRandom() {
  const int point = kFakeRandomPoints[_currentRandomPoint];
  _currentRandomPoint = (_currentRandomPoint + 1) % kFakeRandomPoints.size();
  return point;
}

void ArrowsSpellBehaviourController::FireProjectile() {
  // Start and height come from the flight, but y from the target, so that the volley flies along
  // the lanes.
  GetModel()->SetPosition({_flight.Start.x, GetModel()->GetTargetPosition().y, _flight.Start.z});
  if (GetModel()->IsTargetingCastle()) {
    FireAtCastle();
  } else {
    FireAtBoard();
  }
}

void ArrowsSpellBehaviourController::FireAtCastle() {
  // The arrows of a lane count as one here, so that the first few end the spell. Recorded battles rely on it.
  _lastArrowIndex = _castleLanes;
  Fix64Vector tile = GetModel()->GetTargetPosition();
  for (int lane = 0; lane < _castleLanes; ++lane) {
    // The centre of the lane, whatever the y of the target was. The x and z of the target are
    // kept.
    tile.y = lane * BattleLaneController::kTileSize + BattleLaneController::kHalfTileSize;
    FireAtTile(tile, lane * kDelayBetweenArrows);
  }
}

void ArrowsSpellBehaviourController::FireAtBoard() {
  const Fix64Vector& target = GetModel()->GetTargetPosition();
  const int columns = CountSpellTiles(_range);
  // Three lanes, two columns and four arrows for each tile make 24. The range is counted in half
  // tiles, as it reaches to both sides of the aim.
  _lastArrowIndex = _verticalTilesAffected * columns * _arrowsPerTile;
  for (int row = 0; row < _verticalTilesAffected; ++row) {
    for (int column = 0; column < columns; ++column) {
      // The first column stays on the aim.
      const bool isBetweenColumns = column > 0 && IsBetweenTiles(target.x);
      const Fix64Vector offset(GetTileOffset(column, isBetweenColumns),
                               GetTileOffset(row, IsBetweenTiles(target.y)), 0);
      // The delay grows with the column alone, so the tiles of one column are shot at together: 0
      // ms for the first, 30 for the second, 60 for the third.
      FireAtTile(target + offset, column * kDelayBetweenArrows);
    }
  }
}

void ArrowsSpellBehaviourController::FireAtTile(const Fix64Vector& tile, int delayMillis) {
  for (int i = 0; i < _arrowsPerTile; ++i) {
    Fix64Vector aim = tile;
    aim.x += GetFakeRandom();
    aim.y += GetFakeRandom();
    // Straight arrows on the board each start from their own point, so the spell is moved before
    // every Throw. The shift is the same for all, which makes them fall in parallel. Against a
    // castle they leave from the point set in FireProjectile.
    if (_flight.IsLinear && !GetModel()->IsTargetingCastle()) {
      const int behind = GetModel()->GetTeam()->IsLeftsidePlayer() ? -kXOffset : kXOffset;
      GetModel()->SetPosition(aim + Fix64Vector(behind, 0, kYOffset));
    }
    Throw(aim, Fix64Vector::zero, delayMillis, true);
  }
}

// The whole damage is dealt at index 1, the first landing; later arrows merely count. The index is
// raised before the comparison, so with a last index of 24 the spell dies on the 23rd landing.
void ArrowsSpellBehaviourController::OnExplode(const Fix64Vector& /*explosionPosition*/) {
  if (_arrowIndex == 1) BaseExplode();
  ++_arrowIndex;
  if (_arrowIndex == _lastArrowIndex) GetSpell()->Kill();
}

// Narrows what the explosion reaches to dragons still alive. ExplodeVsUnits in the base class
// calls it through the virtual method.
bool ArrowsSpellBehaviourController::IsVictim(const BattleDragonController& dragon) const {
  return dragon.IsAlive() && FireballSpellBehaviourController::IsVictim(dragon);
}

// Adds a condition that a fireball does not have: the obstacle must also allow secondary attacks.
bool ArrowsSpellBehaviourController::IsVictim(const ObstacleController& obstacle) const {
  return obstacle.CanBeSecondaryAttacked() && FireballSpellBehaviourController::IsVictim(obstacle);
}

// ---- free spawn ----

FreeSpawnSpellBehaviourController::FreeSpawnSpellBehaviourController(BattleSpellController* spell,
                                                                     std::string_view name, int range,
                                                                     const SpellFlight& flight, int unitId,
                                                                     int unitLevel)
    : FireballSpellBehaviourController(spell, name, 0, range, range, flight),
      _unitId(unitId),
      _unitLevel(unitLevel) {
  GetModel()->SetShowFxOnEnemy(false);
}

// Replaces the damage entirely. The column comes from the x of the target, the lane from the
// spell, and the unit joins the caster's team. OnExplode of the base class then ends the spell.
void FreeSpawnSpellBehaviourController::BaseExplode() {
  const BattleLaneController& lane = *GetModel()->GetLane();
  const int column = lane.PositionToColumn(int(GetModel()->GetTargetPosition().x));
  GetMap().SpawnDragonFromBehaviour(_unitId, lane.GetID(), column, GetModel()->GetTeam()->GetIdx(),
                                    _unitLevel, false);
}

// ---- stone ----

namespace {
constexpr Fix64Vector kStoneHeight{0, 0, 500};
}  // namespace

// The flight is worked out from the target, so the spell must already have its target position
// when this behaviour is built.
StoneSpellBehaviourController::StoneSpellBehaviourController(BattleSpellController* spell,
                                                             std::string_view name, int range, int rangeY,
                                                             const Stone& stone)
    : FireballSpellBehaviourController(spell, name, 0, range, rangeY,
                                       {.Start = spell->GetModel()->GetTargetPosition() + kStoneHeight,
                                        .Speed = stone.Speed,
                                        .IsLinear = true}),
      _stone(stone) {
  GetModel()->SetPosition(_flight.Start);
}

// Does not set a position, since the constructor has put the spell above its target. The
// projectile is kept for PushBackBehaviour to measure from.
void StoneSpellBehaviourController::FireProjectile() {
  _projectilleController = Throw(GetModel()->GetTargetPosition(), Fix64Vector::zero, std::nullopt, false);
}

void StoneSpellBehaviourController::OnExplode(const Fix64Vector& /*explosionPosition*/) {
  // The wall is placed first, so it already stands in its lanes when the push looks for stones.
  // Unlike the fireball, the landing does not kill the spell; Update does that later.
  DropStone();
  PushBackBehaviour(true, false, _stone.PushTime, _stone.PushDistance);
}

void StoneSpellBehaviourController::DropStone() {
  _stoneController = GetMap().Make<StoneController>(this, _stone.Health, _stone.Duration, _range,
                                                    GetModel()->GetLevel(), GetModel()->GetTeam());
  _stoneController->GetModel()->SetPosition(GetModel()->GetTargetPosition());
  // Above the top lane there is no other.
  for (BattleLaneController* lane : GetLanesFrom(GetMap(), GetModel()->GetLane()->GetID(), 2)) {
    // Both lanes hold the same stone, so damage taken in either one wears down the same health.
    lane->AddObstacle(_stoneController);
  }
  GetMap().Announce(_stoneController);
}

void StoneSpellBehaviourController::Update(int /*deltaMillis*/) {
  // Until the landing there is no stone, and the spell has to survive the fall.
  if (_stoneController && !_stoneController->IsAlive()) GetSpell()->Kill();
}

}  // namespace Game::DeterministicBattle::Controller
