#pragma once

#include <span>

#include "game/battle/sim/BattleModels.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::Game::Dragons {
struct DragonModel;
}

namespace Game::DeterministicBattle {

/// Builds what takes part in a battle from the game data. Data that doesn't fit together throws.
namespace DeterministicBattleDataHelper {

using Rarity = KT::Model::Game::Dragons::DragonTypes::Rarity;
using DataMovement = KT::Model::Game::Dragons::DragonTypes::MovementTargetingType;
Model::MovementMode DataMovementToBattle(DataMovement type);
Model::TargetTypes DataTargetToBattle(DataMovement type);

Controller::TeamController* CreateTeam(int id, Controller::MapController& map);

/// What the next tower costs a side that has so many.
int NextDefenseCost(const KT::Model::Game::GameData& data, int currentDefensesCount);
int DefenseExplosionDamage(const KT::Model::Game::GameData& data);

/// The formation of 1 to 20 dragons.
std::span<const FPoint2D> GetPositionListBySpiral(int numElements);
/// The lanes of a card that deploys into several, in the order of deploying.
std::span<const int> GetLanesVerticalGroupFromBehavior(int verticalGroup, int dropLaneID);

/// The card's own formation, in the battle's storage; empty when it has none.
std::span<const FPoint2D> GetFormation(Controller::MapController& map,
                                       const KT::Model::Game::Dragons::DragonModel& card);
/// One dragon of a card, before it gets a place. Its values grow as those of cards of that rarity do.
Model::BattleDragonModel* CreateDragonModel(Controller::MapController& map,
                                            const KT::Model::Game::Dragons::DragonModel& card, int level,
                                            Rarity rarity);
/// The dragons that a card brings, lane by lane, in the order of their formation; none when no dragon card
/// has that id. An amount below 1 is the card's own.
BattleList<Model::BattleDragonModel*> GetDragonModelsForCard(Controller::MapController& map, int cardID,
                                                             int laneId, int cardLevel, bool forceMultilane,
                                                             int forceAmount);
/// Null when no spell card has that id.
Model::BattleSpellModel* GetSpellModelForCard(Controller::MapController& map, int cardID, int cardLevel);

/// Gives a dragon the abilities of its card.
void AddBehavioursToDragon(Controller::BattleDragonController* dragon);
/// Gives a spell its effect.
void AddBehavioursToSpell(Controller::BattleSpellController* spell);
/// The tower of a card for a slot. An unknown id gives a plain one.
Controller::DefenseController* GetControllerForDefense(const std::string& towerId, int cardLevel, int order,
                                                       Controller::TeamController* team);

}  // namespace DeterministicBattleDataHelper
}  // namespace Game::DeterministicBattle
