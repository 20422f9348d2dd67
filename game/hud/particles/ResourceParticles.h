#pragma once

#include "game/hud/Forward.h"
#include "game/model/resources/Resource.h"
#include "game/utils/EngineNames.h"

namespace KT::Model::Game {
class ResourceList;
}

/// Sends pieces of a resource between their counter and the place where they are won or spent. A burst has up
/// to twelve, and only so many fly at a time. On a device that is allowed no particles, none do.
namespace KT::ResourceParticles {

using ResourceType = Model::Game::Resource::Type;

/// From a point of the map. The callback runs after two seconds, or at once without particles.
void CollectParticlesFromWorld(ResourceType type, const Vector3& positionOrigin, int quantity,
                               Callback<void()> onSpendParticlesDone = {});
void CollectParticlesFromWorld(const Model::Game::ResourceList& resources, const Vector3& positionOrigin,
                               Callback<void()> onSpendParticlesDone = {});
/// From a point of the interface, spread by `particlesWide` in units of its world.
void CollectParticlesFromUI(ResourceType type, const Vector3& positionOrigin, int quantity, int layer,
                            float particlesWide = 0.1f, HUDBuildMapBarsViewPresenter* hudBarToUse = nullptr);
void CollectParticlesFromUI(const Model::Game::ResourceList& resources, const Vector3& positionOrigin,
                            int layer);
/// From the HUD's counter, or a screen's own. The callback runs after `time`, and never without particles.
void SpendParticlesToUI(ResourceType type, const Vector3& positionEnd, int quantity, float time,
                        Callback<void()> onSpendParticlesDone = {},
                        ResourceHUDWidgetViewPresenter* resourceHUDWidget = nullptr);

/// A panel in front of everything on its layer.
SceneObject& CreateParticleContainer(SceneObject& parent, int layer);

}  // namespace KT::ResourceParticles
