#include "game/map/scene/BuildMapStatesController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/platform/Memory.h"
#include "engine/resources/Assets.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/hud/CameraName.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/cameras/CameraIntro.h"
#include "game/map/dragons/DragonManager.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/MapScreens.h"
#include "game/map/ui/SplashScreenPanel.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::Services {
namespace {

using IntroMode = BuildMapController::EBuildmapIntroMode;
using StateMachine = BuildMapStatesController::StateMachine;
using Transition = BuildMapStatesController::Transition;

const KT::Common::Services::GlobalsModel& GetGlobals() {
  return ServiceLocator::GetGameData()->GetGlobals();
}

Cameras::CameraIntro& GetIntroCamera() {
  auto* camera = ServiceLocator::GetCameraManager()->GetCameraControllerByName(CameraName::CAMERA_INTRO);
  return *Engine::Require(dynamic_cast<Cameras::CameraIntro*>(camera));
}

/// The intro plays once in a start-up at the most, and never during the main tutorial.
Transition ChooseInitialTransition() {
  const UserData& player = *ServiceLocator::GetUserData();
  if (BuildMapController::BuildmapIntroMode == IntroMode::Normal && player.IsMainTutorialCompleted() &&
      !player.HideIntroAnimation)
    return Transition::ON_INTRO_START;
  BuildMapController::BuildmapIntroMode = IntroMode::NoIntro;
  return Transition::ON_INTRO_SKIP;
}

/// Builds the city, and waits a limited time for the models of its buildings.
class BuildMapLoadState final : public KT::Utils::ILegacyState {
 public:
  BuildMapLoadState(StateMachine& machine, Transition endTransition)
      : _stateMachine(machine), _endTransition(endTransition) {}

  void Update() override {
    if (--_framesBeforeLoading > 0 || _stateMachine.IsInTransition()) return;
    if (_framesBeforeLoading == 0) LoadMap();
    _elapsedTime += GetFrameTime();
    if (_elapsedTime >= _cachingTimeout || !IsDownloading()) ExitLoadingState();
  }

  void OnStateExit() override {
    // A scene that goes while it loads has nothing to announce.
    if (_hasEnded) Raise(Events::SceneLoadedEvent(KT::Common::Services::SceneNames::kBuildmap));
  }

 private:
  void LoadMap() {
    _cachingTimeout = GetGlobals().GetFloat("LoadCachedAssetsTimeout", 5);
    BuildCity();
    UpdateClouds();
    if (const Service<HUD::IHudSocial> alliance; alliance) alliance->OnMapEntered();

    const IntroMode mode = BuildMapController::BuildmapIntroMode;
    if (mode == IntroMode::IslandZoomIn || mode == IntroMode::IslandZoomOut) {
      _endTransition = Transition::ON_INTRO_MAP_ZOOM;
    } else if (_endTransition == Transition::ON_INTRO_SKIP) {
      ServiceLocator::GetCameraManager()->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE);
    } else {
      GetIntroCamera().GetObject()->SetIsActive(false);
    }

    Raise(Events::MapStartPreloadAssetsEvent());
    for (const Resource::Type type : {Resource::Type::GOLD, Resource::Type::HAMMER})
      ServiceLocator::GetUserData()->GetCity().SendResourcesEvent(type, {});
  }

  static bool IsDownloading() {
    const auto entities = ServiceLocator::GetBuildingManager()->GetDownloadableGameEntities();
    return std::ranges::find(entities, ResourceManagement::EDownloadState::Downloading,
                             &ResourceManagement::IDownloadableGameEntity::GetDownloadState) !=
           entities.end();
  }

  static void BuildCity() {
    BuildingManager& buildings = *ServiceLocator::GetBuildingManager();
    buildings.LoadBuildings();
    for (DragonInstance& dragon : ServiceLocator::GetUserData()->GetDragonDictionary()) {
      const auto card = std::static_pointer_cast<DragonInstance>(dragon.shared_from_this());
      buildings.PlaceDragonInBuilding(ServiceLocator::GetDragonManager()->LoadMapDragon(card));
    }
  }

  /// Clouds that are part of the islands' scene, for the leagues that have been reached.
  static void UpdateClouds() {
    const auto* league = ServiceLocator::GetUserData()->GetCurrentLeague();
    for (int index = league ? league->LeagueIndex : 0; index > 0; index--) {
      for (const char* prefix : {"ENV_MainIslandsClouds_0", "ENV_MainIslandsCollider_0"}) {
        if (SceneObject* object = Engine::FindObject(prefix + std::to_string(index)))
          object->SetIsActive(false);
      }
    }
  }

