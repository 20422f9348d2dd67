#include <initializer_list>

#include "game/battle/units/CardTables.h"

namespace Game::DeterministicBattle::Controller {

namespace {

struct Ability {
  std::string_view BehaviorSet;
  void (*Add)(const DragonCard& card);
};

/// What the dragons of a behaviour set can do. Behaviours act in the order in which they are added.
constexpr std::initializer_list<Ability> kAbilities = {
    // ---- attacks and their loops ----

    // ---- hits taken, heals and growth ----

    // ---- movement and targets ----

    // ---- units and areas that the dragon brings ----

    // ---- death ----

};

}  // namespace

void AddAbilities(const DragonCard& card) {
  const auto found = std::find_if(kAbilities.begin(), kAbilities.end(), [&card](const Ability& ability) {
    return ability.BehaviorSet == card.Row.BehaviorSet;
  });
  if (found != kAbilities.end()) found->Add(card);

  // What any row may ask for besides, in this order: thrown projectiles, castle only, neighbours ignored.
}

}  // namespace Game::DeterministicBattle::Controller
