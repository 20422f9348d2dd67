#pragma once

#include "framework/core/scene/SceneBehaviourSingleton.h"
#include "game/services/scenes/SceneLoadingArgs.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Services {

/// The game's one way to the engine's scene loader. It knows what is loaded, and announces each load.
///
/// It follows one load at a time: a scene that is asked for during another load is announced to nobody, and
/// its callback never runs. Ask for the next scene in the callback of the one before.
class SceneManager final : public Quarrow::Utils::SceneBehaviourSingleton<SceneManager> {
 public:
  using StepCallback = SceneLoadingArgs::StepCallback;

  static constexpr float PercentTriggerSceneLoaded = 0.9f;

  Event<const SceneLoadingArgs&> SceneWillLoad;
  /// After the load's own callback.
  Event<const SceneLoadingArgs&> SceneDidLoad;

  // These call back once, in the next frame.
  void ChangeSceneTo(std::string sceneName, StepCallback finishedCallback = {});
  void AddScene(std::string sceneName, StepCallback finishedCallback = {});
  /// Calls back for the last one; without any, not at all.
  void AddScenes(const std::vector<std::string>& sceneNames, const StepCallback& finishedCallback = {});

  // These call back in every frame of the load.
  void AddSceneAsync(std::string sceneName, StepCallback finishedCallback = {});
  /// The scene stays in memory until the callback's record is told to activate it.
  void AddSceneAsyncWaitActivation(std::string sceneName, StepCallback finishedCallback = {});
  void ChangeSceneToAsync(std::string sceneName, bool activateOnLoad, StepCallback finishedCallback = {});

  bool IsLoadingScene() const { return _current != nullptr; }
  SceneLoadingArgs* GetCurrentlyLoadingSceneArgs() const { return _current.get(); }
  /// In the order of loading.
  const std::vector<std::string>& GetLoadedScenes() const { return _loadedScenes; }
  bool IsThisSceneLoaded(std::string_view sceneName) const;
  /// The scene that was active when the manager was first asked for.
  const std::string& GetInitialSceneName() const { return _initialSceneName; }
  int GetInitialSceneIndex() const { return _initialSceneIndex; }

 private:
  using Load = std::shared_ptr<SceneLoadingArgs>;

  void SingletonAwakened() override;
  /// False where another load is being followed.
  bool Begin(const Load& load);
  void LoadNow(const Load& load);
  void LoadAsync(const Load& load, bool activateOnLoad);
  Routine FinishNextFrame();
  Routine FollowAsync(Load load, bool activateOnLoad);
  void Finish();

  std::string _initialSceneName;
  int _initialSceneIndex = -1;
  std::vector<std::string> _loadedScenes;
  Load _current;

  BOOST_DESCRIBE_CLASS(SceneManager, (SingletonBehaviour), (), (), ())
};

}  // namespace KT::Common::Services
