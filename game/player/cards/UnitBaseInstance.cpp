#include "game/player/cards/UnitBaseInstance.h"

#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/Amounts.h"
#include "game/player/cards/UnitInstancesDictionary.h"
#include "game/utils/Service.h"

namespace KT::Model::User {
namespace {

int nextCardId = 1000;

/// Spells and defences level up by the dragons' table too.
const Game::Dragons::DragonCardModelDictionary& GetLevellingTable() {
  return Service<GameData>()->GetDragons().DragonCards;
}

}  // namespace

UnitBaseInstance::UnitBaseInstance(const UnitBaseModel* modelRef, int id) : BaseModelRef(modelRef) {
  if (!modelRef) throw Engine::ArgumentError("modelRef");
  Id = id == kNextId ? std::exchange(nextCardId, Amounts::Add(nextCardId, 1)) : id;
}

int UnitBaseInstance::GetIdSequentialValue() {
  return nextCardId;
}

void UnitBaseInstance::SetStartingIdSequentialValue(int idSequential) {
  nextCardId = idSequential;
}

bool UnitBaseInstance::IsMaxLevel() const {
  return Level >= Engine::Require(BaseModelRef)->GetMaxLevel();
}

int UnitBaseInstance::GetCardsForNextLevel() const {
  return IsMaxLevel() ? 1 : GetLevellingTable().FindNumCardsByRarityAndLevel(BaseModelRef->Rarity, Level);
}

int UnitBaseInstance::GetCostLevelUp() const {
  return IsMaxLevel() ? 1 : GetLevellingTable().FindCostLevelUpByRarityAndLevel(BaseModelRef->Rarity, Level);
}

int UnitBaseInstance::GetCardsToNextLevel() const {
  return IsMaxLevel() ? 1 : Amounts::Subtract(GetCardsForNextLevel(), NumCards);
}

int UnitBaseInstance::GetCardsForPreviousLevel() const {
  return GetLevellingTable().FindNumCardsByRarityAndLevel(Engine::Require(BaseModelRef)->Rarity,
                                                          std::max(Level, 2) - 1);
}

void UnitBaseInstance::DonateCard() {
  NumCards = std::max(NumCards, 1) - 1;
}

void UnitBaseInstance::ReceiveCard(int numReceivedCards) {
  NumCards = Amounts::Add(NumCards, std::max(numReceivedCards, 0));
}

std::vector<int> FindDuplicatedInstances(const std::vector<const UnitBaseInstance*>& instances) {
  Model::Base::OrderedMap<int, const UnitBaseInstance*> bestByModel;
  for (const UnitBaseInstance* card : instances) {
    const UnitBaseInstance*& best = bestByModel[card->BaseModelRef->Id];
    if (!best || card->Level > best->Level) best = card;
  }

  std::vector<int> duplicates;
  for (const UnitBaseInstance* card : instances) {
    if (bestByModel[card->BaseModelRef->Id] == card) continue;
    LOG_E("Cleaning" + card->BaseModelRef->Type + " with instance " + std::to_string(card->Id));
    duplicates.push_back(card->Id);
  }
  return duplicates;
}

}  // namespace KT::Model::User
