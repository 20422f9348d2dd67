#pragma once

#include "game/player/Forward.h"

namespace KT::Model::Chests {
class ChestModelList;
}

/// Reads a player's chests and appends them. A chest that the configuration lacks is left out; an element of
/// a list that is no dictionary throws.
namespace KT::Model::Persistence::Parsers::UserDataParsers::ChestInstanceParser {

using Chests::ChestModelList;
using User::Chests::ChestInstances;

/// The backend's id of the chest that the third training battle gives.
inline constexpr int k3ChestTutorialId = 3;

// As the backend sends them at login.
void Parse(ChestInstances& chestsInstances, const ChestModelList& chests,
           const Quarrow::Attributes::AttrDic& dic);
void ParseList(ChestInstances& chestsInstances, const ChestModelList& chests,
               const Quarrow::Attributes::AttrList& list);

/// Bought chests, as they are saved with the player.
void ParsePendingShopList(ChestInstances& chestsInstances, const ChestModelList& chests,
                          const Quarrow::Attributes::AttrList& list);

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers::ChestInstanceParser
