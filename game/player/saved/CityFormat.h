#pragma once

#include "game/player/Forward.h"
#include "game/player/saved/SavedRecord.h"

/// The city in the saved player: the purse, the workers, the statistics, the buildings and the inbox.
namespace KT::Model::Persistence {

/// A currency that the record lacks becomes 0; the other parts stay as they are without their keys.
void ReadCity(User::City& city, const Parsers::UserDataParsers::SavedRecord& saved);
std::shared_ptr<Quarrow::Attributes::AttrDic> WriteCity(const User::City& city);

}  // namespace KT::Model::Persistence
