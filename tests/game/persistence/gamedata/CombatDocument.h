#pragma once

#include <string>

namespace KT::Model::Persistence {

/// A small configuration of the battle, with a row for each table.
inline const std::string kCombatDocument = R"({
  "globals": {"any": [{"Key": "EnableComingSoon", "Value": true}]},
  "leagues": {},
  "combat": {
    "CombatGlobals": [
      {"Key": "FireballPosition", "Value": [100, 20, -5]},
      {"Key": "FreeSpawnPosition", "Value": [0, 0, 0]},
      {"Key": "ArrowsPosition", "Value": [0, 0, 0]},
      {"Key": "EarthSpikesPosition", "Value": [0, 0, 0]},
      {"Key": "Tower1PlayerPosition", "Value": [-20, 0, -10]},
      {"Key": "Tower2PlayerPosition", "Value": [0, 0, 0]},
      {"Key": "Tower3PlayerPosition", "Value": [0, 0, 0]},
      {"Key": "Tower1EnemyPosition", "Value": [1, 2, 3, 4]},
      {"Key": "Tower2EnemyPosition", "Value": [0, 0, 0]},
      {"Key": "Tower3EnemyPosition", "Value": [0, 0, 0]},
      {"Key": "TornadoAccelerationSpeed", "Value": 250},
      {"Key": "CatapulProjectileOffset", "Value": 7},
      {"Key": "CommonCardMaxLevel", "Value": 13},
      {"Key": "LegendaryCardMaxLevel", "Value": 5}],
    "DragonsCombat": [
      {"Id": 1, "DragonID": "Frost", "Behavior": "Frosty", "ShowUnit": true, "League": "league_1", "ManaCost": 3,
       "Radius": 60, "Role": "Opener, AntiGroup,what", "Properties": "a, ,b", "Combos": "",
       "BattleOffsetX": "0,10", "BattleOffsetY": "5,5", "ShadowSize": "1.5,-2"},
      {"Id": 2, "DragonID": "Twins", "Behavior": "Party", "Rarity": "epic", "ShowUnit": true, "ComingSoon": true,
       "BattleOffsetX": "", "BattleOffsetY": ""},
      {"Id": 0, "DragonID": "Nobody", "Rarity": [{}, {"Id": 9}]},
      {"MinV": "2.0", "Id": 3, "DragonID": "Later"},
      {"Id": 4, "MaxV": "1.3", "DragonID": "Earlier"}],
    "DragonBehaviourMatrix": [
      {"MaxV": "1.0", "Behavior": "Frosty", "HP": 1},
      {"Behavior": "Frosty", "Movement": "flying", "Targeting": "hover", "HP": 1000, "Attack": 100, "AttackSpeed": 1500,
       "Group": -3, "VerticalGroupDragons": 2, "DPS": "30", "MP1": 150, "Damage": 250.5, "HealAmount": "250",
       "DeployTime": 1000, "Speed": 50, "SpecialFX": "a,b,,", "ExplodeType": "HEAL"},
      {"Behavior": "Party", "Group": 3, "VerticalGroupDragons": 1, "PartyBehavior": "Frost,Twins", "PartyGroup": "2,1",
       "Attack": 100, "Damage": 100, "LevelMP": 150},
      {"Behavior": "Frosty", "HP": 2}],
    "DefensesCombat": [
      {"Id": 11, "TowerID": "catapult", "Behavior": "Catapult", "AllianceTier": 2, "ShowUnit": true,
       "AssetTowerName": "tower_catapult", "FiringAngle": 45, "ProjectileSpeed": 9},
      {"Id": 12, "TowerID": ""}],
    "DefensesBehaviourMatrix": [{"Behavior": "Catapult", "MP1": 150, "AttackDistanceMax": 400, "AdjLanes": true}],
    "DefensesLevel": [{"Behavior": "catapult", "Level": 1, "Attack": 2500, "HealTime": 1500, "DPS": "10,20"},
                      {"Behavior": "catapult", "Level": 3}],
    "SpellCombat": [{"Id": 21, "SpellID": "Boulder", "Behavior": "Stone", "Rarity": "Legendary", "ManaCost": 4},
                    {"Id": 22, "SpellID": null}],
    "SpellBehaviourMatrix": [{"Behavior": "Stone", "HitSegment": 260, "AttackFX": "stone", "TargetingCastle": "enemy",
                              "Time1": 500}],
    "SpellsLevel": [{"Behavior": "Stone", "Level": 1, "HP": 300, "SpellDuration": 4000, "SpellAttack": 12},
                    {"Behavior": "Stone", "Level": 1, "HP": 1, "SpellDuration": 1}],
    "SomeSpellNotes": {"a": [1]},
    "defensesCombat": 5,
    "combat_detail_stats": [{"ID": "Frost", "StatsShown": "HP,Attack"}],
    "detail_stats_icons": [{"DragonDetailStat": "HP"}, {"MinV": "9.9", "DragonDetailStat": "Never"}],
    "forced_deck": [{"Deck_0": "a", "Deck_1": "b", "deck_0": "x"}, {"Deck_0": "c", "Deck_1": "b"}, {"Deck_0": ""}],
    "decks_params": [{"deck": "Deck_0", "scene": "arena"}],
    "mirrormatrix": [{"MinV": "9.9", "MirrorLevel": 5}, {"MirrorLevel": 5, "Common": 9, "Legendary": 4}],
    "progression_stats": [{"AttackFactor": 110, "HealthFactor": 120}, {"Rarity": "Epic", "AttackFactor": 105}],
    "ai_adjustment": [{"TrophiesMin": 0, "TrophiesMax": 399, "ActionDelayMax": 1},
                      {"TrophiesMin": 300, "TrophiesMax": 799, "ActionDelayMax": 2}]
  }
})";

}  // namespace KT::Model::Persistence
