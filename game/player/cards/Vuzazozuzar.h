#pragma once

#include <string_view>
#include <vector>

#include "game/player/Forward.h"

namespace KT::Model::User {

/// The player's album: the ids that the owned cards have in the configuration, each once.
class Vuzazozuzar {
 public:
  explicit Vuzazozuzar(const UserData& userData) : _userData(userData) {}

  std::vector<int> OwnedDragons;
  std::vector<int> OwnedSpells;
  std::vector<int> OwnedTowers;

  void AddDragonsToOwned(const DragonModel& dragon);
  void AddSpellsToOwned(const SpellModel& spell);
  void AddTowersToOwned(const BattleTowerModel& tower);

  bool IsDragonOwned(const DragonModel& dragon) const;
  bool IsSpellOwned(const SpellModel& spell) const;
  bool IsTowerOwned(const BattleTowerModel& tower) const;
  bool IsUnitOwned(const UnitBaseModel& unit) const;

  void CleanOwnedUnits();
  void CleanOwnedDragons() { OwnedDragons.clear(); }
  void CleanOwnedSpells() { OwnedSpells.clear(); }
  void CleanOwnedTowers() { OwnedTowers.clear(); }

  int GetNumCardsOwned() const;
  int GetNumOwnedDragonsWoutEvolutions() const;
  /// Whether the player has a dragon of that league.
  bool IsFamilyUnlocked(std::string_view leagueId) const;

 private:
  const UserData& _userData;
};

}  // namespace KT::Model::User
