#include "game/battle/driver/BattleTeamController.h"

#include "engine/animation/Animator.h"
#include "engine/core/Console.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "game/battle/driver/BattleCamera.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/sim/MapController.h"

namespace KT {
namespace {

using BattleViews::BattleViewsHelper::ShowParticleFX;

constexpr float kDefaultOverbright = 2;
constexpr float kFlashOverbright = 2.5f;
constexpr float kFlashSeconds = 0.2f;

constexpr char kSmoke[] = "PFX_CastleDamageSmoke_01";
constexpr char kThickSmoke[] = "PFX_CastleDamageSmoke_02";
constexpr char kFire[] = "PFX_CastleBurn_01";
constexpr char kBlaze[] = "PFX_CastleBurn_03";
constexpr char kExplosion[] = "PFX_FireExplosion_6x6_01";

/// What appears at which point of the castle when it has lost so many banners.
constexpr struct {
  int Banners;
  const char* Anchor;
  const char* Effect;
} kCastleDamage[] = {{1, "D1", kSmoke},     {1, "D2", kThickSmoke}, {1, "D9", kExplosion},
                     {2, "D3", kSmoke},     {2, "D4", kFire},       {2, "D10", kExplosion},
                     {3, "D5", kFire},      {3, "D6", kBlaze},      {3, "D7", kThickSmoke},
                     {3, "D8", kSmoke},     {3, "D11", kExplosion}, {3, "D12", kExplosion},
                     {3, "D13", kExplosion}};

ENGINE_REGISTER([] { Engine::Register<BattleTeamController>("KT.BattleTeamController"); });

}  // namespace

void BattleTeamController::Init(BattleController& battleController) {
  _battleController = &battleController;
  // Each castle flashes by itself, so it needs materials of its own.
  for (Engine::Renderer* renderer : _castle->FindAllBelow<Engine::Renderer>(Engine::Search::Everything)) {
    for (const auto& material : renderer->GetMaterials()) {
      if (material->Has("_Overbright")) _castleMaterialList.push_back(material);
    }
  }
  ResetCastle();
  TeamController& team = GetTeamController();
  team.OnBannerEarned.Add({this, &BattleTeamController::OnBannerEarned});
  team.OnHit.Add({this, [this](const auto&) { _hasNewHit = true; }});
}

TeamController& BattleTeamController::GetTeamController() const {
  const BattleController& battle = *Service<BattleController>();
  const int index = _teamType == ETeamType::PLAYER ? battle.GetPlayerTeamIdx() : battle.GetEnemyTeamIdx();
  return *Engine::At(Engine::Require(battle.GetMap())->GetTeams(), index);
}

Fix64 BattleTeamController::GetHealth() const {
  return GetTeamController().GetModel()->GetCurrentHealth();
}

float BattleTeamController::GetMaxHealth() const {
  return static_cast<float>(int(GetTeamController().GetModel()->GetMaxHealth()));
}

int BattleTeamController::GetBannerLostNumber() const {
  return GetTeamController().GetLostBanners();
}

int BattleTeamController::GetBannersEarned() const {
  return GetTeamController().GetObtainedBanners();
}

float BattleTeamController::GetEnergy() const {
  const TeamController& team = GetTeamController();
  const float nextPoint =
      static_cast<float>(team.GetMillisSinceLastMana()) / static_cast<float>(team.GetMillisToMana());
  return static_cast<float>(team.GetModel()->GetMana()) + nextPoint -
         static_cast<float>(CurrentDeploymentCost);
}

float BattleTeamController::GetMaxEnergy() const {
  return static_cast<float>(GetTeamController().GetModel()->GetMaxMana());
}

void BattleTeamController::ReleaseMana(int sent, int pending) {
  CurrentDeploymentCost -= sent;
  PendingManaSpent -= pending;
  if (_teamType != ETeamType::PLAYER) return;
  CurrentDeploymentCost = std::max(CurrentDeploymentCost, 0);
  PendingManaSpent = std::max(PendingManaSpent, 0);
}

UnitCards BattleTeamController::GetCardsInHand() {
  if (_cardsInHand.empty()) RefreshHand();
  return _cardsInHand;
}

UnitCard BattleTeamController::GetNextCard() const {
  const BattleCards::Card card = GetTeamController().GetNextCard();
  return BattleCards::Make(BattleCards::FindModel(card.ID), card.Level);
}

void BattleTeamController::RefreshHand() {
  _cardsInHand = BattleCards::FromRecords(GetTeamController().GetHand());
}

void BattleTeamController::SetColumnType(int columnType) {
  constexpr int kMiddle = BoardGeometry::kColumns / 2;
  _columnType = columnType;
  if (columnType >= 0 && columnType < BoardGeometry::kColumns - 1)
    _xClamppedPosition = BoardGeometry::kCellSizeX * static_cast<float>(columnType - kMiddle);
}

// ---- the frame ----

void BattleTeamController::OnFrame() {
  Update(Engine::World::Get().GetTime().GetDelta());
}

void BattleTeamController::Update(float delta) {
  if (!_battleController || !_battleController->IsRunningBattle()) return;
  UpdateHUD();
  UpdateHit(delta);
}

void BattleTeamController::UpdateHUD() {
  IBattleHUD* hud = BattleController::GetHUD();
  if (!hud) return;
  hud->UpdateMaxEnergy(_teamType, GetMaxEnergy());
  hud->UpdateEnergyBar(_teamType, GetEnergy(), GetEnergy() / GetMaxEnergy(),
                       _battleController->GetManaCostUnitWaitingToBeDeployed());
}

// ---- the castle ----

void BattleTeamController::OnBannerEarned(const Fix64Vector& damagePosition) {
  // The simulation is in the middle of a step, which nothing on the screen may cut short.
  Engine::Guarded("showing a banner", [&] {
    if (IBattleHUD* hud = BattleController::GetHUD()) hud->NotifyBannerEarnt(damagePosition, _teamType);
  });
}

void BattleTeamController::UpdateHit(float delta) {
  _currentHitEachXSeconds += delta;
  if (!_hasNewHit || _currentHitEachXSeconds < _hitEachXSeconds) return;
  _currentHitEachXSeconds = 0;
  _hasNewHit = false;
  Run(OverbrightCastle(kFlashSeconds));
}

Routine BattleTeamController::OverbrightCastle(float seconds) {
  SetOverbright(kFlashOverbright);
  co_yield Seconds{seconds};
  ResetCastle();
}

void BattleTeamController::ResetCastle() {
  SetOverbright(kDefaultOverbright);
}

void BattleTeamController::SetOverbright(float value) {
  static const Engine::MaterialProperty kOverbright("_Overbright");
  for (const auto& material : _castleMaterialList) material->SetFloat(kOverbright, value);
}

void BattleTeamController::HighlightCastle(bool active) {
  if (!active) return _spellTargetFx.Recycle();
  if (_spellTargetFx) return;
  // The marker is drawn as seen from the middle of the board.
  const float turn = _teamType == ETeamType::PLAYER ? 90 : -90;
  _spellTargetFx =
      ShowParticleFX("PRP_DeployArea_castle_01", Vector3(), Engine::Quaternion::FromEuler({0, turn, 0}));
}

void BattleTeamController::DestroyCastle() {
  const int lost = GetBannerLostNumber();
  if (auto* animator = _castle->FindBelow<Engine::Animator>())
    animator->SetTrigger("Castle" + std::to_string(lost));
  _battleController->GetCamera().Shake();
  for (const auto& damage : kCastleDamage) {
    const SceneObject* anchor = damage.Banners == lost ? _castle->FindBelow(damage.Anchor) : nullptr;
    if (anchor) ShowParticleFX(damage.Effect, anchor->GetTransform().GetPosition());
  }
  const auto& gameData = _battleController->GetMap()->GetGameData();
  if (::Game::DeterministicBattle::DeterministicBattleDataHelper::DefenseExplosionDamage(gameData) > 0) {
    // The middle of the three columns that the explosion clears.
    const float x = 3.5f * BoardGeometry::kCellSizeX;
    ShowParticleFX("PFX_FireExplosion_Square_3x4", Vector3{_teamType == ETeamType::PLAYER ? -x : x, 0, 0});
  }
  _battleController->GetDefenses().ShowActivateDefenses(_teamType, true, true);
}

}  // namespace KT
