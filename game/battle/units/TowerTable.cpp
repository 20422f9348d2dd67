#include <initializer_list>

#include "game/battle/units/CardTables.h"

namespace Game::DeterministicBattle::Controller {

namespace {

struct Kind {
  std::string_view BehaviorSet;
  DefenseController* (*Make)(const TowerCard& card);
};

/// The towers that are more than an archer or a cannon.
constexpr std::initializer_list<Kind> kKinds = {};

}  // namespace

DefenseController* MakeTower(const TowerCard& card) {
  const auto found = std::find_if(kKinds.begin(), kKinds.end(), [&card](const Kind& kind) {
    return kind.BehaviorSet == card.Tower.BehaviorSet;
  });
  return found != kKinds.end() ? found->Make(card) : card.Make<DefenseController>();
}

}  // namespace Game::DeterministicBattle::Controller
