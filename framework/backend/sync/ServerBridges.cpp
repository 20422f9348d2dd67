#include "framework/backend/sync/ServerBridges.h"

#include "framework/attributes/MakeDic.h"

namespace Quarrow::ScriptEvents {

using Engine::Require;

namespace {

class ServerCommandActionParser final : public BaseScriptEventParser<ServerCommandAction> {
 public:
  ServerCommandActionParser() : BaseScriptEventParser("action.server.command") {}

 private:
  ServerCommandAction ParseEvent(const std::shared_ptr<Attr>& data) override {
    return {data->AsDic()->Get<std::string>("name"), Require(data->AsDic()->Get("args"))->Clone()};
  }
};

class ServerTrackActionParser final : public BaseScriptEventParser<ServerTrackAction> {
 public:
  ServerTrackActionParser() : BaseScriptEventParser("action.server.track") {}

 private:
  ServerTrackAction ParseEvent(const std::shared_ptr<Attr>& data) override {
    return {data->AsDic()->Get<std::string>("name"), Require(data->AsDic()->Get("args"))->AsDic()->Clone()};
  }
};

class ServerCommandResponseEventSerializer final
    : public BaseScriptEventSerializer<ServerCommandResponseEvent> {
 public:
  ServerCommandResponseEventSerializer() : BaseScriptEventSerializer("event.server.command_response") {}

 private:
  std::shared_ptr<Attr> SerializeEvent(const ServerCommandResponseEvent& event) override {
    const auto data = Attributes::MakeDic({{"name", event.Command.GetName()}});
    if (const auto& arguments = event.Command.GetArguments()) data->Set("args", arguments->Clone());
    data->Set("response", event.Response ? event.Response->Clone() : Attr::Invalid());
    return data;
  }
};

}  // namespace

// ---- commands ----

ServerSyncBridge::ServerSyncBridge(ServerSync::ICommandQueue& queue) : _queue(&queue) {
  queue.CommandResponse.Add({this, &ServerSyncBridge::OnResponse});
}

void ServerSyncBridge::Load(IEventDispatcher& dispatcher) {
  Bridge::Load(dispatcher);
  AddListener<ServerCommandAction>(dispatcher, {this, &ServerSyncBridge::OnCommand});
}

void ServerSyncBridge::Load(IScriptEventDispatcher& dispatcher) {
  dispatcher.AddParser(std::make_shared<ServerCommandActionParser>());
  dispatcher.AddSerializer(std::make_shared<ServerCommandResponseEventSerializer>());
}

void ServerSyncBridge::Dispose() {
  if (_dispatcher) RemoveListener<ServerCommandAction>(*_dispatcher, {this, &ServerSyncBridge::OnCommand});
  if (_queue) _queue->CommandResponse.Remove({this, &ServerSyncBridge::OnResponse});
}

void ServerSyncBridge::OnCommand(const ServerCommandAction& action) {
  _queue->Add(ServerSync::Command(action.Name, action.Arguments));
}

void ServerSyncBridge::OnResponse(const ServerSync::Command& command, const std::shared_ptr<Attr>& response) {
  Raise(ServerCommandResponseEvent{command, response});
}

// ---- analytics ----

void ServerEventsBridge::Load(IEventDispatcher& dispatcher) {
  Bridge::Load(dispatcher);
  AddListener<ServerTrackAction>(dispatcher, {this, &ServerEventsBridge::OnTrack});
}

void ServerEventsBridge::Load(IScriptEventDispatcher& dispatcher) {
  dispatcher.AddParser(std::make_shared<ServerTrackActionParser>());
}

void ServerEventsBridge::Dispose() {
  if (_dispatcher) RemoveListener<ServerTrackAction>(*_dispatcher, {this, &ServerEventsBridge::OnTrack});
}

void ServerEventsBridge::OnTrack(const ServerTrackAction& action) {
  // The tracker changes what it is given, and the action may be raised again.
  _tracker->TrackSystemEvent(action.Name, action.Arguments ? action.Arguments->Clone() : nullptr);
}

}  // namespace Quarrow::ScriptEvents
