#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Leagues {

/// A place on a screen where one chest stands as a model.
class Chest3DObjectViewPresenter final : public Component {
 public:
  /// By the name of its bundle. It appears when that has been downloaded.
  void ShowAsChest(const std::string& chestPrefabName);
  /// Any model, which then belongs to this place.
  void ShowAsChestObj(SceneObject& chest);
  /// Confetti, from below.
  void SpawnParticles();

 private:
  void OnWake() override;

  Ref<SceneObject> _chestAnchorTr;

  BOOST_DESCRIBE_CLASS(Chest3DObjectViewPresenter, (), (), (), (_chestAnchorTr))
};

}  // namespace KT::BuildMap::UI::Leagues

namespace KT {
using BuildMap::UI::Leagues::Chest3DObjectViewPresenter;
}
