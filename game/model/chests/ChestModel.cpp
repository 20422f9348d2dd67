#include "game/model/chests/ChestModel.h"

#include "game/model/CurrentPlayer.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Chests {

std::string ChestModel::GetName() const {
  return Quarrow::Locale::LocalizationUtils::GetLocalizedString(NameKey);
}

std::string ChestModel::GetProgressId(const Game::ICurrentPlayer& player) const {
  if (TypeProgression == Chests::TypeProgression::ALLIANCE_TIER)
    return std::to_string(player.GetAllianceTier());
  const auto* league = player.GetCurrentLeague();
  return league ? league->LeagueID : std::string();
}

std::string ChestModel::GetProgressId() const {
  const auto* player = Game::CurrentPlayer::Find();
  return player ? GetProgressId(*player) : std::string();
}

int ChestModel::CardsAmount(Game::Dragons::DragonTypes::Rarity rarity, std::string_view id) const {
  switch (rarity) {
    using enum Game::Dragons::DragonTypes::Rarity;
    case None:
      return 0;
    case Common:
      return CommonCardsAmount(id);
    case Rare:
      return RareCardsAmount(id);
    case Epic:
      return EpicCardsAmount(id);
    case Legendary:
      return LegendaryCardsAmount(id);
  }
  return 0;
}

int ChestModel::Amount(std::string_view id, int ChestProgressionInfo::*amount) const {
  const ChestProgressionInfo* info =
      id.empty() ? ProgressionInfo.Find(GetProgressId()) : ProgressionInfo.Find(id);
  return info ? info->*amount : -1;
}

}  // namespace KT::Model::Chests
