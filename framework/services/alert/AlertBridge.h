#pragma once

#include "framework/scripts/Bridge.h"

namespace Quarrow::Alert {
class IAlertView;
}

namespace Quarrow::ScriptEvents {

/// "action.alert", with the same keys in lower case.
struct AlertAction {
  std::string Id;
  std::string Title;
  std::string Message;
  std::string Signature;
  std::vector<std::string> Buttons;
  /// What each button raises. A button beyond them only closes the alert.
  std::vector<AnyEvent> Actions;
  bool Input = false;
};

/// Shows alerts, each a clone of the prototype.
class AlertBridge final : public Bridge {
 public:
  explicit AlertBridge(Alert::IAlertView& prototype) : _prototype(prototype) {}

  void Load(IEventDispatcher& dispatcher) override;
  void Load(IScriptEventDispatcher& dispatcher) override;
  void Dispose() override;

 private:
  void OnAlert(const AlertAction& action);

  Alert::IAlertView& _prototype;
};

}  // namespace Quarrow::ScriptEvents
