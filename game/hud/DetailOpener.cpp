#include "game/hud/DetailOpener.h"

#include "game/hud/MapHud.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

void DetailOpener::StartListening() {
  _detailController = nullptr;
  _whileInFront = std::make_unique<Watched>();
  RegisterListeners(*_whileInFront);
}

void DetailOpener::GiveWayTo(std::shared_ptr<BaseViewController> detail) {
  _detailController = std::move(detail);
  _whileInFront = nullptr;
  // The card's stage is drawn behind the screens.
  if (GetViewObject()) SetIsInSight(false);
  ServiceLocator::GetMapHud()->ShowXP(TypeTransition::ANIMATION_MOVE);
}

void DetailOpener::Recover(bool updateElements, bool) {
  if (!IsShown() || !GetViewObject()) return;
  SetIsInSight(true);
  if (updateElements) UpdateCards();
  ServiceLocator::GetMapHud()->HideXP(TypeTransition::ANIMATION_MOVE);
  StartListening();
}

void DetailOpener::CloseDetail() {
  if (const auto detail = std::exchange(_detailController, nullptr)) detail->HideView();
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
