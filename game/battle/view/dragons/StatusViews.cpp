#include "game/battle/view/dragons/StatusViews.h"

#include "engine/tween/Tween.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/units/spells/TornadoBehaviourController.h"
#include "game/model/GameData.h"
#include "game/model/spells/SpellModel.h"

namespace Game::DeterministicBattle::View {

void EffectOnDragonBehaviorView::InitView() {
  auto& behaviour = GetController<DragonBehaviourController>();
  const auto& rows = behaviour.GetMap().GetGameData().GetSpells().SpellBehaviorSet;
  if (const auto* spell = rows.FindByBehaviorSet(behaviour.GetBehaviourName()))
    _particleSpell = ShowParticleFX(spell->FXImpact, GetPlace(GetDragonView().GetImpactFXBone()));
  if (dynamic_cast<TornadoBehaviourController*>(&behaviour)) {
    _pulse = Engine::Tween::Scale(GetSpot(), Vector3::One() * 1.1f,
                                  {.Seconds = 0.2f, .Ease = Engine::Ease::Linear, .Times = 0});
  }
}

void EffectOnDragonBehaviorView::EngineUpdate() {
  if (IsOver() || GetDragonView().IsDead()) return End();
  _particleSpell.SetPosition(GetPlace(GetDragonView().GetImpactFXBone()));
}

void EffectOnDragonBehaviorView::Release() {
  _particleSpell.Recycle();
  if (!_pulse) return;
  std::exchange(_pulse, {})->Stop();
  GetSpot().GetTransform().SetLocalScale(Vector3::One());
}

void FreezerBehaviourView::InitView() {
  const bool isSlowed =
      dynamic_cast<SlowMovementBehaviourController*>(&GetController<DragonBehaviourController>());
  _frost.Begin(
      GetDragonView().GetSkin(), isSlowed ? Frost::kFrozenMaterial : Frost::kSnowMaterial,
      [](const std::string& name) { return name.find("DRG") != name.npos || name.find("MSH") != name.npos; });
}

void FreezerBehaviourView::EngineUpdate() {
  if (!_frost.Update(GetDragonView().GetSkin(), !IsOver() && !GetDragonView().IsDead())) End();
}

}  // namespace Game::DeterministicBattle::View
