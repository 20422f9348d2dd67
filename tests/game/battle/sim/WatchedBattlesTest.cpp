#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "game/model/GameData.h"
#include "tests/battles/Watcher.h"

namespace Game::DeterministicBattle::Scripted {
namespace {

// `tools/battles watch` plays many more, and `tools/battles show SEED STEP` tells what stands there.
TEST(WatchedBattles, HaveNobodyWhoDoesNotDoItsJob) {
  KT::Model::Game::GameData data;
  data.Load(Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json").value(), "");
  Findings findings;
  for (int seed = 1; seed <= 40; ++seed) WatchBattle(data, seed, findings);
  EXPECT_EQ(findings.ToString(), "");
}

}  // namespace
}  // namespace Game::DeterministicBattle::Scripted
