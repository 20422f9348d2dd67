/*
 * Asks the download manager for effect bundles, puts copies of their contents into the scene, and
 * fills in the labels that show a collected amount. A bundle has to be requested some time before
 * it is loaded, as the loaders only look up what has arrived. Both copying loaders go through
 * LoadBundle and leave its template unchanged. The two spawners get their label from the GUI
 * controller and pass it to CollectEffect, which also arranges its removal.
 */
#include "game/ui/effects/ParticleUtils.h"

#include "engine/ui/TweenPlayer.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/assets/DownloadManager.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/root/GUIController.h"

namespace KT::Utils::ParticleUtils {

void DownloadParticle(const std::string& particleName, Callback<void(const std::string&)> callback) {
  DownloadManager::GetInstance().StartDownload(particleName, std::move(callback));
}

void DownloadParticles(const std::vector<std::string>& particlesNames,
                       Callback<void(const std::string&)> callback) {
  // Each call gets its own copy of the callback; moving it would leave nothing for the second
  // name. An empty list never runs it.
  for (const std::string& name : particlesNames) DownloadParticle(name, callback);
}

SceneObject* LoadBundle(const std::string& bundleName, const std::string& assetName) {
  const auto* download = bundleName.empty() ? nullptr : DownloadManager::GetInstance().GetWWW(bundleName);
  if (!download) return nullptr;
  // LoadBundle("fx") thus looks for the asset "fx" in the bundle "fx".
  return DownloadManager::GetGOWithLinkedBehaviours(download, assetName.empty() ? bundleName : assetName);
}

SceneObject* LoadParticleBundle(const std::string& particle) {
  const SceneObject* original = LoadBundle(particle);
  return original ? Engine::Copy(*original) : nullptr;
}

SceneObject* LoadParticleBundle(const std::string& particle, SceneObject& parent, const Vector3& scale,
                                const Vector3& position, int layer, float destroyTime) {
  const SceneObject* original = LoadBundle(particle);
  if (!original) return nullptr;
  SceneObject* effect = Engine::Copy(*original, &parent);
  // Set after the copy has its parent, so both values are relative to that parent.
  effect->GetTransform().SetLocalPosition(position);
  effect->GetTransform().SetLocalScale(scale);
  effect->SetLayerBelow(layer);
  // At 0 or below, removing the effect is left to the caller.
  if (destroyTime > 0) Engine::Destroy(effect, destroyTime);
  return effect;
}

SceneObject* SpawnCollectParticleFromWorld(SceneObject& building, int amount, const Color& color) {
  SceneObject* label = ServiceLocator::GetGUIController()->CreateNewPanel(
      "fx_collect_label", GUIController::RETAINED_PARENT::Buildings);
  // The building is passed as the object to follow, which keeps the label above it while the map
  // moves.
  if (label) CollectEffect(*label, amount, color, &building);
  return label;
}

void SpawnCollectParticlesFromUI(SceneObject& parent, const Vector3& dummyPosition, int amount, int layer,
                                 const Color& color) {
  SceneObject* label = ServiceLocator::GetGUIController()->CreateNewPanel(
      "fx_collect_label_donation", GUIController::RETAINED_PARENT::NONE);
  if (!label) return;
  label->SetParent(&parent, false);
  label->SetLayerBelow(layer);
  // A world position, set after the parent so that the change of parent can't shift the label away
  // from it.
  label->GetTransform().SetPosition(dummyPosition);
  label->GetOrAdd<Panel>()->SetDepth(kTopDepthParticles);
  CollectEffect(*label, amount, color);
}

void CollectEffect(SceneObject& fxLabel, int amount, const Color& labelColor, SceneObject* followed) {
  Quarrow::Base::SetRecursiveActive(&fxLabel, true);
  // Without a follower or an object to follow, the label stays where it was put.
  if (auto* follower = fxLabel.Get<UIFollowTarget>(); follower && followed) {
    follower->SetTarget(followed);
    // Places the label at once instead of in the next late frame, so it doesn't first appear
    // elsewhere.
    follower->UpdatePosition();
  }
  Label& text = *Engine::Require(fxLabel.FindBelow<Label>(Engine::Search::Everything));
  text.SetText(std::to_string(amount));
  text.SetColor(labelColor);
  if (Sprite* icon = fxLabel.FindBelow<Sprite>(Engine::Search::Everything)) icon->SetSprite({});
  // The label must have a first child with a TweenPlayer. As the end of that tween destroys the
  // label, callers shouldn't keep the pointer beyond it.
  Engine::Require(fxLabel.GetChild(0)->Get<Engine::TweenPlayer>())->Finished.Add({&fxLabel, [&fxLabel] {
                                                                                    Engine::Destroy(&fxLabel);
                                                                                  }});
}

}  // namespace KT::Utils::ParticleUtils
