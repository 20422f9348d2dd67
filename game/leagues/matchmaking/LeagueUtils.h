#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "game/model/battle/PlayerInfo.h"

namespace Quarrow::Attributes {
class AttrDic;
class AttrList;
}  // namespace Quarrow::Attributes

/// Starts the battles against the computer: each writes its opponent and its settings into the player's state
/// and switches to the arena. A request that fails shows an error popup and changes nothing.
namespace KT::Model::Game::Leagues::LeagueUtils {

using Action = Engine::Callback<void()>;

// For both, `asker` is the screen that waits: if it has gone when the opponent comes, no battle begins.

/// The next training battle, or after the training a league battle against a stored opponent.
void OfflineMatchMaking(Action callbackOK = {}, Action callbackKO = {}, Engine::Watched* asker = nullptr);
/// A battle for which nothing is won or lost.
void TrainingCampMatchmaking(Action callbackOK = {}, Action callbackKO = {},
                             Engine::Watched* asker = nullptr);

struct OfflineMatch {
  /// An empty one is made up.
  std::string BattleId;
  int WinTrophies = 0;
  int LoseTrophies = 0;
  // Where the battle leads: the indexes of two leagues, and a step of the ladder.
  int ExpectedLeagueWin = 0;
  int ExpectedLeagueLose = 0;
  int ExpectedLeagueRankWin = 0;
  // How fast mana fills, in per cent.
  int AIMultiplier = 100;
  int PlayerMultiplier = 100;
  int StartManaAI = 0;
  int StartManaPlayer = 0;
  /// The computer's; the player's comes from the alliance.
  int ExtraMana = 0;
};
/// A match that is resumed switches no scene.
void StartOfflineMatch(const OfflineMatch& match, bool resumingMatch, const Action& callbackOK);

/// From ids and levels. Each id that is no number leaves an empty card at the end.
std::vector<::Game::DeterministicBattle::Info::Card> GetCards(const Quarrow::Attributes::AttrDic& dragons);
std::vector<::Game::DeterministicBattle::Info::Defense> GetDefenses(
    const Quarrow::Attributes::AttrList& towers);

/// Chooses the arena of the player's league, or that of the opponent's where it is higher.
void ChooseArena();

void ShowErrorPopup();
/// Shows the error popup in five seconds, unless it is cancelled. Meanwhile no opponent is asked for.
void ArmTimeout();
void CancelTimeout();

}  // namespace KT::Model::Game::Leagues::LeagueUtils

namespace KT {
namespace LeagueUtils = Model::Game::Leagues::LeagueUtils;
}
