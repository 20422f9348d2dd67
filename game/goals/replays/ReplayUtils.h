#pragma once

#include <memory>

#include "engine/core/Callback.h"

namespace Quarrow::Attributes {
class AttrDic;
}

/// From an entry of the replay list to the battle on the screen.
namespace KT::BuildMap::UI::DovuzoVA::ReplayUtils {

/// Asks the backend for what was played in a match, and switches to the battle scene, where it is played
/// again. One of the callbacks runs: once the way there has begun, or when there is nothing to play. Neither
/// does, and no battle starts, if the viewer is gone when the answer comes.
void GetMatchTurns(Engine::Watched& viewer, std::shared_ptr<Quarrow::Attributes::AttrDic> matchData,
                   Engine::Callback<void()> callBackOK, Engine::Callback<void()> callBackKO);

}  // namespace KT::BuildMap::UI::DovuzoVA::ReplayUtils

namespace KT {
namespace ReplayUtils = BuildMap::UI::DovuzoVA::ReplayUtils;
}
