#include "game/battle/screen/hand/PVZHUDManaPresenter.h"

#include "engine/ui/widgets/Sprite.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/cards/BattleLooks.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

namespace ViewsManager = ::Game::DeterministicBattle::View::DeterministicBattleViewsManager;

constexpr float kScaleStepDuration = 0.2f;
constexpr float kBounceScale = 1.2f;
constexpr float kGlowAlpha = 0.5f;
constexpr float kGlowCycle = 1;

ENGINE_REGISTER([] { Engine::Register<PVZHUDManaPresenter>("KT.BuildMap.UI.ZIZ.PVZHUDManaPresenter"); });

void BounceSegment(SceneObject& segment) {
  segment.SetIsActive(true);
  Tween::StopAll(segment);
  Tween::Scale(segment, Vector3::One() * kBounceScale, {kScaleStepDuration});
  Tween::Scale(segment, Vector3::One(), {.Seconds = kScaleStepDuration, .Delay = kScaleStepDuration});
}

}  // namespace

void PVZHUDManaPresenter::AwakeEngineMsg() {
  _energyProgressBar->InitIncreasers(0, 0, 1, BattleLooks::kGrey);
  _energyProgressBar->SetBarProgressWithoutAnimation(0);
  _barGlow->SetAlpha(0);
  ShowCost(0);
  for (const Ref<SceneObject>& segment : _energySegments) segment->SetIsActive(false);
}

void PVZHUDManaPresenter::SetMaxEnergy(float maxEnergy) {
  _maxEnergy = maxEnergy;
  _dragonCostPixelSize = kSlotSize;
}

void PVZHUDManaPresenter::SetEnergy(float energy) {
  _energyProgressBar->SetBarProgressWithoutAnimation(energy);
  SetIsGlowing(energy >= 1);
  const auto points = static_cast<int>(_maxEnergy * energy);
  if (std::exchange(_shownPoints, points) == points) return;

  _energyProgressBar->SetLabelText(std::to_string(points));
  for (int i = 0; const Ref<SceneObject>& segment : _energySegments) {
    if (i++ >= points) {
      segment->SetIsActive(false);
    } else if (!segment->IsActive()) {
      BounceSegment(*segment);
    }
  }
}

void PVZHUDManaPresenter::ShowCost(int manaCost) {
  if (manaCost > 0) _dragonEnergyCost->SetHeight(manaCost * _dragonCostPixelSize);
  _dragonEnergyCost->GetObject()->SetIsActive(manaCost > 0);
}

void PVZHUDManaPresenter::SetIsGlowing(bool isGlowing) {
  if (std::exchange(_isGlowing, isGlowing) == isGlowing) return;
  Tween::StopAll(*_barGlow);
  _barGlow->SetAlpha(0);
  if (!isGlowing) return;
  Tween::Fade(*_barGlow, kGlowAlpha,
              {.Seconds = kGlowCycle / 2, .Ease = Engine::Ease::Linear, .Times = 0, .Swings = true});
  ViewsManager::RaiseNewsSound(Sounds::FullManaSound);
}

}  // namespace KT::BuildMap::UI::ZIZ
