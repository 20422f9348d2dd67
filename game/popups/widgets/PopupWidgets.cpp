#include "game/popups/widgets/PopupWidgets.h"

#include "framework/core/scene/TransformExtension.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

using Quarrow::Base::SetLocalPositionX;

ENGINE_REGISTER([] {
  const std::string space = "KT.Common.UI.Popups.Presenters.";
  Engine::Register<PopupWidgetBars>(space + "PopupWidgetBars");
  Engine::Register<PopupWidgetButtonsUpgrade>(space + "PopupWidgetButtonsUpgrade");
  Engine::Register<PopupWidgetThumbDescription>(space + "PopupWidgetThumbDescription");
});

constexpr float kRowDelta = 100;

template <class T>
T* CopyBelow(const T& original, int rows) {
  SceneObject* copy = Engine::Copy(*original.GetObject(), original.GetObject()->GetParent());
  copy->GetTransform().SetLocalPosition(original.GetTransform().GetLocalPosition() -
                                        Vector3::Up() * (kRowDelta * static_cast<float>(rows)));
  copy->SetIsActive(true);
  return copy->Get<T>();
}

}  // namespace

float PopupWidgetViewPresenter::PlayShowTransition() {
  SetAlpha(1);
  return 0;
}

float PopupWidgetViewPresenter::PlayHideTransition() {
  SetAlpha(0);
  return 0;
}

// ---- bars ----

void PopupWidgetBars::AwakeEngineMsg() {
  _titleLabel->GetObject()->SetIsActive(false);
  _progressBar->GetObject()->SetIsActive(false);
}

void PopupWidgetBars::AddProgressBar() {
  _rows.push_back({CopyBelow(*_titleLabel, GetCount()), CopyBelow(*_progressBar, GetCount())});
  GetLastProgressBar().InitIncreasers(0, 1, 1);
}

Routine PopupWidgetBars::UpdateTooltip(float t, std::string text1, std::string text2) {
  co_yield EndOfFrame{};
  while (IsShown()) {
    t -= GetFrameTime();
    co_yield NextFrame{};
    if (t >= 0) SetLastTitle(text1 + "    " + text2 + " " + Utils::GameTimeUtils::FormatTime(t, false));
  }
}

// ---- buttons ----

PopupWidgetButtonsUpgrade& PopupWidgetButtonsUpgrade::ActivateUpgradeTownHallButton() {
  _upgradeButton->GetObject()->SetIsActive(false);
  _upgradeGemsButton->GetObject()->SetIsActive(false);
  _upgradeTownhallButton->GetObject()->SetIsActive(true);
  _upgradeTownhallButton->ShowWithoutTransition();
  return *this;
}

PopupWidgetButtonsUpgrade& PopupWidgetButtonsUpgrade::SetUpgradeWithResourcesButtonData(
    ResourceType resourceType, int price, int time) {
  ShowInstantPrice(true);
  SetResourceSprite(resourceType);
  _upgradeButton->GetObject()->SetIsActive(resourceType != ResourceType::GEMS);
  _upgradeGemsButton->GetObject()->SetIsActive(true);
  if (resourceType == ResourceType::GEMS) SetLocalPositionX(_upgradeGemsButton->GetTransform(), 200);
  _upgradeButton->ShowWithoutTransition();
  if (price != 0) {
    _resourceLabel->SetText(std::to_string(price));
    _timeLabel->SetText(Utils::GameTimeUtils::FormatTime(static_cast<float>(time), false));
    return *this;
  }
  _gemsLabel->SetText(Localize("HUD_BUTTON_FREE_KEY"));
  SetLocalPositionX(_gemsLabel->GetTransform(), 0);
  for (const auto& part : {_gemSpriteGO, _instantLabelGO, _upgradeLabelGO}) part->SetIsActive(false);
  return *this;
}

void PopupWidgetButtonsUpgrade::SetResourceSprite(ResourceType resourceType) {
  _resourceType = resourceType;
  if (resourceType == ResourceType::GOLD) _goldSprite->SetAlpha(1);
  if (resourceType == ResourceType::GEMS) _gemsSprite->SetAlpha(1);
}

PopupWidgetButtonsUpgrade& PopupWidgetButtonsUpgrade::SetUpgradeWithGemsButtonData(int instantGems) {
  _gemsLabel->SetText(std::to_string(instantGems));
  _upgradeGemsButton->ShowWithoutTransition();
  _storagesLabel->GetObject()->SetIsActive(false);
  return *this;
}

PopupWidgetButtonsUpgrade& PopupWidgetButtonsUpgrade::SetUpgradeStoragesButtonData(std::string buttonText) {
  ShowInstantPrice(false);
  _storagesLabel->GetObject()->SetIsActive(true);
  _storagesLabel->SetText(std::move(buttonText));
  return *this;
}

void PopupWidgetButtonsUpgrade::ShowInstantPrice(bool isShown) {
  _gemsLabel->GetObject()->SetIsActive(isShown);
  for (const auto& part : {_upgradeLabelGO, _instantLabelGO, _gemSpriteGO, _gemSpriteBackgroundGO})
    part->SetIsActive(isShown);
}

PopupWidgetButtonsUpgrade& PopupWidgetButtonsUpgrade::SetOutOfResourcesState(
    bool canPayTheUpgradeWithCurrentResources) {
  const Color color = GetPriceColor(canPayTheUpgradeWithCurrentResources);
  _resourceLabel->SetColor(color);
  _timeLabel->SetColor(color);
  return *this;
}

void PopupWidgetButtonsUpgrade::Hide(Callback<void()> endAnimationCallback) {
  PopupWidgetViewPresenter::Hide(std::move(endAnimationCallback));
  for (const auto& button : {_upgradeButton, _upgradeGemsButton, _upgradeTownhallButton}) {
    if (button) button->Hide();
  }
}

// ---- the picture ----

void PopupWidgetThumbDescription::Show(Callback<void()> endAnimationCallback) {
  PopupWidgetViewPresenter::Show(std::move(endAnimationCallback));
  if (_descriptionLabel) _descriptionLabel->SetAlpha(1);
  if (_thumbTexture) _thumbTexture->SetAlpha(1);
}

}  // namespace KT::Common::UI::Popups::Presenters
