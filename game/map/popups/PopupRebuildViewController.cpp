#include "game/map/popups/PopupRebuildViewController.h"

#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/hud/MapHud.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/popups/PopupRebuildViewPresenter.h"
#include "game/player/UserData.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {

PopupRebuildViewController::PopupRebuildViewController(
    std::shared_ptr<const Model::User::Buildings::BuildingInstance> buildingInstance,
    const Model::User::UserData& userData)
    : _buildingInstance(std::move(buildingInstance)), _userData(userData) {
  if (!_buildingInstance) throw std::invalid_argument("buildingInstance");
}

bool PopupRebuildViewController::IsUnlocked() const {
  return _userData.GetCity().IsBuildingUnlocked(*_buildingInstance->ModelRef);
}

bool PopupRebuildViewController::IsRebuilt() const {
  return _buildingInstance->ModelRef->Level > 0;
}

void PopupRebuildViewController::InitViewData() {
  _view = CreateView<Presenters::PopupRebuildViewPresenter>(
      IsUnlocked() ? "Common/Popups/PopupRebuildFixView" : "Common/Popups/PopupRebuildLockedView");
  if (auto* button = _view->GetRebuildResourceButton())
    button->ButtonClicked.Add({this, [this] { Rebuild(RebuildWithResourceButtonClicked); }});
  if (auto* button = _view->GetRebuildGemsButton())
    button->ButtonClicked.Add({this, [this] { Rebuild(RebuildWithGemsButtonClicked); }});
  _view->ExitButtonClicked.Add({this, &PopupRebuildViewController::Close});
}

void PopupRebuildViewController::CleanViewData() {
  if (_view) Engine::Destroy(_view->GetObject());
}

void PopupRebuildViewController::ShowView() {
  const Model::User::BuildingModel& model = *_buildingInstance->ModelRef;
  if (IsShown() || !model.UpgradesTo) return;
  const Model::User::BuildingModel& next = *model.UpgradesTo;
  _backKey.Take({this, &PopupRebuildViewController::Close});
  ServiceLocator::GetMapHud()->HideXP(TypeTransition::CHANGE_LAYER_PANEL);
  BaseViewController::ShowView();
  _view->SetThumbnailTextureName(
      BuildMap::Services::BuildingManager::GetBuildingAssetThumbnailName(*_buildingInstance));
  _view->SetDescription(model.GetDescription());
  if (IsUnlocked()) {
    _view->SetTitle(Localize("SPECIALHABITAT_REBUILD_POPUP_TITLE_1ARG_KEY", next.GetShopName()));
    ShowPrices(next);
  } else {
    _view->SetTitle(Localize("POPUP_FIX_BUILDING_TITLE_1ARG_KEY", next.GetShopName()));
    _view->SetViewLockedByLevel(Localize("HUD_VUZAZOZUZAR_REACH_CASTLE_LEVEL_1ARGS_KEY", next.HQLevel));
  }
  _view->Show();
  Raise(Events::OpenUpgradePopupEvent());
  RaiseSound("Button_TooltipClicked");
}

void PopupRebuildViewController::HideView() {
  _backKey.Release();
  BaseViewController::HideView();
}

void PopupRebuildViewController::ShowPrices(const Model::User::BuildingModel& next) {
  GenericButtonViewPresenter& slow = *Engine::Require(_view->GetRebuildResourceButton());
  slow.SetTopText(Localize("HUD_BUTTON_FIX_TEXT_KEY"));
  slow.SetMiddleText(std::to_string(next.GetGoldPrice()));
  slow.SetMiddleSpriteName(Model::Game::Resource::GetResourceTypeSprite(next.GetGoldPriceType()));
  slow.SetBottomText(Utils::GameTimeUtils::FormatTimeTwoUnits(next.BuildTime));
  slow.SetBottomSpriteName("ic-timmer");
  GenericButtonViewPresenter& instant = *Engine::Require(_view->GetRebuildGemsButton());
  instant.SetTopText(Localize("HUD_BUTTON_FIXNOW_TEXT_KEY"));
  instant.SetMiddleText(std::to_string(next.GetInstantUpgradeCost()));
  instant.SetMiddleSpriteName("ic-gem");
}

void PopupRebuildViewController::Rebuild(const Event<>& chosen) {
  chosen();
  Events::UpgradeButtonClickedEvent clicked;
  clicked.BuildingName = _buildingInstance->ModelRef->Name;
  Raise(clicked);
  Close();
}

void PopupRebuildViewController::Close() {
  ServiceLocator::GetMapHud()->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
  HideView();
}

SceneObject* PopupRebuildViewController::GetViewElement(UIElementType type,
                                                        const Quarrow::Attributes::AttrDic*) {
  if (type != UIElementType::UpgradeButton || !_view || (IsUnlocked() && IsRebuilt())) return nullptr;
  return _view->GetMainRebuildButtonGO();
}

}  // namespace KT::Common::UI::Popups::Controllers
