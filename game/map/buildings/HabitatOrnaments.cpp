#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/player/city/BuildingInstance.h"

namespace KT::BuildMap {
namespace {

/// Lets a habitat grow, whose model is the same at every level: it shows one more of its children every few
/// levels. An upgrade brings a new copy of the model, so it decides once.
class HabitatOrnaments final : public Component {
  void OnStart() override {
    const auto* presenter = GetObject()->FindAbove<TileMap::BuildingPresenter>();
    if (!presenter || !presenter->GetBuildingController()) return;
    const int level = presenter->GetBuildingController()->GetBuildingInstance().ModelRef->Level;
    int needed = 0;
    for (SceneObject* ornament : GetObject()->GetChildren()) {
      needed += _levelsApart;
      ornament->SetIsActive(level >= needed);
    }
  }

  int _levelsApart = 1;

  BOOST_DESCRIBE_CLASS(HabitatOrnaments, (), (), (), (_levelsApart))
};

ENGINE_REGISTER([] { Engine::Register<HabitatOrnaments>("KT.BuildMap.HabitatOrnaments"); });

}  // namespace
}  // namespace KT::BuildMap
