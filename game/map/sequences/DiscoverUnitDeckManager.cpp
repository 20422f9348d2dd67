#include "game/map/sequences/DiscoverUnitDeckManager.h"

#include "game/events/CardEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/map/sequences/MapStage.h"
#include "game/map/sequences/Steps.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {
namespace {

constexpr float kEffectSeconds = 1.5f;

/// Null while the map is being left.
UI::HUD::ICardScreens* FindCardScreens() {
  const auto gui = ServiceLocator::GetGUIController();
  return gui && ServiceLocator::GetMapHud()->GetHud()
             ? ServiceLocator::GetMapHud()->GetHud()->GetScreens().Cards.get()
             : nullptr;
}

ENGINE_REGISTER([] {
  Engine::Register<DiscoverUnitDeckManager>(
      "KT.BuildMap.BuildmapAnimation.Animation.DiscoverUnitDeckManager");
});

}  // namespace

void DiscoverUnitDeckManager::Init(BuildmapAnimationController& controller) {
  SequenceBuilder::Init(controller);
  ParticleUtils::DownloadParticle(_particlePositionDeck);
}

void DiscoverUnitDeckManager::PutUnitsInMap(const std::vector<Card>& unitsCardData) {
  _isAnimationActivated = true;
  AnimationSteps steps{
      Steps::DoAndWait({this, [this, unitsCardData] { OpenDeck(unitsCardData); }}, _timeWaitingOpenDeck),
      Steps::Wait(_timeBeforeStart)};
  for (const Card& card : unitsCardData) {
    steps.push_back(Steps::Wait(_timeAppearCard));
    steps.push_back(Steps::DoAndWait({this, [this, card] { ShowCard(card); }}, _timeWaitingOpenDeck));
  }
  _controller->StartAnimation(std::move(steps), {this, [] { MapStage::Clear(); }},
                              {this, &DiscoverUnitDeckManager::Finish});
}

void DiscoverUnitDeckManager::OpenDeck(const std::vector<Card>& cards) {
  MapStage::SetIsHudCameraOn(true);
  Engine::Require(ServiceLocator::GetMapHud()->GetHud())->OpenDeckSpawnUnits(cards);
  Engine::Destroy(_screenBlockTouches);
  _screenBlockTouches = &Views::Create("BuildMap/Prefabs/Animations/BlockScreenCard");
}

void DiscoverUnitDeckManager::ShowCard(const Card& card) {
  auto* screens = FindCardScreens();
  if (SceneObject* view = screens ? screens->ShowDiscoveredCard(card) : nullptr)
    MapStage::AddEffect(_particlePositionDeck, *view, kEffectSeconds);
}

void DiscoverUnitDeckManager::Finish() {
  Raise(Events::UnlockBackButton());
  if (auto* screens = FindCardScreens()) screens->CleanDiscoveredCards();
  _isAnimationActivated = false;
  Engine::Destroy(_screenBlockTouches);
  Raise(Events::OnCardDisoveredShown());
}

}  // namespace KT::BuildMap::BuildmapAnimation::Animation
