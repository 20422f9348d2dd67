#include "game/player/cards/UnitCardData.h"

#include "engine/core/Enums.h"
#include "framework/core/text/Format.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

using Model::User::BattleTowerModel;
using Model::User::DragonModel;
using Model::User::SpellModel;
using Model::User::UnitBaseModel;
using Model::User::Dragons::DragonInstance;
using Model::User::Spells::SpellInstance;
using Model::User::Towers::BattleTowerInstance;
using Quarrow::Utils::Format;

namespace {

std::string NameOf(const UnitBaseModel* model) {
  return model ? model->GetName() : std::string();
}

}  // namespace

std::string UnitCardData::ToString() const {
  return Format("Dragon: {0}, Level: {1}, Instance: {2}", NameOf(UnitModel), Level, UnitInstance != nullptr);
}

std::string UnitCardData::DescribeAs(const char* kind) const {
  return Format("{0}: {1}, State: {2}, Level: {3}, Instance: {4}", kind, NameOf(UnitModel),
                Engine::GetEnumName(State), Level, UnitInstance != nullptr);
}

const DragonModel* DragonCardData::GetDragonModel() const {
  return dynamic_cast<const DragonModel*>(UnitModel);
}

void DragonCardData::SetDragonModel(const DragonModel* model) {
  UnitModel = model;
}

std::shared_ptr<DragonInstance> DragonCardData::GetDragonInstance() const {
  return std::dynamic_pointer_cast<DragonInstance>(UnitInstance);
}

void DragonCardData::SetDragonInstance(std::shared_ptr<DragonInstance> instance) {
  UnitInstance = std::move(instance);
}

const SpellModel* SpellCardData::GetSpellModel() const {
  return dynamic_cast<const SpellModel*>(UnitModel);
}

void SpellCardData::SetSpellModel(const SpellModel* model) {
  UnitModel = model;
}

std::shared_ptr<SpellInstance> SpellCardData::GetSpellInstance() const {
  return std::dynamic_pointer_cast<SpellInstance>(UnitInstance);
}

void SpellCardData::SetSpellInstance(std::shared_ptr<SpellInstance> instance) {
  UnitInstance = std::move(instance);
}

const BattleTowerModel* TowerDefenseCardData::GetTowerDefenseModel() const {
  return dynamic_cast<const BattleTowerModel*>(UnitModel);
}

void TowerDefenseCardData::SetTowerDefenseModel(const BattleTowerModel* model) {
  UnitModel = model;
}

std::shared_ptr<BattleTowerInstance> TowerDefenseCardData::GetTowerDefenseInstance() const {
  return std::dynamic_pointer_cast<BattleTowerInstance>(UnitInstance);
}

void TowerDefenseCardData::SetTowerDefenseInstance(std::shared_ptr<BattleTowerInstance> instance) {
  UnitInstance = std::move(instance);
}

std::string ExtraCardData::ToString() const {
  return Format("League: {0}, ", NameOf(UnitModel));
}

TypeCard UnitCardUtils::GetTypeCardByModel(const UnitBaseModel* model) {
  if (dynamic_cast<const DragonModel*>(model)) return TypeCard::DragonCard;
  return dynamic_cast<const SpellModel*>(model) ? TypeCard::SpellCard : TypeCard::TowerDefenseCard;
}

std::string UnitCardUtils::GetCardTypeName(const UnitBaseModel* unitModel) {
  const TypeCard type = GetTypeCardByModel(unitModel);
  if (type == TypeCard::DragonCard) return "unit";
  return type == TypeCard::SpellCard ? "spell" : "defense";
}

std::shared_ptr<UnitCardData> UnitCardUtils::MakeCardOfAnother(const UnitBaseModel& unitModel, int level) {
  auto card = Engine::Make<UnitCardData>();
  card->UnitModel = &unitModel;
  card->UnitInstance = Model::User::UserData::CreateUnitInstanceByModel(&unitModel);
  card->State = ElementState::Owned;
  card->Level = level;
  card->TypeCard = GetTypeCardByModel(&unitModel);
  return card;
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
