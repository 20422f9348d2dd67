#pragma once

#include <cstdint>

#include "framework/map/LegacyStateMachine.h"
#include "game/hud/bottom/ButtonData.h"
#include "game/map/Forward.h"

namespace KT::BuildMap::TileMap {

/// What a building is doing. Its controller owns it.
class BuildingState : public KT::Utils::ILegacyState {
 public:
  /// What it adds to the building's buttons.
  virtual ButtonDataList GetStateButtons() { return {}; }
};

/// Its ids are plain numbers, since kinds of buildings add their own.
using BuildingControllerStateMachine =
    KT::Utils::LegacyStateMachine<std::int16_t, std::int16_t, BuildingState>;

}  // namespace KT::BuildMap::TileMap
