/*
 * Passes messages from native code to listeners registered by method name. On waking, the
 * component tells the native side which object and method to address and which separator to use.
 * Each message is then split into name and argument and handed to the listeners of that name.
 */
#include "framework/core/platform/NativeCallsHandler.h"

#include "engine/platform/Platform.h"
#include "engine/scene/World.h"

namespace Quarrow::Utils {

ENGINE_REGISTER([] { Engine::Register<NativeCallsHandler>(NativeCallsHandler::ObjectName); });

void NativeCallsHandler::OnWake() {
  // The name must be set before `Init`, which passes it to the native side.
  GetObject()->SetName(ObjectName);
  // Only an object without a parent is handed to `Keep`.
  if (!GetObject()->GetParent()) Engine::World::Get().GetScenes().Keep(*GetObject());
  Engine::GetPlatformClass(SenderClass)
      .Call("Init", {GetObject()->GetName(), std::string("ReceiveNativeMessage"), std::string(1, Separator)});
}

void NativeCallsHandler::RegisterListener(const std::string& methodName, ArgumentListener method) {
  // The first listener for a name creates its entry; removing listeners later leaves the entry in
  // place.
  _listeners[methodName].ArgMethod.Add(std::move(method));
}

void NativeCallsHandler::RegisterListener(const std::string& methodName, Listener method) {
  _listeners[methodName].NoArgMethod.Add(std::move(method));
}

void NativeCallsHandler::RemoveListener(const std::string& methodName, const ArgumentListener& method) {
  const auto found = _listeners.find(methodName);
  if (found != _listeners.end()) found->second.ArgMethod.Remove(method);
}

void NativeCallsHandler::RemoveListener(const std::string& methodName, const Listener& method) {
  const auto found = _listeners.find(methodName);
  if (found != _listeners.end()) found->second.NoArgMethod.Remove(method);
}

void NativeCallsHandler::ReceiveNativeMessage(const std::string& message) {
  // Only the first separator splits: with ";", "login;a;b" gives the name "login" and the argument
  // "a;b".
  const std::size_t separator = message.find(Separator);
  if (separator == std::string::npos) throw Engine::ArgumentError("A native message without \";\"");
  const auto found = _listeners.find(message.substr(0, separator));
  // A name that was never registered is ignored, whereas a message without a separator throws.
  if (found == _listeners.end()) return;
  // Listeners that take the argument run before those that don't.
  found->second.ArgMethod(message.substr(separator + 1));
  found->second.NoArgMethod();
}

}  // namespace Quarrow::Utils
