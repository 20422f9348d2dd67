#pragma once

#include <string>

#include "game/model/resources/Resource.h"

namespace KT::Common::UI::Popups::Presenters {

/// Something that the player owns, as a row of a list would show it.
struct InventoryItem {
  std::string Name;
  int Quantity = 0;
  Model::Game::Resource::Type IType{};
  bool Locked = false;
};

}  // namespace KT::Common::UI::Popups::Presenters
