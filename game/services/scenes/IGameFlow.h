#pragma once

#include <string>

#include "game/utils/Service.h"

namespace KT::Common::Services {

class ISceneController;

/// Leads the game from scene to scene. The game manager provides it to the scenes and screens below it.
struct IGameFlow {
  virtual ~IGameFlow() = default;

  /// Adds the scenes that go with one that has just been loaded, and starts it. Unknown names are ignored.
  virtual void LoadGameScene(const std::string& sceneName) = 0;
  virtual void RegisterSceneController(ISceneController& controller) = 0;

  /// Whether another player's island is shown.
  virtual bool IsVisitingOtherPlayers() const = 0;
  virtual void ReturnToIsland() = 0;
};

inline bool IsVisitingOtherPlayers() {
  const Service<IGameFlow> game;
  return game && game->IsVisitingOtherPlayers();
}

}  // namespace KT::Common::Services

namespace KT {
using Common::Services::IGameFlow;
using Common::Services::IsVisitingOtherPlayers;
}  // namespace KT
