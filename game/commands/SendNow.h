#pragma once

#include "framework/sync/ICommandQueue.h"
#include "game/utils/Service.h"

namespace KT::Commands {

/// For a command whose answer the player waits for: it doesn't wait for the queue's next packet.
inline void SendNow(const Quarrow::ServerSync::Command& command,
                    Quarrow::ServerSync::CommandCallback onReply = {}) {
  const Service<Quarrow::ServerSync::ICommandQueue> queue;
  queue->Add(command, std::move(onReply));
  queue->Flush();
  queue->Send();
}

}  // namespace KT::Commands
