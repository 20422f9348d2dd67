#pragma once

#include <string>

#include "engine/core/Callback.h"

namespace KT::Common::Services {

namespace SceneNames {
inline constexpr char kIntro[] = "IntroAnimation";
inline constexpr char kSplash[] = "splashscreen";
inline constexpr char kLoading[] = "LoadingScene";
inline constexpr char kBuildmap[] = "buildmap";
inline constexpr char kBuildmapUI[] = "buildmap_ui";
inline constexpr char kBuildmapIslands[] = "ENV_newmap_03";
inline constexpr char kBattle[] = "ENV_ZIZScene";
inline constexpr char kBattleUI[] = "ENV_ZIZScene_ui";
}  // namespace SceneNames

/// The component that runs the home map or a battle. It registers with the game manager when it wakes, and is
/// started once the scenes that go with its own have been added.
class ISceneController {
 public:
  virtual ~ISceneController() = default;
  virtual std::string GetSceneName() const = 0;
  virtual void InitScene(Engine::Callback<void()> onCompletion) = 0;
  /// Just before another scene replaces this one.
  virtual void CleanScene(Engine::Callback<void()> onCompletion) = 0;
};

}  // namespace KT::Common::Services
