#include "game/model/cards/UnitUtils.h"

#include <charconv>

#include "engine/core/Enums.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonAbilitiesModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::User::UnitUtils {

using BattleTowers::BattleTowerModel;
using Dragons::DragonModel;
using Quarrow::Locale::LocalizationUtils::GetLocalizationWithParams;
using Quarrow::Locale::LocalizationUtils::GetLocalizedString;
using Spells::SpellModel;
using ZIZCombat::ZIZBehaviorSetModel;

namespace {

std::string ShowDecimals(Fix64 value, std::string_view format) {
  // 0.45 seconds lie a hair below 0.45 here, and have to round like the number that people see.
  constexpr Fix64 kHair = Fix64::FromRaw(16);
  return (value < 0 ? value - kHair : value + kHair).ToString(format);
}

std::string ShowWhole(Fix64 value) {
  return Fix64::Round(value).ToString("0");
}

std::string ShowSeconds(Fix64 seconds) {
  return GetLocalizationWithParams("HUD_VUZAZOZUZAR_UNIT_ATTACK_SPEED_S_KEY", {ShowDecimals(seconds, "0.#")});
}

std::string ShowHitSpeed(const ZIZBehaviorSetModel& set) {
  return GetLocalizationWithParams("HUD_VUZAZOZUZAR_UNIT_HIT_SPEED_S_KEY",
                                   {ShowDecimals(set.GetEngineAttackSpeed(), "0.0#")});
}

std::string ShowLevel(int level) {
  return GetLocalizationWithParams("HUD_VUZAZOZUZAR_UNIT_LEVEL_KEY", {std::to_string(level)});
}

std::string ShowFactor(const char* sign, Fix64 value) {
  return sign + GetLocalizationWithParams("HUD_VUZAZOZUZAR_UNIT_FACTOR_KEY", {ShowDecimals(value, "0.#")});
}

std::string ShowCount(int count) {
  return "x" + std::to_string(count);
}

std::string ShowTileCount(const std::string& count) {
  return GetLocalizationWithParams("HUD_TILE_PLURAL_NAME_KEY", {count});
}

std::string GetTileKey(float count) {
  return count > 1 ? "HUD_TILE_PLURAL_NAME_KEY" : "HUD_TILE_SINGULAR_NAME_KEY";
}

/// Whole tiles only: one and a half are shown as one.
std::string ShowTiles(int distance) {
  const int tiles = static_cast<int>(ZIZBehaviorSetModel::EngineDistance(distance));
  return GetLocalizationWithParams(GetTileKey(static_cast<float>(tiles)), {std::to_string(tiles)});
}

std::string ShowRange(const std::string& range) {
  if (range == "MELEE_NAME_KEY") return GetLocalizedString(range);
  float tiles = 0;
  std::from_chars(range.data(), range.data() + range.size(), tiles);
  return GetLocalizationWithParams(GetTileKey(tiles), {range});
}

/// The damage for a second, or "10-25" where it varies.
std::string ShowDPS(const UnitBaseModel& model, int level) {
  const std::string least = ShowWhole(GetStat(EUnitStatType::DPS, model, level));
  const Fix64 most = GetStat(EUnitStatType::DPSMax, model, level);
  return most > 0 ? least + "-" + ShowWhole(most) : least;
}

std::string GetDragonStatStr(EUnitStatType statType, const DragonModel& dragon, int level) {
  const ZIZBehaviorSetModel& set = dragon.GetBehaviorSetModel();
  const auto value = [&] { return dragon.GetBaseStat(statType, level); };
  switch (statType) {
    using enum DragonStatPoints::EUnitStatType;
    case Group:
      return ShowCount(dragon.GetNumberOfDragonsToInstantiate());
    case ChargeDistance:
      return ShowTiles(set.ChargeDistance);
    case Pushback:
      return ShowTiles(set.Pushback);
    case PullRange:
      return ShowTiles(set.PullRange);
    case RollingDistance:
      return ShowTiles(set.RollingDistance);
    case Distance1:
      return ShowTiles(set.Distance1);
    case Distance2:
      return ShowTiles(set.Distance2);
    case HP:
    case HP2:
    case Attack:
    case AttackCastle:
    case AreaDamage:
    case Damage:
    case DamageCap:
    case ExplosionDamage:
    case DeathDamage:
    case ChargeDamageMP:
    case RollingDamage:
    case Amount:
    case HealAmount:
    case MP1:
    case CastleDamage:
      return ShowWhole(value());
    case AttackSpeed:
      return ShowHitSpeed(set);
    case DPS:
      return ShowDPS(dragon, level);
    case StartLevel:
    case DragonSpawned:
      return ShowLevel(level);
    case HealTime:
    case ChargeTime:
    case FreezeTime:
    case SpawnTime:
    case StunTime:
    case LifeCycle:
    case DeployTime:
      return ShowSeconds(value());
    case Time1:
      return ShowSeconds(set.EngineTime(set.Time1));
    case Time2:
      return ShowSeconds(set.EngineTime(set.Time2));
    case Time3:
      return ShowSeconds(set.EngineTime(set.Time3));
    case FreezeFactor:
      return ShowFactor("-", value());
    case TargetingLoc:
      return GetLocalizedString(set.TargetingLoc);
    case MovementLoc:
      return GetLocalizedString(set.MovementLoc);
    case TypeLoc:
      return GetLocalizedString(set.TypeLoc);
    case RangeLoc:
      return ShowRange(set.RangeLoc);
    case AreaSizeLoc:
      return ShowTileCount(set.AreaSizeLoc);
    case StunLoc:
      return ShowTileCount(set.StunLoc);
    default:
      return {};
  }
}

std::string GetTowerStatStr(EUnitStatType statType, const BattleTowerModel& tower, int level) {
  const ZIZBehaviorSetModel& set = tower.GetBehaviorSetModel();
  const auto value = [&] { return tower.GetBaseStat(statType, level); };
  switch (statType) {
    using enum DragonStatPoints::EUnitStatType;
    case Pushback:
      return ShowTiles(set.Pushback);
    case RollingDistance:
      return ShowTiles(set.RollingDistance);
    case Distance1:
      return ShowTiles(set.Distance1);
    case Attack:
    case AreaDamage:
    case Amount:
    case HealAmount:
    case ProductionAmount:
    case RechargeAmount:
    case ShieldHP:
      return ShowWhole(value());
    case AttackSpeed:
      return ShowHitSpeed(set);
    case DPS:
      return ShowDPS(tower, level);
    case DragonSpawned:
      return ShowLevel(level);
    case HealTime:
    case ChargeTime:
    case FreezeTime:
    case SpawnTime:
    case StunTime:
    case ProductionTime:
    case Duration:
    case Time1:
    case DeployTime:
    case RechargeTime:
    case RechargeDelay:
      return ShowSeconds(value());
    case FreezeFactor:
      return ShowFactor("-", value());
    case TargetingLoc:
      return GetLocalizedString(set.TargetingLoc);
    case TypeLoc:
      return GetLocalizedString(set.TypeLoc);
    case RangeLoc:
      return ShowTileCount(set.RangeLoc);
    case AreaSizeLoc:
      return ShowTileCount(set.AreaSizeLoc);
    default:
      return {};
  }
}

std::string GetSpellStatStr(EUnitStatType statType, const SpellModel& spell, int level) {
  const Spells::SpellBehaviorSetModel& set = spell.GetBehaviorSetModel();
  const auto value = [&] { return spell.GetBaseStat(statType, level); };
  switch (statType) {
    using enum DragonStatPoints::EUnitStatType;
    case Group:
      return ShowCount(set.Group);
    case HP:
    case SpellAttack:
    case SpellAttackCastle:
      return ShowWhole(value());
    case DPS:
      return ShowDPS(spell, level);
    case StartLevel:
    case DragonSpawned:
      return ShowLevel(level);
    case BoostFactor:
      return ShowFactor("+", value());
    case ExitTime:
    case SpellDuration:
    case SpellDurationCastle:
      return ShowSeconds(value());
    case TargetingLoc:
      return GetLocalizedString(set.TargetingLoc);
    case TypeLoc:
      return GetLocalizedString(set.TypeLoc);
    case CastleEffectLoc:
      return GetLocalizedString(set.CastleEffectLoc);
    case AreaSizeLoc:
      return ShowTileCount(set.AreaSizeLoc);
    case Common:
    case Rare:
    case Epic:
    case Legendary:
      return value().ToString("0");
    default:
      return {};
  }
}

/// Calls the function that fits the kind of card; a model that is no card gives an empty result.
template <class Result, class OnDragon, class OnTower, class OnSpell>
Result ByKind(const UnitBaseModel& model, OnDragon onDragon, OnTower onTower, OnSpell onSpell) {
  if (const auto* dragon = dynamic_cast<const DragonModel*>(&model)) return onDragon(*dragon);
  if (const auto* tower = dynamic_cast<const BattleTowerModel*>(&model)) return onTower(*tower);
  if (const auto* spell = dynamic_cast<const SpellModel*>(&model)) return onSpell(*spell);
  return {};
}

}  // namespace

