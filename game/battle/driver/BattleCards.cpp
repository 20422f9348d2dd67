#include "game/battle/driver/BattleCards.h"

#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::BattleCards {

const Common::Services::GlobalsModel& GetCombatGlobals() {
  return ServiceLocator::GetGameData()->GetZIZCombat().ZIZGlobals;
}

const UnitBaseModel* FindModel(int id) {
  const auto& data = *ServiceLocator::GetGameData();
  if (const DragonModel* dragon = data.GetDragons().FindById(id)) return dragon;
  return data.GetSpells().FindById(id);
}

const UnitBaseModel* FindModel(std::string_view type) {
  const auto& data = *ServiceLocator::GetGameData();
  if (const DragonModel* dragon = data.GetDragons().FindByCreatureType(type)) return dragon;
  return data.GetSpells().FindBySpellType(type);
}

Model::User::UnitBaseInstance* FindOwned(const UnitBaseModel* model) {
  const auto& player = *ServiceLocator::GetUserData();
  if (AsDragon(model)) return player.GetDragonDictionary().FindByModelId(model->Id);
  return model ? player.GetSpellDictionary().FindByModelId(model->Id) : nullptr;
}

const BattleTowerModel* FindTower(std::string_view towerId) {
  return ServiceLocator::GetGameData()->GetBattleTowers().FindByTowerID(towerId);
}

UnitCard Make(const UnitBaseModel* model, int level, int id) {
  UnitCard card;
  if (const DragonModel* dragon = AsDragon(model)) {
    card = Engine::Make<Model::User::Dragons::DragonInstance>(dragon, id);
  } else if (const SpellModel* spell = AsSpell(model)) {
    card = Engine::Make<Model::User::Spells::SpellInstance>(spell, id);
  }
  if (card) card->Level = level;
  return card;
}

TowerCards::value_type MakeTower(const BattleTowerModel& model, int level, int id) {
  const auto tower = Engine::Make<Model::User::Towers::BattleTowerInstance>(&model, id);
  tower->Level = level;
  return tower;
}

UnitCards FromRecords(const std::vector<Card>& cards) {
  UnitCards instances;
  for (const Card& card : cards) {
    if (UnitCard instance = Make(FindModel(card.ID), card.Level)) instances.push_back(std::move(instance));
  }
  return instances;
}

TowerCards FromRecords(const std::vector<Defense>& defenses) {
  TowerCards towers;
  for (const Defense& defense : defenses) {
    if (const BattleTowerModel* model = FindTower(defense.ID))
      towers.push_back(MakeTower(*model, defense.Level));
  }
  return towers;
}

int GetTournamentLevel(const UnitBaseModel& model) {
  return Model::Game::Dragons::DragonModelUtils::GetTournamentCardLevel(*ServiceLocator::GetGameData(),
                                                                        model.Rarity);
}

}  // namespace KT::BattleCards
