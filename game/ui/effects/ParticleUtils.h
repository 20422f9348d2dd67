#pragma once

#include <string>
#include <vector>

#include "game/utils/EngineNames.h"

/// Effects that come in bundles of their own name, and the number that floats up from what is collected.
namespace KT::Utils::ParticleUtils {

inline constexpr int kTopDepthParticles = 970;
inline constexpr Color kGoldColor{1, 0.92156863f, 0.015686275f, 1};

/// The callback is that of the download manager, for each bundle.
void DownloadParticle(const std::string& particleName, Callback<void(const std::string&)> callback = {});
void DownloadParticles(const std::vector<std::string>& particlesNames,
                       Callback<void(const std::string&)> callback = {});

// None of these waits: each gives null for a bundle that hasn't been downloaded yet.

/// The template, which is named as its bundle unless another name is given.
SceneObject* LoadBundle(const std::string& bundleName, const std::string& assetName = {});
/// A copy at the top of the scene.
SceneObject* LoadParticleBundle(const std::string& particle);
/// A copy below a parent, which goes after `destroyTime` seconds if that is above 0.
SceneObject* LoadParticleBundle(const std::string& particle, SceneObject& parent, const Vector3& scale,
                                const Vector3& position, int layer, float destroyTime = 0);

/// Over a building, or anything else of the map. Null without an interface.
SceneObject* SpawnCollectParticleFromWorld(SceneObject& building, int amount,
                                           const Color& color = Color::White());
/// Below an object of the interface, at a point of the world.
void SpawnCollectParticlesFromUI(SceneObject& parent, const Vector3& dummyPosition, int amount, int layer,
                                 const Color& color);
/// Writes the amount into such a label, which goes when its first child's tween has ended.
void CollectEffect(SceneObject& fxLabel, int amount, const Color& labelColor,
                   SceneObject* followed = nullptr);

}  // namespace KT::Utils::ParticleUtils

namespace KT {
namespace ParticleUtils = Utils::ParticleUtils;
}