Fix64 GetStat(EUnitStatType statType, const UnitBaseModel& model, int level) {
  const auto value = [=](const auto& card) { return card.GetBaseStat(statType, level); };
  return ByKind<Fix64>(model, value, value, value);
}

std::string GetStatStr(EUnitStatType statType, const UnitBaseModel& model, int level) {
  return ByKind<std::string>(
      model, [=](const DragonModel& dragon) { return GetDragonStatStr(statType, dragon, level); },
      [=](const BattleTowerModel& tower) { return GetTowerStatStr(statType, tower, level); },
      [=](const SpellModel& spell) { return GetSpellStatStr(statType, spell, level); });
}

std::string GetPartyStatStr(EUnitStatType statType, const DragonModel& model, int unitNumber, int level) {
  if (statType == EUnitStatType::PartyDragonSpawned) return ShowLevel(level);
  if (statType == EUnitStatType::PartyGroup) return ShowCount(model.GetNumberOfDragonsParty(unitNumber));
  return {};
}

std::string GetBaseStatName(const Dragons::DragonAbilitiesModel& ability) {
  return GetLocalizedString(ability.NameKey);
}

std::string GetPartyBaseStatName(const Dragons::DragonAbilitiesModel& ability, const UnitBaseModel& member) {
  return GetLocalizationWithParams(ability.NameKey, {LocalizedFriendlyName(member)});
}

