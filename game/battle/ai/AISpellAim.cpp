#include "game/battle/ai/AISpellAim.h"

#include <set>

#include "game/battle/ai/LaneThreats.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/model/GameData.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/model/combat/ZIZCombatModel.h"

namespace KT::AISpellAim {
namespace {

using namespace BoardGeometry;
using namespace ::Game::DeterministicBattle::Controller;
using Dragons = std::vector<const BattleDragonController*>;

constexpr int kTile = BattleLaneController::kTileSize;

bool IsComputers(const BattleDragonController& dragon) {
  return !dragon.GetTeamModel()->IsLeftsidePlayer();
}

/// Some tiles of the board.
struct Window {
  int Lane;
  int Column;
  int Lanes;
  int Columns;
};

bool Reaches(const SpellModel& spell, const BattleDragonController& dragon) {
  return dragon.GetModel()->GetMoves() == MovementMode::Ground ? spell.IsTargetingGround()
                                                               : spell.IsTargetingFlying();
}

/// Those whom the spell can hit.
Dragons FindDragonsIn(const MapController& map, const SpellModel& spell, const Window& window,
                      bool ofComputer) {
  Dragons found;
  for (int lane = window.Lane; lane < std::min(window.Lane + window.Lanes, kLanes); lane++) {
    for (const BattleDragonController* dragon : Engine::At(map.GetLanes(), lane)->GetDragons()) {
      const int column = int(dragon->GetPosition().x / kTile);
      const DragonState state = dragon->GetState();
      if (IsComputers(*dragon) == ofComputer && Reaches(spell, *dragon) && column >= window.Column &&
          column < std::min(window.Column + window.Columns, kColumns) &&
          (state == DragonState::Attacking || state == DragonState::Moving || state == DragonState::Idle)) {
        found.push_back(dragon);
      }
    }
  }
  return found;
}

bool IsValueMeetingRequirements(const MapController& map, const SpellModel& spell, std::string_view behavior,
                                const Dragons& dragons) {
  const auto* firstLevel = map.GetGameData().GetSpells().SpellLevels.FindByBehaviorLevel(behavior, 1);
  const Fix64 attack = firstLevel && firstLevel->SpellAttack != 0 ? firstLevel->SpellAttack : 1;
  return std::ranges::all_of(dragons, [&](const BattleDragonController* dragon) {
    // 10 for a dragon that one hit kills.
    const Fix64 value = dragon->GetModel()->GetCurrentHealth() * 10 / attack;
    return value >= spell.AIValueConditionMin && value <= spell.AIValueConditionMax;
  });
}

bool AreAllFast(const MapController& map, const Dragons& dragons) {
  const int slow = map.GetGameData().GetGlobals().GetInt("SpellMinimumSpeed", 0);
  return std::ranges::all_of(dragons, [slow](const BattleDragonController* dragon) {
    return dragon->GetState() == DragonState::Moving && int(dragon->GetModel()->GetSpeed()) > slow;
  });
}

Vector3 GetMiddle(Window window) {
  if (window.Lane + (window.Lanes - 1) / 2 >= kLanes) window.Lane = kLanes - window.Lanes;
  const Fix64Vector middle(window.Column * kTile + window.Columns * kTile / 2,
                           window.Lane * kTile + window.Lanes * kTile / 2, 0);
  const Vector3 place = GetParticlePosition(middle, window.Lane + (window.Lanes - 1) / 2);
  const auto keepOnBoard = [](float value, int cells, int covered, float cellSize) {
    const float half = static_cast<float>(cells) * cellSize / 2;
    return std::max(-half, std::min(value, half - static_cast<float>(covered / 2) * cellSize));
  };
  return {keepOnBoard(place.X, kColumns, window.Columns, kCellSizeX), 0,
          keepOnBoard(place.Z, kLanes, window.Lanes, kCellSizeY)};
}

/// The first of the windows with the most dragons, among those for which the test holds.
template <class Test>
std::optional<Aim> FindThickestCrowd(const MapController& map, const SpellModel& spell,
                                     StateSpells stateSpell, Test isWorthIt) {
  const auto countTiles = [](float reach) { return static_cast<int>(2 * reach / kCellSizeX); };
  Window window{.Lane = 0,
                .Column = 0,
                .Lanes = countTiles(spell.GetBehaviorSetModel().GetEngineHitSegmentY()),
                .Columns = countTiles(spell.GetBehaviorSetModel().GetEngineHitSegment())};
  const bool isAttacking = stateSpell == StateSpells::Attacking;

  std::optional<Aim> best;
  for (window.Lane = 0; window.Lane < kLanes; window.Lane++) {
    for (window.Column = 0; window.Column < kColumns; window.Column++) {
      const Dragons dragons = FindDragonsIn(map, spell, window, isAttacking);
      if ((best && std::ssize(dragons) <= best->Dragons) || !isWorthIt(dragons)) continue;
      Window aim = window;
      // Ahead of those who run.
      if (!dragons.empty() && AreAllFast(map, dragons))
        aim.Column = std::max(aim.Column + (isAttacking ? -1 : 1), 0);
      best = {GetMiddle(aim), std::ssize(dragons)};
    }
  }
  return best;
}

}  // namespace

std::optional<Vector3> GetBestPositionForSpawnSpell(const MapController& map, const SpellModel& spell,
                                                    StateSpells stateSpell, std::string_view behavior) {
  const auto best = FindThickestCrowd(map, spell, stateSpell, [&](const Dragons& dragons) {
    return !dragons.empty() && std::ssize(dragons) >= spell.AINumberCondition &&
           (behavior.empty() || IsValueMeetingRequirements(map, spell, behavior, dragons));
  });
  return best ? std::optional(best->Point) : std::nullopt;
}

Aim GetBestPositionForAnySpell(const MapController& map, const SpellModel& spell) {
  const bool isHelp = spell.BehaviorSet == ZIZCombatConsts::SpellRage ||
                      spell.BehaviorSet == ZIZCombatConsts::SpellRejuvenation;
  return *FindThickestCrowd(map, spell, isHelp ? StateSpells::Attacking : StateSpells::Defending,
                            [](const Dragons&) { return true; });
}

BattleLaneController* FindLaneToHeal(const MapController& map, const SpellModel& spell) {
  const Fix64 wornPercent(
      map.GetGameData().GetZIZCombat().ZIZGlobals.GetFloat("RejuvenationHPPercentage", 0));
  for (BattleLaneController* lane : map.GetLanes()) {
    std::set<int> cards;
    int count = 0;
    Fix64 shares;
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      if (!dragon->IsAlive() || !IsComputers(*dragon)) continue;
      count++;
      shares += dragon->GetModel()->GetCurrentHealth() / dragon->GetModel()->GetMaxHealth();
      cards.insert(dragon->GetModel()->GetUnitCardID());
    }
    if (count > 0 && std::ssize(cards) >= spell.ManaCost && shares / count * 100 < wornPercent) return lane;
  }
  return nullptr;
}

bool CanSpawnSproutEgg(const MapController& map) {
  bool isBoardEmpty = true;
  for (BattleLaneController* lane : map.GetLanes()) {
    for (const BattleDragonController* dragon : lane->GetDragons()) {
      if (IsComputers(*dragon) && ::Game::ZIZ::AI::IsAttackingCastle(*dragon)) return true;
      isBoardEmpty = false;
    }
  }
  return isBoardEmpty;
}

Vector3 GetParticlePosition(const Fix64Vector& point, int laneId) {
  return ::Game::DeterministicBattle::View::BattleViewsHelper::GetParticlePosition(ToScene(point, true),
                                                                                   laneId, false);
}

}  // namespace KT::AISpellAim
