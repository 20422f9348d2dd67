#include "game/map/dragons/DragonManager.h"

#include <algorithm>

#include "engine/render/Renderer.h"
#include "game/creatures/CreatureController.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/services/ServiceLocator.h"

namespace KT {

CreatureController& DragonManager::LoadMapDragon(std::shared_ptr<DragonInstance> dragonInstance) {
  const float scale = Engine::Require(dragonInstance->GetModelRef())->HabitatScale;
  return LoadMapDragon(std::move(dragonInstance), scale);
}

CreatureController& DragonManager::LoadMapDragon(std::shared_ptr<DragonInstance> dragonInstance,
                                                 float scale) {
  const int id = dragonInstance->Id;
  _mapDragons[id] = CreatureController::LoadCreatureControllerWithFXCharge(
      std::move(dragonInstance), CreatureAnimatorType::Map, "", scale, {}, true);
  return *_mapDragons[id];
}

CreatureController* DragonManager::GetMapDragonById(int id) const {
  const auto found = _mapDragons.find(id);
  return found == _mapDragons.end() ? nullptr : found->second.Get();
}

ResourceManagement::DownloadableGameEntities DragonManager::GetDownloadableGameEntities() const {
  ResourceManagement::DownloadableGameEntities entities;
  for (const auto& [id, dragon] : _mapDragons) {
    if (dragon) entities.push_back(dragon.Get());
  }
  return entities;
}

void DragonManager::RemoveMapDragon(int id) {
  if (CreatureController* dragon = GetMapDragonById(id)) RemoveMapDragon(*dragon);
}

void DragonManager::RemoveMapDragon(CreatureController& dragon) {
  const int id = dragon.GetDragon()->Id;
  _mapDragons.erase(id);
  ServiceLocator::GetUserData()->GetDragonDictionary().Remove(id);
  dragon.ForceDestroyCreature();
}

void DragonLODManager::Update(const DragonManager& dragons) {
  if (_dragonsCount != dragons.GetMapDragons().size()) Rebuild(dragons);
  if (std::cmp_less(_dragonsCount, _maxDragonsBeforeCull)) return;
  for (const auto& [habitat, figures] : _dragonsPerHabitat) {
    for (std::size_t place = 1; place < figures.size(); place++) {
      Engine::Renderer* plain = figures[place] ? figures[place]->GetLODRenderer() : nullptr;
      if (plain && plain->IsVisible()) plain->SetIsEnabled(false);
    }
  }
}

void DragonLODManager::Rebuild(const DragonManager& dragons) {
  _dragonsPerHabitat.clear();
  _dragonsCount = 0;
  for (const auto& [id, figure] : dragons.GetMapDragons()) {
    if (!figure || !figure->GetDragon()) continue;
    _dragonsPerHabitat[figure->GetDragon()->BaseModelRef->BuildingId].push_back(figure);
    _dragonsCount++;
  }
  const auto level = [](const Ref<CreatureController>& figure) { return figure->GetDragon()->Level; };
  for (auto& [habitat, figures] : _dragonsPerHabitat)
    std::ranges::stable_sort(figures, std::greater(), level);
}

}  // namespace KT
