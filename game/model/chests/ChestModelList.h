#pragma once

#include <string_view>
#include <vector>

#include "game/model/GlobalsModel.h"
#include "game/model/base/EntityCollection.h"
#include "game/model/chests/ChestModel.h"
#include "game/model/chests/ChestRaritiesConfig.h"

namespace KT::Model::Chests {

/// The number of cards in an alliance's chest.
struct AllianceChestLevelModel : Game::Base::BaseModel {
  int Tier = 0;
  int Level = 0;
  int Cards = 0;
};

/// The kinds of chests, and what else the configuration says of them.
class ChestModelList : public Base::EntityCollection<ChestModel> {
 public:
  Common::Services::GlobalsModel ChestGlobals;
  std::vector<AllianceChestLevelModel> AllianceChestLevels;
  ChestRaritiesConfig RaritiesConfig;

  /// Null when there is no such chest; `GetByNameId` and `GetById` throw.
  const ChestModel* FindByNameId(std::string_view name) const;
  const ChestModel& GetByNameId(std::string_view name) const;
  const ChestModel& GetById(int id) const;
  /// Null when there is no such row.
  const AllianceChestLevelModel* GetAllianceChestByTierAndLevel(int tier, int level) const;
};

}  // namespace KT::Model::Chests
