#include "game/model/dragons/DragonModel.h"

#include <algorithm>
#include <cstdint>

#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/cards/StatSource.h"
#include "game/model/combat/ZIZCombatModel.h"

namespace KT::Model::Game::Dragons {

using DragonTypes::Rarity;
using ::Game::DeterministicBattle::FPoint2D;

namespace {

/// The element of a list of the behaviour row; where there is none, the neutral value and a line in the log.
template <class T>
T ElementAt(const std::vector<T>& list, int index, T neutral, const DragonModel& dragon, const char* column) {
  if (index >= 0 && index < static_cast<int>(list.size())) return list[static_cast<std::size_t>(index)];
  LOG_E("GameData", "The behaviour '" + dragon.BehaviorSet + "' of the dragon '" + dragon.Type + "' has no " +
                        column + " number " + std::to_string(index));
  return neutral;
}

using E = DragonStatPoints::EUnitStatType;
using Set = ZIZCombat::ZIZBehaviorSetModel;

constexpr StatSource<Set> kStats[] = {
    {E::Group, Stats::Value<&Set::Group>},
    {E::PartyGroup, Stats::Element<&Set::PartyGroup, 0>},
    {E::Speed, Stats::Value<&Set::GetEngineSpeed>},
    {E::ChargeDistance, Stats::Value<&Set::ChargeDistance>},
    {E::Pushback, Stats::Value<&Set::Pushback>},
    {E::PullRange, Stats::Value<&Set::PullRange>},
    {E::Amount, Stats::Value<&Set::Amount>},
    {E::RollingDistance, Stats::Value<&Set::RollingDistance>},
    {E::Distance1, Stats::Value<&Set::Distance1>},
    {E::Distance2, Stats::Value<&Set::Distance2>},
    {E::HP, Stats::Value<&Set::HP>},
    {E::HP2, Stats::Value<&Set::HP2>},
    {E::AttackCastle, Stats::Value<&Set::AttackCastle>},
    {E::Damage, Stats::Value<&Set::Damage>},
    {E::DamageCap, Stats::Value<&Set::DamageCap>},
    {E::ExplosionDamage, Stats::Value<&Set::ExplosionDamage>},
    {E::DeathDamage, Stats::Value<&Set::DeathDamage>},
    {E::RollingDamage, Stats::Value<&Set::RollingDamage>},
    {E::HealAmount, Stats::Value<&Set::HealAmount>},
    {E::FreezeFactor, Stats::Value<&Set::FreezeFactor>},
    {E::CastleDamage, Stats::Value<&Set::CastleDamage>},
    {E::Attack, Stats::Value<&Set::Attack>},
    {E::AreaDamage, Stats::Value<&Set::Attack>},
    {E::AttackSpeed, Stats::Value<&Set::GetEngineAttackSpeed>},
    {E::DPS, Stats::Element<&Set::DPS, 0>},
    {E::DPSMax, Stats::Element<&Set::DPS, 1>},
    {E::ChargeDamageMP, [](const Set& set) -> Fix64 { return set.ChargeDamageMP * set.Attack; }},
    {E::MP1, [](const Set& set) -> Fix64 { return set.MP1 * set.Attack; }},
    {E::HealTime, Stats::Seconds<&Set::HealTime>},
    {E::ChargeTime, Stats::Seconds<&Set::ChargeTime>},
    {E::FreezeTime, Stats::Seconds<&Set::FreezeTime>},
    {E::SpawnTime, Stats::Seconds<&Set::SpawnTime>},
    {E::StunTime, Stats::Seconds<&Set::StunTime>},
    {E::LifeCycle, Stats::Seconds<&Set::LifeCycle>},
    {E::DeployTime, Stats::Seconds<&Set::DeployTime>},
};

/// How a stat gets its value at a card's level.
enum class Growth : int { Fixed, ByRarity, ByOwnFactor };

Growth GetGrowth(DragonStatPoints::EUnitStatType statType) {
  switch (statType) {
    case E::HP:
    case E::Attack:
    case E::AttackSpeed:
    case E::DPS:
    case E::DPSMax:
    case E::ChargeDamageMP:
    case E::MP1:
      return Growth::ByRarity;
    case E::HP2:
    case E::AttackCastle:
    case E::AreaDamage:
    case E::Damage:
    case E::DamageCap:
    case E::ExplosionDamage:
    case E::DeathDamage:
    case E::RollingDamage:
    case E::HealAmount:
    case E::CastleDamage:
      return Growth::ByOwnFactor;
    default:
      return Growth::Fixed;
  }
}

}  // namespace

void DragonModel::Link(const GameData& gameData) {
  UnitBaseModel::Link(gameData);
  _behaviorSetModel = gameData.GetZIZCombat().ZIZBehaviorSet.FindByBehaviorSet(BehaviorSet);
  if (_behaviorSetModel) return;
  _behaviorSetModel = &ZIZCombat::kNeutralBehaviorSet;
  LOG_E("GameData", "The dragon '" + Type + "' names a behaviour that doesn't exist: '" + BehaviorSet + "'");
}

std::string DragonModel::GetThumbnailName() const {
  return (PathFile.empty() ? "DRG_" + BehaviorSet + "_01" : PathFile) + "_portrait";
}

std::string DragonModel::GetEggPrefabName() const {
  constexpr std::string_view kDragon = "DRG_";
  constexpr std::string_view kEgg = "prp_egg_";
  std::string name = PathFile;
  for (std::size_t at = 0; (at = name.find(kDragon, at)) != std::string::npos; at += kEgg.size()) {
    name.replace(at, kDragon.size(), kEgg);
  }
  for (char& letter : name) {
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  }
  return name;
}

std::shared_ptr<User::UnitBaseModel> DragonModel::Clone() const {
  auto clone = std::make_shared<DragonModel>();
  clone->CopyIdentity(*this);
  clone->Rarity = Rarity;
  clone->PathFile = PathFile;
  clone->Number = Number;
  clone->IsRanged = IsRanged;
  clone->Radius = Radius;
  clone->Weight = Weight;
  clone->HealthbarOffsetY = HealthbarOffsetY;
  clone->BattleScale = BattleScale;
  clone->HabitatScale = HabitatScale;
  return clone;
}

std::string DragonModel::ToString() const {
  return "[DragonModel: Name=" + GetName() + ", CreatureType=" + Type +
         ", EggThumbnailName=" + GetEggThumbnailName() + ", ThumbNail=" + GetThumbnailName() + "]";
}

std::vector<FPoint2D> DragonModel::GetPositionOffsetList() const {
  std::vector<FPoint2D> points;
  if (BattleOffsetX.size() != BattleOffsetY.size()) return points;
  for (std::size_t i = 0; i < BattleOffsetX.size(); i++)
    points.push_back({BattleOffsetX[i], BattleOffsetY[i]});
  return points;
}

int DragonModel::GetEngineRadius() const {
  return int(Radius * ::Game::DeterministicBattle::DeterministicBattleUtils::kGameToEngineWidth);
}

int DragonModel::GetNumberOfDragonsToInstantiate() const {
  const std::int64_t number = std::int64_t{_behaviorSetModel->Group} * _behaviorSetModel->VerticalGroup;
  return static_cast<int>(std::clamp<std::int64_t>(number, 1, std::numeric_limits<int>::max()));
}

int DragonModel::GetNumberOfDragonsParty(int unitNumber) const {
  return std::max(1, ElementAt(GetPartyGroup(), unitNumber, 1, *this, "PartyGroup"));
}

std::string DragonModel::GetDragonBehaviorParty(int unitNumber) const {
  return ElementAt(GetPartyBehaviors(), unitNumber, std::string(), *this, "PartyBehavior");
}

const DragonModel* DragonModel::GetDragonModelFromParty(const std::vector<std::string>& partyBehaviors,
                                                        const std::vector<int>& partyGroup, int& groupIndex,
                                                        int& countDragons) const {
  if (partyGroup.empty()) return this;
  const std::string type = ElementAt(partyBehaviors, groupIndex, std::string(), *this, "PartyBehavior");
  const DragonModel* dragon = GetGameData().GetDragons().FindByCreatureType(type);
  if (ElementAt(partyGroup, groupIndex, 0, *this, "PartyGroup") == countDragons) {
    groupIndex++;
    countDragons = 0;
  }
  countDragons++;
  return dragon ? dragon : this;
}

Fix64 DragonModel::GetBaseStat(EUnitStatType statType) const {
  return ReadStat(kStats, statType, *_behaviorSetModel).value_or(-1);
}

Fix64 DragonModel::GetBaseStat(EUnitStatType statType, int level) const {
  if (statType == E::StartLevel || statType == E::PartyDragonSpawned || statType == E::DragonSpawned)
    return level;
  const Growth growth = GetGrowth(statType);
  if (growth == Growth::Fixed) return GetBaseStat(statType);
  const Fix64 ownFactor = _behaviorSetModel->LevelMP;
  return growth == Growth::ByOwnFactor && ownFactor > 0 ? GetDynamicStat(statType, ownFactor, level)
                                                        : GetDynamicStat(statType, level);
}

Fix64 DragonModel::GetDynamicStat(EUnitStatType statType, int level) const {
  return GetGameData().GetZIZCombat().ProgressionStats.GetAcumulativeDragonStat(
      statType, GetBaseStat(statType), level, Rarity);
}

Fix64 DragonModel::GetDynamicStat(EUnitStatType statType, Fix64 multiplier, int level) const {
  return DragonProgressionDictionary::GetAcumulativeStatValue(GetBaseStat(statType), level, multiplier);
}

const DragonModel* DragonModelDictionary::FindByBuildingId(int habitatId) const {
  return Find([habitatId](const DragonModel& dragon) { return dragon.BuildingId == habitatId; });
}

const DragonModel* DragonModelDictionary::FindByCreatureType(std::string_view dragonType) const {
  return Find([dragonType](const DragonModel& dragon) { return dragon.Type == dragonType; });
}

const DragonModel* DragonModelDictionary::FindByNumber(int number) const {
  return Find([number](const DragonModel& dragon) { return dragon.Number == number; });
}

std::vector<const DragonModel*> DragonModelDictionary::FindByRarity(Rarity rarity) const {
  return FilterBy([rarity](const DragonModel& dragon) { return dragon.Rarity == rarity && dragon.ShowUnit; });
}

const DragonModel* DragonModelDictionary::FindByRarityAndLeague(Rarity rarity,
                                                                std::string_view leagueId) const {
  return Find(
      [=](const DragonModel& dragon) { return dragon.Rarity == rarity && dragon.LeagueID == leagueId; });
}

std::vector<const DragonModel*> DragonModelDictionary::FindByLeague(int leagueIndex,
                                                                    bool getComingSoon) const {
  return FilterBy([=](const DragonModel& dragon) {
    return dragon.LeagueIndex == leagueIndex && dragon.IsInCollection(getComingSoon);
  });
}

int DragonModelDictionary::GetTotalNumber() const {
  return static_cast<int>(
      std::count_if(begin(), end(), [](const DragonModel& dragon) { return dragon.IsInCollection(false); }));
}

}  // namespace KT::Model::Game::Dragons
