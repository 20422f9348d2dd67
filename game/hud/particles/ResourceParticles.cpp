#include "game/hud/particles/ResourceParticles.h"

#include "engine/render/Camera.h"
#include "framework/core/math/RandomUtils.h"
#include "game/assets/BuiltInTemplates.h"
#include "game/hud/MapHud.h"
#include "game/hud/bars/HUDBuildMapBarsViewPresenter.h"
#include "game/hud/particles/CollectParticle.h"
#include "game/hud/widgets/ResourceHUDWidget.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/resources/ResourceList.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

using Type = Model::Game::Resource::Type;

constexpr int kMostInABurst = 12;
constexpr int kGoldInAPiece = 15;
constexpr float kFactorMovementFast = 0.5f;
/// The spread on the map, in shares of the screen at a field of view of one degree.
constexpr float kMoveFactor = 0.25f;
constexpr float kOwnSize = 2;
/// By then every piece has arrived.
constexpr float kBurstSeconds = 2;
constexpr int kContainerDepth = 9999;

bool AreParticlesShown() {
  const auto settings = ServiceLocator::GetPerformanceSettingsManager();
  return settings && settings->GetSettings().ShowParticles;
}

const char* GetEffectName(Type type) {
  switch (type) {
    case Type::GOLD:
      return "PFX_CollectGold_01";
    case Type::GEMS:
      return "PFX_CollectGems_01";
    case Type::XP:
      return "PFX_CollectXp_01";
    case Type::HAMMER:
      return "PFX_CollectHammers_01";
    default:
      return nullptr;
  }
}

std::vector<CollectParticle*> Spawn(Type type, int quantity, SceneObject& parent) {
  const char* effect = GetEffectName(type);
  const int wanted =
      std::clamp(type == Type::GOLD ? quantity / kGoldInAPiece : quantity, 1, effect ? kMostInABurst : 1);
  const int most = ServiceLocator::GetGameData()->GetGlobals().GetInt("MaxCollectParticles", 30);
  const SceneObject* original =
      ResourceManagement::BuiltInTemplates::GetFx(effect ? effect : "PFX_CollectQuantity_01");
  std::vector<CollectParticle*> pieces;
  for (int left = std::min(wanted, most - CollectParticle::GetCount()); left > 0; left--)
    pieces.push_back(Engine::Copy(*Engine::Require(original), &parent)->Get<CollectParticle>());
  return pieces;
}

CollectParticle::Counter GetCounter(HUDBuildMapBarsViewPresenter& bars, Type type, bool pulses = true) {
  const Sprite* icon = bars.GetResourceIcon(type);
  CollectParticle::Counter counter{icon ? icon->GetTransform().GetPosition() : Vector3(), {}};
  if (pulses) counter.Pulse = {&bars, [&bars, type] { bars.CollectEffect(type); }};
  return counter;
}

Vector3 Scatter(const Vector3& point, float spread) {
  using Quarrow::Utils::RandomUtils::Range;
  return point + Vector3(Range(-spread, spread), Range(-spread, spread), 0);
}

void RunLater(float seconds, Callback<void()> action) {
  if (action) ExecuteAfterDelay(*ServiceLocator::GetGUIController(), seconds, std::move(action));
}

}  // namespace

void ResourceParticles::CollectParticlesFromWorld(Type type, const Vector3& positionOrigin, int quantity,
                                                  Callback<void()> onSpendParticlesDone) {
  if (!AreParticlesShown()) return onSpendParticlesDone();
  RunLater(kBurstSeconds, std::move(onSpendParticlesDone));
  GUIController& gui = *ServiceLocator::GetGUIController();
  HUDBuildMapBarsViewPresenter* bars = ServiceLocator::GetMapHud()->GetHudBarsPresenter();
  const Service<IMapCameras> cameras;
  const Engine::Camera* camera = cameras ? cameras->GetCurrentCamera() : Engine::Camera::GetMain();
  if (!bars || !bars->IsShown() || !camera) return;

  const bool isXP = type == Type::XP;
  const Vector3 seen = camera->WorldToView(positionOrigin);
  const float fieldOfView = camera->GetFieldOfView();
  for (CollectParticle* piece :
       Spawn(type, quantity, *(isXP ? bars->GetXPPanelView()->GetObject() : bars->GetObject()))) {
    const Vector3 origin =
        gui.GetCamera2D()->ViewToWorld(Scatter({seen.X, seen.Y, 0}, kMoveFactor / fieldOfView));
    piece->InitCollect(GetCounter(*bars, type, !isXP), origin, fieldOfView, type, quantity,
                       isXP ? kFactorMovementFast : 1);
  }
}

