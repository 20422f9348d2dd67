#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Quarrow::Utils {

/// Hands messages from the platform to whoever listens to their name.
///
/// The platform sends each to `ReceiveNativeMessage` of the object that is named as this class: one text, a
/// name, ";" and an argument, which may hold further ";".
class NativeCallsHandler final : public Engine::Component {
 public:
  static constexpr const char* ObjectName = "Quarrow.Utils.NativeCallsHandler";
  static constexpr char Separator = ';';
  /// The platform's side, which is told where its messages go.
  static constexpr const char* SenderClass = "es.quarrow.engine.base.QWNativeCallsSender";

  using ArgumentListener = Engine::Callback<void(const std::string&)>;
  using Listener = Engine::Callback<void()>;

  /// Those that take the argument are called first.
  void RegisterListener(const std::string& methodName, ArgumentListener method);
  void RegisterListener(const std::string& methodName, Listener method);
  void RemoveListener(const std::string& methodName, const ArgumentListener& method);
  void RemoveListener(const std::string& methodName, const Listener& method);

  /// Throws for a text without ";".
  void ReceiveNativeMessage(const std::string& message);

 private:
  void OnWake() override;

  struct EventMethodHolder {
    Engine::Event<const std::string&> ArgMethod;
    Engine::Event<> NoArgMethod;
  };
  std::map<std::string, EventMethodHolder> _listeners;
  BOOST_DESCRIBE_CLASS(NativeCallsHandler, (), (ReceiveNativeMessage), (), ())
};

}  // namespace Quarrow::Utils