  void ExitLoadingState() {
    if (std::exchange(_hasEnded, true)) return;
    // The map is still covered here.
    Engine::PrepareMemory();
    if (_endTransition == Transition::ON_INTRO_START) GetIntroCamera().GetObject()->SetIsActive(true);
    Raise(Events::MapLoadedEvent());
    _stateMachine.ChangeToStateWithTransition(_endTransition);
  }

  StateMachine& _stateMachine;
  Transition _endTransition;
  /// The city is built in the fourth frame, when everything that came with the scenes has started.
  int _framesBeforeLoading = 4;
  float _elapsedTime = 0;
  float _cachingTimeout = 0;
  bool _hasEnded = false;
};

/// The camera flies in under the game's logo. From a certain level on, only the last part of the flight is
/// shown.
class BuildMapIntroState final : public KT::Utils::ILegacyState, public Watched {
 public:
  explicit BuildMapIntroState(StateMachine& machine) : _stateMachine(machine) {}

  void OnStateEnter() override {
    _touches = &ServiceLocator::GetBuildMapController()->GetMapTouchController();
    _touches->ClearSelection();
    _touches->SetBlockSelection(true);
    if (BuildMapController::BuildmapIntroMode == IntroMode::Normal) {
      BuildMapController::BuildmapIntroMode = IntroMode::NoIntro;
      Play(ServiceLocator::GetUserData()->GetLevel() >=
           GetGlobals().GetInt("PlayShortIntroStartingAtHQLevel", 3));
    }
    Raise(UI::SplashScreen::Controllers::SplashScreenEndEvent());
  }

  void Update() override {
    const auto cameras = ServiceLocator::GetCameraManager();
    if (_hasLogoGone && !_blendTime) {
      cameras->CreateTransition(CameraName::CAMERA_INTRO, CameraName::CAMERA_PERSPECTIVE, kTransitionDuration,
                                Quarrow::TileMap::Camera::EaseType::easeOutCubic);
      _blendTime = 0;
      Raise(Events::MapZoomStateEvent());
    }
    if (!_blendTime || (*_blendTime += GetFrameTime()) <= kTransitionDuration) return;
    _stateMachine.ChangeToStateWithTransition(Transition::ON_INTRO_END);
    cameras->SelectEnabledCameraByName(CameraName::CAMERA_PERSPECTIVE);
  }

  void OnStateExit() override {
    if (_touches) _touches->SetBlockSelection(false);
  }

 private:
  static constexpr float kTransitionDuration = 0.05f;
  /// As a share of the camera's clip.
  static constexpr float kShortIntroStart = 0.745f;

  void Play(bool isShort) {
    ServiceLocator::GetCameraManager()->SelectEnabledCameraByName(CameraName::CAMERA_INTRO);
    Cameras::CameraIntro& camera = GetIntroCamera();
    camera.GetCameraAnimator().Play("IntroCameraAnimation", 0, isShort ? kShortIntroStart : 0);
    const Callback<void()> end(this, &BuildMapIntroState::OnLogoGone);
    if (isShort) {
      CreateLogo().StartQuickSplashSequence(end);
    } else {
      camera.OnShowLogoCallback = {this, [end] { CreateLogo().StartSplashSequence(end); }};
    }
    Raise(States::IntroAnimationStartEvent());
  }

  static SplashScreenPanel& CreateLogo() {
    const SceneObject* logo = ServiceLocator::GetGUIController()->CreateNewPanel(
        "SplashLogoView", GUIController::RETAINED_PARENT::NONE);
    return *Engine::Require(Engine::Require(logo)->Get<SplashScreenPanel>());
  }

  void OnLogoGone() {
    _hasLogoGone = true;
    Engine::Assets::Get().UnloadUnused();
  }

  StateMachine& _stateMachine;
  Ref<MapTouchController> _touches;
  bool _hasLogoGone = false;
  /// Seconds since the blend to the map's camera began.
  std::optional<float> _blendTime;
};

class BuildMapIdleState final : public KT::Utils::ILegacyState {
 public:
  void OnStateEnter() override {
    Raise(Events::IntroFinishedAndShowSwitchAccountsEvent());
    MapScreens::ShowAfterIntro();
  }
};

}  // namespace

void BuildMapStatesController::OnWake() {
  _stateMachine.AddState(State::LOAD,
                         std::make_shared<BuildMapLoadState>(_stateMachine, ChooseInitialTransition()));
  _stateMachine.AddState(State::INTRO, Make<BuildMapIntroState>(_stateMachine));
  _stateMachine.AddState(State::IDLE, std::make_shared<BuildMapIdleState>());
  _stateMachine.SetTransition(Transition::ON_INTRO_START, State::LOAD, State::INTRO);
  _stateMachine.SetTransition(Transition::ON_INTRO_SKIP, State::LOAD, State::IDLE);
  _stateMachine.SetTransition(Transition::ON_INTRO_END, State::INTRO, State::IDLE);
}

}  // namespace KT::BuildMap::Services
