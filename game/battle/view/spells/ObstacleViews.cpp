#include "game/battle/view/spells/ObstacleViews.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/BattlePositionsConverter.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/spells/EarthSpikes.h"
#include "game/battle/units/spells/SpellAreas.h"
#include "game/battle/units/spells/ThrownSpells.h"
#include "game/battle/view/bars/HealthbarView.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/battle/view/spells/BattleSpellView.h"
#include "game/battle/view/towers/DefenseView.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"

namespace Game::DeterministicBattle::View {
namespace {

constexpr float kImpactTime = 2;
constexpr float kLingerTime = 0.2f;

const KT::Model::Game::Spells::SpellBehaviorSetModel& GetRow(const SpellBehaviourController& spell) {
  const auto& rows = spell.GetMap().GetGameData().GetSpells().SpellBehaviorSet;
  return *Engine::Require(rows.FindByBehaviorSet(spell.GetBehaviourName()));
}

}  // namespace

// ---- mines ----

void MineView::Init(MineController* controller) {
  controller->SetHasView(true);
  controller->OnExplode = Guard(&MineView::OnExplode);
  controller->OnKill = Guard(&MineView::OnKill);
  GetTransform().SetPosition(ToScene(controller->GetPosition()));

  const auto& rows = controller->GetMap().GetGameData().GetZIZCombat().ZIZBehaviorSet;
  const auto& row = *Engine::Require(rows.FindByBehaviorSet(controller->GetBehaviourName()));
  const int side = IsLocal(*controller->GetTeamModel()) ? 1 : 0;
  _explosion = GetEntry(row.FXSpecialImpacts, side);
  Run(ShowWhenLoaded(GetEntry(row.FXSpecials, side), kKept));
}

Routine MineView::ShowWhenLoaded(std::string look, float seconds) {
  if (look.empty()) co_return;
  const std::vector<std::string> bundles{look};
  auto arrival = WaitForBundles(bundles);
  co_yield arrival;
  if (FindTemplate(look)) _effect = ShowParticleFX(look, GetPosition(), seconds);
}

void MineView::OnExplode() {
  StopRoutines();
  _effect.Recycle();
  Run(ShowWhenLoaded(_explosion, kImpactTime));
  Engine::Destroy(GetObject(), kImpactTime);
}

void MineView::OnKill() {
  _effect.Recycle();
  Engine::Destroy(GetObject());
}

// ---- stones ----

void StoneView::Init(StoneController* controller) {
  static constexpr float kBarHeight = 60;
  using ETeamType = HealthbarView::ETeamType;
  const auto& row = GetRow(*controller->GetBehaviourController());
  _controller = controller;
  _impact = GetEntry(row.FXSpecials);
  controller->SetHasView(true);
  controller->OnReceiveHeal.Add(Guard(&StoneView::OnReceiveHeal));

  GetTransform().SetPosition(ToScene(controller->GetPosition()));
  _effect = ShowParticleFX(GetEntry(row.FXAttack), GetPosition());
  AddColliders();
  ShowWall(0);
  _healthBarView = GetObject()->Add<HealthbarView>();
  _healthBarView->Initialize(IsLocal(*controller->GetTeamModel()) ? ETeamType::PLAYER : ETeamType::ENEMY, 1,
                             controller->GetLevel(), kBarHeight);
}

/// They keep cards from being dropped onto the stone: one is for dragons, the other for spells.
void StoneView::AddColliders() {
  const auto add = [](SceneObject& object, const char* layer, const Vector3& center, const Vector3& size) {
    auto* collider = object.Add<Engine::BoxCollider>();
    collider->SetCenter(center);
    collider->SetSize(size);
    object.SetLayer(Engine::Layers::Find(layer));
    return collider;
  };
  add(*GetObject(), "ObstacleUnit", {1.4f, 0, 0.5f}, {5, 4, 10});
  if (!_effect) return;
  const int layer = _effect->GetLayer();
  const float depth = _controller->GetLane()->GetID() == 1 ? 10 : 20;
  auto* collider = add(*_effect.Get(), "Obstacle", {-0.6f, 0, 0.5f}, {7, 4, depth});
  _effect.OnRecycle({collider, [collider, layer] {
                       collider->GetObject()->SetLayer(layer);
                       Engine::Destroy(collider);
                     }});
}

void StoneView::ShowWall(int stage) {
  static constexpr std::array kWalls{"PRP_SPL_Wall_01", "PRP_SPL_Wall_02", "PRP_SPL_Wall_03"};
  _wallIndex = stage;
  for (int i = 0; _effect && i < std::ssize(kWalls); i++) {
    if (SceneObject* wall = _effect->FindBelow(Engine::At(kWalls, i))) wall->SetIsActive(i == stage);
  }
}

void StoneView::OnFrame() {
  if (!_controller) return;
  if (!_controller->IsAlive() || GetStage().IsBattleEnded()) return PerformDie();

  const float health =
      GetShare(_controller->GetModel()->GetCurrentHealth(), _controller->GetModel()->GetMaxHealth());
  _currentShownHealth = EaseTowards(_currentShownHealth, health, 10);
  _healthBarView->ShowHealth(_currentShownHealth);
  // A heal doesn't mend the cracks.
  const int stage = health < 0.33f ? 2 : health < 0.66f ? 1 : 0;
  if (stage > _wallIndex) ShowWall(stage);
  UpdateRedArea();
  _healGlow.Update();
}

void StoneView::UpdateRedArea() {
  // Columns count from the local player's castle.
  const auto x = static_cast<int>(_controller->GetPosition().x);
  const int way = GetStage().IsLeftsidePlayer() ? x : BattleLaneController::kLength - x;
  const int column = way / BattleLaneController::kTileSize;
  if (!GetStage().IsPlaneRedActive(column)) return _planeRed.Recycle();
  if (_planeRed) return;
  _planeRed = ShowParticleFX(
      "PRP_StoneArea_2x1", GetPosition() + Vector3::Right() * BattlePositionsConverter::kEngineTileHalfWidth);
}

void StoneView::PerformDie() {
  _controller = nullptr;
  Engine::Destroy(Get<Engine::BoxCollider>());
  _healthBarView->DestroyHealthBar();
  // The same template is what the next stone falls as.
  ShowWall(0);
  _effect.Recycle();
  _planeRed.Recycle();
  _healGlow.Recycle();
  ShowParticleFX(_impact, GetPosition(), kImpactTime);
  Engine::Destroy(GetObject(), kLingerTime);
}

// ---- spells on the ground ----

void EarthSpikesView::Init(EarthSpikesController* controller) {
  static constexpr float kTime = 3;
  controller->SetHasView(true);
  Engine::Destroy(GetObject(), kTime);
  // After a fast-forward, a spike may still wait for its turn.
  BattleDragonController* victim = controller->GetCurrentEnemy();
  if (!victim) return;
  const BattleDragonView* figure = FindDragonView(victim);
  const bool isOnBoard = figure && figure->GetPosition() != kOffTheBoard;
  GetTransform().SetPosition(isOnBoard ? GetPlace(figure->GetSpot()) : ToScene(victim->GetPosition()));
  const SpellBehaviourController& spell = *controller->GetBehaviourController();
  ShowParticleFX(GetEntry(GetRow(spell).FXAttack), GetPosition(),
                 Yaw(GetFacing(!IsLocal(*victim->GetTeamModel()))), kTime);
  const auto& spells = spell.GetMap().GetGameData().GetSpells();
  const int card = spell.GetSpell()->GetModel()->GetUnitCardID();
  RaiseImpactSound(Engine::Require(spells.FindById(card))->AttackImpactSound);
}

void SpellOnGroundObstacleView::Init(SpellBehaviourController* controller) {
  static constexpr float kHeight = 0.15f;
  // A spell is announced once when it is cast, and again when its area begins.
  if (controller->GetDuration() == 0) return Engine::Destroy(GetObject());
  _controller = controller;
  controller->SetHasView(true);

  const auto& row = GetRow(*controller);
  const SpellPlace place(*controller->GetSpell(), controller->GetBehaviourName(), kHeight);
  const bool isOnCastle = controller->GetModel()->IsTargetingCastle();
  GetTransform().SetPosition(place.Position);
  _particleFX = ShowParticleFX(isOnCastle ? GetEntry(row.FXSpecials) : GetEntry(row.FXAttack, place.Variant),
                               place.Position, place.Rotation);
}

void SpellOnGroundObstacleView::OnFrame() {
  if (_controller && _controller->GetDuration() >= 1 && !_controller->GetMap().IsBattleEnded()) return;
  _particleFX.Recycle();
  Engine::Destroy(GetObject());
}

void VenomObstacleView::Init(VenomObstacleController* controller) {
  const SpellBehaviourController& spell = *controller->GetBehaviourController();
  const auto seconds = static_cast<float>(std::max(spell.GetDuration() / 1000, 1));
  controller->SetHasView(true);
  Engine::Destroy(GetObject(), seconds);
  GetTransform().SetPosition(ToScene(spell.GetModel()->GetTargetPosition()));
  // A spell on a castle has no cloud on the board.
  if (!spell.GetModel()->IsTargetingCastle())
    ShowParticleFX(GetEntry(GetRow(spell).FXAttack), GetPosition(), seconds);
}

void MagmaObstacleView::Init(MagmaObstacleController* controller) {
  _controller = controller;
  controller->SetHasView(true);
  GetTransform().SetPosition(ToScene(controller->GetPosition()));
  if (!controller->Sender || !controller->IsAlive()) return;
  const auto& dragons = controller->GetMap().GetGameData().GetDragons();
  const auto& card = *Engine::Require(dragons.FindById(controller->Sender->GetModel()->GetUnitCardID()));
  _effect = ShowParticleFX(GetEntry(card.GetBehaviorSetModel().FXSpecials), GetPosition());
}

void MagmaObstacleView::OnFrame() {
  if (!_controller || (_controller->IsAlive() && !_controller->GetMap().IsBattleEnded())) return;
  _controller = nullptr;
  _effect.Stop(kImpactTime);
  Engine::Destroy(GetObject());
}

// ---- bowls ----

void BowlView::Init(BowlController* controller) {
  const auto& tower = GetTowerCard(*controller->GetDefenseController());
  _controller = controller;
  _impact = tower.GetBehaviorSetModel().FXImpact;
  controller->SetHasView(true);
  GetTransform().SetPosition(ToScene(controller->GetPosition()));
  // It rolls forwards along its own Z.
  GetTransform().SetRotation(Yaw(GetFacing(IsLocal(*controller->GetDefenseController()->GetTeamModel()))));
  _effect = ShowParticleFX(tower.AssetProjectileName, GetObject());
  _impactSound = tower.AttackImpactSound;
  RaiseAttackSound(tower.AttackSound);
}

void BowlView::OnFrame() {
  if (!_controller) return;
  if (_controller->IsAlive() && !GetStage().IsBattleEnded())
    return GetTransform().SetPosition(
        _place.Follow(ToScene(_controller->GetPosition()), _controller->GetMap().GetElapsedTime()));
  _controller = nullptr;
  ShowParticleFX(_impact, GetPosition(), kImpactTime);
  RaiseImpactSound(_impactSound);
  _effect.Recycle();
  Engine::Destroy(GetObject(), kLingerTime);
}

}  // namespace Game::DeterministicBattle::View
