#pragma once

#include <memory>

#include "game/player/Forward.h"

namespace KT::Model::Persistence::AttrConverters::UserDataAttrConverter {

/// The dictionary in which the backend keeps a player. It shares nothing with the state, and so may wait in
/// the command queue. The same state gives the same tree, with its keys in the same order: the automatic sync
/// tells by the tree's hash whether there is anything to send.
///
/// Notes the last card id in the state as it goes. A state whose load has failed throws.
std::shared_ptr<Quarrow::Attributes::AttrDic> ToAttr(User::UserData& userData);

}  // namespace KT::Model::Persistence::AttrConverters::UserDataAttrConverter
