#pragma once

#include "framework/scripts/Bridge.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::ScriptEvents {

/// "action.server.command", with {"name", "args"}.
struct ServerCommandAction {
  std::string Name;
  std::shared_ptr<Attr> Arguments;
};

/// "event.server.command_response". It comes before the command's own callback.
struct ServerCommandResponseEvent {
  ServerSync::Command Command;
  std::shared_ptr<Attr> Response;
};

/// Adds commands to the queue, and raises the reply to every command.
class ServerSyncBridge final : public Bridge {
 public:
  explicit ServerSyncBridge(ServerSync::ICommandQueue& queue);

  void Load(IEventDispatcher& dispatcher) override;
  void Load(IScriptEventDispatcher& dispatcher) override;
  void Dispose() override;

 private:
  void OnCommand(const ServerCommandAction& action);
  void OnResponse(const ServerSync::Command& command, const std::shared_ptr<Attr>& response);

  Engine::Ref<ServerSync::ICommandQueue> _queue;
};

/// "action.server.track", with {"name", "args"}.
struct ServerTrackAction {
  std::string Name;
  std::shared_ptr<Attributes::AttrDic> Arguments;
};

/// Tracks system events.
class ServerEventsBridge final : public Bridge {
 public:
  explicit ServerEventsBridge(ServerEvents::IEventTracker& tracker) : _tracker(&tracker) {}

  void Load(IEventDispatcher& dispatcher) override;
  void Load(IScriptEventDispatcher& dispatcher) override;
  void Dispose() override;

 private:
  void OnTrack(const ServerTrackAction& action);

  Engine::Ref<ServerEvents::IEventTracker> _tracker;
};

}  // namespace Quarrow::ScriptEvents
