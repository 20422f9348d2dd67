/*
 * Runs the localize configuration over screens and their new objects as the event dispatcher
 * reports them. Listening begins in the constructor and ends with Dispose, which has to name the
 * same events and methods for the removal to match. The configuration is held by plain reference
 * and must outlive the listening.
 */
#include "framework/services/locale/UILocalizationUpdater.h"

#include "framework/gui/control/GUIControlBridge.h"
#include "framework/services/locale/LocalizeAttribute.h"

namespace Quarrow::Locale {

using InstantiateEvent = ScriptEvents::UIViewControllerInstantiateEvent;
using StateChangeEvent = ScriptEvents::UIViewControllerStateChangeEvent;

UILocalizationUpdater::UILocalizationUpdater(LocalizeAttributeConfiguration& attrConfig,
                                             ScriptEvents::IEventDispatcher& dispatcher)
    : _attrConfig(attrConfig), _dispatcher(&dispatcher) {
  AddListener<StateChangeEvent>(dispatcher, {this, &UILocalizationUpdater::OnStateChange});
  AddListener<InstantiateEvent>(dispatcher, {this, &UILocalizationUpdater::OnInstantiate});
}

void UILocalizationUpdater::Dispose() {
  // An empty reference leaves nothing to unsubscribe from, and must not be dereferenced below.
  if (!_dispatcher) return;
  RemoveListener<StateChangeEvent>(*_dispatcher.Get(), {this, &UILocalizationUpdater::OnStateChange});
  RemoveListener<InstantiateEvent>(*_dispatcher.Get(), {this, &UILocalizationUpdater::OnInstantiate});
}

void UILocalizationUpdater::OnStateChange(const StateChangeEvent& event) {
  using enum GUIControl::UIViewController::ViewState;
  // Other states are ignored. Text that is set between these two is still picked up by the second
  // pass.
  if (event.State == Appearing || event.State == Shown) _attrConfig.Apply(event.Controller);
}

void UILocalizationUpdater::OnInstantiate(const InstantiateEvent& event) {
  for (Engine::Component* component : event.Object->GetComponents()) _attrConfig.Apply(component);
}

}  // namespace Quarrow::Locale
