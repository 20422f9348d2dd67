#include "game/battle/view/ProjectileView.h"

#include "game/battle/net/LockstepCommandsController.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/projectiles/SpecialProjectiles.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/battle/view/towers/EffectTowerViews.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"

namespace Game::DeterministicBattle::View {
namespace {

constexpr char kDefaultProjectile[] = "PFX_FireBall_01";
constexpr float kHeightAtAnObstacle = 4;

int GetDistance(const Fix64Vector& a, const Fix64Vector& b) {
  return static_cast<int>(Fix64Vector::Distance(a, b));
}

}  // namespace

void ProjectileView::Init(ProjectileController* controller) {
  _controller = controller;
  _target = Engine::Require(controller->GetTarget());
  _isThrown = dynamic_cast<ParabollicProjectileController*>(controller) != nullptr;
  CalculateOriginPosition();
  SetupTarget();
  GetTransform().SetPosition(_originPos);
  // It flies already in the step that is being taken.
  const int start =
      controller->GetMap().GetElapsedTime() - Commands::LockstepCommandsController::kSimulationStepDuration;
  _shareLeft.Begin(1, start);
  _place.Begin(ToScene(controller->GetPosition()), start);

  BattleEntityController* sender = controller->GetSender();
  std::string name;
  if (const auto* dragon = As<BattleDragonController>(sender)) {
    name = SetupDragonSender(*dragon);
  } else if (const auto* spell = As<BattleSpellController>(sender)) {
    name = SetupSpellSender(*spell);
  } else if (const auto* tower = As<DefenseController>(sender)) {
    name = SetupDefenseSender(*tower);
  } else {
    return;
  }
  _projectileObject = ShowParticleFX(name.empty() ? kDefaultProjectile : name, GetObject());
}

void ProjectileView::SetOrigin(const Vector3& position, const Fix64Vector& gamePoint) {
  _originPos = position;
  _originalDistance = GetDistance(_target->GetPosition(), gamePoint) + 1;
}

void ProjectileView::CalculateOriginPosition() {
  BattleEntityController* sender = Engine::Require(_controller->GetSender());
  const SceneObject* bone = nullptr;
  if (const BattleDragonView* dragon = FindDragonView(sender)) bone = &dragon->GetEmitFXBone();
  if (const auto* tower = As<DefenseController>(sender); tower && tower->GetView())
    bone = &tower->GetView()->GetEmitTransform();

  SetOrigin(bone ? GetPlace(*bone) : ToScene(_controller->GetPosition()), sender->GetPosition());
  // A shot that never turns in flight still starts with its tip towards the target.
  const Vector3 way = bone && _controller->UpdateInitialRotation()
                          ? bone->GetTransform().GetForward()
                          : ToScene(_target->GetPosition()) - _originPos;
  // A stone that drops from the sky stays upright.
  if (std::hypot(way.X, way.Z) > 0.01f) GetTransform().SetRotation(Quaternion::LookAlong(way));
}

void TripleArcherProjectileView::CalculateOriginPosition() {
  const auto* tower = As<DefenseController>(_controller->GetSender());
  auto* view = tower ? dynamic_cast<TripleArcherDefenseView*>(tower->GetView().Get()) : nullptr;
  if (!view) return ProjectileView::CalculateOriginPosition();

  const auto* straight = dynamic_cast<TripleArcherProjectileController*>(_controller);
  const int index =
      straight ? straight->GetSenderIndex()
               : dynamic_cast<TripleArcherParabollicProjectileController&>(*_controller).GetSenderIndex();
  // The way is measured from where the simulation starts it: the scene is mirrored for the right player.
  SetOrigin(view->GetEmitterTransform(index), _controller->GetPosition());
  GetTransform().SetRotation(Yaw(view->GetFxRotationY()));
}

void ProjectileView::SetupTarget() {
  _lastTargetPosition = _target->GetPosition();
  _targetPos = ToScene(_lastTargetPosition);
  if (_target->Is(EntityKind::Dragon)) return;
  if (_target->Is(EntityKind::Obstacle)) _targetPos.Y += kHeightAtAnObstacle;
  // The shot stays in the dragon's row.
  if (const BattleDragonView* dragon = FindDragonView(_controller->GetSender()))
    _targetPos.Z = GetPlace(dragon->GetSpot()).Z;
}

std::string ProjectileView::SetupDragonSender(const BattleDragonController& sender) {
  const auto& dragons = sender.GetMap().GetGameData().GetDragons();
  const auto& card = *Engine::Require(dragons.FindById(sender.GetModel()->GetUnitCardID()));
  _impact = card.GetBehaviorSetModel().FXImpact;
  _castleImpact = card.GetBehaviorSetModel().FXCastleImpact;
  _impactSound = card.AttackImpactSound;
  RaiseAttackSound(card.AttackSound);
  return card.GetBehaviorSetModel().FXAttack;
}

std::string ProjectileView::SetupSpellSender(const BattleSpellController& sender) {
  const auto& spells = sender.GetMap().GetGameData().GetSpells();
  const auto& row =
      Engine::Require(spells.FindById(sender.GetModel()->GetUnitCardID()))->GetBehaviorSetModel();
  _impact = row.FXImpact;
  _special = GetEntry(row.FXSpecials);
  _forceTileCentered = true;
  return GetEntry(row.FXAttack);
}

std::string ProjectileView::SetupDefenseSender(const DefenseController& sender) {
  const auto& card = GetTowerCard(sender);
  _impact = card.GetBehaviorSetModel().FXImpact;
  _impactSound = card.AttackImpactSound;
  if (_isThrown) ShowCrosshair(IsLocal(*sender.GetTeamModel()));
  return card.AssetProjectileName;
}

void ProjectileView::ShowCrosshair(bool isPlayer) {
  static constexpr Color kPlayerColor{0, 75 / 255.f, 150 / 255.f, 128 / 255.f};
  static constexpr Color kEnemyColor{1, 83 / 255.f, 65 / 255.f, 170 / 255.f};
  _crosshair = ShowParticleFX("PRP_CrossHair_01", Vector3(_targetPos.X, 0, _targetPos.Z));
  _crosshair.Tint(isPlayer ? kPlayerColor : kEnemyColor);
}

void ProjectileView::OnFrame() {
  if (!_controller) return;
  const bool hasLanded = !_controller->IsAlive();
  // It bursts where it hits.
  if (hasLanded) _place = {}, _shareLeft = {};
  Fly();
  if (hasLanded) Land();
}

void ProjectileView::Fly() {
  const BattleDragonView* victim = FindDragonView(_target);
  if (victim && _target->IsAlive() && victim->GetPosition() != kOffTheBoard) {
    _targetPos = GetPlace(victim->GetImpactFXBone());
    _lastTargetPosition = _target->GetPosition();
  }
  const int now = _controller->GetMap().GetElapsedTime();
  const int distance = GetDistance(_controller->GetPosition(), _lastTargetPosition);
  const float shareLeft = std::min(static_cast<float>(distance) / static_cast<float>(_originalDistance), 1.f);
  GetTransform().SetPosition(_isThrown ? _place.Follow(ToScene(_controller->GetPosition()), now)
                                       : Lerp(_targetPos, _originPos, _shareLeft.Follow(shareLeft, now)));
  // Close to the target, it would swing around.
  if (distance > BattleLaneController::kTileSize && _controller->GetTarget() && _controller->UpdateRotation())
    GetTransform().LookAt(ToScene(_controller->GetTarget()->GetPosition()));
}

void ProjectileView::Land() {
  _controller = nullptr;
  if (_target->Is(EntityKind::Obstacle)) {
    ShowParticleFX(_castleImpact.empty() ? kCastleImpactFX : _castleImpact,
                   GetImpactPlace(*_target, ToScene(_target->GetPosition()).Z),
                   GetCastleRotation(*Engine::Require(_target->GetTeamModel())), 1);
  } else if (const BattleLaneController* lane = _target->GetLane()) {
    ShowParticleFX(
        _impact, BattleViewsHelper::GetParticlePosition(GetPosition(), lane->GetID(), _forceTileCentered), 2);
  } else {
    ShowParticleFX(_impact, GetPosition(), 2);
  }
  RaiseImpactSound(_impactSound);

  _crosshair.Recycle();
  if (_special.empty()) {
    _projectileObject.Recycle();
    return Engine::Destroy(GetObject());
  }
  _projectileObject.Detach();
  _projectileObject.Recycle(1);
  ShowParticleFX(_special, GetPosition(), 1);
  Engine::Destroy(GetObject(), 1);
}

}  // namespace Game::DeterministicBattle::View