void ResourceParticles::CollectParticlesFromWorld(const Model::Game::ResourceList& resources,
                                                  const Vector3& positionOrigin,
                                                  Callback<void()> onSpendParticlesDone) {
  for (const Model::Game::Resource& resource : resources) {
    if (resource.Amount == 0) continue;
    CollectParticlesFromWorld(resource.ResourceType, positionOrigin, resource.Amount,
                              std::exchange(onSpendParticlesDone, {}));
  }
  onSpendParticlesDone();
}

void ResourceParticles::CollectParticlesFromUI(Type type, const Vector3& positionOrigin, int quantity,
                                               int layer, float particlesWide,
                                               HUDBuildMapBarsViewPresenter* hudBarToUse) {
  HUDBuildMapBarsViewPresenter* bars = ServiceLocator::GetMapHud()->GetHudBarsPresenter();
  if (!bars || !AreParticlesShown()) return;
  const bool isToXPPanel = type == Type::XP && !hudBarToUse;
  SceneObject* parent = isToXPPanel ? bars->GetXPPanelView()->GetObject() : bars->GetObject()->GetParent();
  SceneObject& container = CreateParticleContainer(hudBarToUse ? *hudBarToUse->GetObject() : *parent, layer);
  const auto counter = GetCounter(hudBarToUse ? *hudBarToUse : *bars, type, !isToXPPanel);
  for (CollectParticle* piece : Spawn(type, quantity, container)) {
    piece->InitCollect(counter, Scatter(positionOrigin, particlesWide), kOwnSize, type, quantity,
                       hudBarToUse || isToXPPanel ? kFactorMovementFast : 1);
  }
  Engine::Destroy(&container, kBurstSeconds);
}

void ResourceParticles::CollectParticlesFromUI(const Model::Game::ResourceList& resources,
                                               const Vector3& positionOrigin, int layer) {
  for (const Model::Game::Resource& resource : resources)
    CollectParticlesFromUI(resource.ResourceType, positionOrigin, resource.Amount, layer);
}

void ResourceParticles::SpendParticlesToUI(Type type, const Vector3& positionEnd, int quantity, float time,
                                           Callback<void()> onSpendParticlesDone,
                                           ResourceHUDWidgetViewPresenter* resourceHUDWidget) {
  if (!AreParticlesShown()) return;
  const auto send = [&](const Component& parent, const CollectParticle::Counter& counter) {
    for (CollectParticle* piece : Spawn(type, quantity, *parent.GetObject()))
      piece->InitSpend(counter, positionEnd, time);
  };
  if (auto* widget = resourceHUDWidget) {
    send(*widget, {widget->GetIconPosition(), {widget, [widget] { widget->CollectEffect(); }}});
  } else if (auto* bars = ServiceLocator::GetMapHud()->GetHudBarsPresenter()) {
    send(*bars, GetCounter(*bars, type));
  }
  RunLater(time, std::move(onSpendParticlesDone));
}

SceneObject& ResourceParticles::CreateParticleContainer(SceneObject& parent, int layer) {
  SceneObject& container = *Engine::Create("Particles container", &parent);
  container.SetLayer(layer);
  container.Add<Panel>()->SetDepth(kContainerDepth);
  return container;
}

}  // namespace KT
