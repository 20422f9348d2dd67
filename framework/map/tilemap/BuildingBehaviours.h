#pragma once

#include <map>
#include <typeindex>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "framework/map/tilemap/BuildingEvents.h"

namespace Quarrow::TileMap::BuildingBehaviours {

/// Something that the building on the same object does. From the building's creation to its deletion, it is
/// listed in the collection of the map.
class BaseBuildingBehaviour : public Engine::Component {
 public:
  Building* GetBuildingRef() const;

  void OnWake() override { Init(); }

 protected:
  virtual void Init();
  virtual void OnBuildingCreatedEvent(const BuildingCreatedEvent& e);
  virtual void OnBuildingDeletedEvent(const BuildingDeletedEvent& e);
};

/// The behaviours of a map's buildings, by their exact class.
class BuildingBehaviourCollection {
 public:
  using List = std::vector<Engine::Ref<BaseBuildingBehaviour>>;

  template <std::derived_from<BaseBuildingBehaviour> T>
  List& GetBehavioursOfType() {
    return _byClass[typeid(T)];
  }
  // Both take null, and each behaviour is listed once.
  void AddBehaviour(BaseBuildingBehaviour* behaviour);
  void RemoveBehaviour(BaseBuildingBehaviour* behaviour);

 private:
  std::map<std::type_index, List> _byClass;
};

}  // namespace Quarrow::TileMap::BuildingBehaviours
