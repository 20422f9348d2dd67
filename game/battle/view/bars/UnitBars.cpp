#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/text/Label.h"
#include "game/battle/view/bars/BattleLevelIndicator.h"
#include "game/battle/view/bars/BattleProgressBar.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<BattleProgressBar>("KT.BuildMap.UI.BattleProgressBar");
  Engine::Register<BattleLevelIndicator>("KT.BuildMap.UI.BattleLevelIndicator");
});

constexpr float kManaFadeTime = 0.5f;

}  // namespace

// ---- health ----

void BattleProgressBar::SetLevel(int level) {
  _level = level;
  for (const Ref<Label>& label :
       {_levelLabel, _centeredLevelLabel, _armorLevelLabel, _armorCenteredLevelLabel})
    label->SetText(std::to_string(level));
}

void BattleProgressBar::SetValues(float progress) {
  InitIncreasers(0, progress, 1);
  _armorValueIncreaser->Init(progress, 0);
}

void BattleProgressBar::SetArmor(bool active) {
  _isArmored = active;
  _currentValue.reset();
  OnFrame();
}

void BattleProgressBar::SetStacksNumber(int stacksNumber) {
  for (int i = 1; i < stacksNumber; i++) {
    SceneObject* mark = Engine::Copy(*_armorStackObj, _armorProgressBarObj.Get());
    Vector3 place = mark->GetTransform().GetLocalPosition();
    place.X = static_cast<float>(i * _armorBarSprite->GetWidth()) / static_cast<float>(stacksNumber);
    mark->GetTransform().SetLocalPosition(place);
    mark->SetIsActive(true);
  }
}

void BattleProgressBar::OnFrame() {
  const float value = std::min(_isArmored ? _newArmoredValue : _newValue, 1.f);
  if (value != _currentValue) UpdateBar(value);
}

void BattleProgressBar::UpdateBar(float value) {
  _currentValue = value;
  const bool isHurt = value < 1;
  _progressBarObj->SetIsActive(isHurt && !_isArmored);
  _levelLabel->GetObject()->SetIsActive(isHurt && !_isArmored);
  _armorProgressBarObj->SetIsActive(isHurt && _isArmored);
  _armorLevelLabel->GetObject()->SetIsActive(isHurt && _isArmored);
  _centeredLevelLabel->GetObject()->SetIsActive(!isHurt && !_isArmored);
  _armorCenteredLevelLabel->GetObject()->SetIsActive(!isHurt && _isArmored);
  // The views ease the values themselves.
  if (isHurt) (_isArmored ? *_armorValueIncreaser : *_valueIncreaser).SetValueWithoutAnimation(value);
}

// ---- names and costs ----

void BattleLevelIndicator::OnWake() {
  if (_levelLabel) _levelLabel->GetObject()->SetIsActive(false);
}

void BattleLevelIndicator::SetLevel(int level) {
  _level = level;
  if (_levelLabel)
    _levelLabel->SetText(IsDragon ? Localize("HUD_LEVEL_INDICATOR_KEY", level) : std::to_string(level));
}

void BattleLevelIndicator::SetDragonName(const std::string& name) {
  if (_nameLabel) _nameLabel->SetText(name);
}

void BattleLevelIndicator::SetActive(bool /*active*/) {
  if (!_levelLabel) return;
  _isManaShort = false;
  if (_manaCostLabel) _manaCostLabel->SetAlpha(0);
  _levelLabel->GetObject()->SetIsActive(false);
}

void BattleLevelIndicator::UpdateManaLabel(int currentMana) {
  if (_isFrozen || !_manaCostLabel) return;
  const bool wasShort = std::exchange(_isManaShort, currentMana < ManaCost);
  if (_isManaShort && !wasShort) _manaCostLabel->SetAlpha(1);
  if (wasShort && !_isManaShort) {
    StopUpdate();
    Tween::Fade(*_manaCostLabel, 0, {kManaFadeTime});
  }
  _manaCostLabel->SetText(std::to_string(currentMana) + "/" + std::to_string(ManaCost));
}

}  // namespace KT::BuildMap::UI
