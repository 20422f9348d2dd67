#include "game/battle/units/CardTables.h"
#include "game/battle/units/DragonEffects.h"

namespace Game::DeterministicBattle::Controller {

namespace {

struct Ability {
  std::string_view BehaviorSet;
  void (*Add)(const DragonCard& card);
};

/// What the dragons of a behaviour set can do. Behaviours act in the order in which they are added.
constexpr Ability kAbilities[] = {
    // ---- attacks and their loops ----

    // ---- hits taken, heals and growth ----
    {"MeltOverTime",
     [](const DragonCard& card) {
       if (card.Row.Time1 > 0) card.Add<MeltOverTimeBehaviourController>(card.Row.Time1);
     }},

    // ---- movement and targets ----

    // ---- units and areas that the dragon brings ----

    // ---- death ----

};

}  // namespace

void AddAbilities(const DragonCard& card) {
  const auto found =
      std::find_if(std::begin(kAbilities), std::end(kAbilities),
                   [&card](const Ability& ability) { return ability.BehaviorSet == card.Row.BehaviorSet; });
  if (found != std::end(kAbilities)) found->Add(card);

  // What any row may ask for besides, in this order: thrown projectiles, castle only, neighbours ignored.
}

}  // namespace Game::DeterministicBattle::Controller
