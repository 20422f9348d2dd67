#include "game/hud/bars/HUDBuildMapBarsViewController.h"

#include "engine/scene/World.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/bars/BarEffects.h"
#include "game/model/GameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::HUD::Controllers {
namespace {

using OpenSource = IHudShop::OpenSource;
using Type = Model::Game::Resource::Type;

/// Null where a tutorial keeps the shop closed, which the player is told.
IHudShop* EnterShop(GameFunctionalityType feature, OpenSource source, const char* iconName) {
  if (!ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(feature)) {
    ServiceLocator::GetGUIController()->ShowNotEnabledNotification();
    return nullptr;
  }
  Raise(Events::ShopOpenedEvent(source));
  Raise(Events::HUDIconClickedEvent(iconName));
  return Service<IHudShop>();
}

void OpenGemsShop() {
  if (IHudShop* shop = EnterShop(GameFunctionalityType::GemsShopClickable, OpenSource::PlusGems, "gems"))
    shop->ShowGemsShop(OpenSource::PlusGems, {}, 0, true);
}

void OpenGoldShop() {
  if (IHudShop* shop = EnterShop(GameFunctionalityType::GoldShopClickable, OpenSource::PlusGold, "gold"))
    shop->ShowGemsAndFillsShop(OpenSource::PlusGold);
}

/// In the events that restore the bar, -1 stands for what it had at first.
std::optional<int> UnlessOriginal(int value) {
  return value == -1 ? std::nullopt : std::optional(value);
}

}  // namespace

HUDBuildMapBarsViewController::HUDBuildMapBarsViewController(Model::User::UserData& userData,
                                                             bool isVisitingOtherPlayers)
    : _userData(userData),
      _isVisitingOtherPlayers(isVisitingOtherPlayers),
      _presenter(Engine::Find<HUDBuildMapBarsViewPresenter>()) {
  _presenter->GemsClicked.Add({this, [] { OpenGemsShop(); }});
  _presenter->GoldClicked.Add({this, [] { OpenGoldShop(); }});
  _presenter->TooltipRequested.Add({this, &HUDBuildMapBarsViewController::OnTooltipRequested});
  if (isVisitingOtherPlayers) {
    _presenter->InitAsOtherPlayer(userData);
    return;
  }
  _presenter->InitAsLocalPlayer(userData);
  Raise(Events::LeagueInfoChangedEvent());
  ListenToThePlayer();
}

void HUDBuildMapBarsViewController::Kill() {
  if (_presenter) Engine::Destroy(_presenter->GetObject());
}

void HUDBuildMapBarsViewController::ListenToThePlayer() {
  // The listeners end with the view, which is destroyed before this controller is.
  auto* view = _presenter.Get();
  Listen<Events::ResourceUpdateEvent>({view, [this](const auto& e) { OnResourceUpdate(e); }});
  Listen<Events::XPUpdateEvent>({view, [this](const auto& e) { OnXPUpdate(e); }});
  Listen<Events::LevelUpEvent>({view, [view](const auto& e) { view->GetXPPanelView()->SetLevel(e.Level); }});
  Listen<Events::LeagueInfoChangedEvent>(
      {view, [this, view](const auto&) { view->UpdateLeagueValues(_userData); }});
  Listen<Events::MainTutorialFinishedEvent>(
      {view, [view](const auto&) { view->SetResourcesButtons(true, true); }});
  Listen<Events::ChangeDepthResourceBarEvent>(
      {view, [view](const auto& e) { view->SetResourceBarDepth(e.Depth); }});
  Listen<Events::ChangeLayerResourceBarEvent>(
      {view, [view](const auto& e) { view->SetResourceBarLayer(e.Layer); }});
  Listen<Events::RestoreDepthResourceBarEvent>(
      {view, [view](const auto& e) { view->SetResourceBarDepth(UnlessOriginal(e.Depth)); }});
  Listen<Events::RestoreLayerResourceBarEvent>(
      {view, [view](const auto& e) { view->SetResourceBarLayer(UnlessOriginal(e.Layer)); }});
}

void HUDBuildMapBarsViewController::Show() {
  _presenter->SetIsTrophiesGroupActive(_userData.IsMainTutorialCompleted());
  _presenter->Show();
}

void HUDBuildMapBarsViewController::ShowWithoutTransition() {
  _presenter->SetIsTrophiesGroupActive(_userData.IsMainTutorialCompleted());
  _presenter->ShowWithoutTransition();
}

void HUDBuildMapBarsViewController::OnResourceUpdate(const Events::ResourceUpdateEvent& e) {
  if (e.ResourceType == Type::HAMMER) _presenter->SetHammers(e.Amount);
  if (e.ResourceType == Type::GEMS) _presenter->SetGems(e.Amount);
  if (e.ResourceType == Type::GOLD) {
    _presenter->SetGold(e.Amount, _userData.GetCity().GetMaxCapacityForResource(Type::GOLD),
                        e.Category == Presenters::BarEffects::kCollectCategory, true);
  }
}

void HUDBuildMapBarsViewController::OnXPUpdate(const Events::XPUpdateEvent& e) {
  const auto& levels = _userData.GetGameDataRef().GetXPModel().XPLevels;
  const bool isFull = e.MaxLevel || e.LevelExp <= 0;
  const float share = isFull ? 1 : Presenters::BarEffects::GetShare(e.Exp + e.IncrementExp, e.LevelExp);
  _presenter->GetXPPanelView()->SetXP(share, e.Exp, levels.GetExperienceToNextLevel(_userData.GetLevel()),
                                      e.IncrementExp, !e.MaxLevel);
}

void HUDBuildMapBarsViewController::OnTooltipRequested(Tip tip) {
  if (tip == Tip::Gold)
    return _presenter->ShowTooltip(tip, Localize("HUD_GOLD_SOURCES_TOOLTIP_KEY", GetGoldPerHour()));
  if (tip == Tip::Hammers) return _presenter->ShowTooltip(tip, Localize("HUD_HAMMERS_TOOLTIP_KEY"));
  if (_isVisitingOtherPlayers || ServiceLocator::GetGUIController()->IsAnyViewOpen()) return;
  if (tip == Tip::Trophies) return _presenter->ShowTooltip(tip, Localize("HUD_TROPHIES_TOOLTIP_NAME_KEY"));
  _presenter->ShowTooltip(
      tip, Localize(_userData.IsAtLastLevel() ? "HUD_LAST_LEVEL_KEY" : "HUD_XP_TOOLTIP_NAME_KEY"));
}

int HUDBuildMapBarsViewController::GetGoldPerHour() const {
  int sum = 0;
  for (const auto& building : _userData.GetCity().GetBuildings()) {
    // The others wait for their dragon, and give nothing.
    const auto* dweller = _userData.GetGameDataRef().GetDragons().FindByBuildingId(building.Id);
    if (building.ModelRef->IsHabitat() && dweller && _userData.IsUnitOwned(*dweller))
      sum += building.ModelRef->GoldPerHour;
  }
  return sum;
}

}  // namespace KT::BuildMap::UI::HUD::Controllers
