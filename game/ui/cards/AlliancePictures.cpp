#include "game/ui/cards/AlliancePictures.h"

#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"

namespace KT::AlliancePictures {

std::string GetBadgeName(int avatar) {
  return "gr-alliance-badge_" + std::to_string(std::max(avatar - 1, 0));
}

std::string GetBadgeNameOrNone(int avatar) {
  return avatar < 1 ? "gr-alliance-badge_none" : GetBadgeName(avatar);
}

void ShowBadge(Picture& picture, int avatar) {
  AssetManager::GetInstance().DownloadThumbnail(&picture, GetBadgeName(avatar), {}, true);
}

void ShowFlag(Picture& picture, std::string_view countryCode) {
  const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  AssetManager::GetInstance().DownloadThumbnail(&picture, alliances.GetCountryFlagByCode(countryCode), {},
                                                true);
}

}  // namespace KT::AlliancePictures
