#pragma once

#include <memory>

#include "game/player/Forward.h"

namespace Quarrow::Attributes {
class IStreamReader;
}

namespace KT::Model::Persistence::Parsers::UserDataParsers::UserDataParser {

/// The player's dictionary that begins at the reader's token. A text that is cut off throws: any key may be
/// missing from a dictionary, so what there is of it would load, and then be saved over the whole.
std::shared_ptr<Quarrow::Attributes::AttrDic> ReadDictionary(Quarrow::Attributes::IStreamReader& reader);

/// Fills a new state from the dictionary that `UserDataAttrConverter` writes; `UserData::Load` is the way to
/// call it. The order of the keys doesn't count, and unknown ones are ignored. A record that names something
/// the configuration lacks is left out: see `UnknownParts`.
///
/// Throws for an empty dictionary, a first version that is none, two cards of a kind with one id, a key of
/// "CardsDeployed" that is no number, a pending chest that is no dictionary, and a player with neither level
/// nor experience.
void Parse(User::UserData& userData, const Quarrow::Attributes::Attr& dic);

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers::UserDataParser
