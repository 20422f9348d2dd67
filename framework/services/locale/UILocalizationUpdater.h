#pragma once

#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::ScriptEvents {
class IEventDispatcher;
struct UIViewControllerInstantiateEvent;
struct UIViewControllerStateChangeEvent;
}  // namespace Quarrow::ScriptEvents

namespace Quarrow::Locale {

class LocalizeAttributeConfiguration;

/// Localizes the marked members of a framework screen when it begins to appear and again when it is shown,
/// and those of the components at the top of whatever a screen instantiates.
class UILocalizationUpdater final : public virtual IDisposable, public Engine::Watched {
 public:
  UILocalizationUpdater(LocalizeAttributeConfiguration& attrConfig,
                        ScriptEvents::IEventDispatcher& dispatcher);
  void Dispose() override;

 private:
  void OnStateChange(const ScriptEvents::UIViewControllerStateChangeEvent& event);
  void OnInstantiate(const ScriptEvents::UIViewControllerInstantiateEvent& event);

  LocalizeAttributeConfiguration& _attrConfig;
  Engine::Ref<ScriptEvents::IEventDispatcher> _dispatcher;
};

}  // namespace Quarrow::Locale
