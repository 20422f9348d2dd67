#include "game/battle/view/dragons/MovementViews.h"

#include "engine/tween/Tween.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "game/battle/units/dragons/MovementBehaviours.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::DeterministicBattle::View {
namespace {

using Engine::Tween;
using Rush = InvulnerableChargeMovementBehaviourController;

constexpr char kSpin[] = "pushback";

}  // namespace

void DashView::StartDash(const std::string& trail) {
  if (!_dashFX) _dashFX = ShowParticleFX(trail, &GetSpot());
  _chargeSound.Start(GetDragonView().GetDataModel().ChargeSound);
  GetMotion().PlayRun();
}

bool DashView::IsHalt(DragonState state) {
  return IsEnd(state) || state == DragonState::Idle || state == DragonState::PushBack;
}

void DashView::EngineUpdate() {
  if (GetDragon().GetMap().IsBattleEnded()) _chargeSound.Stop();
}

void DashView::Release() {
  _dashFX.Recycle();
  _chargeSound.Stop();
}

// ---- run-ups ----

void BullBehaviourView::InitView() {
  auto& bull = GetController<BullBehaviourController>();
  bull.OnChargeStarts.Add(Guard(&BullBehaviourView::OnChargeStarts));
  bull.OnChargeEnds.Add(Guard(&BullBehaviourView::OnChargeEnds));
  bull.OnChargeCancel.Add(Guard(&BullBehaviourView::Release));
}

void BullBehaviourView::OnChargeStarts() {
  StartDash(GetEntry(GetRow().FXSpecials));
}

void BullBehaviourView::OnChargeEnds() {
  Release();
  if (GetDragon().GetAttackTarget())
    ShowParticleFX(GetRow().FXFirstHit, GetPlace(GetDragonView().GetEmitFXBone()), GetFacingRotation(), 2);
  GetMotion().PlayIdle();
}

void BullBehaviourView::OnStateWillChange(DragonState newState) {
  // The end of a slow makes one begin anew that has been running.
  if (newState == DragonState::Moving) GetMotion().PlayWalk();
  if (IsHalt(newState) && !std::exchange(_hasHalted, true)) Release();
}

// ---- rushes ----

void InvulnerableChargeMovementBehaviourView::InitView() {
  using Self = InvulnerableChargeMovementBehaviourView;
  Rush& rush = GetController<Rush>();
  rush.OnChargeStarts.Add(Guard(&Self::OnChargeStarts));
  rush.OnChargeEnds.Add(Guard(&Self::OnChargeEndsAndWalk));
  rush.OnChargeEndsAndIdle.Add(Guard(&Self::OnChargeEndsAndIdle));
}

void InvulnerableChargeMovementBehaviourView::SetIsRolledUp(bool isRolledUp) {
  SceneObject* figure = GetDragonView().GetDragonObject();
  if (figure && GetController<Rush>().IsArmadillo()) figure->SetIsActive(!isRolledUp);
}

void InvulnerableChargeMovementBehaviourView::OnChargeStarts() {
  SetIsRolledUp(true);
  StartDash(GetEntry(GetRow().FXSpecials));
}

void InvulnerableChargeMovementBehaviourView::OnChargeEnds() {
  Release();
  ShowParticleFX(GetRow().FXFirstHit, GetPlace(GetSpot()), 2);
}

void InvulnerableChargeMovementBehaviourView::OnChargeEndsAndWalk() {
  OnChargeEnds();
  GetMotion().PlayWalk();
}

void InvulnerableChargeMovementBehaviourView::OnChargeEndsAndIdle() {
  OnChargeEnds();
  GetMotion().PlayIdle();
}

void InvulnerableChargeMovementBehaviourView::OnStateWillChange(DragonState newState) {
  if (IsHalt(newState)) _chargeSound.Stop();
}

void InvulnerableChargeMovementBehaviourView::Release() {
  DashView::Release();
  SetIsRolledUp(false);
}

void ChargeMovementBehaviourView::InitView() {
  GetController<Rush>().OnChargeStarts.Add(Guard(&ChargeMovementBehaviourView::OnChargeStarts));
  GetController<Rush>().OnChargeEnds.Add(Guard(&ChargeMovementBehaviourView::OnChargeEnds));
}

void ChargeMovementBehaviourView::OnChargeStarts() {
  if (!_dashFX) _dashFX = ShowParticleFX(GetRow().FXCharge, &GetSpot());
  GetMotion().PlayRun();
}

void ChargeMovementBehaviourView::OnChargeEnds() {
  std::exchange(_dashFX, {}).Recycle(2);
  GetMotion().PlayIdle();
}

// ---- pushes ----

void JumpBackBehaviourView::InitView() {
  GetController<JumpBackBehaviourController>().OnStop.Add(Guard(&BehaviourView::End));
  SceneObject* figure = GetDragonView().GetDragonObject();
  const Quaternion facing = GetDragonView().GetLaneFacing();
  Tween::StopAll(*figure, kSpin);
  Tween::Value(*figure, 0, 3 * 360,
               {figure, [figure, facing](
                            float degrees) { figure->GetTransform().SetRotation(Yaw(degrees) * facing); }},
               {.Seconds = 1, .Name = kSpin});
}

void JumpBackBehaviourView::EngineUpdate() {
  // A short push is over before this view listens.
  if (IsDetached()) End();
}

void JumpBackBehaviourView::OnStateWillChange(DragonState newState) {
  if (IsEnd(newState)) End();
}

void JumpBackBehaviourView::Release() {
  SceneObject* figure = GetDragonView().GetDragonObject();
  Tween::StopAll(*figure, kSpin);
  Tween::Rotate(*figure, GetDragonView().GetLaneFacing(), {.Seconds = 0.2f, .Name = kSpin});
}

}  // namespace Game::DeterministicBattle::View
