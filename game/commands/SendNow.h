#pragma once

#include "engine/core/Ref.h"
#include "framework/sync/ICommandQueue.h"
#include "game/utils/Service.h"

namespace Engine {
class Routine;
}

namespace KT::Commands {

/// For a command whose answer the player waits for: it doesn't wait for the queue's next packet.
inline void SendNow(const Quarrow::ServerSync::Command& command,
                    Quarrow::ServerSync::CommandCallback onReply = {}) {
  const Service<Quarrow::ServerSync::ICommandQueue> queue;
  queue->Add(command, std::move(onReply));
  queue->Flush();
  queue->Send();
}

/// Lets the time for such an answer pass. A backend is often gone for no more than a moment, and the queue's
/// next packet would come too late: for as long as the one who asks is there, what got lost goes out again
/// meanwhile.
Engine::Routine WaitForAnswer(Engine::Ref<Engine::Watched> asker, float seconds);

}  // namespace KT::Commands
