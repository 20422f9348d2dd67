#include "game/battle/view/dragons/ProtectionViews.h"

#include "engine/tween/Tween.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/HealthBehaviours.h"
#include "game/battle/units/dragons/ProtectiveBehaviours.h"
#include "game/battle/view/bars/HealthbarView.h"

namespace Game::DeterministicBattle::View {

// ---- armour ----

void ArmouredView::ShowArmour(int stacks) {
  HealthbarView& bar = GetDragonView().GetHealthBarView();
  bar.SetArmor(true);
  bar.ShowArmor(1);
  bar.SetStacksNumber(stacks);
  _isOnTheBar = true;
}

void ArmouredView::EngineUpdate() {
  static constexpr float kEaseSpeed = 5;
  static constexpr float kDrained = 0.05f;
  if (!_isOnTheBar || IsEnd(GetDragon().GetState())) return;
  const float left = GetArmourLeft();
  _shown = EaseTowards(_shown, left, kEaseSpeed);
  HealthbarView& bar = GetDragonView().GetHealthBarView();
  bar.ShowArmor(_shown);
  _isOnTheBar = _shown > kDrained || left > 0;
  if (!_isOnTheBar) bar.SetArmor(false);
}

void ArmourHealthBehaviourView::InitView() {
  auto& armour = GetController<ArmourHealthBehaviourController>();
  armour.OnHitReceived.Add(Guard(&ArmourHealthBehaviourView::GetHit));
  _helmetPart = GetDragonView().Wear(GetEntry(GetRow().FXSpecials));
  ShowArmour(1);
  if (!armour.HasArmour()) GetHit();
}

float ArmourHealthBehaviourView::GetArmourLeft() const {
  const auto& armour = GetController<ArmourHealthBehaviourController>();
  return armour.HasArmour() ? GetShare(armour.GetAmourHealthCurrent(), armour.GetArmoutHealthMax()) : 0;
}

void ArmourHealthBehaviourView::GetHit() {
  Release();
  ShowParticleFX(GetEntry(GetRow().FXSpecialImpacts), GetPlace(GetDragonView().GetTransHead()), 2);
}

void KnightBehaviourView::InitView() {
  auto& knight = GetController<KnightBehaviourController>();
  knight.OnHitReceived.Add(Guard(&KnightBehaviourView::GetHit));
  for (const std::string& piece : GetRow().FXSpecials) {
    if (const Effect worn = GetDragonView().Wear(piece)) _helmetParts.push_back(worn);
  }
  ShowArmour(static_cast<int>(_helmetParts.size()));
  // A view that is made after a fast-forward has missed blows.
  for (int i = 0; i < knight.GetBlockedHits(); i++) GetHit();
}

float KnightBehaviourView::GetArmourLeft() const {
  const auto pieces = static_cast<int>(_helmetParts.size());
  return GetShare(pieces - _currentHit, pieces);
}

void KnightBehaviourView::GetHit() {
  if (_currentHit >= std::ssize(_helmetParts)) return;
  Engine::At(_helmetParts, _currentHit).Recycle();
  ShowParticleFX(GetEntry(GetRow().FXSpecialImpacts, _currentHit), GetPlace(GetDragonView().GetTransHead()),
                 2);
  _currentHit++;
}

void KnightBehaviourView::OnStateWillChange(DragonState newState) {
  if (IsEnd(newState)) Release();
}

void KnightBehaviourView::Release() {
  for (const Effect& piece : _helmetParts) piece.Recycle();
}

// ---- bubbles and thorns ----

void ForceShieldBehaviourView::InitView() {
  auto& shield = GetController<ForceShieldBehaviourController>();
  shield.OnHitReceived.Add(Guard(&ForceShieldBehaviourView::GetHit));
  _hitEachXSeconds = GetShare(1, shield.GetContinuosDamageTicksPerSec());
  _particleFX = ShowParticleFX(GetEntry(GetRow().FXSpecials), &GetSpot());
}

void ForceShieldBehaviourView::EngineUpdate() {
  _sinceFlash += GetDelta();
  if (_sinceFlash < _hitEachXSeconds || !std::exchange(_hasNewHit, false)) return;
  _sinceFlash = 0;
  ShowParticleFX(GetEntry(GetRow().FXSpecialImpacts), GetPlace(GetSpot()), 1);
}

void ForceShieldBehaviourView::OnStateWillChange(DragonState newState) {
  if (IsEnd(newState)) Release();
}

void ReturnDamageBackBehaviourView::InitView() {
  GetController<ReturnDamageBackBehaviourController>().OnHitReceived.Add(
      Guard(&ReturnDamageBackBehaviourView::GetHit));
}

void ReturnDamageBackBehaviourView::GetHit(int damageDealerId) {
  if (damageDealerId == -1) return;
  if (const BattleDragonView* dealer =
          FindDragonView(GetDragon().GetMap().GetDragonFromMap(damageDealerId))) {
    ShowParticleFX(GetEntry(GetRow().FXSpecials), GetPlace(dealer->GetImpactFXBone()),
                   Yaw(GetFacing(!GetDragonView().IsPlayer())), 2);
  }
}

// ---- gems ----

void GolemBehaviourView::InitView() {
  auto& golem = GetController<GolemBehaviourController>();
  golem.OnDragonHit.Add(Guard(&GolemBehaviourView::OnHit));
  golem.OnDragonHealed.Add(Guard(&GolemBehaviourView::OnHeal));
  for (const std::string& name : GetRow().SpecialMeshes) {
    if (SceneObject* gem = GetDragonView().FindPart(name)) _gems.push_back({gem});
  }
}

bool GolemBehaviourView::IsWhole() const {
  return GetDragon().GetModel()->GetCurrentHealth() >= GetDragon().GetModel()->GetMaxHealth();
}

int GolemBehaviourView::CountGemsLeft() const {
  const BattleDragonModel& unit = *GetDragon().GetModel();
  const auto gems = static_cast<int>(_gems.size());
  const float lost = std::max(0.f, 1 - GetShare(unit.GetCurrentHealth(), unit.GetMaxHealth()));
  return gems - static_cast<int>(lost * static_cast<float>(gems));
}

void GolemBehaviourView::SetIsShrunk(int index, bool isShrunk) {
  Gem& gem = Engine::At(_gems, index);
  if (std::exchange(gem.IsShrunk, isShrunk) == isShrunk || !gem.Object) return;
  _lastGemChanged = index;
  Engine::Tween::StopAll(*gem.Object);
  Engine::Tween::Scale(*gem.Object, isShrunk ? Vector3() : Vector3::One(),
                       {.Seconds = 0.5f, .Ease = Engine::Ease::InOutQuad});
}

void GolemBehaviourView::OnHit() {
  _regenerationFx.Recycle();
  if (!GetDragon().IsAlive()) return;
  const int before = std::exchange(_gemsLeft, CountGemsLeft());
  if (_gemsLeft >= before) return;
  for (int i = static_cast<int>(_gems.size()) - 1; i >= std::max(_gemsLeft - 1, 0); i--) SetIsShrunk(i, true);
}

void GolemBehaviourView::OnHeal() {
  const Vector3 place = GetPlace(GetDragonView().GetSpecialFXBone());
  if (!_regenerationFx && !IsWhole()) _regenerationFx = ShowParticleFX(GetEntry(GetRow().FXSpecials), place);
  _regenerationFx.SetPosition(place);
  if (!GetDragon().IsAlive()) return;
  for (int i = _lastGemChanged, end = CountGemsLeft(); i < end; i++) SetIsShrunk(i, false);
}

void GolemBehaviourView::EngineUpdate() {
  if (IsWhole() || !GetDragon().IsAlive()) _regenerationFx.Recycle();
}

void GolemBehaviourView::Release() {
  _regenerationFx.Recycle();
  for (const Gem& gem : _gems) {
    if (!gem.Object) continue;
    Engine::Tween::StopAll(*gem.Object);
    gem.Object->GetTransform().SetLocalScale(Vector3::One());
  }
}

}  // namespace Game::DeterministicBattle::View
