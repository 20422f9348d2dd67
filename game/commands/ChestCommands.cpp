#include "game/commands/ChestCommands.h"

#include "framework/attributes/MakeDic.h"

namespace KT::Commands {

using Quarrow::Attributes::MakeDic;

UnlockTreasureChestCommand::UnlockTreasureChestCommand(int slot)
    : Command("unlock_treasure_chest", MakeDic({{"slot", slot}})) {}

OpenTreasureChestCommand::OpenTreasureChestCommand(int slot, bool withGems)
    : Command("open_treasure_chest", MakeDic({{"slot", slot}, {"speed_up", withGems}})) {}

UnlockTutorialChestCommand::UnlockTutorialChestCommand(int slot, int battleId)
    : Command("tutorial.unlock_chest", MakeDic({{"slot", slot}, {"battle_id", battleId}})) {}

OpenTrainingChestCommand::OpenTrainingChestCommand(int battleId)
    : Command("tutorial.open_chest", MakeDic({{"battle_id", battleId}})) {}

OpenShopChestCommand::OpenShopChestCommand(std::string_view nameId, std::string_view source)
    : Command("open_shop_chest", MakeDic({{"chest_type", nameId}, {"source", source}})) {}

OpenMissionsChestCommand::OpenMissionsChestCommand(std::string_view nameId, std::string_view source)
    : Command("open_chest", MakeDic({{"chest_type", nameId}, {"source", source}})) {}

OpenMilestoneChestCommand::OpenMilestoneChestCommand(std::string_view nameId, std::string_view source,
                                                     std::string_view type)
    : Command("open_chest", MakeDic({{"chest_type", nameId}, {"source", source}, {"type", type}})) {}

OpenSpecialChestCommand::OpenSpecialChestCommand(ChestType chestType)
    : Command("open_chest",
              MakeDic({{"chest_type", chestType == ChestType::Dragon ? "dragon_chest" : "mystery_chest"}})) {}

OpenLeagueRankingChestCommand::OpenLeagueRankingChestCommand()
    : Command("open_league_ranking_chest", MakeDic()) {}

}  // namespace KT::Commands
