/*
 * Turns the life of view controllers into script events. The bridge listens to the awake event
 * that all controllers share, and from there follows the state changes and instantiated objects of
 * each one that wakes. Its handlers pack their arguments into small event structs and raise them.
 * The serializers that Load gives to the dispatcher turn these structs into attributes, where a
 * controller appears by its class name and not as a pointer.
 */
#include "framework/gui/control/GUIControlBridge.h"

#include "framework/attributes/MakeDic.h"

namespace Quarrow::ScriptEvents {

using Attributes::MakeDic;
using UIViewControllerScriptEventsExtension::GetScriptEventId;

// This names the class and not the instance, so two controllers of one class have the same id. The
// engine must know the class, or there is no type to find.
std::string UIViewControllerScriptEventsExtension::GetScriptEventId(const UIViewController& controller) {
  return Engine::Require(Engine::FindType(controller))->FullName;
}

namespace {

class UIViewControllerAwakeEventSerializer final
    : public BaseScriptEventSerializer<UIViewControllerAwakeEvent> {
 public:
  UIViewControllerAwakeEventSerializer() : BaseScriptEventSerializer("event.gui.controller_awake") {}

 private:
  std::shared_ptr<Attr> SerializeEvent(const UIViewControllerAwakeEvent& event) override {
    // The id is the whole value here, while the other two events put it in a dictionary under
    // "controller".
    return Attributes::MakeValue(GetScriptEventId(*event.Controller));
  }
};

class UIViewControllerStateChangeEventSerializer final
    : public BaseScriptEventSerializer<UIViewControllerStateChangeEvent> {
 public:
  UIViewControllerStateChangeEventSerializer()
      : BaseScriptEventSerializer("event.gui.controller_state_change") {}

 private:
  std::shared_ptr<Attr> SerializeEvent(const UIViewControllerStateChangeEvent& event) override {
    // The state's number picks the name, so the list must keep the order of ViewState. Number 2
    // gives "Hidden"; a state inserted only in the enum would shift the names after it.
    static constexpr const char* kStates[] = {"Initial",      "Shown",      "Hidden",   "Appearing",
                                              "Disappearing", "Destroying", "Destroyed"};
    return MakeDic(
        {{"controller", GetScriptEventId(*event.Controller)}, {"state", Engine::At(kStates, event.State)}});
  }
};

class UIViewControllerInstantiateEventSerializer final
    : public BaseScriptEventSerializer<UIViewControllerInstantiateEvent> {
 public:
  UIViewControllerInstantiateEventSerializer()
      : BaseScriptEventSerializer("event.gui.controller_instantiate") {}

 private:
  std::shared_ptr<Attr> SerializeEvent(const UIViewControllerInstantiateEvent& event) override {
    return MakeDic(
        {{"controller", GetScriptEventId(*event.Controller)}, {"object", event.Object->GetName()}});
  }
};

}  // namespace

// Controllers that woke before the bridge was made are not followed, since their awake event has
// passed.
GUIControlBridge::GUIControlBridge() {
  UIViewController::AwakeEvent.Add({this, &GUIControlBridge::OnAwake});
}

void GUIControlBridge::Load(IScriptEventDispatcher& dispatcher) {
  dispatcher.AddSerializer(std::make_shared<UIViewControllerAwakeEventSerializer>());
  dispatcher.AddSerializer(std::make_shared<UIViewControllerStateChangeEventSerializer>());
  dispatcher.AddSerializer(std::make_shared<UIViewControllerInstantiateEventSerializer>());
}

void GUIControlBridge::Dispose() {
  UIViewController::AwakeEvent.Remove({this, &GUIControlBridge::OnAwake});
}

void GUIControlBridge::OnAwake(UIViewController& controller) {
  // Subscribing comes before the raise, so that what a listener to the awake event sets off in the
  // controller is reported too.
  controller.ViewEvent.Add({this, &GUIControlBridge::OnStateChange});
  controller.InstantiateEvent.Add({this, &GUIControlBridge::OnInstantiate});
  Raise(UIViewControllerAwakeEvent{&controller});
}

void GUIControlBridge::OnStateChange(UIViewController& controller, UIViewController::ViewState state) {
  Raise(UIViewControllerStateChangeEvent{&controller, state});
}

void GUIControlBridge::OnInstantiate(UIViewController& controller, Engine::SceneObject& object) {
  Raise(UIViewControllerInstantiateEvent{&controller, &object});
}

}  // namespace Quarrow::ScriptEvents
