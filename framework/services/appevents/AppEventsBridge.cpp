/*
 * Passes what happens to the app on to the script events. The constructor adds listeners to the
 * app's lists; each wraps its argument, if it has one, in an event struct and raises it. Load
 * gives the dispatcher the serializers that name these events for scripts and turn their fields
 * into attributes. Dispose takes the listeners off again, and has to run before the bridge is
 * destroyed, because they point to it.
 */
#include "framework/services/appevents/AppEventsBridge.h"

#include "framework/attributes/MakeDic.h"

namespace Quarrow::ScriptEvents {

using AppEvents::Action;
using AppEvents::AppSource;
using AppEvents::LevelListener;

namespace {

/// For an event whose argument is one number.
template <class T, int T::*Number>
class NumberSerializer final : public BaseScriptEventSerializer<T> {
 public:
  using BaseScriptEventSerializer<T>::BaseScriptEventSerializer;

 private:
  // The field is chosen at compile time, and scripts get the bare number: a Priority of 3 becomes
  // the value 3, not a dictionary.
  std::shared_ptr<Attr> SerializeEvent(const T& event) override {
    return Attributes::MakeValue(event.*Number);
  }
};

template <class T>
using PrioritySerializer = NumberSerializer<T, &T::Priority>;

using AppWillGoBackgroundEventSerializer = PrioritySerializer<AppWillGoBackgroundEvent>;
using AppGameWasLoadedEventSerializer = PrioritySerializer<AppGameWasLoadedEvent>;
using AppGameWillRestartEventSerializer = PrioritySerializer<AppGameWillRestartEvent>;
using AppLevelWasLoadedEventSerializer =
    NumberSerializer<AppLevelWasLoadedEvent, &AppLevelWasLoadedEvent::Level>;
using AppWasOnBackgroundEventSerializer = ScriptEventSerializer<AppWasOnBackgroundEvent>;
using AppWasCoveredEventSerializer = ScriptEventSerializer<AppWasCoveredEvent>;
using AppReceivedMemoryWarningEventSerializer = ScriptEventSerializer<AppReceivedMemoryWarningEvent>;
using AppQuitEventSerializer = ScriptEventSerializer<AppQuitEvent>;

class AppOpenedFromSourceEventSerializer final : public BaseScriptEventSerializer<AppOpenedFromSourceEvent> {
 public:
  using BaseScriptEventSerializer::BaseScriptEventSerializer;

 private:
  // Scripts get the address both whole and taken apart, so they needn't parse "uri" for its scheme
  // or parameters.
  std::shared_ptr<Attr> SerializeEvent(const AppOpenedFromSourceEvent& event) override {
    return Attributes::MakeDic({{"uri", event.Source.ToString()},
                                {"scheme", event.Source.GetScheme()},
                                {"params", Engine::Make<Attributes::AttrDic>(event.Source.GetParameters())}});
  }
};

}  // namespace

// The constructor and Dispose share this one list, so a listener that is added here is removed as
// well. The lists take callbacks of different types, which is why `change` has to be generic. Each
// call builds the listeners anew, so removal relies on callbacks with the same object and method
// being equal.
template <class Change>
void AppEventsBridge::ChangeListeners(Change change) {
  using Self = AppEventsBridge;
  AppEvents::IAppEvents& app = *_appEvents;
  change(app.GetWillGoBackground(), LevelListener(this, &Self::RaiseWith<AppWillGoBackgroundEvent>));
  change(app.GetGameWasLoaded(), LevelListener(this, &Self::RaiseWith<AppGameWasLoadedEvent>));
  change(app.GetGameWillRestart(), LevelListener(this, &Self::RaiseWith<AppGameWillRestartEvent>));
  change(app.GetAfterGameWasLoaded(),
         Engine::Callback<Engine::Routine(int)>(this, &Self::AfterGameWasLoaded));
  change(app.WasCovered, Action(this, &Self::OnWasCovered));
  change(app.ApplicationQuit, Action(this, &Self::OnQuit));
  change(app.ReceivedMemoryWarning, Action(this, &Self::OnMemoryWarning));
  change(app.LevelWasLoaded, LevelListener(this, &Self::RaiseWith<AppLevelWasLoadedEvent>));
  change(app.OpenedFromSource, Engine::Callback<void(const AppSource&)>(this, &Self::OnOpenedFromSource));
}

AppEventsBridge::AppEventsBridge(AppEvents::IAppEvents& appEvents) : _appEvents(&appEvents) {
  ChangeListeners([](auto& list, const auto& listener) { list.Add(listener); });
  // Kept out of ChangeListeners because this list is given a priority, which the shared lambda
  // doesn't pass. Dispose therefore has to remove it separately, too.
  appEvents.GetWasOnBackground().Add(0, {this, &AppEventsBridge::OnWasOnBackground});
}

void AppEventsBridge::Dispose() {
  // ChangeListeners dereferences the reference, so an empty one must be caught here.
  if (!_appEvents) return;
  ChangeListeners([](auto& list, const auto& listener) { list.Remove(listener); });
  _appEvents->GetWasOnBackground().Remove(Action(this, &AppEventsBridge::OnWasOnBackground));
}

// Scripts know an event by the name given here, so changing a name cuts off the scripts that use
// the old one.
void AppEventsBridge::Load(IScriptEventDispatcher& dispatcher) {
  using std::make_shared;
  dispatcher.AddSerializer(make_shared<AppWillGoBackgroundEventSerializer>("event.app.will_go_background"));
  dispatcher.AddSerializer(make_shared<AppGameWasLoadedEventSerializer>("event.app.game_was_loaded"));
  dispatcher.AddSerializer(make_shared<AppGameWillRestartEventSerializer>("event.app.game_will_restart"));
  dispatcher.AddSerializer(make_shared<AppLevelWasLoadedEventSerializer>("event.app.level_was_loaded"));
  dispatcher.AddSerializer(make_shared<AppOpenedFromSourceEventSerializer>("event.app.opened_from_source"));
  dispatcher.AddSerializer(make_shared<AppWasOnBackgroundEventSerializer>("event.app.was_on_background"));
  dispatcher.AddSerializer(make_shared<AppWasCoveredEventSerializer>("event.app.was_covered"));
  dispatcher.AddSerializer(make_shared<AppReceivedMemoryWarningEventSerializer>("event.app.memory_warning"));
  dispatcher.AddSerializer(make_shared<AppQuitEventSerializer>("event.app.quit"));
}

// The list takes routines, and co_return is what makes this method one. It awaits nothing, so it
// is done after the one raise.
Engine::Routine AppEventsBridge::AfterGameWasLoaded(int priority) {
  Raise(AppAfterGameWasLoadedEvent{priority});
  co_return;
}

}  // namespace Quarrow::ScriptEvents