std::string LocalizedFriendlyName(const UnitBaseModel& model) {
  return GetLocalizedString(model.FriendlyName);
}

std::string LocalizedDescription(const UnitBaseModel& model) {
  return GetLocalizedString(model.Description);
}

std::string LocalizedMaxLevel() {
  return GetLocalizedString("HUD_BUILDMAP_XP_MAX_LEVEL_KEY");
}

std::string GetRarityText(DragonTypes::Rarity rarity) {
  switch (rarity) {
    using enum DragonTypes::Rarity;
    case Common:
      return GetLocalizedString("DRAGON_RARITY_COMMON_KEY");
    case Rare:
      return GetLocalizedString("DRAGON_RARITY_RARE_KEY");
    case Epic:
      return GetLocalizedString("DRAGON_RARITY_EPIC_KEY");
    case Legendary:
      return GetLocalizedString("DRAGON_RARITY_LEGENDARY_KEY");
    default:
      return "[" + Engine::GetEnumName(rarity) + "]";
  }
}

std::string LocalizedLockedIn(const GameData& gameData, const UnitBaseModel& model) {
  if (dynamic_cast<const BattleTowerModel*>(&model)) {
    return GetLocalizationWithParams("HUD_CARD_ALLIANCE_TIER_KEY", {std::to_string(model.AllianceTier)});
  }
  const Leagues::LeagueModel* league = gameData.GetLeagues().FindByLeagueIndex(model.LeagueIndex);
  return league ? GetLocalizedString(league->NameLeagueKey) : std::string();
}

}  // namespace KT::Model::Game::User::UnitUtils
