#pragma once

namespace Game::DeterministicBattle::View {

class IDeterministicBattleViewCreator;

/// The maker of all views, and its two switches. They belong to the process and outlast a battle.
namespace DeterministicBattleViewsManager {

/// For `BattleContext::ViewCreator`.
IDeterministicBattleViewCreator& GetDeterministicBattleViewCreator();

/// Set while a battle is fast-forwarded. No view is made then; those that exist follow the battle, but start
/// no sounds and no timed effects. `BattleViewsHelper::CreateNotSpawnedViews` catches up afterwards.
bool IsViewCreationDisabled();
void SetDisableViewCreation(bool value);

/// Set for a moment after a reconnection, so that the HUD doesn't announce what the player has missed.
bool HasReconnectionHappened();
void SetReconnectionHasHappened(bool value);

}  // namespace DeterministicBattleViewsManager
}  // namespace Game::DeterministicBattle::View
