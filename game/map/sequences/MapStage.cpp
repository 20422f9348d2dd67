#include "game/map/sequences/MapStage.h"

#include "engine/render/Camera.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/common/effects/ParticleUtils.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/hud/MapCover.h"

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
