#pragma once

#include "engine/core/Event.h"
#include "framework/core/scheduling/PriorityAction.h"
#include "framework/core/scheduling/PriorityCoroutineAction.h"
#include "framework/services/appevents/AppSource.h"

namespace Quarrow::AppEvents {

/// What happens to the app as a whole. In the lists, the highest priority runs first:
///
///     events.GetWillGoBackground().Add(-25, {this, &CommandQueue::SendNow});
///     events.ApplicationQuit.Add({this, &CommandQueue::Stop});
class IAppEvents {
 public:
  virtual ~IAppEvents() = default;

  virtual Utils::PriorityAction& GetWillGoBackground() = 0;
  /// The app has come back.
  virtual Utils::PriorityAction& GetWasOnBackground() = 0;
  /// Runs after every load, also after a restart.
  virtual Utils::PriorityAction& GetGameWasLoaded() = 0;
  virtual Utils::PriorityCoroutineAction& GetAfterGameWasLoaded() = 0;
  /// A restart is nothing more than a run of this list: its actions do the work.
  virtual Utils::PriorityAction& GetGameWillRestart() = 0;

  /// The app is visible again after something covered it, without having been in the background.
  Engine::Event<> WasCovered;
  Engine::Event<> ReceivedMemoryWarning;
  /// At the start, also without a link, and on each return from the background.
  Engine::Event<const AppSource&> OpenedFromSource;
  /// At most once in a run.
  Engine::Event<> ApplicationQuit;
  /// With the scene's index.
  Engine::Event<int> LevelWasLoaded;

  /// The latest opening link; null until the platform has told it.
  virtual const AppSource* GetSource() const = 0;

  virtual void TriggerMemoryWarning() = 0;
  virtual void TriggerWillGoBackground() = 0;
  virtual void TriggerWasOnBackground() = 0;
  /// Runs `GameWasLoaded`, then starts `AfterGameWasLoaded`.
  virtual void TriggerGameWasLoaded() = 0;
  virtual void TriggerGameWillRestart() = 0;
  virtual void TriggerApplicationQuit() = 0;
};

/// Found without their namespace: `RestartGame(events)`.
inline namespace AppEventsExtension {

using Action = Engine::Callback<void()>;
using LevelListener = Utils::PriorityAction::LevelListener;

void RegisterWillGoBackground(IAppEvents& events, int priority, Action action);
void RegisterWillGoBackground(IAppEvents& events, LevelListener listener);
void UnregisterWillGoBackground(IAppEvents& events, const Action& action);
void UnregisterWillGoBackground(IAppEvents& events, const LevelListener& listener);

void RegisterGameWasLoaded(IAppEvents& events, int priority, Action action);
void RegisterGameWasLoaded(IAppEvents& events, LevelListener listener);
void UnregisterGameWasLoaded(IAppEvents& events, const Action& action);
void UnregisterGameWasLoaded(IAppEvents& events, const LevelListener& listener);

void RegisterGameWillRestart(IAppEvents& events, int priority, Action action);
void RegisterGameWillRestart(IAppEvents& events, LevelListener listener);
void UnregisterGameWillRestart(IAppEvents& events, const Action& action);
void UnregisterGameWillRestart(IAppEvents& events, const LevelListener& listener);

void RestartGame(IAppEvents& events);
/// Sends the app to the back, where it keeps running. Whether the phone did so.
bool QuitGame(IAppEvents& events);
/// Raises `ApplicationQuit` and ends the program after this frame.
void KillGame(IAppEvents& events);

}  // namespace AppEventsExtension
}  // namespace Quarrow::AppEvents
