#pragma once

namespace Game::DeterministicBattle::View {

/// Two switches for all views. They outlast a battle, and belong to whoever provides this.
struct ViewSwitches {
  bool IsViewCreationDisabled = false;
  bool HasReconnectionHappened = false;
};

}  // namespace Game::DeterministicBattle::View

/// Without anybody who provides the switches, both are off.
namespace Game::DeterministicBattle::View::DeterministicBattleViewsManager {

/// Set while a battle is fast-forwarded. No view is made then; those that exist follow the battle, but start
/// no sounds and no timed effects. `BattleViewsHelper::CreateNotSpawnedViews` catches up afterwards.
bool IsViewCreationDisabled();
void SetDisableViewCreation(bool value);
/// Of something that has just happened. Nothing while the battle is fast-forwarded: minutes would sound at
/// once.
void RaiseNewsSound(const char* name);

/// Set for a moment after a reconnection, so that the HUD doesn't announce what the player has missed.
bool HasReconnectionHappened();
void SetReconnectionHasHappened(bool value);

}  // namespace Game::DeterministicBattle::View::DeterministicBattleViewsManager
