#include "game/map/popups/BuildingInfoPopups.h"

#include "game/assets/AssetManager.h"
#include "game/events/MapEvents.h"
#include "game/hud/MapHud.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/popups/widgets/PopupWidgets.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

using Model::Game::Buildings::BuildingType;
using Type = Model::Game::Resource::Type;

constexpr int kUpgradeWidth = 775;
constexpr int kHeightWithoutBars = 380;

/// A popup's body with two rows of three places for widgets.
class PopupSixCellsViewPresenter final : public PopupViewPresenter {
 public:
  Ref<Widget> ContainerTopLeft, ContainerTopCenter, ContainerTopRight;
  Ref<Widget> ContainerDownLeft, ContainerDownCenter, ContainerDownRight;

  BOOST_DESCRIBE_CLASS(PopupSixCellsViewPresenter, (PopupViewPresenter),
                       (ContainerTopLeft, ContainerTopCenter, ContainerTopRight, ContainerDownLeft,
                        ContainerDownCenter, ContainerDownRight),
                       (), ())
};

float Share(float value, float most) {
  return most > 0 ? value / most : 0;
}

bool HasLevelInTitle(BuildingType type) {
  return type != BuildingType::Inventory && type != BuildingType::Defense && type != BuildingType::Spell &&
         type != BuildingType::Alliance;
}

ENGINE_REGISTER([] {
  Engine::Register<PopupSixCellsViewPresenter>("KT.Common.UI.Popups.Presenters.PopupSixCellsViewPresenter");
});

}  // namespace

PopupInfoUpgradeViewController::PopupInfoUpgradeViewController(Building building, Choices choices,
                                                               bool isUpgrade, bool hasBars)
    : PopupViewController("Common/Popups/PopupSixCellsView"),
      _buildingInstance(std::move(building)),
      _choices(std::move(choices)),
      _isShowingAnUpgradePopup(isUpgrade && GetModel().UpgradesTo),
      _hasBars(hasBars) {}

// ---- what the building and the player allow ----

auto PopupInfoUpgradeViewController::GetModel() const -> const BuildingModel& {
  return *Engine::Require(_buildingInstance)->ModelRef;
}

auto PopupInfoUpgradeViewController::GetNextModel() const -> const BuildingModel& {
  return *Engine::Require(GetModel().UpgradesTo);
}

std::string PopupInfoUpgradeViewController::GetTitleForThisBuilding() const {
  const BuildingModel& model = GetModel();
  if (!HasLevelInTitle(model.Type) || model.Level == 0) return model.GetShopName();
  return Quarrow::Utils::Format("{0} ({2} {1})", model.GetShopName(), model.Level, Localize("HUD_LEVEL_KEY"));
}

bool PopupInfoUpgradeViewController::IsBuildingAllowedToUpgrade() const {
  return GetModel().UpgradesTo && _userData->GetLevel() >= GetNextModel().HQLevel;
}

bool PopupInfoUpgradeViewController::HasEnoughMaxResourcesToUpgrade() const {
  const BuildingModel& next = GetNextModel();
  return _gameData->GetGlobals().GetBool("OvercapEnabled", false) ||
         _userData->GetCity().GetMaxCapacityForResource(next.GetGoldPriceType()) >= next.GetGoldPrice();
}

bool PopupInfoUpgradeViewController::CanPayTheUpgradeWithCurrentResources() const {
  const BuildingModel& next = GetNextModel();
  return _userData->GetCity().GetCurrentCapacityForResource(next.GetGoldPriceType()) >= next.GetGoldPrice();
}

bool PopupInfoUpgradeViewController::CanBuyAnotherStorage() const {
  auto& buildings = _userData->GetCity().GetBuildings();
  const char* name = GetNextModel().GetGoldPriceType() == Type::GOLD ? "gold_storage" : "food_storage";
  return buildings.NumberBuildingsWithName(name) < buildings.MaxNumberBuildingsOfType(GetModel().Type);
}

int PopupInfoUpgradeViewController::GetRemainingDragonsToUpgrade() const {
  if (!GetModel().UpgradesTo) return 0;
  return GetNextModel().DragonsRequiredToUpgrade - _userData->GetDragonDictionary().GetCount();
}

int PopupInfoUpgradeViewController::ComputeCostForUpgradingWithGems() const {
  const BuildingModel& next = GetNextModel();
  return next.GetGoldPriceType() == Type::GEMS ? next.GetGoldPrice() : next.GetInstantUpgradeCost();
}

// ---- showing ----

