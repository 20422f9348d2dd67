#include "game/battle/ai/AIDragonChoice.h"

#include "engine/core/Console.h"
#include "engine/core/Enums.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "game/model/GlobalsModel.h"
#include "game/model/combat/CombatTables.h"

namespace KT {
namespace {

namespace RandomUtils = Quarrow::Utils::RandomUtils;
using ::Game::ZIZ::AI::GetCardOf;
using Model::Game::Dragons::DragonTypes::MovementTargetingType;

constexpr int kGreat = 3, kGood = 2, kPassable = 1;
/// Both dragons of a combo together cost less.
constexpr int kComboCostLimit = 10;

const DragonModel& DragonOf(const UnitCard& card) {
  return *Engine::Require(BattleCards::AsDragon(card->BaseModelRef));
}

template <class List, class Item>
bool Holds(const List& list, const Item& item) {
  return std::ranges::find(list, item) != list.end();
}

int RateAgainst(const DragonModel& dragon, const std::string& property) {
  if (Holds(dragon.GreatAgainstList, property)) return kGreat;
  if (Holds(dragon.GoodAgainstList, property)) return kGood;
  return Holds(dragon.OKAgainstList, property) ? kPassable : 0;
}

/// Whether the dragon can hit any of the player's in the lane, or there are none.
bool DragonsTargetsSame(const DragonModel& dragon, const AIDragonChoice::Lane& lane) {
  return lane.Player.Dragons.empty() || dragon.GetTargetingType() == MovementTargetingType::All ||
         std::ranges::any_of(lane.Player.Dragons, [&dragon](const auto* target) {
           return GetCardOf(*target).GetMovementType() == dragon.GetTargetingType();
         });
}

UnitCard DrawOne(const UnitCards& cards) {
  if (cards.empty()) return nullptr;
  return Engine::At(cards, RandomUtils::Range(0, static_cast<int>(cards.size())));
}

}  // namespace

std::vector<AIDragonChoice::Role> AIDragonChoice::ParseRoles(std::string_view key) {
  std::vector<Role> roles;
  for (const std::string& name : BattleCards::GetCombatGlobals().GetStringList(key)) {
    if (const std::optional<Role> role = Engine::FindEnum<Role>(name)) roles.push_back(*role);
  }
  return roles;
}

void AIDragonChoice::BeginPass(UnitCards dragonsInHand, const Tuning& tuning) {
  _tuning = &tuning;
  _dragonsInHand = std::move(dragonsInHand);
  _possibleDragons.clear();
  _dragonsRating.clear();
  _bestDragonToSpawn = _comboDragonToSpawn = nullptr;
}

// ---- candidates ----

UnitCards AIDragonChoice::GetDragonsWithRole(Role role) const {
  UnitCards found;
  for (const UnitCard& card : _dragonsInHand) {
    if (Holds(DragonOf(card).RoleList, role)) found.push_back(card);
  }
  return found;
}

bool AIDragonChoice::DoIHaveDragonsWithRoles(const std::vector<Role>& roles, State state, const Lane& lane) {
  for (const Role role : roles) {
    const bool isSupport = role == Role::CounterSupport || role == Role::DamageSupport;
    if (isSupport && lane.AI.Dragons.empty()) continue;
    for (const UnitCard& card : GetDragonsWithRole(role)) {
      const bool isListed = std::ranges::any_of(_possibleDragons, [&card](const UnitCard& listed) {
        return DragonOf(listed).Type == DragonOf(card).Type;
      });
      if (!isListed && (state == State::Attack || DragonsTargetsSame(DragonOf(card), lane)))
        _possibleDragons.push_back(card);
    }
  }
  return !_possibleDragons.empty();
}

// ---- answers ----

const AIDragonChoice::AIRateDragons* AIDragonChoice::Rate(const UnitCards& candidates, const Lane& lane) {
  for (const UnitCard& card : candidates) {
    AIRateDragons rating{card};
    int bestPart = -1;
    for (const Dragon* target : lane.Player.Dragons) {
      for (const std::string& property : GetCardOf(*target).PropertiesList) {
        const int part = RateAgainst(DragonOf(card), property);
        rating.Rate += part;
        if (part <= bestPart) continue;
        bestPart = part;
        rating.BestTarget = target;
      }
    }
    _dragonsRating.push_back(rating);
  }
  const auto best = std::ranges::max_element(_dragonsRating, {}, &AIRateDragons::Rate);
  return best == _dragonsRating.end() ? nullptr : &*best;
}

void AIDragonChoice::Choose(const AIRateDragons& rating) {
  // A poor answer is one to the threat before this one.
  _bestDragonToSpawn = PlaysPoorly() ? GetPoorDragon() : rating.Card;
  if (rating.BestTarget) _bestDragonToDefend = rating.BestTarget;
}

bool AIDragonChoice::CheckRolesDragons(const Lane& lane, Role role) {
  if (lane.Player.Dragons.size() > 1) {
    const AIRateDragons* best = Rate(GetDragonsWithRole(role), lane);
    if (best && best->Rate > BattleCards::GetCombatGlobals().GetInt("AntiGroupThreshold", 0)) Choose(*best);
  }
  return _bestDragonToSpawn != nullptr;
}

bool AIDragonChoice::CheckRolesForRegularDragons(const Lane& lane) {
  const AIRateDragons* best = Rate(_possibleDragons, lane);
  if (best) Choose(*best);
  return best && best->BestTarget;
}

bool AIDragonChoice::PlaysPoorly() const {
  return RandomUtils::Range(0, 100) < Engine::Require(_tuning)->PoorResponseChance;
}

UnitCard AIDragonChoice::GetPoorDragon() const {
  if (_bestDragonToDefend) {
    for (const UnitCard& card : _dragonsInHand) {
      for (const std::string& property : GetCardOf(*_bestDragonToDefend).PoorAgainstList) {
        if (Holds(DragonOf(card).PropertiesList, property)) return card;
      }
    }
  }
  return DrawOne(_dragonsInHand);
}

UnitCard AIDragonChoice::GetDragonInHandToSpawn(const UnitCards& possibleDragonsInHand, const Lane& lane) {
  for (const Dragon* target : lane.Player.Dragons) {
    for (const std::string& property : GetCardOf(*target).PropertiesList) {
      const auto rate = [&property](const UnitCard& card) { return RateAgainst(DragonOf(card), property); };
      const auto best = std::ranges::max_element(possibleDragonsInHand, {}, rate);
      if (best != possibleDragonsInHand.end() && rate(*best) > 0) return *best;
    }
  }
  return nullptr;
}

// ---- attacks ----

bool AIDragonChoice::ChooseAnyOf(const UnitCards& cards) {
  const bool isPoor = PlaysPoorly();
  _bestDragonToSpawn = isPoor ? GetPoorDragon() : DrawOne(cards);
  return isPoor;
}

bool AIDragonChoice::SelectAnyDragon() {
  return ChooseAnyOf(_dragonsInHand) || _bestDragonToSpawn;
}

bool AIDragonChoice::DoIHaveCombo() {
  if (!_bestDragonToSpawn) return false;
  int limit = kComboCostLimit;
  for (const std::string& property : DragonOf(_bestDragonToSpawn).Combos) {
    for (const UnitCard& partner : _dragonsInHand) {
      if (partner == _bestDragonToSpawn || partner->MirrorAsDragon) continue;
      if (!Holds(DragonOf(partner).PropertiesList, property)) continue;
      if (BattleCards::GetCost(_bestDragonToSpawn) + BattleCards::GetCost(partner) >= limit) continue;
      _comboDragonToSpawn = partner;
      limit = BattleCards::GetCost(partner);
    }
  }
  return _comboDragonToSpawn && RandomUtils::Range(0, 100) >= _tuning->ComboFailChance;
}

void AIDragonChoice::DebugDecision() const {
  const auto log = [](const std::string& line) { Engine::Console::Write(Engine::LogKind::Message, line); };
  const auto mark = [&log](const char* edge) {
    log(std::string(40, '*') + edge + " TACKING DECISION!!!! " +
        std::to_string(Quarrow::Utils::TimeUtils::GetTimestampMilliseconds()));
  };
  mark("START");
  for (const UnitCard& card : _possibleDragons) log("Possible dragons to Choose: " + DragonOf(card).Type);
  if (_comboDragonToSpawn) {
    log("SPAWNED CHOOSEN DRAGON 1: " + DragonOf(_bestDragonToSpawn).Type);
    log("SPAWNED CHOOSEN DRAGON 2: " + DragonOf(_comboDragonToSpawn).Type);
  } else if (_bestDragonToSpawn) {
    log("SPAWNED CHOOSEN DRAGON: " + DragonOf(_bestDragonToSpawn).Type);
  }
  mark("FINISH");
}

}  // namespace KT
