/*
 * Free functions that shorten the use of IAppEvents: they add and remove listeners for going to
 * the background, loading and restarting, and they restart, leave or end the game. The callback's
 * type picks the overload, so an Action comes with a priority and a LevelListener without one.
 */
#include "engine/scene/World.h"
#include "framework/core/platform/AndroidContext.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::AppEvents {
// Being inline, the namespace needn't be named: callers find these functions directly in
// Quarrow::AppEvents.
inline namespace AppEventsExtension {

void RegisterWillGoBackground(IAppEvents& events, int priority, Action action) {
  events.GetWillGoBackground().Add(priority, std::move(action));
}
void RegisterWillGoBackground(IAppEvents& events, LevelListener listener) {
  events.GetWillGoBackground().Add(std::move(listener));
}
void UnregisterWillGoBackground(IAppEvents& events, const Action& action) {
  events.GetWillGoBackground().Remove(action);
}
void UnregisterWillGoBackground(IAppEvents& events, const LevelListener& listener) {
  events.GetWillGoBackground().Remove(listener);
}

void RegisterGameWasLoaded(IAppEvents& events, int priority, Action action) {
  events.GetGameWasLoaded().Add(priority, std::move(action));
}
void RegisterGameWasLoaded(IAppEvents& events, LevelListener listener) {
  events.GetGameWasLoaded().Add(std::move(listener));
}
void UnregisterGameWasLoaded(IAppEvents& events, const Action& action) {
  events.GetGameWasLoaded().Remove(action);
}
void UnregisterGameWasLoaded(IAppEvents& events, const LevelListener& listener) {
  events.GetGameWasLoaded().Remove(listener);
}

void RegisterGameWillRestart(IAppEvents& events, int priority, Action action) {
  events.GetGameWillRestart().Add(priority, std::move(action));
}
void RegisterGameWillRestart(IAppEvents& events, LevelListener listener) {
  events.GetGameWillRestart().Add(std::move(listener));
}
void UnregisterGameWillRestart(IAppEvents& events, const Action& action) {
  events.GetGameWillRestart().Remove(action);
}
void UnregisterGameWillRestart(IAppEvents& events, const LevelListener& listener) {
  events.GetGameWillRestart().Remove(listener);
}

// Only raises the event; the restart itself is up to those who listen.
void RestartGame(IAppEvents& events) {
  events.TriggerGameWillRestart();
}

// Sends the task to the background and tells whether that worked. The process lives on, and no
// quit event is raised here.
bool QuitGame(IAppEvents&) {
  return Engine::As<bool>(Base::AndroidContext::CurrentActivity()->Call("moveTaskToBack", {true}));
}

// The quit event goes first, so that its listeners run before the activity is told to finish. If
// the platform call throws, the engine's own Quit takes its place.
void KillGame(IAppEvents& events) {
  events.TriggerApplicationQuit();
  try {
    Base::AndroidContext::CurrentActivity()->Call("finishAndRemoveTask", {});
  } catch (const Engine::PlatformError&) {
    Engine::World::Get().Quit();
  }
}

}  // namespace AppEventsExtension
}  // namespace Quarrow::AppEvents
