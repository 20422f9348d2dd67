#include "game/services/scenes/SceneManager.h"

#include "engine/scene/World.h"
#include "game/services/Breadcrumbs.h"

namespace KT::Common::Services {
namespace {

Engine::Scenes& GetScenes() {
  return Engine::World::Get().GetScenes();
}

Engine::SceneMode GetMode(const SceneLoadingArgs& load) {
  return load.IsLoadingAdditive() ? Engine::SceneMode::Add : Engine::SceneMode::Replace;
}

/// Switches to its scene in its first frame.
class LoadScene final : public Component {
  void OnStart() override {
    if (GetScenes().GetActive().GetName() != _sceneName)
      SceneManager::GetInstance()->ChangeSceneTo(_sceneName);
  }

  std::string _sceneName;

  BOOST_DESCRIBE_CLASS(LoadScene, (), (), (), (_sceneName))
};

ENGINE_REGISTER([] {
  Engine::Register<SceneManager>("KT.Common.Services.SceneManager");
  Engine::Register<LoadScene>("LoadScene");
});

}  // namespace

void SceneManager::SingletonAwakened() {
  _initialSceneName = GetScenes().GetActive().GetName();
  _initialSceneIndex = GetScenes().GetActive().GetIndex();
  _loadedScenes = {_initialSceneName};
  PrintLog("Game started with scene {0}", _initialSceneName);
}

bool SceneManager::IsThisSceneLoaded(std::string_view sceneName) const {
  return std::ranges::find(_loadedScenes, sceneName) != _loadedScenes.end();
}

void SceneManager::ChangeSceneTo(std::string sceneName, StepCallback finishedCallback) {
  LoadNow(
      std::make_shared<SceneLoadingArgs>(std::move(sceneName), false, false, std::move(finishedCallback)));
}

void SceneManager::AddScene(std::string sceneName, StepCallback finishedCallback) {
  LoadNow(std::make_shared<SceneLoadingArgs>(std::move(sceneName), true, false, std::move(finishedCallback)));
}

void SceneManager::AddScenes(const std::vector<std::string>& sceneNames,
                             const StepCallback& finishedCallback) {
  for (const std::string& name : sceneNames) {
    if (&name == &sceneNames.back()) return AddScene(name, finishedCallback);
    if (Begin(std::make_shared<SceneLoadingArgs>(name, true, false, nullptr))) _current = nullptr;
    GetScenes().Load(name, Engine::SceneMode::Add);
    _loadedScenes.push_back(name);
  }
}

void SceneManager::AddSceneAsync(std::string sceneName, StepCallback finishedCallback) {
  LoadAsync(std::make_shared<SceneLoadingArgs>(std::move(sceneName), true, true, std::move(finishedCallback)),
            true);
}

void SceneManager::AddSceneAsyncWaitActivation(std::string sceneName, StepCallback finishedCallback) {
  LoadAsync(std::make_shared<SceneLoadingArgs>(std::move(sceneName), true, true, std::move(finishedCallback)),
            false);
}

void SceneManager::ChangeSceneToAsync(std::string sceneName, bool activateOnLoad,
                                      StepCallback finishedCallback) {
  LoadAsync(
      std::make_shared<SceneLoadingArgs>(std::move(sceneName), false, true, std::move(finishedCallback)),
      activateOnLoad);
}

bool SceneManager::Begin(const Load& load) {
  PrintLog("Start {0}", *load);
  if (_current) return false;
  _current = load;
  LeaveBreadcrumb("Scene Will Load " + load->ToString());
  SceneWillLoad(*load);
  return true;
}

void SceneManager::LoadNow(const Load& load) {
  const bool isFollowed = Begin(load);
  GetScenes().Load(load->GetSceneName(), GetMode(*load));
  if (isFollowed) Run(FinishNextFrame());
}

Routine SceneManager::FinishNextFrame() {
  co_yield NextFrame{};
  Finish();
}

void SceneManager::LoadAsync(const Load& load, bool activateOnLoad) {
  if (Begin(load)) {
    Run(FollowAsync(load, activateOnLoad));
  } else {
    GetScenes().LoadAsync(load->GetSceneName(), GetMode(*load));
  }
}

Routine SceneManager::FollowAsync(Load load, bool activateOnLoad) {
  const auto operation = GetScenes().LoadAsync(load->GetSceneName(), GetMode(*load));
  load->SaveAsyncOperationReference(operation, activateOnLoad);
  while (operation->GetProgress() < (activateOnLoad ? 1 : PercentTriggerSceneLoaded)) {
    load->NotifySceneLoadingProgress(operation->GetProgress());
    co_yield NextFrame{};
  }
  if (!activateOnLoad) load->NotifySceneLoaded();
  while (!operation->IsDone()) co_yield NextFrame{};
  Finish();
}

void SceneManager::Finish() {
  // The callback may ask for the next scene.
  const Load load = std::exchange(_current, nullptr);
  if (!load->IsLoadingAdditive()) _loadedScenes.clear();
  _loadedScenes.push_back(load->GetSceneName());
  load->NotifySceneLoadedAndActive();
  SceneDidLoad(*load);
  LeaveBreadcrumb("Scene Loaded " + load->ToString());
}

}  // namespace KT::Common::Services
