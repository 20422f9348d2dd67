#pragma once

namespace KT::Model::Game::Missions {

/// How far a player is with the starter missions.
struct Missions {
  /// The final chest was collected. Players from before the missions never get them.
  bool FinishedStarterMissions = true;
  int NumPlayedBattles = 0;
  int NumChestsOpened = 0;
  int NumCardsUpgraded = 0;
  int NumHabitatUpgraded = 0;
};

}  // namespace KT::Model::Game::Missions
