/*
 * Carries what the card list screens share while they are open: reactions to chests and donated
 * cards, and the way to a card's details. `InitViewData` makes a new guard for the chest listener,
 * and `CleanViewData` drops it before the base class cleans up.
 */
#include "game/cards/CardListScreen.h"

#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

void CardListScreen::InitViewData() {
  _whileOpen = std::make_unique<Watched>();
  const auto onChest = [this](const Events::CollectChestEvent& e) {
    // An open detail keeps the list hidden, even if the event asks for the screen to be shown.
    if (SceneObject* view = GetViewObject()) view->SetIsActive(e.ShowScreen && !HasDetail());
    if (e.DestroyView) OnViewDestroyRequested();
  };
  Listen<Events::CollectChestEvent>({_whileOpen.get(), onChest});
  StartListening();
}

void CardListScreen::CleanViewData() {
  _whileOpen = nullptr;
  DetailOpener::CleanViewData();
}

void CardListScreen::RegisterListeners(Watched& guard) {
  // Mates give cards at any time. Others come with a screen of their own.
  const auto onCards = [this](const Events::CardsUpdateEvent& e) {
    if (e.OperationCategory == "Donation") UpdateCards();
  };
  Listen<Events::CardsUpdateEvent>({&guard, onCards});
}

void CardListScreen::GoToDetail(const UnitCardData& unit) {
  // A second tap does nothing while a detail is already open.
  if (!ServiceLocator::GetUserData()->IsMainTutorialCompleted() || HasDetail()) return;
  Engine::Require(ServiceLocator::GetMapHud()->GetHud())
      ->OpenGenericDetailFromSomePlace(unit.UnitModel, this, _origin);
}

void CardListScreen::Recover(bool updateElements, bool hideAllViews) {
  // Dropped before the base class acts, so that no later close runs it.
  if (hideAllViews) _onCloseCallback = {};
  DetailOpener::Recover(updateElements, hideAllViews);
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
