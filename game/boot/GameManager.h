#pragma once

#include "framework/core/scene/SceneBehaviourSingleton.h"
#include "game/services/Forward.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/services/scenes/ISceneController.h"
#include "game/utils/EngineNames.h"
#include "game/utils/Service.h"

namespace Quarrow::Attributes {
class Attr;
}
namespace KT::BuildMap::UI::SplashScreen::Controllers {
class SplashViewController;
}

namespace KT::Common::Services {

class FailureHandler;
class FrameworkServices;
class GameServices;
class SceneLoadingArgs;

/// Starts the game and leads it from scene to scene: the services, the splash screen, the login, and then the
/// battle that was left unfinished, the first training battle or the home map. A restart goes the same way
/// again.
class GameManager final : public Quarrow::Utils::SceneBehaviourSingleton<GameManager>, public IGameFlow {
 public:
  GameManager();
  ~GameManager() override;

  // ---- scenes ----

  void LoadGameScene(const std::string& sceneName) override;
  void RegisterSceneController(ISceneController& controller) override;
  void UnregisterSceneController(const ISceneController& controller);

  // ---- other players' islands ----

  void VisitOtherPlayersIsland(const Quarrow::Attributes::Attr& userDataAttr);
  void ReturnToIsland() override;
  bool IsVisitingOtherPlayers() const override { return static_cast<bool>(_otherPlayerUserData); }

  // ---- restarts and the end ----

  /// Others restart the game with the app's `TriggerGameWillRestart`, which leads here.
  void ReloadGame();
  /// Starts over as a new player on this device.
  void ResetGame();
  static void CleanCache();

  /// Calls back when all that waits for the backend has been sent, or has failed.
  void FinishSending(Callback<void()> finish);
  /// The same after a last save, before the program ends.
  void SaveAndFinishSending(Callback<void()> finish);
  // The end comes in two steps with a frame between them, which frees the screens. Both come before the end
  // of the framework's services.
  void CloseScenes();
  void DestroyServices();

 private:
  using Splash = BuildMap::UI::SplashScreen::Controllers::SplashViewController;

  // A scene that is loaded again brings a second manager, which goes at once.
  void SingletonAwakened() override { _provided.Reset(this); }
  void SingletonStarted() override { Run(StartTheGame()); }
  void SingletonDestroyed() override;
  void NotifyInstanceRepeated() override;
  void OnPause(bool isPaused) override;
  void OnQuit() override;

  Routine StartTheGame();
  Routine Restart();
  void Cleanup();
  void ReleaseServices();
  void InitServices();
  void RegisterEvents();
  void HandleLog(const std::string& logString, const std::string& stackTrace, Engine::LogKind type);

  void OnSuccessfullLogin();
  void InitializePrompts();
  /// False where the login has told of no unfinished match.
  bool RejoinMatch();
  void LoadFirstScene();
  void DownloadSceneAsyncUpdatingSplashscreen(const std::string& sceneName);
  void LoadSceneAsyncUpdatingSplashscreen(const std::string& sceneName);
  /// Adds two scenes, one after the other.
  void AddScenes(const char* first, const char* second, Callback<void()> then);
  void InitSceneBuildmap();
  void InitSceneZIZ();
  ISceneController& GetNewestSceneController() const;
  void OnSceneWillLoad(const SceneLoadingArgs& e);
  void EndVisit();

  // Later members point into earlier ones, and go before them.
  std::unique_ptr<FrameworkServices> _frameworkServices;
  // Made after the first login, and kept.
  Owned<KTAppRater> _appRater;
  Owned<KTActiveNotifications> _activeNotifications;
  /// Guards the callbacks of one start-up. From a restart's clean-up to the next start-up it is gone.
  std::shared_ptr<GameServices> _services;
  /// The last visited player's state stays until its island has left the screen.
  std::shared_ptr<Model::User::UserData> _leavingPlayerUserData;
  Owned<Model::User::UserData> _otherPlayerUserData;
  std::shared_ptr<Splash> _splash;
  std::shared_ptr<FailureHandler> _failures;
  std::vector<Ref<ISceneController>> _sceneControllers;
  /// Set in the first scene, for developers: the log tells of every event that the game raises.
  bool _printEventsTrace = false;
  Provided<IGameFlow> _provided;

  BOOST_DESCRIBE_CLASS(GameManager, (SingletonBehaviour), (), (), (_printEventsTrace))
};

}  // namespace KT::Common::Services

namespace KT {
using Common::Services::GameManager;
}
