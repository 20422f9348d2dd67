/*
 * Draws from one generator per thread; both bounds are inclusive, so `count` must be at least 1.
 */
#include "game/model/base/EntityRepository.h"

#include <random>

namespace KT::Model::Base {

int DrawIndex(int count) {
  thread_local std::minstd_rand generator(std::random_device{}());
  return std::uniform_int_distribution<int>(0, count - 1)(generator);
}

}  // namespace KT::Model::Base
