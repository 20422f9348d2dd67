#pragma once

namespace KT::Model::Game {

namespace Leagues {
struct LeagueModel;
struct LeagueRankingModel;
}  // namespace Leagues

/// What the configuration asks about the player whose screens are shown.
struct ICurrentPlayer {
  virtual ~ICurrentPlayer() = default;

  virtual int GetLevel() const = 0;
  virtual const Leagues::LeagueModel* GetCurrentLeague() const = 0;
  virtual const Leagues::LeagueModel* GetLastLeagueSeen() const = 0;
  virtual const Leagues::LeagueRankingModel* GetCurrentLeagueRanking() const = 0;
  /// The level of the player's alliance, or the last one known while none is loaded.
  virtual int GetAllianceTier() const = 0;
};

/// Only the game's main thread may ask: battles and the backend have no current player.
namespace CurrentPlayer {

/// Set by programs that have players at all.
inline const ICurrentPlayer* (*Source)() = nullptr;

/// Null where there is none.
inline const ICurrentPlayer* Find() {
  return Source ? Source() : nullptr;
}

}  // namespace CurrentPlayer

}  // namespace KT::Model::Game
