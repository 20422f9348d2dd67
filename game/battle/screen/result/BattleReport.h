#pragma once

#include "game/battle/driver/IBattleHUD.h"

namespace KT::BuildMap::UI::ZIZ {

struct BattleOutcome {
  FinishState State = FinishState::DRAW;
  // The banners that each side took.
  int PlayerDragonPoints = 0;
  int EnemyDragonPoints = 0;
  int Duration = 0;

  bool IsWon() const { return State == FinishState::VICTORY; }
  bool IsLost() const { return State == FinishState::DEFEAT; }
};

/// How the outcome of a battle gets into the player's state and to the backend. None of this needs a screen,
/// and all of it goes on when the player has left.
namespace BattleReport {

using ChestModel = Model::Chests::ChestModel;

/// Empties the alliance's bonus mana if it went into the battle, and returns whether it did.
bool ConsumeExtraMana();

/// Banners, trophies and the place on the ladder, for a league battle against anybody.
void Book(const BattleOutcome& outcome);

enum class Hammers : int { None, Paid, DailyLimitReached };
/// Pays those that a victory earns in the player's league.
Hammers PayHammers(const std::string& battleUID, const BattleOutcome& outcome);

/// The player sees how a duel has ended, and the backend needn't tell of it again. The same for one that was
/// broken off, which is a draw. A victory's hammers are saved together with that, so they are paid once.
Hammers CloseDuel(const std::string& matchId, const BattleOutcome& outcome);

/// For a league battle against the computer. The reply brings the chest, which is put into its slot; after a
/// victory the callback hears of it, or of null. An error restarts the game, and so does a reply that is
/// awaited and takes ten seconds.
void ReportOffline(const std::string& battleUID, const BattleOutcome& outcome, bool extraManaConsumed,
                   Engine::Callback<void(const ChestModel*)> onChest);

/// Gives the battle's chest, won or lost, and returns it. A lost battle is fought again.
const ChestModel* ReportTraining(const BattleOutcome& outcome);

/// Leaves with the next regular packet.
void ReportTrainingCamp(const std::string& battleUID, const BattleOutcome& outcome, bool surrender);

}  // namespace BattleReport
}  // namespace KT::BuildMap::UI::ZIZ
