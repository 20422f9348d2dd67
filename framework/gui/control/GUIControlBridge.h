#pragma once

#include "framework/gui/control/UIViewController.h"
#include "framework/scripts/Bridge.h"

namespace Quarrow::ScriptEvents {

using GUIControl::UIViewController;

// The pointers hold during the raise, even for a controller that is being destroyed.
struct UIViewControllerAwakeEvent {
  UIViewController* Controller = nullptr;
};
struct UIViewControllerStateChangeEvent {
  UIViewController* Controller = nullptr;
  UIViewController::ViewState State = UIViewController::ViewState::Initial;
};
struct UIViewControllerInstantiateEvent {
  UIViewController* Controller = nullptr;
  Engine::SceneObject* Object = nullptr;
};

namespace UIViewControllerScriptEventsExtension {

/// The full name of its class, such as "Quarrow.GameLoading.GameLoadingController".
std::string GetScriptEventId(const UIViewController& controller);

}  // namespace UIViewControllerScriptEventsExtension

/// Raises the life of the framework's screens, under names that begin with "event.gui.". An installer that
/// wants these events binds it with `BindBridge`.
class GUIControlBridge final : public Bridge {
 public:
  GUIControlBridge();

  using Bridge::Load;
  void Load(IScriptEventDispatcher& dispatcher) override;
  /// The controllers that have woken are still followed.
  void Dispose() override;

 private:
  void OnAwake(UIViewController& controller);
  void OnStateChange(UIViewController& controller, UIViewController::ViewState state);
  void OnInstantiate(UIViewController& controller, Engine::SceneObject& object);
};

}  // namespace Quarrow::ScriptEvents
