#include <initializer_list>

#include "game/battle/units/CardTables.h"

namespace Game::DeterministicBattle::Controller {

namespace {

struct Effect {
  std::string_view BehaviorSet;
  void (*Add)(const SpellCard& card);
};

/// What carries out the spells of a behaviour set.
constexpr std::initializer_list<Effect> kEffects = {};

}  // namespace

void AddEffect(const SpellCard& card) {
  const auto found = std::find_if(kEffects.begin(), kEffects.end(), [&card](const Effect& effect) {
    return effect.BehaviorSet == card.Row.BehaviorSet;
  });
  if (found != kEffects.end()) found->Add(card);
}

}  // namespace Game::DeterministicBattle::Controller
