/*
 * Registers the installer by name and binds IGameCenter to a method that makes an EmptyGameCenter
 * whose user has the id "test". Settings is not read here.
 */
#include "framework/social/gamecenter/GameCenterInstaller.h"

#include "framework/core/dependency/DependencyContainer.h"
#include "framework/social/gamecenter/EmptyGameCenter.h"

namespace Quarrow::Social {

ENGINE_REGISTER([] { Engine::Register<GameCenterInstaller>("Quarrow.Social.GameCenterInstaller"); });

void GameCenterInstaller::InstallBindings() {
  Dependency::Rebind<IGameCenter>(GetContainer())
      .ToMethod<IGameCenter>(
          []() -> Dependency::Provided<IGameCenter> { return Engine::Make<EmptyGameCenter>("test"); });
}

}  // namespace Quarrow::Social
