#include "tests/months/ComputerWatcher.h"

#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "game/battle/units/spells/SpellLanes.h"
#include "game/model/ZIZCombatConsts.h"

namespace Months {
namespace {

using namespace KT;
using namespace ::Game::DeterministicBattle::Controller;

/// Five seconds.
constexpr int kIdleSteps = 152;
/// Whoever aims needs a moment until the throw. A spell where somebody was within so many steps is a near
/// miss.
constexpr int kMomentSteps = 60;
constexpr int kTile = BattleLaneController::kTileSize;

const SpellModel& GetCard(const BattleSpellController& spell) {
  return *Engine::Require(BattleCards::AsSpell(BattleCards::FindModel(spell.GetModel()->GetUnitCardID())));
}

/// An egg and a rock do.
bool DoesWithoutDragons(const SpellModel& card) {
  return card.GetBehaviorSetModel().IsObstacle || !card.GetBehaviorSetModel().DragonSpawned.empty();
}

/// Wherever it stands.
bool ActsOn(const BattleSpellController& spell, const BattleDragonController& dragon) {
  const std::string& behavior = GetCard(spell).BehaviorSet;
  const bool isHelp =
      behavior == ZIZCombatConsts::SpellRage || behavior == ZIZCombatConsts::SpellRejuvenation;
  return spell.IsSameTeam(dragon) == isHelp && spell.GetModel()->CanTarget(*dragon.GetModel());
}

/// Null for a dragon.
const SpellModel* FindSpell(const BattleCards::Card& card) {
  return BattleCards::AsSpell(BattleCards::FindModel(card.ID));
}

/// A full bar pays for each card, but nobody would throw a spell at an empty board.
bool CanPlay(const TeamController& team) {
  const bool isBoardEmpty = std::ranges::all_of(
      team.GetMap().GetLanes(), [](BattleLaneController* lane) { return lane->GetDragons().empty(); });
  return !isBoardEmpty || std::ranges::any_of(team.GetHand(), [](const BattleCards::Card& card) {
    const SpellModel* spell = FindSpell(card);
    return !spell || DoesWithoutDragons(*spell);
  });
}

}  // namespace

void ComputerWatcher::Look() {
  ++_step;
  LookAtDragons();
  LookAtSpells();
  const AIBattleTeamController& computer = _battle.GetAITeam();
  const bool isFull = computer.GetEnergy() >= computer.GetMaxEnergy();
  const TeamController& team = computer.GetTeamController();
  if (isFull && std::ranges::all_of(team.GetHand(), &FindSpell)) _lastStuck = _step;
  _full = isFull && CanPlay(team) ? _full + 1 : 0;
  if (_full == kIdleSteps) _idleBars.push_back(_step);
}

void ComputerWatcher::LookAtDragons() {
  while (!_sightings.empty() && _sightings.front().Step < _step - kMomentSteps) _sightings.pop_front();
  for (BattleLaneController* lane : _battle.GetMap()->GetLanes()) {
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      const Fix64 x = dragon->GetPosition().x;
      _sightings.push_back({_step, lane, dragon, x});
      // The computer aims a tile ahead of walkers, and some stop short of it to fight.
      if (dragon->GetState() == DragonState::Moving) {
        const int ahead = dragon->GetTeamModel()->IsLeftsidePlayer() ? kTile : -kTile;
        _sightings.push_back({_step, lane, dragon, x + ahead});
      }
    }
  }
}

void ComputerWatcher::LookAtSpells() {
  for (BattleLaneController* lane : _battle.GetMap()->GetLanes()) {
    for (const BattleSpellController* spell : lane->GetSpells()) {
      if (!spell->IsSameTeam(_battle.GetAITeam().GetTeamController())) continue;
      auto known = std::ranges::find(_spells, spell, &ThrownSpell::Controller);
      if (known == _spells.end()) {
        // With nobody to throw it at, one makes room for another card.
        const bool makesRoom =
            _lastStuck >= _step - kMomentSteps && std::ranges::none_of(_sightings, [&](const Sighting& seen) {
              return seen.Step == _lastStuck && ActsOn(*spell, *seen.Dragon);
            });
        known = _spells.insert(known, {spell, _step, makesRoom});
      }
      known->IsOfUse = known->IsOfUse || HasSomebodyToActOn(*spell);
    }
  }
}

bool ComputerWatcher::HasSomebodyToActOn(const BattleSpellController& spell) const {
  const auto& model = *spell.GetModel();
  const SpellModel& card = GetCard(spell);
  if (model.IsTargetingCastle() || DoesWithoutDragons(card)) return true;
  const int tiles = CountSpellTiles(card.GetBehaviorSetModel().HitSegmentY);
  const auto lanes = GetSpellLanes(*model.GetLane(), tiles);
  return std::ranges::any_of(_sightings, [&](const Sighting& seen) {
    const Fix64 distance = seen.X - model.GetTargetPosition().x;
    return std::ranges::find(lanes, seen.Lane) != lanes.end() && ActsOn(spell, *seen.Dragon) &&
           distance <= model.GetRange() && distance >= -model.GetRange();
  });
}

std::vector<ComputerWatcher::Spell> ComputerWatcher::GetVainSpells() const {
  std::vector<Spell> vain;
  for (const ThrownSpell& spell : _spells) {
    if (!spell.IsOfUse && !spell.Controller->IsAlive())
      vain.push_back({GetCard(*spell.Controller).Type, spell.Step});
  }
  return vain;
}

}  // namespace Months
