#include "game/commands/PlayerCommands.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"

namespace KT::Commands {

using Quarrow::Attributes::MakeDic;

SyncBattlePlayerCommand::SyncBattlePlayerCommand(std::string_view playerName,
                                                 const std::vector<std::pair<int, int>>& deckDragonLevel,
                                                 const std::vector<std::pair<std::string, int>>& towersLevel,
                                                 int defensesUnlocked, int cardsUnlocked, int favoriteCard,
                                                 int userLevel)
    : Command("sync_battle_player", MakeDic({{"name", playerName}})) {
  const auto dragons = MakeDic();
  for (const auto& [id, level] : deckDragonLevel) dragons->SetValue(std::to_string(id), level);
  const auto towers = Engine::Make<Quarrow::Attributes::AttrList>();
  for (const auto& [type, level] : towersLevel) towers->Add(MakeDic({{"ID", type}, {"Level", level}}));

  const auto arguments = GetArguments()->AsDic();
  if (favoriteCard != kInvalidId) arguments->SetValue("favorite_dragon", favoriteCard);
  SetAll(*arguments, {{"cards_found", cardsUnlocked},
                      {"defenses_unlocked", defensesUnlocked},
                      {"user_level", userLevel},
                      {"dragons", dragons},
                      {"towers", towers}});
}

SetUserNameCommand::SetUserNameCommand(std::string_view userName)
    : Command("set_username", MakeDic({{"name", userName}})) {}

ForceSeasonEndCommand::ForceSeasonEndCommand(std::string_view currentSeasonId, std::int64_t userId)
    : Command("force_season_end", MakeDic({{"season_id", currentSeasonId}, {"user_id", userId}})) {}

AttributeInstallCommand::AttributeInstallCommand(std::string_view advertiserPlatform,
                                                 std::string_view parameters)
    : Command("attribute_install",
              MakeDic({{"advertiser_platform", advertiserPlatform}, {"data", parameters}})) {}

}  // namespace KT::Commands
