#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Callback.h"

namespace Engine {
class SceneLoad;
}

namespace KT::Common::Services {

/// One load of a scene, from the request to the end. Its requester hears of every step.
class SceneLoadingArgs {
 public:
  using StepCallback = Engine::Callback<void(SceneLoadingArgs&)>;

  SceneLoadingArgs(std::string sceneName, bool loadAdditive, bool loadAsync,
                   StepCallback loadSceneStepCallback);

  const std::string& GetSceneName() const { return _sceneName; }
  int GetId() const { return _id; }
  bool IsLoadingAdditive() const { return _isAdditive; }
  bool IsLoadingAsync() const { return _isAsync; }
  /// From 0 to 1.
  float GetLoadingProgress() const { return _progress; }
  bool IsSceneInMemory() const { return _stage != Stage::Loading; }
  bool IsSceneActivated() const { return _stage == Stage::Active; }
  bool IsSceneLoaded() const { return IsSceneActivated(); }

  /// In milliseconds of the wall clock; the end is 0 until the scene is active.
  std::int64_t GetEndTime() const { return _endTime; }
  std::int64_t GetElapsedMsecs() const;
  std::string ToString() const;

  void SaveAsyncOperationReference(std::shared_ptr<Engine::SceneLoad> asyncOp, bool activateOnLoad);
  bool IsSceneAutomaticallyActivatedOnLoad() const { return _isActivationAllowed; }
  /// Lets a load go on that waits before its activation.
  void ActivateScene();

  /// Throws once the scene is in memory.
  void NotifySceneLoadingProgress(float progress);
  void NotifySceneLoaded() { Reach(Stage::InMemory); }
  void NotifySceneLoadedAndActive();

 private:
  enum class Stage : int { Loading, InMemory, Active };

  void Reach(Stage stage);

  std::string _sceneName;
  bool _isAdditive;
  bool _isAsync;
  StepCallback _stepCallback;
  int _id;
  std::int64_t _startTime;
  std::int64_t _endTime = 0;
  std::shared_ptr<Engine::SceneLoad> _asyncOp;
  bool _isActivationAllowed = true;
  float _progress = 0;
  Stage _stage = Stage::Loading;
};

}  // namespace KT::Common::Services
