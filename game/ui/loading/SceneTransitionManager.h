#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::LoadingScreen::Controllers {
class LoadingScreenViewController;
}
namespace KT::Common::Events {
struct SceneLoadedEvent;
}

namespace KT::Common::Services {

/// Takes the player from the home map to an arena and back, behind the loading screen.
///
/// A switch is a chain: the loading screen is shown, an empty scene replaces the old one, the new scene's
/// bundle arrives, that scene is loaded, and the game manager starts it. The screen goes when the scene says
/// that it is ready.
class SceneTransitionManager final : public Component {
 public:
  /// Hears the scene that can be loaded now, or a text for which `IsError` holds.
  using DownloadCallback = Callback<void(const std::string&)>;

  static SceneTransitionManager& GetInstance();
  /// Moves to the present event dispatcher.
  static void ResetRegisteredEvents();
  /// Breaks the chain of the switch that is under way, for a restart.
  static void CancelSwitch();

  static void SwitchToScene(const std::string& sceneName);
  /// With an error, the player is told once the scene is ready.
  static void ReturnToBuildmapScene(const std::string& sceneName, bool withError);

  /// Loads no scene. An arena that isn't there within two frames gives way to the training arena.
  static Routine DownloadAndGoToSceneWithoutTransition(std::string sceneName, DownloadCallback callback);
  static bool IsError(const std::string& message);
  /// What opens meanwhile goes with the old scene, or finds no place.
  static bool IsSwitching();

  void UpdateLoadProgress(const std::string& message, float percent);
  static void FreeResources();
  bool HasSceneError() const { return _hasSceneError; }

  /// The scene is about to be left: whatever lies over it goes. Raised again when the empty scene is there.
  Event<> LeavingScene;
  /// The map is going to be built anew.
  Event<> ReturningToBuildmap;

 private:
  using LoadingScreen = BuildMap::UI::LoadingScreen::Controllers::LoadingScreenViewController;

  LoadingScreen& GetLoadingScreen();
  /// Shows the loading screen unless it is there, and replaces the old scene by the empty one.
  void LeaveScene(const std::string& nextScene, Callback<void()> then);
  void OnSceneDidLoad();
  void Download(const std::string& sceneName);
  void EnterScene(const std::string& sceneName);
  void OnSceneLoaded(const Events::SceneLoadedEvent& event);

  std::shared_ptr<LoadingScreen> _viewController;
  /// Guards the callbacks of the chain.
  std::unique_ptr<Watched> _switch = std::make_unique<Watched>();
  bool _hasSceneError = false;
  int _scenesLoaded = 0;
};

}  // namespace KT::Common::Services

namespace KT {
using Common::Services::SceneTransitionManager;
}
