#include "game/hud/MapHud.h"

#include "engine/scene/Park.h"
#include "engine/scene/World.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HUDBuildMapViewPresenter.h"
#include "game/hud/bars/HUDBuildMapBarsViewPresenter.h"
#include "game/hud/bars/HUDPanelXPViewPresenter.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/hud/particles/CollectParticle.h"
#include "game/hud/right/HUDRightElementsViewController.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/transitions/Fades.h"

namespace KT::BuildMap::Services {
namespace {

bool IsHudEnabled() {
  return ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(
      GameFunctionalityType::HUD);
}

/// A scene may be left from inside a part's own click.
template <class Part>
void Release(std::shared_ptr<Part>& part) {
  if (!part) return;
  part->Uninitialize();
  Engine::Park(std::exchange(part, nullptr));
}

}  // namespace

MapHud::MapHud() {
  CollectParticle::SetCount(0);
}

void MapHud::CreateBuildmapPanels() {
  ClearBuildmapPanels();
  if (!_hud) return;
  const bool isVisiting = IsVisitingOtherPlayers();
  _bottomPanel = Make<BottomPanelViewController>(*ServiceLocator::GetUserData(), isVisiting);
  _rightElements = Make<HUDRightElementsViewController>(isVisiting);
  if (!isVisiting)
    _shop = &Service<UI::HUD::IHudScreenMaker>()->AddShop(*ServiceLocator::GetGUIController()->GetObject());
}

void MapHud::ClearBuildmapPanels() {
  Release(_bottomPanel);
  Release(_rightElements);
  Engine::Destroy(_shop);
}

void MapHud::UninitializeMapHud() {
  Release(_hud);
  HideBottomPanel();
  HideRightElements();
  ClearBuildmapPanels();
}

void MapHud::ApplyGameFunctionalityConfiguration() {
  const bool isDisabled = !IsHudEnabled();
  if (std::exchange(_isHUDDisabled, isDisabled) == isDisabled) return;
  if (isDisabled) {
    HideHUD(true);
  } else {
    ShowHUD(true);
  }
}

// ---- the three parts ----

void MapHud::ShowHUD(bool showXP) {
  if (!IsHudEnabled()) return;
  if (_hud) _hud->ShowWithoutTransition();
  if (_bottomPanel && _bottomPanel->GetViewPresenter()) _bottomPanel->ShowViewWithoutTransition();
  if (_rightElements && _rightElements->GetViewPresenter() && CanShowTutorials())
    _rightElements->ShowViewWithoutTransition();
  if (showXP && !ServiceLocator::GetGUIController()->IsAnyViewOpen()) ShowXP(TypeTransition::DIRECT_MOVE);
}

void MapHud::HideHUD(bool showXP) {
  if (_hud && _hud->GetHudView()) _hud->HideWithoutTransition();
  if (_rightElements && _rightElements->GetViewPresenter()) _rightElements->HideWithoutTransition();
  if (showXP) HideXP(TypeTransition::DIRECT_MOVE);
}

void MapHud::ShowBottomHUD() {
  if (_hud && _hud->GetHudView()) _hud->GetHudView()->Show();
  ShowRightElements();
}

void MapHud::HideBottomHUD() {
  if (_hud && _hud->GetHudView()) _hud->GetHudView()->Hide();
  HideBottomPanel();
  HideRightElements();
}

void MapHud::ShowRightElements() {
  if (_rightElements && _rightElements->GetViewPresenter()) _rightElements->ShowView();
}

void MapHud::HideRightElements() {
  if (_rightElements && _rightElements->GetViewPresenter()) _rightElements->HideView();
}

void MapHud::HideBottomPanel() {
  if (_bottomPanel) _bottomPanel->HideView();
}

bool MapHud::CanShowTutorials() const {
  return _bottomPanel && _bottomPanel->CanShowTutorials();
}

// ---- the bars ----

HUDBuildMapBarsViewPresenter* MapHud::GetHudBarsPresenter() {
  if (!_hudBarsPresenter) _hudBarsPresenter = Engine::Find<HUDBuildMapBarsViewPresenter>();
  return _hudBarsPresenter.Get();
}

HUDPanelXPViewPresenter* MapHud::FindXPPanel() {
  return GetHudBarsPresenter() ? _hudBarsPresenter->GetXPPanelView() : nullptr;
}

void MapHud::ShowXP(TypeTransition typeTransition) {
  if (auto* panel = FindXPPanel()) panel->ShowXP(typeTransition);
}

void MapHud::HideXP(TypeTransition typeTransition) {
  if (auto* panel = FindXPPanel()) panel->HideXP(typeTransition);
}

void MapHud::CancelAnimationXP() {
  if (auto* panel = FindXPPanel()) panel->CancelAnimation();
}

void MapHud::ShowXPBackPanel() {
  if (auto* panel = FindXPPanel()) panel->ShowXPBackPanel();
}

void MapHud::UpdateXP() {
  if (auto* panel = FindXPPanel()) panel->UpdateXP();
}

void MapHud::StopXPAnimation() {
  if (auto* panel = FindXPPanel()) panel->StopAnimation();
}

void MapHud::DoFadeEffect(Callback<void()> callback, float fadeTime) {
  FadeScreen* fade = _hudBarsPresenter ? _hudBarsPresenter->GetFadeScreenEffect() : nullptr;
  if (!fade) return;
  fade->GetObject()->SetIsActive(true);
  fade->StartFade(std::move(callback), fadeTime);
}

}  // namespace KT::BuildMap::Services
