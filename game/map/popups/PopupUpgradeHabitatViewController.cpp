#include "game/map/popups/PopupUpgradeHabitatViewController.h"

#include "engine/ui/widgets/Picture.h"
#include "game/assets/AssetManager.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

using Model::Game::Resource;
using Model::User::BuildingModel;

std::string WithGain(const std::string& present, int gain) {
  return present + " " + Resource::GreenTextTag + "+" + std::to_string(gain) + Resource::ClosingTag;
}

class PopupUpgradeHabitatViewPresenter final : public PopupViewPresenter {
 public:
  Event<> GoldUpgradeButtonTouch;

  void Initialize(const BuildingModel& now, const BuildingModel& next, int experience, bool hasHammers) {
    SetTitleText(Localize("HUD_HABITAT_UPDATE_LEVEL_KEY", next.Level));
    _earnedProductionLabel->SetText(
        WithGain(Localize("HUD_HABITAT_GOLD_PRODUCTION_INFO_KEY", now.GoldPerHour),
                 next.GoldPerHour - now.GoldPerHour));
    _earnedCapacityLabel->SetText(
        WithGain(std::to_string(now.GoldCapacity), next.GoldCapacity - now.GoldCapacity));
    _goldCostLabel->SetText(std::to_string(next.GetGoldPrice()));
    _goldCostLabel->GetObject()->SetIsActive(next.GetGoldPrice() > 0);
    _goldIcon->SetIsActive(next.GetGoldPrice() > 0);
    _labelXP->SetText(std::to_string(experience));
    _xpContainer->SetIsActive(experience > 0);
    _timerLabel->SetText(Utils::GameTimeUtils::FormatTime(static_cast<float>(next.BuildTime), false));

    const std::string hammers = std::to_string(next.GetHammersPrice());
    _hammersCostLabel->SetText(hasHammers ? hammers : Resource::RedTextTag + hammers + Resource::ClosingTag);
    if (hasHammers) return;
    GUIController& gui = *ServiceLocator::GetGUIController();
    GUIController::EnableButtonColor(*_upgradeButton, false);
    gui.ChangeAtlas(*_upgradeButton, true);
    gui.ChangeAtlas(*_xpContainer, true);
  }
  void ShowPicture(const std::string& name) {
    AssetManager::GetInstance().DownloadThumbnail(_thumbnail.Get(), name, {}, true);
  }

 private:
  void OnGoldUpgradeButtonTouch() { GoldUpgradeButtonTouch(); }

  Ref<Picture> _thumbnail;
  Ref<Label> _earnedProductionLabel;
  Ref<Label> _earnedCapacityLabel;
  Ref<Label> _goldCostLabel;
  Ref<SceneObject> _goldIcon;
  Ref<Label> _hammersCostLabel;
  Ref<Label> _timerLabel;
  Ref<SceneObject> _xpContainer;
  Ref<Label> _labelXP;
  Ref<SceneObject> _upgradeButton;

  BOOST_DESCRIBE_CLASS(PopupUpgradeHabitatViewPresenter, (PopupViewPresenter), (), (),
                       (_thumbnail, _earnedProductionLabel, _earnedCapacityLabel, _goldCostLabel, _goldIcon,
                        _hammersCostLabel, _timerLabel, _xpContainer, _labelXP, _upgradeButton,
                        OnGoldUpgradeButtonTouch))
};

ENGINE_REGISTER([] {
  Engine::Register<PopupUpgradeHabitatViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupUpgradeHabitatViewPresenter");
});

}  // namespace

PopupUpgradeHabitatViewController::PopupUpgradeHabitatViewController(
    std::shared_ptr<const Model::User::Buildings::BuildingInstance> building)
    : PopupViewController("Common/Popups/HabitatUpgradePopup"), _building(std::move(building)) {}

const BuildingModel& PopupUpgradeHabitatViewController::GetNextModel() const {
  return *Engine::Require(_building->ModelRef->UpgradesTo);
}

int PopupUpgradeHabitatViewController::GetMissingHammers() const {
  return GetNextModel().GetHammersPrice() - _userData->GetCity().GetHammer();
}

void PopupUpgradeHabitatViewController::ShowView() {
  if (IsShown()) return;
  const BuildingModel& next = GetNextModel();
  PopupViewController::ShowView();
  _backKey.Take({this, &PopupUpgradeHabitatViewController::HideView});
  _guiController->IgnoreBuildmapInput(true);
  ServiceLocator::GetMapHud()->HideBottomPanel();
  auto& view = GetPresenter<PopupUpgradeHabitatViewPresenter>();
  const int experience =
      _userData->GetUsefulExperience(_gameData->GetXPModel().GetXPRewardForHabitat(next.Level));
  view.Initialize(*_building->ModelRef, next, experience, GetMissingHammers() <= 0);
  view.ShowPicture(BuildMap::Services::BuildingManager::GetBuildingAssetThumbnailName(*_building));
  view.GoldUpgradeButtonTouch.Add({this, &PopupUpgradeHabitatViewController::OnUpgradeButtonTouch});
  Raise(Events::OpenUpgradePopup());
}

void PopupUpgradeHabitatViewController::HideView() {
  _backKey.Release();
  PopupViewController::HideView();
  MapCover::Wake();
}

bool PopupUpgradeHabitatViewController::ShowHQTooltipAtStart(int amountNeeded) const {
  return _userData->GetLevel() < amountNeeded;
}

void PopupUpgradeHabitatViewController::OnUpgradeButtonTouch() {
  if (GetMissingHammers() > 0) {
    return Notify(Localize("NOTIFICATION_NOT_ENOUGHT_HAMMERS_KEY", GetMissingHammers()));
  }
  Model::User::City& city = _userData->GetCity();
  const int price = GetNextModel().GetGoldPrice();
  if (city.GetGold() >= price) return Upgrade();
  city.GetResourceChecker().NoResourcesAvailablePopup(Resource::Type::GOLD, price,
                                                      {this, [this](bool) { Upgrade(); }}, {}, true);
}

void PopupUpgradeHabitatViewController::Upgrade() {
  if (!IsShown()) return;
  RaiseButtonSound();
  Raise(Events::UpgradePressed());
  HideView();
  OnGoldUpgrade();
}

}  // namespace KT::Common::UI::Popups::Controllers
