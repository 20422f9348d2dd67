#include "game/map/sequences/DiscoverUnitManager.h"

#include "engine/particles/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "game/creatures/CreatureController.h"
#include "game/events/CardEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/map/dragons/HabitatUnit.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/BuildmapCloudsController.h"
#include "game/map/sequences/DiscoverUnitDeckManager.h"
#include "game/map/sequences/MapStage.h"
#include "game/map/sequences/Steps.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/UnitCardData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/models/UnitController.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {
namespace {

constexpr float kMeteorHeight = 30;
/// How long its trail lasts, as a share of its fall.
constexpr float kFactorDisappearTrail = 0.45f;

ENGINE_REGISTER([] {
  Engine::Register<DiscoverUnitManager>("KT.BuildMap.BuildmapAnimation.Animation.DiscoverUnitManager");
});

}  // namespace

/// A new card's building, with its dragons or with the figure of a tower or a spell.
struct DiscoverUnitManager::Home {
  Ref<TileMap::BuildingPresenter> Building;
  Vector3 Center;
  std::vector<Ref<CreatureController>> Dragons;
  float DragonScale = 1;
  Ref<SceneObject> Figure;
  bool WasHit = false;
};

void DiscoverUnitManager::Init(BuildmapAnimationController& controller) {
  SequenceBuilder::Init(controller);
  ParticleUtils::DownloadParticles({_nameParticleMovement, _nameParticleExplosion});
}

void DiscoverUnitManager::InitAnimationUnit(const std::vector<Card>& unitsCardData, bool openDeck) {
  Raise(Events::LockBackButton());
  _isAnimationActivated = true;
  MapCover::SelectMapCamera(true);
  AnimationSteps steps{Steps::Wait(_timeBeforeStart)};
  for (const Card& card : unitsCardData) {
    if (const auto home = PrepareHome(*Engine::Require(card->UnitModel))) AddVisit(steps, home);
  }
  if (openDeck) steps.push_back(Steps::Do({this, [this, unitsCardData] { HandOverToDeck(unitsCardData); }}));
  const auto prepare = [] {
    RaiseSound("DragonDiscoveredAnimation");
    MapStage::Clear();
  };
  _controller->StartAnimation(std::move(steps), {this, prepare}, {this, &DiscoverUnitManager::Finish});
}

auto DiscoverUnitManager::PrepareHome(const Model::User::UnitBaseModel& unit) -> std::shared_ptr<Home> {
  TileMap::BuildingController* building =
      ServiceLocator::GetBuildingManager()->GetMapBuildingById(unit.BuildingId);
  if (!building || !building->GetBuildingPresenter()) return nullptr;
  const auto* clouds = ServiceLocator::GetBuildMapController()->GetBuildmapCloudsController();
  if (clouds && clouds->Hides(building->GetBuildingPresenter()->GetPositionBuilding())) return nullptr;
  const auto home = std::make_shared<Home>();
  home->Building = building->GetBuildingPresenter();
  home->Center = home->Building->GetPositionBuilding();

  if (const auto* dragon = dynamic_cast<const Model::User::DragonModel*>(&unit)) {
    home->DragonScale = dragon->HabitatScale;
    for (CreatureController* creature : BuildMapController::GetDragonsInHabitat(*building)) {
      creature->DisableCreature();
      home->Dragons.emplace_back(creature);
    }
  } else if (auto* figure =
                 home->Building->GetObject()->FindBelow<UnitController>(Engine::Search::Everything)) {
    home->Figure = figure->GetObject();
    home->Figure->SetIsActive(true);
    home->Figure->GetTransform().SetLocalScale({});
  }
  return home;
}

void DiscoverUnitManager::AddVisit(AnimationSteps& steps, const std::shared_ptr<Home>& home) {
  const auto fall = Steps::Awaited<AnimationMove>();
  fall->CallbackPrepare = {this, [this, home, step = fall.get()] { LaunchMeteor(*step, *home); }};
  steps.push_back(Steps::ZoomTo(home->Center, _offsetCamera, _zoomCamera, _timeFocusBuilding));
  steps.push_back(fall);
  steps.push_back(Steps::DoAndWait({this, [this, home] { Impact(*home); }}, _timeExplosionParticle));
  steps.push_back(Steps::Wait(_timeBetweenDiscoverUnits));
}

void DiscoverUnitManager::LaunchMeteor(AnimationMove& fall, Home& home) {
  MapStage::IgnoreInput();
  SceneObject* meteor = ParticleUtils::LoadParticleBundle(_nameParticleMovement);
  if (!meteor) return;
  _effects.emplace_back(meteor);
  home.WasHit = true;
  RaiseSound("DragonDiscoveredMeteor");
  const Vector3 start = home.Center + Vector3::Up() * kMeteorHeight;
  const float seconds = kMeteorHeight / _velocityMovement;
  meteor->GetTransform().SetPosition(start);
  if (auto* trail = meteor->FindBelow<Engine::TrailRenderer>()) {
    trail->SetDestroysWhenEmpty(true);
    trail->SetSeconds(kFactorDisappearTrail * seconds);
  }
  fall.Target = meteor;
  fall.TimeTransition = seconds;
  fall.AddLinealMovement(start, home.Center, seconds);
}

void DiscoverUnitManager::Impact(const Home& home) {
  if (SceneObject* blast = ParticleUtils::LoadParticleBundle(_nameParticleExplosion)) {
    _effects.emplace_back(blast);
    blast->GetTransform().SetPosition(home.Center + _offsetPositionParticleExplosion);
  }
  if (SceneObject* model = home.Building ? home.Building->GetBuildingGO() : nullptr)
    Tween::PunchScale(*model, model->GetTransform().GetLocalScale() * _bouncingEffectHabitat,
                      {_timeBouncing});

  const Vector3 size = Vector3::One() * home.DragonScale;
  for (const auto& creature : home.Dragons) {
    if (!creature) continue;
    creature->EnableCreature(size);
    if (SceneObject* body = creature->GetDragonGameObject())
      Tween::Scale(*body, Engine::Between(Vector3(), size), {_timeBouncing});
    auto* walker = creature->Get<TileMap::HabitatUnit>();
    if (walker && home.WasHit) walker->GoToClosestPointFromDragonPosition(home.Center);
  }
  if (home.Figure) Tween::Scale(*home.Figure, Engine::Between(Vector3(), Vector3::One()), {_timeBouncing});
  RaiseSound("DragonDiscoveredMeteorImpact");
}

void DiscoverUnitManager::HandOverToDeck(const std::vector<Card>& cards) {
  // The deck's sequence replaces this one, whose end callback is never called.
  Get<AnimationManager>()->GetBuilder<DiscoverUnitDeckManager>().PutUnitsInMap(cards);
  _isAnimationActivated = false;
  DestroyEffects();
  Raise(Events::DiscoverUnitAnimationFinishEvent());
}

void DiscoverUnitManager::Finish() {
  _isAnimationActivated = false;
  DestroyEffects();
  const auto gui = ServiceLocator::GetGUIController();
  if (!gui || !ServiceLocator::GetMapHud()->GetHud()) return;
  MapStage::SetIsHudCameraOn(true);
  MapCover::ShowHUD();
}

void DiscoverUnitManager::DestroyEffects() {
  for (const auto& effect : std::exchange(_effects, {})) Engine::Destroy(effect);
}

}  // namespace KT::BuildMap::BuildmapAnimation::Animation
