#include "game/battle/driver/BattleServices.h"

#include "engine/platform/Device.h"
#include "engine/scene/Park.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/loading/SceneTransitionManager.h"

namespace KT {
namespace {

namespace ViewsManager = BattleViews::DeterministicBattleViewsManager;

/// No two units of the program's life share an id.
int s_lastInstanceID = 0;

}  // namespace

BattleServices::BattleServices() {
  auto& simulator = _simulator.Make(*this);
  SceneTransitionManager::GetInstance().ReturningToBuildmap.Add({&simulator, [this] { GiveBattleUp(); }});
}

void BattleServices::GiveBattleUp() {
  ServiceLocator::GetUserData()->SetBattleInTrainingCamp(false);
  if (BattleController::IsReplayMatch()) EndReplay();
  auto& connection = *ServiceLocator::GetNetworkConnectionsController();
  if (connection.IsConnecting()) connection.StopClient();
  Engine::Device::Get().KeepAwake(false);
  // The views are switched off while a lost battle catches up.
  ViewsManager::SetDisableViewCreation(false);
}

void BattleServices::Dispose() {
  EndReplay();
  Engine::Park(_simulator.Reset());
}

void BattleServices::EndReplay() {
  BattleController::SetIsReplayMatch(false);
  _simulator->Dispose();
}

::Game::DeterministicBattle::BattleContext BattleServices::GetBattleContext() {
  return {.GameData = ServiceLocator::GetGameData(),
          .ViewCreator = &BattleViews::BattleViewsHelper::GetDeterministicBattleViewCreator(),
          .LastInstanceID = &s_lastInstanceID,
          .DragonSpawnSound = [](const std::string& group) {
            if (!ViewsManager::IsViewCreationDisabled())
              Raise(Common::Services::AudioDragonSpawnEvent(group));
          }};
}

Quarrow::ScriptEvents::IEventDispatcher& BattleServices::GetEventDispatcher() {
  return *ServiceLocator::GetEventDispatcher();
}

Quarrow::Utils::IUpdateScheduler* BattleServices::GetUpdateScheduler() {
  return ServiceLocator::GetUpdateRunner().Get();
}

int BattleServices::GetLastLeagueSeen() {
  return ServiceLocator::GetUserData()->LastLeagueSeenDovuzoVA;
}

std::string BattleServices::GetBattleScene() {
  return Engine::Require(ServiceLocator::GetUserData()->GetCurrentLeague())->BattleSceneBundle;
}

void BattleServices::SwitchToScene(const std::string& sceneName) {
  SceneTransitionManager::SwitchToScene(sceneName);
}

}  // namespace KT
