/*
 * Keeps the listener lists, the latest source and the quit flag that the platform components
 * share, and turns each trigger into a run of its list or event. Platform code calls `SetSource`
 * before `OnOpenedFromSource`, so that listeners are handed the new link. A quit comes from the
 * engine through `OnQuit` or from the game through the trigger, and both meet in
 * `TriggerApplicationQuit`.
 */
#pragma once

#include <optional>

#include "engine/scene/Scenes.h"
#include "framework/core/IDisposable.h"
#include "framework/services/appevents/IAppEvents.h"

namespace Quarrow::AppEvents {

/// Holds the lists, and reports the quit and the scene loads. A subclass adds its platform's signals.
class BaseAppEvents : public Engine::Component,
                      public IAppEvents,
                      public Utils::ICoroutineRunner,
                      public virtual IDisposable {
 public:
  Utils::PriorityAction& GetWillGoBackground() override { return _willGoBackground; }
  Utils::PriorityAction& GetWasOnBackground() override { return _wasOnBackground; }
  Utils::PriorityAction& GetGameWasLoaded() override { return _gameWasLoaded; }
  Utils::PriorityCoroutineAction& GetAfterGameWasLoaded() override { return _afterGameWasLoaded; }
  Utils::PriorityAction& GetGameWillRestart() override { return _gameWillRestart; }
  // The pointer leads into `_source`, so the next `SetSource` changes what a caller still holds.
  const AppSource* GetSource() const override { return _source ? &*_source : nullptr; }

  void TriggerMemoryWarning() override { ReceivedMemoryWarning(); }
  void TriggerWillGoBackground() override { _willGoBackground.Run(); }
  void TriggerWasOnBackground() override { _wasOnBackground.Run(); }
  void TriggerGameWasLoaded() override;
  void TriggerGameWillRestart() override { _gameWillRestart.Run(); }
  void TriggerApplicationQuit() override;

  /// Level listeners stay, and so do the listeners of the quit and of scene loads.
  void Dispose() override;

  std::shared_ptr<Engine::RunningRoutine> StartCoroutine(Engine::Routine routine) override;
  void StopCoroutine(const std::shared_ptr<Engine::RunningRoutine>& running) override;

 protected:
  void OnWake() override;
  void SetSource(AppSource source) { _source = std::move(source); }
  // Before the first `SetSource`, listeners get an empty source, which counts as an opening from
  // the icon.
  void OnOpenedFromSource() { OpenedFromSource(_source.value_or(AppSource())); }

 private:
  void OnQuit() override { TriggerApplicationQuit(); }
  void OnSceneLoaded(Engine::Scene& scene, Engine::SceneMode) { LevelWasLoaded(scene.GetIndex()); }

  Utils::PriorityAction _willGoBackground;
  Utils::PriorityAction _wasOnBackground;
  Utils::PriorityAction _gameWasLoaded;
  // Takes this component as its coroutine runner, hence the `ICoroutineRunner` base.
  Utils::PriorityCoroutineAction _afterGameWasLoaded{this};
  Utils::PriorityAction _gameWillRestart;
  std::optional<AppSource> _source;
  // Set by the first quit and not reset, not even by `Dispose`.
  bool _hasQuit = false;
};

/// Without a platform's signals; what tests use: `Engine::Create("events")->Add<EmptyAppEvents>()`.
class EmptyAppEvents final : public BaseAppEvents {};

}  // namespace Quarrow::AppEvents
