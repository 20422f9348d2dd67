#include "game/services/scenes/SceneLoadingArgs.h"

#include "engine/scene/Scenes.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/Format.h"

namespace KT::Common::Services {
namespace {

int nextId = 1;

/// Of the device, so that a login that sets the clock doesn't change how long a load took.
std::int64_t GetDeviceMilliseconds() {
  namespace TimeUtils = Quarrow::Utils::TimeUtils;
  return TimeUtils::GetTimestampMilliseconds(TimeUtils::GetDeviceNow());
}

}  // namespace

SceneLoadingArgs::SceneLoadingArgs(std::string sceneName, bool loadAdditive, bool loadAsync,
                                   StepCallback loadSceneStepCallback)
    : _sceneName(std::move(sceneName)),
      _isAdditive(loadAdditive),
      _isAsync(loadAsync),
      _stepCallback(std::move(loadSceneStepCallback)),
      _startTime(GetDeviceMilliseconds()) {
  if (_sceneName.empty()) throw Engine::ArgumentError("sceneName");
  _id = nextId++;
}

std::int64_t SceneLoadingArgs::GetElapsedMsecs() const {
  return (IsSceneActivated() ? _endTime : GetDeviceMilliseconds()) - _startTime;
}

std::string SceneLoadingArgs::ToString() const {
  return Quarrow::Utils::Format("Scene \"{0}\"{1}{2} Id:{3}", _sceneName, _isAdditive ? " Additive" : "",
                                _isAsync ? " Async" : "", _id);
}

void SceneLoadingArgs::SaveAsyncOperationReference(std::shared_ptr<Engine::SceneLoad> asyncOp,
                                                   bool activateOnLoad) {
  _asyncOp = std::move(asyncOp);
  _isActivationAllowed = activateOnLoad;
  _asyncOp->SetIsActivationAllowed(activateOnLoad);
}

void SceneLoadingArgs::ActivateScene() {
  _isActivationAllowed = true;
  if (_asyncOp) _asyncOp->SetIsActivationAllowed(true);
}

void SceneLoadingArgs::NotifySceneLoadingProgress(float progress) {
  if (IsSceneInMemory())
    throw Engine::InvalidOperationError("Scene load finished, Progress update not allowed");
  _progress = progress;
  _stepCallback(*this);
}

void SceneLoadingArgs::NotifySceneLoadedAndActive() {
  if (IsSceneActivated()) return;
  _endTime = GetDeviceMilliseconds();
  _asyncOp = nullptr;
  Reach(Stage::Active);
}

void SceneLoadingArgs::Reach(Stage stage) {
  _stage = stage;
  _progress = 1;
  _stepCallback(*this);
}

}  // namespace KT::Common::Services
