#include "game/map/sequences/MapStage.h"

#include "engine/render/Camera.h"
#include "game/hud/MapCover.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::BuildmapAnimation::Animation::MapStage {

void Clear() {
  MapCover::Clear();
  SetIsHudCameraOn(false);
}

void IgnoreInput() {
  ServiceLocator::GetGUIController()->IgnoreBuildmapInput(true);
}

void SetIsHudCameraOn(bool isOn) {
  const auto gui = ServiceLocator::GetGUIController();
  if (gui && gui->GetCamera2D()) gui->GetCamera2D()->GetObject()->SetIsActive(isOn);
}

void AddEffect(const std::string& bundle, SceneObject& parent, float seconds) {
  ParticleUtils::LoadParticleBundle(bundle, parent, Vector3::One(), {}, parent.GetLayer(), seconds);
}

}  // namespace KT::BuildMap::BuildmapAnimation::Animation::MapStage
