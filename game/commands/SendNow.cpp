#include "game/commands/SendNow.h"

#include "engine/core/Routine.h"

namespace KT::Commands {

Engine::Routine WaitForAnswer(Engine::Ref<Engine::Watched> asker, float seconds) {
  for (float pause = 1; pause < seconds; pause *= 2) {
    const Engine::Seconds step{pause};
    co_yield step;
    seconds -= pause;
    const Service<Quarrow::ServerSync::ICommandQueue> queue;
    if (asker && !queue->IsSynced()) queue->Send();
  }
  const Engine::Seconds rest{seconds};
  co_yield rest;
}

}  // namespace KT::Commands
