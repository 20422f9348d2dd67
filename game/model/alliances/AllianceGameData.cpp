#include "game/model/alliances/AllianceGameData.h"

#include <algorithm>
#include <iterator>

#include "game/model/base/FindRow.h"

namespace KT::Model::Game::AllianceData {

using AllianceGifts::AllianceChestLeaderBoardModel;
using Model::Base::FindRow;

using Level = AllianceGameData::AllianceChestLevelModel;

const AllianceGameData::AllianceGiftModel* AllianceGameData::FindByGiftType(
    AllianceGifts::EInboxAllianceGiftElementType giftType) const {
  return FindRow(AllianceGifts, &AllianceGiftModel::GifType, giftType);
}

const Level* AllianceGameData::GetAllianceChestLevelByRealLevel(int realLevel) const {
  return FindRow(AllianceChestLevel, &Level::RealLevel, realLevel);
}
const Level* AllianceGameData::GetAllianceChestLevelByLevel(int level) const {
  return GetAllianceChestLevelByRealLevel(level + 1);
}
const Level* AllianceGameData::GetMaxChestLevel() const {
  return AllianceChestLevel.empty() ? nullptr : &AllianceChestLevel.back();
}
bool AllianceGameData::IsMaxChestLevelReached(int contributions) const {
  const Level* last = GetMaxChestLevel();
  return last && contributions >= last->Contributions;
}
int AllianceGameData::GetFirstChestLevel() const {
  return AllianceChestLevel.empty() ? 0 : AllianceChestLevel.front().GetLevel();
}
bool AllianceGameData::IsFirstLevel(const Level& level) const {
  return level.GetLevel() == GetFirstChestLevel();
}

const Level* AllianceGameData::GetAllianceChestLevelByContributions(int contributions) const {
  for (const Level& level : AllianceChestLevel) {
    if (level.Contributions > contributions) return &level;
  }
  return GetMaxChestLevel();
}

int AllianceGameData::GetContributionsBefore(const Level& level) const {
  return &level == &AllianceChestLevel.front() ? 0 : std::prev(&level)->Contributions;
}

int AllianceGameData::GetLocalContributions(int contributions) const {
  const Level* level = GetAllianceChestLevelByContributions(contributions);
  return level ? std::max(0, contributions - GetContributionsBefore(*level)) : 0;
}

int AllianceGameData::GetLocalMaxContributions(int contributions) const {
  const Level* level = GetAllianceChestLevelByContributions(contributions);
  return level ? level->Contributions - GetContributionsBefore(*level) : 0;
}

const AllianceChestLeaderBoardModel* AllianceGameData::GetChestLeaderBoardByRanking(int ranking) const {
  return FindRow(AllianceChestLeaderBoard, &AllianceChestLeaderBoardModel::Position, ranking);
}

const CountryData* AllianceGameData::GetCountryByCode(std::string_view countryCode) const {
  const std::string fallback = _gameGlobals.GetString(kFallbackCountryCode, CountryData::kCountryDefault);
  const CountryData* standIn = nullptr;
  for (const CountryData& country : Countries) {
    if (country.CountryCode == countryCode) return &country;
    if (country.CountryCode == fallback) standIn = &country;
  }
  return standIn;
}

std::string AllianceGameData::GetCountryNameByCode(std::string_view countryCode) const {
  const CountryData* country = GetCountryByCode(countryCode);
  return country ? country->IdCountryName : std::string();
}
std::string AllianceGameData::GetCountryFlagByCode(std::string_view countryCode) const {
  const CountryData* country = GetCountryByCode(countryCode);
  return country ? country->FlagThumb : CountryData::kFlagDefault;
}

int AllianceGameData::FindWeightByRarity(DragonTypes::Rarity rarity) const {
  const DonationWeight* weight = DonationWeights.Find(rarity);
  return weight ? weight->Weight : 1;
}

int AllianceGameData::GetLevelRoleMember(std::string_view role) const {
  const AllianceRole* found = FindRow(Roles, &AllianceRole::Name, role);
  return found ? static_cast<int>(found - Roles.data()) : MinRankToBeDemoted();
}

std::string AllianceGameData::GetRoleNameById(int levelRoleMember) const {
  return Roles.empty() ? std::string()
                       : Engine::At(Roles, std::min(levelRoleMember, MinRankToBeDemoted())).Name;
}

bool AllianceGameData::IsAllowed(int rank, bool AllianceRole::*permission) const {
  return rank >= 0 && rank <= MinRankToBeDemoted() && Engine::At(Roles, rank).*permission;
}

std::string AllianceGameData::GetKeyAllianceType(int idTypeAlliance) const {
  const std::string* key = TypeAlliancesKeys.Find(idTypeAlliance);
  return key ? *key : std::string();
}

int AllianceGameData::GetScoreforLevel(int level) const {
  const int* score = LevelAlliances.Find(level);
  return score ? *score : -1;
}

int AllianceGameData::GetMaxTier() const {
  return LevelAlliances.IsEmpty() ? 0 : std::prev(LevelAlliances.end())->first;
}

}  // namespace KT::Model::Game::AllianceData
