#include "game/model/chests/ChestModelList.h"

namespace KT::Model::Chests {

const ChestModel* ChestModelList::FindByNameId(std::string_view name) const {
  return Find([name](const ChestModel& chest) { return chest.NameId == name; });
}

const ChestModel& ChestModelList::GetByNameId(std::string_view name) const {
  if (const ChestModel* chest = FindByNameId(name)) return *chest;
  throw Engine::KeyNotFoundError("No chest model found with name " + std::string(name));
}

const ChestModel& ChestModelList::GetById(int id) const {
  if (const ChestModel* chest = FindById(id)) return *chest;
  throw Engine::KeyNotFoundError("No chest model found with id " + std::to_string(id));
}

const AllianceChestLevelModel* ChestModelList::GetAllianceChestByTierAndLevel(int tier, int level) const {
  for (const AllianceChestLevelModel& row : AllianceChestLevels) {
    if (row.Tier == tier && row.Level == level) return &row;
  }
  return nullptr;
}

}  // namespace KT::Model::Chests
