#include "game/ui/loading/SceneTransitionManager.h"

#include "engine/resources/Assets.h"
#include "engine/scene/World.h"
#include "game/assets/DownloadManager.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/services/scenes/ISceneController.h"
#include "game/services/scenes/SceneManager.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/ui/loading/LoadingScreenViewController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Services {
namespace {

Ref<SceneTransitionManager> instance;

/// The empty one, the new one, and the two that come with it. What is left of the loading bar is for building
/// the map or the battle in them.
constexpr int kScenesOfASwitch = 4;

bool Mentions(const std::string& text, std::string_view smallWord) {
  return !std::ranges::search(text, smallWord, {}, [](unsigned char c) { return std::tolower(c); }).empty();
}

/// Keeps the result of a download for the routine that waits for it.
struct DownloadResult : Watched {
  void Set(const std::string& message) { Message = message; }
  std::string Message;
};

}  // namespace

SceneTransitionManager& SceneTransitionManager::GetInstance() {
  if (!instance) {
    SceneObject* object = Engine::Create("SceneTransitionManager");
    Engine::World::Get().GetScenes().Keep(*object);
    instance = object->Add<SceneTransitionManager>();
    SceneManager::GetInstance()->SceneDidLoad.Add(
        {instance.Get(), [](const SceneLoadingArgs&) { instance->OnSceneDidLoad(); }});
    ResetRegisteredEvents();
  }
  return *instance;
}

void SceneTransitionManager::ResetRegisteredEvents() {
  Listen<Events::SceneLoadedEvent>({&GetInstance(), &SceneTransitionManager::OnSceneLoaded});
}

void SceneTransitionManager::CancelSwitch() {
  SceneTransitionManager& self = GetInstance();
  self.StopRoutines();
  self._switch = std::make_unique<Watched>();
  self._hasSceneError = false;
  // It would lie over the splash screen until the next scene is ready.
  self.GetLoadingScreen().HideView();
}

void SceneTransitionManager::SwitchToScene(const std::string& sceneName) {
  SceneTransitionManager& self = GetInstance();
  self.LeaveScene(sceneName, {self._switch.get(), [&self, sceneName] {
                                self.LeavingScene();
                                self._hasSceneError = false;
                                self.Download(sceneName);
                              }});
}

void SceneTransitionManager::ReturnToBuildmapScene(const std::string& sceneName, bool withError) {
  SceneTransitionManager& self = GetInstance();
  self._hasSceneError = withError;
  self.ReturningToBuildmap();
  self.LeaveScene(sceneName, {self._switch.get(), [&self, sceneName] { self.EnterScene(sceneName); }});
}

void SceneTransitionManager::LeaveScene(const std::string& nextScene, Callback<void()> then) {
  const Callback<void()> leave(_switch.get(), [this, then] {
    LeavingScene();
    SceneManager::GetInstance()->ChangeSceneTo(SceneNames::kLoading,
                                               {_switch.get(), [then](SceneLoadingArgs&) { then(); }});
  });
  if (GetLoadingScreen().IsCovering()) return leave();
  _scenesLoaded = 0;
  GetLoadingScreen()
      .SetIsLoadingArena(Mentions(nextScene, "arena"))
      .SetCastleLevel(ServiceLocator::GetUserData()->GetLevel())
      .ShowView(leave);
}

void SceneTransitionManager::OnSceneDidLoad() {
  if (GetLoadingScreen().IsCovering())
    GetLoadingScreen().UpdateProgress(static_cast<float>(++_scenesLoaded) / (kScenesOfASwitch + 1));
}

void SceneTransitionManager::Download(const std::string& sceneName) {
  const DownloadCallback goOn(_switch.get(), [this](const std::string& message) {
    if (IsError(message)) {
      ReturnToBuildmapScene(SceneNames::kBuildmap, true);
    } else if (!_hasSceneError) {
      EnterScene(message);
    }
  });
  Run(DownloadAndGoToSceneWithoutTransition(sceneName, goOn));
}

void SceneTransitionManager::EnterScene(const std::string& sceneName) {
  SceneManager::GetInstance()->ChangeSceneTo(sceneName,
                                             {_switch.get(), [](SceneLoadingArgs& load) {
                                                FreeResources();
                                                Service<IGameFlow>()->LoadGameScene(load.GetSceneName());
                                              }});
}

Routine SceneTransitionManager::DownloadAndGoToSceneWithoutTransition(std::string sceneName,
                                                                      DownloadCallback callback) {
  DownloadManager& downloads = DownloadManager::GetInstance();
  if (!Mentions(sceneName, "arena")) {
    co_yield NextFrame{};
  } else if (!downloads.ContainedInSucceedRequests(sceneName)) {
    downloads.StartDownload(sceneName);
    co_yield NextFrame{};
    co_yield NextFrame{};
    if (!downloads.ContainedInSucceedRequests(sceneName)) {
      const auto* training = ServiceLocator::GetGameData()->GetLeagues().GetTrainingLeagueModel();
      DownloadResult result;
      const DownloadCallback keep(&result, &DownloadResult::Set);
      Routine download = downloads.WaitDownload(Engine::Require(training)->BattleSceneBundle,
                                                DownloadManager::kDefaultPriority, keep);
      co_yield download;
      sceneName = result.Message.empty() ? "Error: the download was stopped" : result.Message;
      if (!IsError(sceneName)) co_yield NextFrame{};
    }
  }
  callback(sceneName);
}

bool SceneTransitionManager::IsError(const std::string& message) {
  return Mentions(message, "error");
}

bool SceneTransitionManager::IsSwitching() {
  return GetInstance().GetLoadingScreen().IsShown();
}

void SceneTransitionManager::OnSceneLoaded(const Events::SceneLoadedEvent& /*event*/) {
  GetLoadingScreen().HideView();
  if (!std::exchange(_hasSceneError, false)) return;
  Make<PopupErrorViewController>(Localize("HUD_ARENA_LOADED_ERROR"),
                                 Localize("HUD_ARENA_LOADED_ERROR_DESCRIPTION"),
                                 Localize("HUD_BUTTON_OK_KEY"))
      ->ShowView();
}

void SceneTransitionManager::UpdateLoadProgress(const std::string& message, float percent) {
  GetLoadingScreen().UpdateProgress(message, percent);
}

void SceneTransitionManager::FreeResources() {
  Engine::Assets::Get().UnloadUnused();
}

SceneTransitionManager::LoadingScreen& SceneTransitionManager::GetLoadingScreen() {
  if (!_viewController) _viewController = Make<LoadingScreen>();
  return *_viewController;
}

}  // namespace KT::Common::Services
