#pragma once

#include "framework/scripts/Bridge.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::ScriptEvents {

// These four come once for each priority of the app's list, just before the actions of that priority.
struct AppWillGoBackgroundEvent {
  int Priority = 0;
};
struct AppGameWasLoadedEvent {
  int Priority = 0;
};
/// It has no name for scripts.
struct AppAfterGameWasLoadedEvent {
  int Priority = 0;
};
struct AppGameWillRestartEvent {
  int Priority = 0;
};

struct AppWasOnBackgroundEvent {};
struct AppWasCoveredEvent {};
struct AppReceivedMemoryWarningEvent {};
struct AppQuitEvent {};
struct AppOpenedFromSourceEvent {
  AppEvents::AppSource Source;
};
struct AppLevelWasLoadedEvent {
  /// The index of the scene.
  int Level = 0;
};

/// Raises what happens to the app, under names that begin with "event.app.".
class AppEventsBridge final : public Bridge {
 public:
  explicit AppEventsBridge(AppEvents::IAppEvents& appEvents);

  using Bridge::Load;
  void Load(IScriptEventDispatcher& dispatcher) override;
  void Dispose() override;

 private:
  template <class T>
  void RaiseWith(int number) {
    Raise(T{number});
  }
  void OnWasOnBackground() { Raise(AppWasOnBackgroundEvent()); }
  void OnWasCovered() { Raise(AppWasCoveredEvent()); }
  void OnMemoryWarning() { Raise(AppReceivedMemoryWarningEvent()); }
  void OnQuit() { Raise(AppQuitEvent()); }
  void OnOpenedFromSource(const AppEvents::AppSource& source) { Raise(AppOpenedFromSourceEvent{source}); }
  Engine::Routine AfterGameWasLoaded(int priority);
  /// Calls `change(list, listener)` for everything that the bridge listens to.
  template <class Change>
  void ChangeListeners(Change change);

  Engine::Ref<AppEvents::IAppEvents> _appEvents;
};

}  // namespace Quarrow::ScriptEvents
