#pragma once

#include "game/player/Forward.h"
#include "game/social/screen/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// The name of the chest that a gift brings; empty for one that brings none.
std::string GetChestName(const AllianceMessage& gift);

/// Opens that chest in the place of the alliances' screen, which comes back afterwards, or on the map as soon
/// as nothing lies over that. `finished` runs unless a new card is shown on the map then.
void OpenGiftChest(Model::User::UserData& player, const Ref<AllianceViewController>& screen,
                   const GiftPtr& gift, Callback<void()> finished);

}  // namespace KT
