#include "game/battle/view/dragons/BattleDragonView.h"

#include "engine/tween/Tween.h"
#include "game/battle/ai/DragonReceivedDamageEvent.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/view/bars/HealthbarView.h"
#include "game/battle/view/dragons/BehaviourView.h"
#include "game/battle/view/effects/Fetching.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::DeterministicBattle::View {
namespace {

using KT::Common::Events::ETeamType;

/// Of the distance behind its unit from which a view jumps.
constexpr float kJumpDistanceSquared = 1000;
/// Of its speed, at which a unit no longer walks by itself: others have pushed it aside.
constexpr float kHurry = 2;
/// In the battle's milliseconds between two frames. After a longer time it has caught up with a player who
/// was away, and the views stand where their units are at once.
constexpr int kLongestFrame = 1000;
constexpr float kHealthEaseSpeed = 10;
constexpr float kHitEachXSeconds = 0.5f;
constexpr float kScaleDownTime = 0.1f;
constexpr float kDestroyTime = 0.8f;

// A dragon with a stone behind its target changes its state in every step. Its figure strikes no blow
// meanwhile.
constexpr int kWaveringSteps = 3;
constexpr int kSettleMillis = 50;

ETeamType GetTeamType(bool isPlayer) {
  return isPlayer ? ETeamType::PLAYER : ETeamType::ENEMY;
}

}  // namespace

BattleDragonView* FindDragonView(BattleEntityController* entity) {
  const auto* dragon = As<BattleDragonController>(entity);
  return dragon ? dragon->GetView().Get() : nullptr;
}

void BattleDragonView::Init(BattleDragonController* controller) {
  const BattleDragonModel& unit = *controller->GetModel();
  const auto& gameData = controller->GetMap().GetGameData();
  _controller = controller;
  _dataModel = Engine::Require(gameData.GetDragons().FindById(unit.GetUnitCardID()));
  _figureScale = _dataModel->BattleScale;
  _isPlayer = IsLocal(*unit.GetTeam());
  _attackParticles = !unit.ThrowsProjectile();
  controller->SetView(this);

  GetTransform().SetPosition(kOffTheBoard);
  GetTransform().SetRotation(Yaw(GetFacing(_isPlayer)));
  _spot = Engine::Create("spot", GetObject());
  _healthBarView = _spot->Add<HealthbarView>();
  _healthBarView->Initialize(GetTeamType(_isPlayer), _dataModel->HealthbarSize, unit.GetLevel(),
                             _dataModel->HealthbarOffsetY);
  FetchBundlesOf(gameData, *_dataModel);
  ReplaceAsset(*_dataModel);

  controller->OnDragonStateWillChange.Add(Guard(&BattleDragonView::UpdateState));
  controller->OnAttackCicleStart.Add(Guard(&BattleDragonView::OnAttackRoutineStarts));
  controller->OnDoDamage.Add(Guard(&BattleDragonView::Attack));
  controller->OnReceiveDamage.Add(Guard(&BattleDragonView::Hit));
  controller->OnReceiveHeal.Add(Guard(&BattleDragonView::Heal));
}

// ---- every frame ----

void BattleDragonView::OnFrame() {
  if (!_controller) return;
  Follow();
  const DragonState state = _controller->GetState();
  if (state == DragonState::Dying && !IsDeathLeftToAbility()) return PerformDie();
  MakeRoom(GetDelta());

  if (!IsEnd(state)) UpdateHealthBar();
  if (_changingSteps >= kWaveringSteps &&
      _controller->GetMap().GetElapsedTime() - _lastStateChange > kSettleMillis) {
    _changingSteps = 0;
    _motion.SetIsHeld(false);
    ShowState();
  }
  if (state == DragonState::Attacking && _motion.IsMoving() && _changingSteps < kWaveringSteps) {
    // An ability delays the first blow. A bull's has also changed the state within a change.
    _state = state;
    _motion.PlayIdle();
  }
  UpdateSteps();
  UpdatePace();
  UpdateFlash();
  _healGlow.Update();
}

