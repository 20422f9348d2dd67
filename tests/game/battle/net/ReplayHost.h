#pragma once

#include "game/battle/net/BattleSimulator.h"
#include "tests/game/battle/net/Match.h"

namespace Game::Network {

struct ReplayHost final : DeterministicBattle::Battle::IReplayHost {
  DeterministicBattle::BattleContext GetBattleContext() override { return {.GameData = &GetPracticeData()}; }
  Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() override { return Events; }
  Quarrow::Utils::IUpdateScheduler* GetUpdateScheduler() override { return Scheduler; }
  int GetLastLeagueSeen() override { return -1; }
  std::string GetBattleScene() override { return "own league"; }
  void SwitchToScene(const std::string& sceneName) override { Scene = sceneName; }

  Quarrow::ScriptEvents::EventDispatcher Events;
  Quarrow::Utils::IUpdateScheduler* Scheduler = nullptr;
  std::string Scene;
};

}  // namespace Game::Network
