#pragma once

#include "game/model/cards/UnitBaseModel.h"
#include "game/player/cards/UnitCardData.h"
#include "game/utils/EngineNames.h"

/// What every screen that shows cards speaks of.
namespace KT {

using BuildMap::UI::Vuzazozuzar::Controllers::DeckSlotType;
using BuildMap::UI::Vuzazozuzar::Controllers::ElementState;
using BuildMap::UI::Vuzazozuzar::Controllers::ExtraCardData;
using BuildMap::UI::Vuzazozuzar::Controllers::ShowType;
using BuildMap::UI::Vuzazozuzar::Controllers::TypeCard;
using BuildMap::UI::Vuzazozuzar::Controllers::UnitCardData;
namespace UnitCardUtils = BuildMap::UI::Vuzazozuzar::Controllers::UnitCardUtils;

/// Lists, widgets and events share one, and change it in place.
using SharedCard = std::shared_ptr<UnitCardData>;
using SharedCards = std::vector<SharedCard>;

}  // namespace KT