void BattleDragonView::Follow() {
  const Vector3 place = ToScene(_controller->GetPosition());
  const Vector3 way = place - GetPosition();
  const int now = _controller->GetMap().GetElapsedTime();
  const bool hasCaughtUp = now - std::exchange(_lastFrame, now) > kLongestFrame;
  if (hasCaughtUp || Dot(way, way) > kJumpDistanceSquared) {
    _unitPlace = {};
    return GetTransform().SetPosition(place);
  }
  const BattleDragonModel& unit = *_controller->GetModel();
  const Vector3 step = (_unitPlace.Follow(place, now) - GetPosition()) *
                       GetFollowShare(static_cast<float>(unit.GetSpeed()) / 2);
  GetTransform().SetPosition(GetPosition() + step);
  if (unit.IsPropertyOverridden(BehaviourProperty::Movement)) return;
  const auto speed = static_cast<float>(unit.GetSpeed() * DeterministicBattleUtils::kGameToEngineWidth);
  _elbowRoom.Resist(step, kHurry * speed * GetDelta());
}

void BattleDragonView::MakeRoom(float seconds) {
  // The viewer sees a flyer over the ground further back.
  static constexpr float kBackForHeight = 0.7f;
  // Whoever stands beyond this is hidden by the interface, on a phone. It is seen at a flatter angle.
  static constexpr float kInterfaceZ = 16;
  static constexpr float kBackForHeightThere = 0.93f;
  const auto describe = [](const BattleDragonView& view) {
    const Vector3 back{0, 0, kBackForHeight * view._dataModel->BattleFlyingHeight};
    return ElbowRoom::Figure{GetPlace(*view._spot) + back, view._figureScale, view._isPlayer,
                             view._controller->GetModel()->GetInstanceID()};
  };
  const ElbowRoom::Figure own = describe(*this);
  const BattleDragonModel& unit = *_controller->GetModel();
  for (BattleLaneController* lane : _controller->GetMap().GetLanes()) {
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      const BattleDragonView* other = dragon->GetView().Get();
      if (!other || other == this || other->_isDead) continue;
      const BattleDragonModel& otherUnit = *dragon->GetModel();
      const bool stops = unit.CanTarget(otherUnit) && otherUnit.CanTarget(unit);
      _elbowRoom.Avoid(own, describe(*other), stops);
    }
  }
  const float laneZ = ToScene(_controller->GetLane()->GetOrigin()).Z;
  _elbowRoom.Step(GetPosition(), laneZ, kInterfaceZ - _top.Z - kBackForHeightThere * _top.Y, seconds);
  _spot->GetTransform().SetPosition(GetPosition() + _elbowRoom.GetOffset());
}

/// A figure that appears is out of the others' way at once.
void BattleDragonView::FindRoom() {
  static constexpr int kSteps = 30;
  for (int i = 0; i < kSteps; i++) MakeRoom(0.1f);
}

void BattleDragonView::UpdateHealthBar() {
  const BattleDragonModel& unit = *_controller->GetModel();
  _currentShownHealth = EaseTowards(_currentShownHealth,
                                    GetShare(unit.GetCurrentHealth(), unit.GetMaxHealth()), kHealthEaseSpeed);
  // The player knows the own dragons' levels, so those get a bar only once they are hurt.
  if (_currentShownHealth < 1 || !_isPlayer || GetStage().IsReplayMatch() || _healthBarView->GetProgressBar())
    _healthBarView->ShowHealth(_currentShownHealth);
}

/// A unit that is to walk may be kept where it is: by its ambush, its shell or a root.
void BattleDragonView::UpdateSteps() {
  static constexpr int kPatience = 200;
  // The milliseconds in which the slowest dragon walks half a unit. One that is nearly frozen takes many
  // times as long.
  static constexpr float kHalfUnitTime = 18;
  const Fix64Vector& place = _controller->GetPosition();
  const int now = _controller->GetMap().GetElapsedTime();
  // Two whirlwinds or a crowd let it tremble, by less than half a unit of the board.
  const bool hasMoved = (place - _place).GetSqrMagnitude() * 4 > 1;
  if (hasMoved) _place = place;
  // One that is stunned stops in the middle of its step.
  if (hasMoved || _controller->IsStunOrFrozen()) _arrival = now;
  const BattleDragonModel& unit = *_controller->GetModel();
  const float pace = GetPace(unit.GetMovementSpeedSlowFactor(), unit.GetMovementSpeedRageFactor());
  const int time = now - _arrival;
  _motion.SetIsStuck(time > kPatience && static_cast<float>(time) * pace > kHalfUnitTime);
}

