#include "game/battle/sim/BattleStorage.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

#include "engine/core/Files.h"
#include "game/model/GameData.h"
#include "tests/battles/GoldenBattle.h"

namespace {
thread_local int t_allocations = 0;
}

// Counts what anybody in this program takes from the heap.
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t& /*tag*/) noexcept {
  ++t_allocations;
  return std::malloc(std::max<std::size_t>(size, 1));
}
[[gnu::noinline]] void* operator new(std::size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
  std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t /*size*/) noexcept {
  std::free(memory);
}

namespace Game::DeterministicBattle::Scripted {
namespace {

/// Hands out the blocks of a battle's storage, and keeps their sizes.
class Blocks final : public std::pmr::memory_resource {
 public:
  std::vector<std::size_t> Sizes;

 private:
  void* do_allocate(std::size_t size, std::size_t alignment) override {
    Sizes.push_back(size);
    return std::aligned_alloc(alignment, (size + alignment - 1) / alignment * alignment);
  }
  void do_deallocate(void* memory, std::size_t /*size*/, std::size_t /*alignment*/) override {
    std::free(memory);
  }
  bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }
};

TEST(BattleStorage, GrowsByWholeBlocksOnly) {
  GameData data;
  data.Load(Engine::ReadFile(GoldenBattle::GetConfigurationPath()).value(), "");
  Blocks blocks;
  blocks.Sizes.reserve(100);
  std::pmr::set_default_resource(&blocks);
  for (const GoldenBattle& golden : GoldenBattle::ReadAll()) {
    ScriptedBattle battle(data, golden.Sides);
    t_allocations = 0;
    while (!battle.GetMap().IsBattleEnded()) battle.Step();
    EXPECT_EQ(t_allocations, 0) << golden.Name;
  }
  std::pmr::set_default_resource(nullptr);
  for (const std::size_t size : blocks.Sizes) EXPECT_GE(size, 100'000u);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Scripted
