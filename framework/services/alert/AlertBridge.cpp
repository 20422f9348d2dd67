/*
 * Lets a script or a service show an alert by raising an event. The parser turns the arguments of
 * "action.alert" into an `AlertAction`, with a typed event ready for each button. The typed
 * dispatcher brings that to `OnAlert`, which fills a clone of the prototype and, once a button is
 * pressed, raises the event at its index.
 */
#include "framework/services/alert/AlertBridge.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/services/alert/IAlertView.h"

namespace Quarrow::ScriptEvents {

using Engine::Require;

namespace {

class AlertActionParser final : public BaseScriptEventParser<AlertAction> {
 public:
  explicit AlertActionParser(IScriptEventDispatcher& dispatcher)
      : BaseScriptEventParser("action.alert"), _dispatcher(dispatcher) {}

 private:
  AlertAction ParseEvent(const std::shared_ptr<Attr>& data) override {
    const auto alert = data->AsDic();
    std::vector<AnyEvent> actions;
    // Actions are parsed now and not at the press, so the parsers registered at this moment decide
    // their types. A name without a parser becomes a `ScriptEventAction`.
    for (const auto& action : Require(alert->Get("actions"))->AsList()->GetElements()) {
      actions.push_back(ScriptEventDispatcherExtension::Parse(_dispatcher, *Require(action)));
    }
    return {.Id = alert->Get<std::string>("id"),
            .Title = alert->Get<std::string>("title"),
            .Message = alert->Get<std::string>("message"),
            .Signature = alert->Get<std::string>("signature"),
            .Buttons = Require(alert->Get("buttons"))->AsList()->ToList<std::string>(),
            .Actions = std::move(actions),
            .Input = alert->Get<bool>("input")};
  }

  IScriptEventDispatcher& _dispatcher;
};

}  // namespace

void AlertBridge::Load(IEventDispatcher& dispatcher) {
  Bridge::Load(dispatcher);
  AddListener<AlertAction>(dispatcher, {this, &AlertBridge::OnAlert});
}

void AlertBridge::Load(IScriptEventDispatcher& dispatcher) {
  dispatcher.AddParser(std::make_shared<AlertActionParser>(dispatcher));
}

void AlertBridge::Dispose() {
  // The object and method must be the same pair as in `Load` for the listener to be found.
  if (_dispatcher) RemoveListener<AlertAction>(*_dispatcher, {this, &AlertBridge::OnAlert});
}

void AlertBridge::OnAlert(const AlertAction& action) {
  const std::shared_ptr<Alert::IAlertView> alert = _prototype.Clone();
  alert->SetTitle(action.Title);
  alert->SetMessage(action.Message);
  alert->SetButtons(action.Buttons);
  alert->SetSignature(action.Signature);
  alert->SetInput(action.Input);
  // A shown alert keeps itself until its callback has returned.
  alert->Show({this, [this, shown = alert.get(), actions = action.Actions](int button) {
                 // `shown` is a plain pointer because the alert holds this callback, and an owning
                 // one would make a cycle. The actions are copied, as `action` may be gone by the
                 // time of the press.
                 try {
                   // With three buttons and two actions, button 2 raises nothing.
                   if (button >= 0 && button < std::ssize(actions)) Raise(Engine::At(actions, button));
                 } catch (...) {
                   shown->Dispose();
                   throw;
                 }
                 shown->Dispose();
               }});
}

}  // namespace Quarrow::ScriptEvents
