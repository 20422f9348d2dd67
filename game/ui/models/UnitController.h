#pragma once

#include "engine/scene/SceneObject.h"
#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::Buildmap::Unit {

/// The model of a card that stands on a building of the map, with a placeholder until it has been downloaded.
class UnitController final : public Component {
 public:
  void LoadUnitAsset(const Model::User::UnitBaseModel& unitBaseModel);
  /// Null where the bundle lacks the model.
  SceneObject* GetUnitGameObject() const { return _unitGameObject.Get(); }
  const Model::User::UnitBaseModel* GetUnitBaseModel() const { return _unitBaseModel; }

 private:
  Routine WaitUntilDragonReadyAndLoad(const Model::User::UnitBaseModel* unit, std::string bundle,
                                      float scale);
  void ShowModel(const SceneObject* original, float scale);

  Ref<SceneObject> _unitGameObject;
  const Model::User::UnitBaseModel* _unitBaseModel = nullptr;
};

}  // namespace KT::Buildmap::Unit

namespace KT {
using Buildmap::Unit::UnitController;
}
