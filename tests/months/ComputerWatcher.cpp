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

constexpr double kIdleSeconds = 5;

bool HasSomebodyToActOn(const BattleSpellController& spell) {
  const auto& model = *spell.GetModel();
  const auto& card =
      BattleCards::AsSpell(BattleCards::FindModel(model.GetUnitCardID()))->GetBehaviorSetModel();
  // An egg and a rock need nobody.
  if (model.IsTargetingCastle() || card.IsObstacle || !card.DragonSpawned.empty()) return true;
  const bool isHelp = card.BehaviorSet == ZIZCombatConsts::SpellRage ||
                      card.BehaviorSet == ZIZCombatConsts::SpellRejuvenation;
  for (BattleLaneController* lane : GetSpellLanes(*model.GetLane(), CountSpellTiles(card.HitSegmentY))) {
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      const Fix64 distance = dragon->GetPosition().x - model.GetTargetPosition().x;
      if (spell.IsSameTeam(*dragon) == isHelp && model.CanTarget(*dragon->GetModel()) &&
          distance <= card.HitSegment && distance >= -card.HitSegment)
        return true;
    }
  }
  return false;
}

}  // namespace

void ComputerWatcher::Look(double seconds) {
  if (!_battle.IsRunningBattle()) return;
  const AIBattleTeamController& computer = _battle.GetAITeam();
  const double before = _fullSeconds;
  _fullSeconds = computer.GetEnergy() < computer.GetMaxEnergy() ? 0 : before + seconds;
  _idleBars += before < kIdleSeconds && _fullSeconds >= kIdleSeconds;

  for (BattleLaneController* lane : _battle.GetMap()->GetLanes()) {
    for (const BattleSpellController* spell : lane->GetSpells()) {
      if (spell->IsSameTeam(computer.GetTeamController())) _spells[spell] |= HasSomebodyToActOn(*spell);
    }
  }
}

int ComputerWatcher::GetVainSpells() const {
  return static_cast<int>(std::ranges::count(_spells, false, [](const auto& entry) { return entry.second; }));
}

}  // namespace Months