void BattleDragonView::UpdatePace() {
  const BattleDragonModel& unit = *_controller->GetModel();
  if (_state != DragonState::Attacking) {
    _motion.SetPace(unit.GetMovementSpeedSlowFactor(), unit.GetMovementSpeedRageFactor());
  } else if (unit.GetAttackSpeed() > 1) {
    _motion.SetPace(unit.GetAttackSpeedSlowFactor(), unit.GetAttackSpeedRageFactor());
  }
}

void BattleDragonView::UpdateFlash() {
  _sinceFlash += GetDelta();
  if (!_dueFlash || _sinceFlash < kHitEachXSeconds) return;
  OverbrightDragon(*std::exchange(_dueFlash, {}));
  Jolt(_blow);
  _sinceFlash = 0;
}

/// Throws the figure a little that way, while its ring and its bar stay.
void BattleDragonView::Jolt(const Vector3& way) {
  static constexpr float kReach = 0.8f;
  static constexpr float kJoltTime = 0.25f;
  Engine::Tween::StopAll(*this, "jolt");
  const Vector3 farthest = GetTransform().GetRotation().Inverse() * way.Normalized() * kReach;
  const auto place = [this, farthest](float share) {
    if (!_dragonObject) return;
    Engine::Transform& figure = _dragonObject->GetTransform();
    figure.SetLocalPosition({farthest.X * share, figure.GetLocalPosition().Y, farthest.Z * share});
  };
  Engine::Tween::Value(*this, 1, 0, {this, place}, {.Seconds = kJoltTime, .Name = "jolt"});
}

// ---- states ----

void BattleDragonView::UpdateState(DragonState newState) {
  if (newState == _state || _state == DragonState::Dead) return;
  // Only a dragon that goes back to deploying looks so.
  if (std::exchange(_isDeployingMode, newState == DragonState::Deploying)) _skin.Uncover();
  if (_isDeployingMode) _skin.Cover("PFX_DeployMode_01_Mat");
  _state = newState;
  CountStateChange();
  ShowState();
}

void BattleDragonView::CountStateChange() {
  const int now = _controller->GetMap().GetElapsedTime();
  const int since = now - std::exchange(_lastStateChange, now);
  if (since > 0) _changingSteps = since <= kSettleMillis ? _changingSteps + 1 : 1;
  _motion.SetIsHeld(_changingSteps >= kWaveringSteps);
}

void BattleDragonView::ShowState() {
  // From the first step to the end.
  if (!_chargeFX && IsLoaded() && _state != DragonState::Deploying && !IsEnd(_state))
    _chargeFX = ShowParticleFX(_dataModel->GetBehaviorSetModel().FXCharge, &GetSpecialFXBone());
  switch (_state) {
    case DragonState::Moving:
    case DragonState::WalkingRangeShootThroughtStone:
    case DragonState::MovingBackwards:
      return _motion.PlayWalk();
    case DragonState::Deploying:
    case DragonState::Idle:
    case DragonState::MeleeWaitForStone:
    case DragonState::IdleRangeShootThroughtStone:
    case DragonState::PushBack:
      return _motion.PlayIdle();
    case DragonState::Dying:
      if (!IsDeathLeftToAbility()) PerformDie();
      return;
    // The attack cycle has an event of its own. An ordinary death is only ever announced as `Dead`: the next
    // frame finds the unit dying.
    case DragonState::Attacking:
    case DragonState::RangeShootThroughtStone:
    case DragonState::Dead:
      return;
  }
}

// ---- blows ----

bool BattleDragonView::IsAttackLate(bool offsetTime) const {
  return offsetTime &&
         IsLate(_controller->GetMillisSinceLastAttackStarted(), _controller->GetModel()->GetAttackSpeed());
}

