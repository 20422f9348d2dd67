#pragma once

#include <boost/describe.hpp>

namespace KT::Model::Game::Buildings {

enum class BuildingType : int {
  Unknown,
  HeadQuarter,
  Breeding,
  Habitat,
  Inventory,
  Defense,
  Spell,
  Alliance,
  Altar
};
BOOST_DESCRIBE_ENUM(BuildingType, Unknown, HeadQuarter, Breeding, Habitat, Inventory, Defense, Spell,
                    Alliance, Altar)

}  // namespace KT::Model::Game::Buildings
