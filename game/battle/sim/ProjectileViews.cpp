#include "game/battle/sim/IDeterministicBattleViewCreator.h"
#include "game/battle/units/projectiles/SpecialProjectiles.h"

namespace Game::DeterministicBattle::View::DeterministicBattleProjectileViewFactory {

namespace {

template <class T>
bool Announce(IDeterministicBattleViewCreator& creator, Controller::ProjectileController* projectile) {
  auto* special = dynamic_cast<T*>(projectile);
  if (special) creator.Created(special);
  return special != nullptr;
}

}  // namespace

void CreateView(IDeterministicBattleViewCreator& creator, Controller::ProjectileController* projectile) {
  using namespace Controller;
  const bool isSpecial = Announce<TripleArcherProjectileController>(creator, projectile) ||
                         Announce<TripleArcherParabollicProjectileController>(creator, projectile) ||
                         Announce<MeleeProjectileController>(creator, projectile);
  if (!isSpecial) creator.Created(projectile);
}

}  // namespace Game::DeterministicBattle::View::DeterministicBattleProjectileViewFactory
