#include "game/model/cards/UnitUtils.h"

#include <algorithm>
#include <charconv>
#include <initializer_list>

#include "engine/core/Enums.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonAbilitiesModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/utils/LocalizationUtils.h"
#include "game/utils/texts/LocalizationKeys.h"

namespace KT::Model::Game::User::UnitUtils {

using BattleTowers::BattleTowerModel;
using Dragons::DragonModel;
using Quarrow::Locale::LocalizationUtils::GetLocalizationWithParams;
using Quarrow::Locale::LocalizationUtils::GetLocalizedString;
using Quarrow::Locale::LocalizationUtils::LocalizeDecimals;
using Spells::SpellModel;
using ZIZCombat::ZIZBehaviorSetModel;

namespace {

/// 0.45 seconds lie a hair below 0.45 here, and have to round like the number that people see.
Fix64 AddHair(Fix64 value) {
  constexpr Fix64 kHair = Fix64::FromRaw(16);
  return value < 0 ? value - kHair : value + kHair;
}

std::string ShowDecimals(Fix64 value, std::string_view format) {
  return LocalizeDecimals(AddHair(value).ToString(format));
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
  return GetLocalizationWithParams("HUD_TILE_PLURAL_NAME_KEY", {LocalizeDecimals(count)});
}

/// Whole tiles only: one and a half are shown as one.
std::string ShowTiles(int distance) {
  const int tiles = static_cast<int>(ZIZBehaviorSetModel::EngineDistance(distance));
  return GetLocalizationWithParams(LocalizationKeys::GetTileKey(static_cast<float>(tiles)),
                                   {std::to_string(tiles)});
}

std::string ShowRange(const std::string& range) {
  if (range == "MELEE_NAME_KEY") return GetLocalizedString(range);
  float tiles = 0;
  std::from_chars(range.data(), range.data() + range.size(), tiles);
  return GetLocalizationWithParams(LocalizationKeys::GetTileKey(tiles), {LocalizeDecimals(range)});
}

// ---- what the stats of each kind of card look like ----

/// Stats that a kind of card shows in the same way.
template <class Card>
struct StatTexts {
  std::string (*Show)(const Card& card, EUnitStatType stat, int level);
  std::initializer_list<EUnitStatType> Stats;
};

/// Empty for a stat that no row names.
template <class Card, std::size_t N>
std::string ShowStat(const StatTexts<Card> (&rows)[N], const Card& card, EUnitStatType stat, int level) {
  for (const StatTexts<Card>& row : rows) {
    if (std::find(row.Stats.begin(), row.Stats.end(), stat) != row.Stats.end()) {
      return row.Show(card, stat, level);
    }
  }
  return {};
}

constexpr auto Whole = [](const auto& card, EUnitStatType stat, int level) {
  return ShowWhole(card.GetBaseStat(stat, level));
};
constexpr auto Seconds = [](const auto& card, EUnitStatType stat, int level) {
  return ShowSeconds(card.GetBaseStat(stat, level));
};
constexpr auto Gain = [](const auto& card, EUnitStatType stat, int level) {
  return ShowFactor("+", card.GetBaseStat(stat, level));
};
constexpr auto Loss = [](const auto& card, EUnitStatType stat, int level) {
  return ShowFactor("-", card.GetBaseStat(stat, level));
};
constexpr auto CardLevel = [](const auto&, EUnitStatType, int level) { return ShowLevel(level); };
constexpr auto HitSpeed = [](const auto& card, EUnitStatType, int) {
  return ShowHitSpeed(card.GetBehaviorSetModel());
};
/// The damage for a second, or "10-25" where it varies.
constexpr auto DamageRange = [](const auto& card, EUnitStatType, int level) {
  const std::string least = ShowWhole(card.GetBaseStat(EUnitStatType::DPS, level));
  const Fix64 most = card.GetBaseStat(EUnitStatType::DPSMax, level);
  return most > 0 ? least + "-" + ShowWhole(most) : least;
};

// Columns of the card's behaviour, the same at every level.
template <auto Column>
constexpr auto Tiles =
    [](const auto& card, EUnitStatType, int) { return ShowTiles(card.GetBehaviorSetModel().*Column); };
template <auto Column>
constexpr auto Time = [](const auto& card, EUnitStatType, int) {
  return ShowSeconds(ZIZBehaviorSetModel::EngineTime(card.GetBehaviorSetModel().*Column));
};
template <auto Column>
constexpr auto Text = [](const auto& card, EUnitStatType, int) {
  return GetLocalizedString(card.GetBehaviorSetModel().*Column);
};
template <auto Column>
constexpr auto TileCount =
    [](const auto& card, EUnitStatType, int) { return ShowTileCount(card.GetBehaviorSetModel().*Column); };

namespace Tables {

using enum DragonStatPoints::EUnitStatType;
using Set = ZIZBehaviorSetModel;
using SpellSet = Spells::SpellBehaviorSetModel;

constexpr StatTexts<DragonModel> kDragon[] = {
    {Whole,
     {HP, HP2, Attack, AttackCastle, AreaDamage, Damage, DamageCap, ExplosionDamage, DeathDamage,
      ChargeDamageMP, RollingDamage, Amount, HealAmount, MP1, CastleDamage}},
    {Seconds, {HealTime, ChargeTime, FreezeTime, SpawnTime, StunTime, LifeCycle, DeployTime}},
    {Time<&Set::Time1>, {Time1}},
    {Time<&Set::Time2>, {Time2}},
    {Time<&Set::Time3>, {Time3}},
    {HitSpeed, {AttackSpeed}},
    {DamageRange, {DPS}},
    {CardLevel, {StartLevel, DragonSpawned}},
    {Loss, {FreezeFactor}},
    {[](const DragonModel& dragon, EUnitStatType, int) {
       return ShowCount(dragon.GetNumberOfDragonsToInstantiate());
     },
     {Group}},
    {Tiles<&Set::ChargeDistance>, {ChargeDistance}},
    {Tiles<&Set::Pushback>, {Pushback}},
    {Tiles<&Set::PullRange>, {PullRange}},
    {Tiles<&Set::RollingDistance>, {RollingDistance}},
    {Tiles<&Set::Distance1>, {Distance1}},
    {Tiles<&Set::Distance2>, {Distance2}},
    {Text<&Set::TargetingLoc>, {TargetingLoc}},
    {Text<&Set::MovementLoc>, {MovementLoc}},
    {Text<&Set::TypeLoc>, {TypeLoc}},
    {[](const DragonModel& dragon, EUnitStatType, int) {
       return ShowRange(dragon.GetBehaviorSetModel().RangeLoc);
     },
     {RangeLoc}},
    {TileCount<&Set::AreaSizeLoc>, {AreaSizeLoc}},
    {TileCount<&Set::StunLoc>, {StunLoc}},
};

constexpr StatTexts<BattleTowerModel> kTower[] = {
    {Whole, {Attack, AreaDamage, Amount, HealAmount, ProductionAmount, RechargeAmount, ShieldHP}},
    {Seconds,
     {HealTime, ChargeTime, FreezeTime, SpawnTime, StunTime, ProductionTime, Duration, Time1, DeployTime,
      RechargeTime, RechargeDelay}},
    {HitSpeed, {AttackSpeed}},
    {DamageRange, {DPS}},
    {CardLevel, {DragonSpawned}},
    {Loss, {FreezeFactor}},
    {Tiles<&Set::Pushback>, {Pushback}},
    {Tiles<&Set::RollingDistance>, {RollingDistance}},
    {Tiles<&Set::Distance1>, {Distance1}},
    {Text<&Set::TargetingLoc>, {TargetingLoc}},
    {Text<&Set::TypeLoc>, {TypeLoc}},
    {TileCount<&Set::RangeLoc>, {RangeLoc}},
    {TileCount<&Set::AreaSizeLoc>, {AreaSizeLoc}},
};

constexpr StatTexts<SpellModel> kSpell[] = {
    {Whole, {HP, SpellAttack, SpellAttackCastle, Common, Rare, Epic, Legendary}},
    {Seconds, {ExitTime, SpellDuration, SpellDurationCastle}},
    {DamageRange, {DPS}},
    {CardLevel, {StartLevel, DragonSpawned}},
    {Gain, {BoostFactor}},
    {[](const SpellModel& spell, EUnitStatType, int) { return ShowCount(spell.GetBehaviorSetModel().Group); },
     {Group}},
    {Text<&SpellSet::TargetingLoc>, {TargetingLoc}},
    {Text<&SpellSet::TypeLoc>, {TypeLoc}},
    {Text<&SpellSet::CastleEffectLoc>, {CastleEffectLoc}},
    {TileCount<&SpellSet::AreaSizeLoc>, {AreaSizeLoc}},
};

}  // namespace Tables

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
      model, [=](const DragonModel& dragon) { return ShowStat(Tables::kDragon, dragon, statType, level); },
      [=](const BattleTowerModel& tower) { return ShowStat(Tables::kTower, tower, statType, level); },
      [=](const SpellModel& spell) { return ShowStat(Tables::kSpell, spell, statType, level); });
}

Fix64 RoundSeconds(Fix64 seconds) {
  return Fix64::Round(AddHair(seconds) * 10) / 10;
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
