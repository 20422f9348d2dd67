#include "game/map/popups/PopupUpgradeHeadquarterViewController.h"

#include "engine/ui/widgets/Picture.h"
#include "game/assets/AssetManager.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/city/BuildingInstance.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

class PopupUpgradeHeadquarterViewPresenter final : public PopupViewPresenter {
 public:
  void Initialize(int level, int health, const std::string& thumbnail, bool isLastLevel) {
    SetTitleText(Localize("HUD_CASTLE_LEVEL", level));
    _description->SetText(Localize(isLastLevel ? "HUD_LAST_LEVEL_KEY" : "HUD_CASTLE_DESCRIPTION_KEY"));
    _labelCurrentLevel->SetText(std::to_string(level));
    _labelCurrentHealth->SetText(std::to_string(health));
    AssetManager::GetInstance().DownloadThumbnail(_textureCastle.Get(), thumbnail, {}, true);
  }
  SceneObject* GetButtonGO() const { return _buttonGO.Get(); }

 private:
  Ref<Label> _labelCurrentLevel;
  Ref<Label> _labelCurrentHealth;
  Ref<Label> _description;
  Ref<Picture> _textureCastle;
  Ref<SceneObject> _buttonGO;

  BOOST_DESCRIBE_CLASS(PopupUpgradeHeadquarterViewPresenter, (PopupViewPresenter), (), (),
                       (_labelCurrentLevel, _labelCurrentHealth, _description, _textureCastle, _buttonGO))
};

ENGINE_REGISTER([] {
  Engine::Register<PopupUpgradeHeadquarterViewPresenter>("KT.PopupUpgradeHeadquarterViewPresenter");
});

}  // namespace

PopupUpgradeHeadquarterViewController::PopupUpgradeHeadquarterViewController(
    std::shared_ptr<const Model::User::Buildings::BuildingInstance> building,
    Callback<void()> closePopupCallback)
    : PopupViewController("Common/Popups/PopupCastleUpgradeView"),
      _building(std::move(building)),
      _closePopupCallback(std::move(closePopupCallback)) {}

void PopupUpgradeHeadquarterViewController::ShowView() {
  if (IsShown()) return;
  _backKey.Take({this, &PopupUpgradeHeadquarterViewController::HandleExitButtonClicked});
  PopupViewController::ShowView();
  const auto& levels = _gameData->GetXPModel().XPLevels;
  const int level = levels.GetLevelByExperience(_userData->GetTotalExperience());
  GetPresenter<PopupUpgradeHeadquarterViewPresenter>().Initialize(
      level, levels.GetHealthByLevel(level), _building->ModelRef->GetAssetThumbnailName(),
      levels.IsLastLevel(level));
  _guiController->IgnoreBuildmapInput(true);
  ServiceLocator::GetMapHud()->HideBottomHUD();
}

void PopupUpgradeHeadquarterViewController::HandleExitButtonClicked() {
  if (ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(
          GameFunctionalityType::CloseButton)) {
    HideView();
  } else {
    _guiController->ShowNotEnabledNotification();
  }
  _closePopupCallback();
}

void PopupUpgradeHeadquarterViewController::HideView() {
  _backKey.Release();
  PopupViewController::HideView();
  MapCover::ReleaseInput();
  MapCover::ShowHUD();
}

void PopupUpgradeHeadquarterViewController::HideBottomButtonsOnHide() {
  ViewHidden.Remove({this, &PopupUpgradeHeadquarterViewController::HideBottomButtonsOnHide});
  ServiceLocator::GetMapHud()->HideBottomPanel();
  _guiController->IgnoreBuildmapInput(false);
}

SceneObject* PopupUpgradeHeadquarterViewController::GetViewElement(UIElementType type,
                                                                   const Quarrow::Attributes::AttrDic*) {
  if (type != UIElementType::UpgradeButton || !GetPopupViewInstance()) return nullptr;
  return GetPresenter<PopupUpgradeHeadquarterViewPresenter>().GetButtonGO();
}

}  // namespace KT::Common::UI::Popups::Controllers
