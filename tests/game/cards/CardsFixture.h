#pragma once

#include "game/events/Dispatch.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/ui/cards/CardNames.h"
#include "game/ui/root/GUIController.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {

/// A new player with the interface root, and a way to the cards of the practice configuration.
class CardsFixture : public WidgetFixture {
 protected:
  SharedCards GetCards(Model::User::UserData::CardFilter filter = {}) const {
    SharedCards cards;
    Player->GetUnitsCardData(cards, filter);
    return cards;
  }

  SharedCard FindCard(TypeCard type) const {
    const SharedCards cards = GetCards();
    return *std::ranges::find(cards, type, &UnitCardData::TypeCard);
  }

 private:
  Provided<GUIController> _gui{Engine::Create("services")->Add<GUIController>()};
};

}  // namespace KT
