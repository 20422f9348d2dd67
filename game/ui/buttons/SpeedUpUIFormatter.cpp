#include "game/ui/buttons/SpeedUpUIFormatter.h"

#include "engine/ui/controls/Button.h"
#include "game/utils/texts/Localize.h"

namespace KT::Utils {

void SpeedUpUIFormatter::SetSpeedupCost(int cost) {
  const std::optional<int> last = std::exchange(_lastCost, cost);
  if (!last && _quantityLabel)
    _quantityLabelDefaultPosition = _quantityLabel->GetTransform().GetLocalPosition();
  if (!last || (*last == 0) != (cost == 0)) ApplyStyle(cost == 0);
  if (cost != 0 && _quantityLabel) _quantityLabel->SetText(std::to_string(cost));
}

void SpeedUpUIFormatter::ApplyStyle(bool isFree) {
  if (_buttonSprite) {
    _buttonSprite->SetSprite(isFree ? "bt-green" : "bt-blue");
    if (auto* button = _buttonSprite->Get<Button>()) button->SetNormalSprite(_buttonSprite->GetSprite());
  }
  if (_gemsIconSprite) _gemsIconSprite->GetObject()->SetIsActive(!isFree);
  if (_quantityLabel) {
    if (isFree) _quantityLabel->SetText(Localize("HUD_FREE_SPEEDUP_BUTTON_KEY"));
    _quantityLabel->GetTransform().SetLocalPosition(_quantityLabelDefaultPosition +
                                                    (isFree ? _freeQuantityLabelOffset : Vector3()));
  }
  if (_progressBarSprite) _progressBarSprite->SetSprite(isFree ? "gr-fill_green_bar" : "gr-bar-level");
  if (_glowEffect) _glowEffect->GetObject()->SetIsActive(isFree);
}

}  // namespace KT::Utils
