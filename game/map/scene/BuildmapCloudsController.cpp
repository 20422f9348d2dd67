#include "game/map/scene/BuildmapCloudsController.h"

#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/widgets/Panel.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/assets/DownloadManager.h"
#include "game/hud/CameraName.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/IslandController.h"
#include "game/map/ui/TooltipPanel.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap {
namespace {

using Model::Game::Leagues::LeagueCloudModel;

/// Twice that of the highest building.
constexpr float kCoverHeight = 20;

constexpr float kIslandRadius = 14;
constexpr float kCloudRadius = 20;
/// How far the camera's first view reaches, from its middle to the HUD's lower buttons.
constexpr float kSeenAtFirst = 13;

Vector3 GetPosition(const LeagueCloudModel& cloud) {
  const auto whole = [](auto value) { return std::floor(static_cast<float>(value)); };
  return {whole(cloud.PositionCloud.x), whole(cloud.PositionCloud.y), whole(cloud.PositionCloud.z)};
}

/// Lets a tap on the cloud count as one on the ground, whatever stands below.
void CoverIsland(SceneObject& cloud, const LeagueCloudModel& model) {
  SceneObject& cover = *Engine::Create("cover", &cloud);
  cover.SetLayer(Engine::Layers::Find("Tile"));
  cover.Add<Quarrow::Touches::Floor>();
  const auto width = static_cast<float>(model.SizeCollider.x);
  const auto depth = static_cast<float>(model.SizeCollider.y);
  cover.Add<Engine::BoxCollider>()->SetSize({width, kCoverHeight, depth});
}

/// Shrinks its first child to nothing, and then switches it off.
void ShrinkAway(SceneObject& object, float seconds) {
  Tween::Scale(*object.GetChild(0), Vector3(),
               {.Seconds = seconds, .Completed = {&object, [&object] { object.SetIsActive(false); }}});
}

ENGINE_REGISTER([] { Engine::Register<IslandController>("KT.BuildMap.IslandController"); });

}  // namespace

void BuildmapCloudsController::InitClouds() {
  BuildMapController& map = *ServiceLocator::GetBuildMapController();
  if (auto* camera = dynamic_cast<PanZoomRotationCameraController*>(
          ServiceLocator::GetCameraManager()->GetCameraControllerByName(CameraName::CAMERA_PERSPECTIVE)))
    camera->ClosestZoom = {this, &BuildmapCloudsController::GetClosestZoom};
  map.Run(InitAssetsClouds(Engine::Create("ParentClouds", map.GetMapTouchController().GetObject())));
}

Routine BuildmapCloudsController::InitAssetsClouds(Ref<SceneObject> parent) {
  const auto& leagues = ServiceLocator::GetGameData()->GetLeagues();
  const int highestLeague = ServiceLocator::GetUserData()->GetHighestLeagueId();
  const std::size_t count =
      std::min(leagues.GetLeaguesDataList().size(), leagues.LeagueCloudsDataList.size());
  for (std::size_t i = 0; i < count; i++) {
    const auto& league = leagues.GetLeaguesDataList()[i];
    const LeagueCloudModel& model = leagues.LeagueCloudsDataList[i];
    Routine download = DownloadManager::GetInstance().WaitDownload(model.AssetName);
    co_yield download;
    const auto gui = ServiceLocator::GetGUIController();
    if (!parent || !gui || !gui->HasInterface()) co_return;
    const SceneObject* original = ParticleUtils::LoadBundle(model.AssetName);
    if (!original) continue;

    SceneObject* cloud = Engine::Copy(*original, GetPosition(model), {}, parent.Get());
    cloud->SetName("cloud " + league.LeagueID);
    CoverIsland(*cloud, model);
    SceneObject* sign = CreateSign(*cloud, model, league.PromotionTrophies);
    _clouds[league.LeagueIndex] = {cloud, sign};
    for (SceneObject* object : {cloud, sign}) object->SetIsActive(highestLeague < league.LeagueIndex);
  }
}

SceneObject* BuildmapCloudsController::CreateSign(SceneObject& cloud, const LeagueCloudModel& model,
                                                  int trophies) {
  SceneObject* sign = Engine::Require(ServiceLocator::GetGUIController()->CreateNewPanel(
      "TooltipLeaguesPanel", GUIController::RETAINED_PARENT::Buildings));
  TooltipCloudPanel& panel = *Engine::Require(sign->Get<TooltipCloudPanel>());
  panel.GetFollowTarget().SetTarget(&cloud);
  panel.GetFollowTarget().SetOffset(Vector3::Up());
  panel.OnTooltipClickedCallback = {
      sign, [sign] { Tween::PunchScale(*sign->GetChild(0), Vector3::One() * 0.1f, {0.5f}); }};
  panel.InitializeCloudLeague(LocalizeOr(model.NameCloud, ""), trophies);
  return sign;
}

bool BuildmapCloudsController::Hides(const Vector3& position) const {
  const auto nearest = std::ranges::min_element(_clouds, {}, [&position](const auto& entry) {
    const Ref<SceneObject>& cloud = entry.second.Object;
    return cloud ? (cloud->GetTransform().GetPosition() - position).GetLength()
                 : std::numeric_limits<float>::max();
  });
  return nearest != _clouds.end() && nearest->second.Object && nearest->second.Object->IsActive();
}

float BuildmapCloudsController::GetClosestZoom(const Vector3& place) const {
  float closest = _clouds.empty() ? 0 : 1;
  for (const auto& [league, cloud] : _clouds) {
    if (!cloud.Object) continue;
    const Vector3 way = cloud.Object->GetTransform().GetPosition() - place;
    const float distance = std::hypot(way.X, way.Z);
    const float toSight = cloud.Object->IsActive() ? std::abs(kCloudRadius - distance)
                                                   : std::max(distance - kIslandRadius, 0.f);
    closest = std::min(closest, toSight / kSeenAtFirst);
  }
  return closest;
}

void BuildmapCloudsController::EnableCloudByLeague(int leagueIndex) {
  const auto& [cloud, sign] = _clouds[leagueIndex];
  if (!cloud || !sign) return;
  cloud->SetIsActive(true);
  sign->SetIsActive(true);
  SceneObject* panel = Engine::Create("panel leagues", sign->GetParent());
  panel->Add<Panel>();
  sign->SetParent(panel);
  panel->SetLayerBelow(Engine::Layers::Find("UI 2D Middle"));
}

void BuildmapCloudsController::InitEffectUnlock(float timeUnlock) {
  const auto& [cloud, sign] =
      _clouds[Engine::Require(ServiceLocator::GetUserData()->GetCurrentLeague())->LeagueIndex];
  if (!cloud || !sign) return;
  for (auto* particles : cloud->FindAllBelow<Engine::ParticleSystem>()) particles->Stop();
  ShrinkAway(*cloud, timeUnlock);
  Engine::BeginTween<Engine::TweenAlpha>(*sign, timeUnlock, 0);
  ShrinkAway(*sign, timeUnlock);
}

}  // namespace KT::BuildMap
