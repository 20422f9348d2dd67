#pragma once

#include "game/model/resources/ResourceList.h"

/// What the player gets for the first link with Facebook.
namespace KT::FacebookIncentive {

Model::Game::ResourceList GetRewards();
/// Nothing happens after the first time.
void Claim();

}  // namespace KT::FacebookIncentive
