#include "game/battle/sim/BattleStorage.h"

namespace Game::DeterministicBattle {

namespace {
constexpr std::size_t kFirstBlock = 256 * 1024;
}

BattleStorage::BattleStorage() : _blocks(kFirstBlock) {}

BattleStorage::~BattleStorage() {
  for (const Made* made = _last; made; made = made->Before) made->Destroy(made->Object);
}

void BattleStorage::Remember(void* object, void (*destroy)(void*)) {
  _last = ::new (_blocks.allocate(sizeof(Made), alignof(Made))) Made{object, destroy, _last};
}

}  // namespace Game::DeterministicBattle
