#pragma once

#include "framework/services/appevents/BaseAppEvents.h"

namespace Quarrow::AppEvents {

/// The app events of the client: it makes the component for the platform that it runs on, and speaks for it.
/// Once that is gone, the lists are spare ones that never run, and the triggers do nothing.
class QuarrowAppEvents final : public IAppEvents, public virtual IDisposable, public Engine::Watched {
 public:
  /// Without a parent, the component's object survives scene loads by itself.
  explicit QuarrowAppEvents(Engine::SceneObject* parent);

  Utils::PriorityAction& GetWillGoBackground() override { return Pick(&IAppEvents::GetWillGoBackground); }
  Utils::PriorityAction& GetWasOnBackground() override { return Pick(&IAppEvents::GetWasOnBackground); }
  Utils::PriorityAction& GetGameWasLoaded() override { return Pick(&IAppEvents::GetGameWasLoaded); }
  Utils::PriorityCoroutineAction& GetAfterGameWasLoaded() override;
  Utils::PriorityAction& GetGameWillRestart() override { return Pick(&IAppEvents::GetGameWillRestart); }
  const AppSource* GetSource() const override { return _appEvents ? _appEvents->GetSource() : nullptr; }

  void TriggerMemoryWarning() override { Forward(&IAppEvents::TriggerMemoryWarning); }
  void TriggerWillGoBackground() override { Forward(&IAppEvents::TriggerWillGoBackground); }
  void TriggerWasOnBackground() override { Forward(&IAppEvents::TriggerWasOnBackground); }
  void TriggerGameWasLoaded() override { Forward(&IAppEvents::TriggerGameWasLoaded); }
  void TriggerGameWillRestart() override { Forward(&IAppEvents::TriggerGameWillRestart); }
  void TriggerApplicationQuit() override { Forward(&IAppEvents::TriggerApplicationQuit); }

  /// Destroys the component; its object stays.
  void Dispose() override { Engine::Destroy(_appEvents); }

 private:
  Utils::PriorityAction& Pick(Utils::PriorityAction& (IAppEvents::*list)());
  void Forward(void (IAppEvents::*trigger)());
  template <class... A>
  void Relay(Engine::Event<A...> IAppEvents::*event);

  Engine::Ref<BaseAppEvents> _appEvents;
  Utils::PriorityAction _default;
  Utils::PriorityCoroutineAction _defaultCoroutine;
};

}  // namespace Quarrow::AppEvents
