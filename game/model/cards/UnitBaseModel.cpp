#include "game/model/cards/UnitBaseModel.h"

#include "engine/core/Errors.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/dragons/DragonModel.h"

namespace KT::Model::Game::User {

const GameData& UnitBaseModel::GetGameData() const {
  return *Engine::Require(_gameData);
}

bool UnitBaseModel::IsInCollection(bool withComingSoon) const {
  using Common::Services::GlobalsModel;
  if (!ShowUnit) return false;
  return withComingSoon || !IsComingSoon ||
         !GetGameData().GetGlobals().GetBool(GlobalsModel::kGlobalEnableComingSoon, false);
}

int UnitBaseModel::GetMaxLevel() const {
  return GetGameData().GetDragons().DragonCards.GetMaxLevelGivenRarity(Rarity);
}

void UnitBaseModel::CopyIdentity(const UnitBaseModel& original) {
  _gameData = original._gameData;
  Id = original.Id;
  Type = original.Type;
  FriendlyName = original.FriendlyName;
  Description = original.Description;
}

std::shared_ptr<UnitBaseModel> UnitBaseModel::Clone() const {
  auto clone = std::make_shared<UnitBaseModel>();
  clone->CopyIdentity(*this);
  clone->LeagueIndex = LeagueIndex;
  clone->AllianceTier = AllianceTier;
  clone->ShowUnit = ShowUnit;
  clone->IsComingSoon = IsComingSoon;
  return clone;
}

std::string UnitBaseModel::ToString() const {
  return "[DragonModel: Name=" + GetName() + ", Type=" + Type + "]";
}

}  // namespace KT::Model::Game::User
