#pragma once

#include "game/services/preload/CardBundles.h"

/// A battle's preload leaves out the dragons that are only ever summoned, and some effects that the views
/// name themselves. A unit's view asks for all that the unit may bring, so that it is there in time.
namespace Game::DeterministicBattle::View {

void FetchBundlesOf(const KT::Model::User::GameData& gameData, const KT::Model::User::DragonModel& dragon);
void FetchBundlesOf(const KT::Model::User::GameData& gameData, const KT::Model::User::SpellModel& spell);
void FetchBundlesOf(const KT::Model::User::GameData& gameData,
                    const KT::Model::User::BattleTowerModel& tower);

}  // namespace Game::DeterministicBattle::View
