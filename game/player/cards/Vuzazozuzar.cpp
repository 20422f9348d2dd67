/*
 * Keeps one list of configuration ids for each kind of card and answers ownership questions from
 * them. Additions go through one helper that skips an id already listed, so the summed sizes count
 * different cards. The lists are public, so code that fills them directly must keep the ids unique
 * itself. The last two queries bypass the lists and ask the player's dragon dictionary, which
 * holds card instances.
 */
#include "game/player/cards/Vuzazozuzar.h"

#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"

namespace KT::Model::User {
namespace {

bool Lists(const std::vector<int>& ids, const UnitBaseModel& unit) {
  return std::ranges::find(ids, unit.Id) != ids.end();
}

void AddOnce(std::vector<int>& ids, const UnitBaseModel& unit) {
  if (!Lists(ids, unit)) ids.push_back(unit.Id);
}

}  // namespace

void Vuzazozuzar::AddDragonsToOwned(const DragonModel& dragon) {
  AddOnce(OwnedDragons, dragon);
}

void Vuzazozuzar::AddSpellsToOwned(const SpellModel& spell) {
  AddOnce(OwnedSpells, spell);
}

void Vuzazozuzar::AddTowersToOwned(const BattleTowerModel& tower) {
  AddOnce(OwnedTowers, tower);
}

bool Vuzazozuzar::IsDragonOwned(const DragonModel& dragon) const {
  return Lists(OwnedDragons, dragon);
}

bool Vuzazozuzar::IsSpellOwned(const SpellModel& spell) const {
  return Lists(OwnedSpells, spell);
}

bool Vuzazozuzar::IsTowerOwned(const BattleTowerModel& tower) const {
  return Lists(OwnedTowers, tower);
}

bool Vuzazozuzar::IsUnitOwned(const UnitBaseModel& unit) const {
  return Lists(OwnedDragons, unit) || Lists(OwnedTowers, unit) || Lists(OwnedSpells, unit);
}

void Vuzazozuzar::CleanOwnedUnits() {
  CleanOwnedDragons();
  CleanOwnedSpells();
  CleanOwnedTowers();
}

int Vuzazozuzar::GetNumCardsOwned() const {
  return static_cast<int>(OwnedDragons.size() + OwnedSpells.size() + OwnedTowers.size());
}

// Counts the dragons held as instances, so it can differ from the size of OwnedDragons, which
// follows only what was added to the album.
int Vuzazozuzar::GetNumOwnedDragonsWoutEvolutions() const {
  return _userData.GetDragonDictionary().GetCount();
}

bool Vuzazozuzar::IsFamilyUnlocked(std::string_view leagueId) const {
  return _userData.GetDragonDictionary().FindByLeagueId(leagueId) != nullptr;
}

}  // namespace KT::Model::User