void BattleDragonView::OnAttackRoutineStarts(bool offsetTime) {
  if (!_playsAttackCycle || _state == DragonState::Dead) return;
  if (!_controller->GetModel()->IsPropertyOverridden(BehaviourProperty::Attack))
    _motion.PlayAttack(IsAttackLate(offsetTime));
}

void BattleDragonView::Attack() {
  if (_state == DragonState::Dead) return;
  const auto& set = _dataModel->GetBehaviorSetModel();
  if (_attackParticles && _attackBone) {
    _attackFX = ShowParticleFX(set.FXAttack, &GetEmitFXBone(), 1);
    _attackFX.SetEuler({0, GetFacing(_isPlayer), 0});
  } else if (_attackParticles) {
    _attackFX = ShowParticleFX(set.FXAttack, GetPlace(*_spot), 1);
  }
  // A projectile's view shows its impact, and makes the sounds.
  if (_controller->GetModel()->ThrowsProjectile()) return;

  BattleEntityController* target = _controller->GetAttackTarget();
  if (target && target->Is(EntityKind::Obstacle)) {
    ShowParticleFX(set.FXCastleImpact.empty() ? kCastleImpactFX : set.FXCastleImpact,
                   GetImpactPlace(*target, GetPlace(*_spot).Z), 2);
    Jolt(GetTransform().GetForward());
  } else if (const BattleDragonView* victim = FindDragonView(target)) {
    Jolt(GetPlace(*victim->_spot) - GetPlace(*_spot));
    _impactFX = ShowParticleFX(set.FXImpact, &victim->GetImpactFXBone(), 2);
    _impactFX.SetEuler({0, GetFacing(!_isPlayer), 0});
  }
  RaiseBlowSounds(*_dataModel);
}

void BattleDragonView::Hit(const HitInfo& info) {
  if (_state == DragonState::Dead) return;
  _dueFlash = info.DamageDealerId == -1 ? 0.2f : 0.1f;
  _blow = -GetTransform().GetForward();
  if (BattleDragonView* dealer =
          FindDragonView(_controller->GetMap().GetDragonFromMap(info.DamageDealerId))) {
    _blow = GetPlace(*_spot) - GetPlace(*dealer->_spot);
    dealer->OnStrike(*this);
  }
  KT::Raise(ZIZ::AI::DragonReceivedDamageEvent{_controller->GetLane()->GetID(), info.Damage,
                                               GetTeamType(_isPlayer)});
}

void BattleDragonView::Heal(const HitInfo& info) {
  if (info.DamageDealerId == -1 && !_isDead) _healGlow.Show(GetPlace(GetImpactFXBone()));
}

// ---- the end ----

bool BattleDragonView::IsDeathLeftToAbility() const {
  // No ability acts once the battle is over.
  return _controller->GetModel()->IsPropertyOverridden(BehaviourProperty::Death) &&
         !_controller->GetMap().IsBattleEnded();
}

void BattleDragonView::PerformDie() {
  if (std::exchange(_isDead, true)) return;
  _motion.SetIsHeld(false);
  _motion.PlayIdle();
  _healthBarView->DestroyHealthBar();
  for (const Effect& effect : {_chargeFX, _attackFX, _impactFX}) effect.Recycle();
  _healGlow.Recycle();
  // The winners stay on the board.
  if (_controller->HasWonBattle()) return;

  ShowParticleFX(_dataModel->GetBehaviorSetModel().FXDie, GetPlace(*_spot), 2);
  RaiseDeathSound();
  StopRoutines();
  for (BehaviourView* ability : GetObject()->GetAll<BehaviourView>()) ability->End();
  Run(Disappear());
}

Routine BattleDragonView::Disappear() {
  Engine::Tween::Scale(*_spot, Vector3(), {kScaleDownTime});
  co_yield Seconds{kDestroyTime};
  ReturnFigure();
  RecycleEffectsBelow(*GetObject());
  Engine::Destroy(GetObject());
}

}  // namespace Game::DeterministicBattle::View
