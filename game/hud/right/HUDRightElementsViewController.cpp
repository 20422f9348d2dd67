#include "game/hud/right/HUDRightElementsViewController.h"

#include "engine/scene/World.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/hud/crosspromotion/CrossPromotionViews.h"
#include "game/hud/right/HUDRightElementsViewPresenter.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/player/progress/MissionsManager.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Common::Controllers {
namespace {

Model::Shop::ShopModel::OfferList FindCalendarOffers() {
  return ServiceLocator::GetUserData()->GetShopDataModel().FindOffersPack(
      Model::Shop::OfferPackModel::TypeOfferEnum::CALENDAR);
}

void OpenOffers() {
  const auto offers = FindCalendarOffers();
  const Service<HUD::IHudShop> shop;
  if (shop && !offers.empty()) shop->ShowOfferPacks(Localize(offers.front()->TitleGroupOffers), offers);
}

}  // namespace

HUDRightElementsViewController::HUDRightElementsViewController(bool isVisitingOtherPlayers)
    : _isVisitingOtherPlayers(isVisitingOtherPlayers),
      _viewPresenter(Engine::Find<Presenters::HUDRightElementsViewPresenter>()) {
  SetIsPersistentInScene(true);
  _viewPresenter->GetDovuzoVABtn().ButtonClicked.Add(
      {this, [] { ServiceLocator::GetMapHud()->GetHud()->OpenDovuzoVA(); }});
  _viewPresenter->GetStarterMissionsBtn().ButtonClicked.Add(
      {this, [] { ServiceLocator::GetMapHud()->GetHud()->OpenStarterMissions(); }});
}

bool HUDRightElementsViewController::IsDovuzoVAEnabled() {
  return ServiceLocator::GetGameData()->GetGlobals().GetBool("EnableDovuzoVA", false);
}

bool HUDRightElementsViewController::HasStarterMissions() {
  return ServiceLocator::GetGameData()->GetTutorialGlobals().GetBool("ShowBeginnerCard", false) &&
         !ServiceLocator::GetUserData()->Missions.FinishedStarterMissions;
}

void HUDRightElementsViewController::InitViewData() {
  if (_isVisitingOtherPlayers || _listening) return;
  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  const Ref<MissionButtonViewPresenter> missions = &_viewPresenter->GetStarterMissionsBtn();
  Listen<Events::RefreshOfferPackEvent>({guard, [this](const auto&) { InitOfferPackHUD(); }});
  Listen<Events::StarterMissionsCompletedEvent>(
      {guard, [missions](const auto&) { missions->ShowMissionsCompleted(true); }});
  Listen<Events::ShowInactivityStarterMissionEvent>(
      {guard, [missions](const auto&) { missions->ShowInactivityPromptAniamtion(); }});
  Listen<Events::HideInactivityStarterMissionEvent>(
      {guard, [missions](const auto&) { missions->HideInactivityPromptAniamtion(); }});
}

void HUDRightElementsViewController::ShowView() {
  BaseViewController::ShowView();
  if (_isVisitingOtherPlayers) return;
  _viewPresenter->Show();
  ShowButtons();
}

void HUDRightElementsViewController::ShowViewWithoutTransition() {
  BaseViewController::ShowView();
  if (_isVisitingOtherPlayers) return;
  _viewPresenter->ShowWithoutTransition();
  InitOfferPackHUD();
  ShowButtons();
}

void HUDRightElementsViewController::ShowButtons() {
  auto& view = *_viewPresenter;
  view.SetIsThere(view.GetCrossPromoBtn(), false);
  if (const auto promotion = ServiceLocator::GetCrossPromotionManager()) promotion->ShowButtonCrossPromo();

  view.SetIsThere(view.GetDovuzoVABtn(),
                  IsDovuzoVAEnabled() && ServiceLocator::GetUserData()->IsMainTutorialCompleted());
  view.GetDovuzoVABtn().SetNumber(1);

  view.SetIsThere(view.GetStarterMissionsBtn(), HasStarterMissions());
  if (!HasStarterMissions()) return;
  view.GetStarterMissionsBtn().ShowMissionsCompleted(
      ServiceLocator::GetMissionsManager()->HasCompletedAllStarterMissions());
  Raise(Events::ShowMissionHUDButtonEvent());
}

void HUDRightElementsViewController::ShowButtonCrossPromo(
    Quarrow::CrossPromotion::CrossPromotionManager& manager) {
  // A column that is hidden asks again at its next show.
  if (_isVisitingOtherPlayers || !IsShown() || !_viewPresenter) return;
  ButtonViewPresenter& button = _viewPresenter->GetCrossPromoBtn();
  _viewPresenter->SetIsThere(button, true);
  Engine::Require(button.Get<RetainedCrossPromoButtonController>())->Init(manager, false);
}

void HUDRightElementsViewController::InitOfferPackHUD() {
  auto offers = FindCalendarOffers();
  if (offers.empty() || !ServiceLocator::GetUserData()->IsMainTutorialCompleted())
    return _viewPresenter->HideOfferPackHUD();
  _viewPresenter->ShopOfferPackHUD(std::move(offers), {this, [] { OpenOffers(); }});
}

void HUDRightElementsViewController::HideView() {
  BaseViewController::HideView();
  _viewPresenter->Hide();
  _viewPresenter->HideButtons();
  _viewPresenter->HideOfferPackHUD();
}

void HUDRightElementsViewController::HideWithoutTransition() {
  BaseViewController::HideView();
  _viewPresenter->HideWithoutTransition();
  _viewPresenter->HideButtons();
  _viewPresenter->HideOfferEffect();
}

SceneObject* HUDRightElementsViewController::GetViewElement(UIElementType type,
                                                            const Quarrow::Attributes::AttrDic*) {
  return type == UIElementType::HookButton ? _viewPresenter->GetStarterMissionsBtn().GetObject() : nullptr;
}

}  // namespace KT::BuildMap::UI::Common::Controllers
