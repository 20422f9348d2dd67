#include "game/battle/driver/DropTracking.h"

#include "engine/core/Enums.h"
#include "game/battle/driver/BattleController.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::DropTracking {
namespace {

using Model::Game::Dragons::DragonTypes::Rarity;

/// It counts through all battles since the program started.
int s_deployOrder = 1;

Events::DropUnitEvent Describe(const UnitBaseModel& card, const char* kind, Rarity rarity, bool isAI) {
  Events::DropUnitEvent event;
  event.DeployOrder = s_deployOrder;
  event.CardName = card.TrackingName;
  event.CardId = card.Id;
  event.CardTypeName = kind;
  event.CardRarityName = Engine::GetEnumName(rarity);
  event.CardRarityId = static_cast<int>(rarity);
  event.IsAI = isAI;
  return event;
}

}  // namespace

void CountDeploy(int cardId) {
  if (!ServiceLocator::GetUserData()->IsMainTutorialCompleted()) {
    Events::CardDeployed event;
    event.amountDeploys = s_deployOrder - 1;
    event.cardDeployedId = cardId;
    Raise(event);
  }
  s_deployOrder++;
}

void TrackCard(const BattleController& battle, const UnitBaseModel& card, int level, int cost, bool isAI) {
  Events::DropUnitEvent event = BattleCards::AsSpell(&card) ? Describe(card, "spell", Rarity::Common, isAI)
                                                            : Describe(card, "unit", card.Rarity, isAI);
  const auto& player = *ServiceLocator::GetUserData();
  event.UniqueId = player.IsBattleTrainingFinished() ? battle.GetBattleUID()
                                                     : std::to_string(player.GetTrainingBattlesPlayed());
  event.CardLevel = level;
  event.CardManaCost = cost;
  Raise(event);
}

void TrackDefense(const BattleController& battle, const BattleTowerModel& tower, bool isAI) {
  Events::DropUnitEvent event = Describe(tower, "defense", tower.Rarity, isAI);
  event.UniqueId = battle.GetBattleUID();
  event.CardLevel = tower.Level;
  event.CardManaCost = tower.ManaCost;
  Raise(event);
  s_deployOrder++;
}

}  // namespace KT::DropTracking
