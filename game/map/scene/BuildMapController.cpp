#include "game/map/scene/BuildMapController.h"

#include "engine/animation/Animator.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/assets/DownloadManager.h"
#include "game/creatures/CreatureController.h"
#include "game/events/AppEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/CameraName.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/dragons/DragonManager.h"
#include "game/map/scene/BuildMapStatesController.h"
#include "game/map/scene/BuildmapCloudsController.h"
#include "game/map/sequences/AnimationManager.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap {
namespace {

using Quarrow::Base::BreakIfNull;

struct MapCameras final : IMapCameras {
  Engine::Camera* GetCurrentCamera() const override { return CameraManager::GetCurrentCamera(); }

  std::optional<float> GetZoomShare() const override {
    const auto* camera = dynamic_cast<PanZoomRotationCameraController*>(CameraManager::GetEnabledCamera());
    if (!camera) return std::nullopt;
    return camera->GetNormalizedZoom();
  }

  void PauseEnabledCamera(bool pause) override {
    if (ICameraController* camera = CameraManager::GetEnabledCamera()) camera->Pause(pause);
  }
};

ENGINE_REGISTER([] { Engine::Register<BuildMapController>("KT.BuildMap.BuildMapController"); });

}  // namespace

BuildMapController::BuildMapController() = default;
BuildMapController::~BuildMapController() = default;

// ---- the scene ----

void BuildMapController::OnWake() {
  Service<IGameFlow>()->RegisterSceneController(*this);
  _mapTouchController = BreakIfNull(Engine::Find<MapTouchController>());
  _cameraManager = BreakIfNull(Engine::Find<CameraManager>());
  _providedMap.Reset(this);
  _forTheHud.Reset(this);
  _providedCameraManager.Reset(_cameraManager.Get());
  _cameras.Reset(std::make_shared<MapCameras>());
}

void BuildMapController::InitScene(Callback<void()> onCompletion) {
  InitInterface();
  _clouds = Make<BuildmapCloudsController>();
  _clouds->InitClouds();
  if (_statesController) return;

  InitDependencies();
  AddEvents();
  UserData& player = *ServiceLocator::GetUserData();
  if (player.IsMainTutorialCompleted()) player.GetShopDataModel().RefreshOffers();
  onCompletion();
  StartIntroAnimation();
  if (player.IsMainTutorialCompleted()) Run(LoadWeather());
  _statesController->StartStateMachine();
}

void BuildMapController::InitInterface() {
  ServiceLocator::GetGUIController()->Init();
  MapHud& hud = *ServiceLocator::GetMapHud();
  if (!hud.GetHud()) hud.SetHud(Make<HUDBuildMapController>(IsVisitingOtherPlayers()));
}

void BuildMapController::InitDependencies() {
  _statesController = GetObject()->Add<Services::BuildMapStatesController>();
  AnimationManager::Create(*GetObject());
}

void BuildMapController::AddEvents() {
  _listening = std::make_unique<Watched>();
  Listen<Events::UnselectBuildingActionEvent>(
      {_listening.get(), [this](const auto&) { _mapTouchController->Unselect(); }});
  Listen<Events::SelectBuildingActionEvent>({_listening.get(), OnSelectBuilding});
  Listen<Events::DiscoverUnitEvent>(
      {_listening.get(), [this](const auto& event) { OnDiscoverNewUnit(event); }});
  ServiceLocator::GetGUIController()->IgnoringBuildmapInput.Add({this, &BuildMapController::IgnoreInput});
  ServiceLocator::GetButtonManager()->Init();
}

void BuildMapController::StartIntroAnimation() {
  _cameraManager->SelectEnabledCameraByName(CameraName::CAMERA_INTRO);
  Engine::Require(CameraManager::GetCurrentCamera()->Get<Engine::Animator>())->SetTrigger("StartIntro");
}

Routine BuildMapController::LoadWeather() {
  const std::string bundle = ServiceLocator::GetGameData()->GetGlobals().GetString("WeatherBundle", "");
  if (bundle.empty() || !ServiceLocator::GetPerformanceSettingsManager()->GetSettings().ShowWeather)
    co_return;
  DownloadManager& downloads = DownloadManager::GetInstance();
  Routine download = downloads.WaitDownload(bundle);
  co_yield download;
  if (const SceneObject* weather =
          DownloadManager::GetGOWithLinkedBehaviours(downloads.GetWWW(bundle), bundle))
    Engine::Copy(*weather, GetObject());
}

void BuildMapController::CleanScene(Callback<void()> onCompletion) {
  // Nobody hears any more what it has to tell.
  if (const Service<HUD::IHudSocial> alliance; alliance) alliance->OnMapLeft();
  if (const auto gui = ServiceLocator::GetGUIController()) gui->Uninitialize();
  onCompletion();
}