void PopupInfoUpgradeViewController::InitViewData() {
  const bool isUpgrade = _isShowingAnUpgradePopup;
  _title = isUpgrade ? Localize("HUD_UPGRADE_QUESTION_KEY", GetModel().GetShopName(), GetNextModel().Level)
                     : GetTitleForThisBuilding();
  PopupViewController::InitViewData();
  ServiceLocator::GetMapHud()->HideXP(TypeTransition::CHANGE_LAYER_PANEL);

  const auto& cells = GetPresenter<PopupSixCellsViewPresenter>();
  // The picture makes room for the bars.
  _thumb =
      LoadPopupWidget(GetThumbWidgetName(), _hasBars ? *cells.ContainerTopLeft : *cells.ContainerTopCenter)
          .Get<PopupWidgetThumbDescription>();
  _bars = LoadPopupWidget("PopupWidgetBars", *cells.ContainerTopRight).Get<PopupWidgetBars>();
  if (isUpgrade) {
    _buttons = LoadPopupWidget("PopupWidgetButtonsUpgrade", *cells.ContainerDownCenter)
                   .Get<PopupWidgetButtonsUpgrade>();
    const int room = _buttons->Get<Widget>()->GetHeight();
    cells.GetWidgetPopup()->SetSize(kUpgradeWidth, cells.GetWidgetPopup()->GetHeight() + room);
    cells.ContainerTopCenter->GetTransform().SetLocalPosition({0, static_cast<float>(room) / 2, 0});
  }
  _thumb->SetDescriptionText(GetModel().GetDescription());
  const Model::User::Buildings::BuildingInstance shown(isUpgrade ? &GetNextModel() : &GetModel(),
                                                       _buildingInstance->Id);
  AssetManager::GetInstance().DownloadThumbnail(
      _thumb->GetThumbTexture(), BuildMap::Services::BuildingManager::GetBuildingAssetThumbnailName(shown),
      {}, true);
}

void PopupInfoNoBarsViewController::InitViewData() {
  PopupInfoUpgradeViewController::InitViewData();
  GetPopupViewPresenter()->GetWidgetPopup()->SetHeight(kHeightWithoutBars);
}

void PopupInfoUpgradeViewController::ShowView() {
  if (IsShown()) return;
  _backKey.Take({this, &PopupInfoUpgradeViewController::HideView});
  PopupViewController::ShowView();
  if (_isShowingAnUpgradePopup) ShowUpgradeButtons();
  _thumb->Show();
  if (_hasBars) ShowBars();
  _guiController->IgnoreBuildmapInput(true);
}

void PopupInfoUpgradeViewController::HideView() {
  _backKey.Release();
  ServiceLocator::GetMapHud()->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
  PopupViewController::HideView();
  _guiController->IgnoreBuildmapInput(false);
}

SceneObject* PopupInfoUpgradeViewController::GetViewElement(UIElementType type,
                                                            const Quarrow::Attributes::AttrDic*) {
  if (!_buttons) return nullptr;
  SceneObject* button = _buttons->GetUpgradeButton().GetObject();
  const bool isAsked = type == UIElementType::UpgradeButton ||
                       (type == UIElementType::RebuildButton && button->GetName() == "RebuildButton");
  return isAsked ? button : nullptr;
}

// ---- the buttons ----

void PopupInfoUpgradeViewController::ShowUpgradeButtons() {
  ButtonViewPresenter& upgrade = _buttons->GetUpgradeButton();
  if (!IsBuildingAllowedToUpgrade()) {
    ButtonViewPresenter& castle = _buttons->ActivateUpgradeTownHallButton().GetUpgradeTownhallButton();
    castle.SetText(Localize("HUD_SHOP_UPGRADE_TO_UNLOCK_KEY", GetNextModel().HQLevel));
    castle.ButtonClicked.Add({this, [this] { Choose(_choices.UpgradeTownhall, false); }});
    return _buttons->ShowWithoutTransition();
  }
  if (HasEnoughMaxResourcesToUpgrade() && HasRequiredDragons()) {
    ShowLayoutResourcesWithCurrentStorage();
    upgrade.ButtonClicked.Add({this, [this] { Choose(_choices.Upgrade, true); }});
    return;
  }
  ShowLayoutResourcesUpgradeStorage();
  upgrade.Disable();
  if (!HasEnoughMaxResourcesToUpgrade()) return;
  _buttons->SetUpgradeStoragesButtonData(Localize("HUD_UPGRADE_CASTLE_BUTTON_GET_MORE_DRAGONS"));
  _buttons->GetUpgradeGemsButton().ButtonClicked.Add(
      {this, [this] {
         Notify(Localize("HUD_UPGRADE_GET_MORE_DRAGONS_TO_UPGRADE_1ARG", GetRemainingDragonsToUpgrade()));
       }});
}

