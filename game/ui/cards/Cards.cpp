/*
 * Answers questions about how a card looks: its state, its sprite ending, its widget template and
 * its colours. The CardHelper functions keep nothing between calls. The colours live in a
 * component that enters itself in Newest when it wakes, so GetInstance can find it only from then
 * on; it picks a table by the kind of card and an entry by rarity.
 */
#include "engine/resources/Assets.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/ui/cards/CardHelper.h"
#include "game/ui/cards/DragonCardColorStorage.h"
#include "game/ui/helpers/Newest.h"
#include "game/utils/Paths.h"

namespace KT {
namespace {

ENGINE_REGISTER([] { Engine::Register<DragonCardColorStorage>("KT.DragonCardColorStorage"); });

}  // namespace

// The order of the tests decides. Locked wins over everything that the instance could say, and a
// card without an instance counts as not discovered, so the calls on the instance below never meet
// null. The maximum level is tested before CanUpgrade, so a card at its last level is never shown
// as short of copies.
CardHelper::CardStates CardHelper::CalcState(const Model::User::UnitCardData* dragonED) {
  using BuildMap::UI::Vuzazozuzar::Controllers::ElementState;
  if (!dragonED) return CardStates::None;
  if (dragonED->State == ElementState::Locked) return CardStates::Locked;
  if (dragonED->State == ElementState::NotDiscovered || !dragonED->UnitInstance)
    return CardStates::NotDiscovered;
  if (dragonED->UnitInstance->IsMaxLevel()) return CardStates::AtMaxLevel;
  return dragonED->UnitInstance->CanUpgrade() ? CardStates::UpgradeAvailable : CardStates::NotEnoughToUpgrade;
}

const char* CardHelper::GetSpriteEnding(const Model::User::UnitBaseModel& model) {
  using Model::Game::Dragons::DragonTypes::Rarity;
  switch (model.Rarity) {
    case Rarity::Rare:
      return "rare";
    case Rarity::Epic:
      return "epic";
    case Rarity::Legendary:
      return "legendary";
    // Common and any value without a case of its own end here, so the result is never null.
    default:
      return "common";
  }
}

const SceneObject* CardHelper::LoadPrefab(const char* name) {
  const std::string path = Paths::Combine(Paths::BuildMap::Gui::DragonCard, name);
  return Quarrow::Base::BreakIfNull(Engine::Assets::Get().LoadTemplate(path), path);
}

DragonCardColorStorage* DragonCardColorStorage::GetInstance() {
  return Newest<DragonCardColorStorage>::Get();
}

void DragonCardColorStorage::OnWake() {
  Newest<DragonCardColorStorage>::Add(this);
}

const DragonCardColorStorage::DragonColors& DragonCardColorStorage::GetUnitColorsByRarity(
    const Model::User::UnitBaseModel& model) const {
  // The table follows the runtime type of the model: a BattleTowerModel takes that of the
  // defenses, any other model that of the dragons.
  return (dynamic_cast<const Model::User::BattleTowerModel*>(&model) ? _defenses : _dragons)
      .Get(model.Rarity);
}

const DragonCardColorStorage::DragonColors& DragonCardColorStorage::Table::Get(Rarity rarity) const {
  switch (rarity) {
    case Rarity::Rare:
      return Rare;
    case Rarity::Epic:
      return Epic;
    case Rarity::Legendary:
      return Legend;
    default:
      return Common;
  }
}

}  // namespace KT
