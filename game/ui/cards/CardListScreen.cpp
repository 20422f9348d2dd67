/*
 * Holds a screen of cards in one of two states, in front or behind the details of a card, by means
 * of two guards of listeners. InitViewData starts both sets; GiveWayTo drops the second and hides
 * the view, Recover shows the view and starts that set again, and CleanViewData drops both. The
 * stored detail controller marks that details are open: meanwhile GoToDetail does nothing and a
 * chest event can't show the view.
 */
#include "game/ui/cards/CardListScreen.h"

#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/model/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/hud/HUDBuildMapController.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

void CardListScreen::InitViewData() {
  _whileOpen = std::make_unique<Watched>();
  const auto onChest = [this](const Events::CollectChestEvent& e) {
    if (SceneObject* view = GetViewObject()) view->SetIsActive(e.ShowScreen && !_detailController);
    if (e.DestroyView) OnViewDestroyRequested();
  };
  Listen<Events::CollectChestEvent>({_whileOpen.get(), onChest});
  StartListening();
}

void CardListScreen::CleanViewData() {
  _whileOpen = nullptr;
  _whileInFront = nullptr;
}

void CardListScreen::StartListening() {
  // A new guard replaces the earlier one, so a repeated call renews the listeners instead of
  // doubling them.
  _whileInFront = std::make_unique<Watched>();
  RegisterListeners(*_whileInFront);
  // Mates give cards at any time. Others come with a screen of their own.
  const auto onCards = [this](const Events::CardsUpdateEvent& e) {
    if (e.OperationCategory == "Donation") UpdateCards();
  };
  Listen<Events::CardsUpdateEvent>({_whileInFront.get(), onCards});
}

void CardListScreen::GoToDetail(const UnitCardData& unit) {
  if (!ServiceLocator::GetUserData()->IsMainTutorialCompleted() || _detailController) return;
  Engine::Require(_guiController->GetHud())->OpenGenericDetailFromSomePlace(unit.UnitModel, this, _origin);
}

void CardListScreen::GiveWayTo(std::shared_ptr<BaseViewController> detail) {
  _detailController = std::move(detail);
  _whileInFront = nullptr;
  // The card's stage is drawn behind the screens.
  if (SceneObject* view = GetViewObject()) view->SetIsActive(false);
  _guiController->ShowXP(TypeTransition::ANIMATION_MOVE);
}

void CardListScreen::Recover(bool updateElements, bool hideAllViews) {
  if (!IsShown() || !GetViewObject()) return;
  GetViewObject()->SetIsActive(true);
  if (updateElements) UpdateCards();
  if (hideAllViews) _onCloseCallback = {};
  _detailController = nullptr;
  _guiController->HideXP(TypeTransition::ANIMATION_MOVE);
  StartListening();
}

void CardListScreen::CloseDetail() {
  // The field is emptied before HideView runs, so whatever that calls back finds no open details,
  // while the local pointer keeps the controller alive.
  if (const auto detail = std::exchange(_detailController, nullptr)) detail->HideView();
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