void PopupInfoUpgradeViewController::ShowLayoutResourcesWithCurrentStorage() {
  ShowLayoutResourcesUpgradeStorage();
  _buttons->GetUpgradeGemsButton().ButtonClicked.Add(
      {this, [this] { Choose(_choices.UpgradeWithGems, true); }});
}

void PopupInfoUpgradeViewController::ShowLayoutResourcesUpgradeStorage() {
  const BuildingModel& next = GetNextModel();
  _buttons->SetUpgradeWithResourcesButtonData(next.GetGoldPriceType(), next.GetGoldPrice(), next.BuildTime)
      .SetUpgradeWithGemsButtonData(ComputeCostForUpgradingWithGems())
      .ShowWithoutTransition();
}

void PopupInfoUpgradeViewController::Choose(Callback<void()> choice, bool isUpgrade) {
  if (isUpgrade) {
    Events::UpgradeButtonClickedEvent clicked;
    clicked.BuildingName = GetModel().Name;
    Raise(clicked);
  }
  HideView();
  choice();
}

void PopupInfoUpgradeViewController::OnUpgradeHeadquarterButtonClicked() const {
  const int level = _userData->GetCity().GetBuildings().GetHeadquarterLevel() + 1;
  Notify(Localize("HUD_SHOP_UPGRADE_TO_UNLOCK_KEY", level));
}

// ---- the bars ----

void PopupInfoUpgradeViewController::SetUpgradeProgressBarsValues(ProgressBar& progressBar, float current,
                                                                  float upgraded, float most) {
  constexpr float kSmall = 0.1f;
  float first = Share(current, most);
  if (first < kSmall) first += 0.05f;
  const float second = Share(upgraded, most);
  progressBar.SetProgress(first);
  progressBar.SetProgress2(second < kSmall ? first + 0.02f : second);
}

void PopupInfoUpgradeViewController::ShowBars() {
  const BuildingModel& model = GetModel();
  if (model.GetProductionRate() > 0)
    AddStatBar(Localize("HUD_PRODUCTION_X_HOUR_KEY"), &BuildingModel::GetProductionRateXHourRounded);
  if (model.ProductionTime >= 1) {
    const std::string title = Localize("HUD_PRODUCTION_TIME_KEY");
    AppendToDescription("\n" + title + std::to_string(model.ProductionTime));
    AddStatBar(title, &BuildingModel::ProductionTime);
  }
  if (model.CanStoreEconomicResource(Type::GOLD) && _isShowingAnUpgradePopup) {
    AddStatBar(Localize("HUD_GOLD_CAPACITY_KEY"), &BuildingModel::GoldCapacity);
  } else if (model.CanStoreEconomicResource(Type::GOLD)) {
    const auto gold = static_cast<int>(_buildingInstance->GetCurrentGold());
    AddBar(Localize("HUD_GOLD_STORED_KEY", gold, model.GoldCapacity),
           Share(static_cast<float>(gold), static_cast<float>(model.GoldCapacity)), 0);
    _bars->GetLastProgressBar().GetValueIncreaser2()->ToggleShow2(false);
  }
  if (_bars->GetCount() > 0) _bars->Show();
}

template <class Value>
void PopupInfoUpgradeViewController::AddStatBar(const std::string& title, Value value) {
  const int now = std::invoke(value, GetModel());
  const int next = _isShowingAnUpgradePopup ? std::invoke(value, GetNextModel()) : now;
  const auto most = static_cast<float>(std::invoke(value, GetModel().GetUpgradesMax()));
  std::string text = title + std::to_string(now);
  if (_isShowingAnUpgradePopup) text += Quarrow::Utils::Format(" + {0} ({1})", next - now, next);
  AddBar(std::move(text), Share(static_cast<float>(now), most), Share(static_cast<float>(next), most));
  if (_isShowingAnUpgradePopup) AppendToDescription(" + " + std::to_string(next - now));
}

void PopupInfoUpgradeViewController::AddBar(std::string title, float first, float second) {
  _bars->AddProgressBar();
  _bars->SetLastTitle(std::move(title));
  _bars->GetLastProgressBar().SetProgress(first);
  _bars->GetLastProgressBar().SetProgress2(second);
}

void PopupInfoUpgradeViewController::AppendToDescription(const std::string& text) {
  _thumb->SetDescriptionText(_thumb->GetDescriptionText() + text);
}

}  // namespace KT::Common::UI::Popups::Controllers
