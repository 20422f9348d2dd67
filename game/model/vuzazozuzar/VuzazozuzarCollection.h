#pragma once

#include <string>
#include <vector>

#include "game/model/base/BaseModel.h"

namespace KT::Model::Game::Dragons {
struct DragonModel;
}

namespace KT::Model::Game::Vuzazozuzar {

enum class VuzazozuzarCollectionState : int { Unknown, InProgress, NotStarted, Completed };

/// Dragons that belong together, with gems for whoever has them all.
struct VuzazozuzarCollection : Base::BaseModel {
  /// In the player's language.
  std::string GetDescription() const;

  std::string Name;
  std::string DescriptionKey;
  /// The dragons' names. `GameData::Init` finds the dragons.
  std::vector<std::string> DragonIds;
  std::vector<const Dragons::DragonModel*> Dragons;
  int RewardGems = 0;
};

}  // namespace KT::Model::Game::Vuzazozuzar