void BuildMapController::OnDisable() {
  Raise(Events::TimeScaleEvent(1));
  _statesController = nullptr;
  const auto buttons = ServiceLocator::GetButtonManager();
  if (std::exchange(_listening, nullptr) && buttons) buttons->Destroy();
}

void BuildMapController::OnDestroy() {
  _providedMap.Reset();
  _forTheHud.Reset();
  _providedCameraManager.Reset();
  _cameras.Reset();
  _clouds = nullptr;
}

bool BuildMapController::IsMapStable() const {
  return _statesController && _statesController->IsIdle();
}

void BuildMapController::SetHeadquarterController(BuildingController* castle) {
  _headquarterController = castle;
}

// ---- cards that are discovered ----

void BuildMapController::OnDiscoverNewUnit(const Events::DiscoverUnitEvent& event) {
  BuildingController* building = ServiceLocator::GetBuildingManager()->GetMapBuildingById(event.BuildingId);
  if (!building) return;
  if (const auto* dragon =
          dynamic_cast<const DragonModel*>(ServiceLocator::GetGameData()->FindUnitById(event.UnitId))) {
    // The player's own card, so that the habitat's button shows its level from now on.
    DragonInstance* own = ServiceLocator::GetUserData()->GetDragonDictionary().FindByModelId(dragon->Id);
    SpawnDragonOnHabitat(event.BuildingId,
                         own ? std::static_pointer_cast<DragonInstance>(own->shared_from_this())
                             : Make<DragonInstance>(dragon));
  }
  building->SwapHabitat();
}

void BuildMapController::SpawnDragonOnHabitat(int buildingId, std::shared_ptr<DragonInstance> dragon) {
  _buildMapIdDragonPlace = buildingId;
  ServiceLocator::GetBuildingManager()->PlaceDragonInBuilding(
      ServiceLocator::GetDragonManager()->LoadMapDragon(std::move(dragon)));
}

std::vector<CreatureController*> BuildMapController::GetDragonsInHabitat(const BuildingController& habitat) {
  BuildingController::Dragons figures = habitat.GetDragonsDuplicated();
  if (!habitat.HasNoDragons()) figures.insert(figures.begin(), habitat.GetDragons().front());
  std::vector<CreatureController*> shown;
  for (const Ref<CreatureController>& figure : figures) {
    if (figure && figure->GetDragonGameObject()) shown.push_back(figure.Get());
  }
  return shown;
}

int BuildMapController::DragonsInHabitatNotCountingDragonId(const DragonInstance& dragon,
                                                            const BuildingController& habitat) {
  const int count = std::min(static_cast<int>(habitat.GetDragons().size()), habitat.GetModel().DragonAmount);
  return dragon.BaseModelRef->BuildingId == habitat.GetId() ? count - 1 : count;
}

// ---- what fingers may do ----

void BuildMapController::OnSelectBuilding(const Events::SelectBuildingActionEvent& event) {
  if (!event.ActionData || !event.ActionData->ContainsKey("BuildingName")) return;
  const auto name = event.ActionData->Get<std::string>("BuildingName");
  if (const BuildingController* building = ServiceLocator::GetBuildingManager()->GetMapBuildingByName(name))
    building->GetBuildingComponent()->OnSelected();
}

void BuildMapController::DisableBuildingsId(int buildingId) {
  _buildingsDisabled.clear();
  for (const auto& building : ServiceLocator::GetBuildingManager()->GetMapBuildings()) {
    building->SetIsInteractionEnabled(building->GetId() == buildingId);
    if (building->GetId() != buildingId) _buildingsDisabled.emplace_back(building);
  }
}

void BuildMapController::EnableBuildings() {
  for (const Ref<BuildingController>& building : _buildingsDisabled) {
    if (building) building->SetIsInteractionEnabled(true);
  }
  for (const Ref<BuildingController>& building : BuildingsToPlace) {
    if (building) building->SetIsPlaceEnabled(false);
  }
}

void BuildMapController::IgnoreInput(bool isIgnored) {
  _cameras->PauseEnabledCamera(isIgnored);
  _mapTouchController->SetBlockSelection(isIgnored);
}

bool BuildMapController::IsInputDisabled() const {
  return _mapTouchController->IsBlockSelection();
}

void BuildMapController::Unselect() {
  _mapTouchController->Unselect();
}

void BuildMapController::EnablePanZoomCamera(bool panEnabled) {
  ICameraController* camera = _cameraManager->GetCameraControllerByName(CameraName::CAMERA_PERSPECTIVE);
  auto& settings = Engine::Require(dynamic_cast<PanZoomRotationCameraController*>(camera))->Settings;
  settings.EnablePan = settings.EnablePan2Touches = panEnabled;
}

}  // namespace KT::BuildMap
