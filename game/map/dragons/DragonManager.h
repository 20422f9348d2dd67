#pragma once

#include <map>
#include <memory>
#include <vector>

#include "game/assets/DownloadableGameEntity.h"
#include "game/map/Forward.h"

namespace KT {

/// Makes the figures of the dragons on the map, and knows them by the ids of their cards. They belong to the
/// scene, which it outlasts.
class DragonManager {
 public:
  using DragonInstance = Model::User::Dragons::DragonInstance;

  /// A figure that was known by the same id stays in the scene.
  CreatureController& LoadMapDragon(std::shared_ptr<DragonInstance> dragonInstance);
  /// A further figure of a card, as large as that card says. In a party, it is another dragon.
  CreatureController& LoadMapDragon(std::shared_ptr<DragonInstance> dragonInstance, float scale);
  /// Null where there is none.
  CreatureController* GetMapDragonById(int id) const;
  const std::map<int, Ref<CreatureController>>& GetMapDragons() const { return _mapDragons; }
  ResourceManagement::DownloadableGameEntities GetDownloadableGameEntities() const;

  // Both destroy the figure, and take the card from the player.
  void RemoveMapDragon(int id);
  void RemoveMapDragon(CreatureController& dragon);
  void Uninitialize() { _mapDragons.clear(); }

 private:
  std::map<int, Ref<CreatureController>> _mapDragons;
};

/// On a crowded map, only the strongest dragon of each habitat keeps the plain model that shows it from afar.
class DragonLODManager {
 public:
  /// From so many dragons on, the map is crowded.
  explicit DragonLODManager(int maxDragonsBeforeCull) : _maxDragonsBeforeCull(maxDragonsBeforeCull) {}

  /// Once in each frame of the map.
  void Update(const DragonManager& dragons);

 private:
  void Rebuild(const DragonManager& dragons);

  int _maxDragonsBeforeCull;
  std::size_t _dragonsCount = 0;
  /// By the id of the habitat, the highest level first.
  std::map<int, std::vector<Ref<CreatureController>>> _dragonsPerHabitat;
};

}  // namespace KT
