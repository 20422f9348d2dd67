#pragma once

#include <string>

namespace KT::Model::Persistence {

/// A small configuration of everything besides the battle, with a few rows for each table.
inline const std::string kSheetsDocument = R"({
  "combat": {
    "DragonsCombat": [
      {"Id": 7, "DragonID": "Frost", "League": "iron", "BattleOffsetX": "0", "BattleOffsetY": "0"}]
  },
  "cards": {
    "levelup_cards": [{"common": 1}, {"common": 1, "rare": 2}, {"common": 5, "MaxV": "1.0.0", "rare": 9},
      {"MaxV": "1.0.0", "epic": 7}],
    "levelup_gold": [{"common": 1}, {"common": 100}, 5, {"common": "200"}]
  },
  "chests_v2": {
    "chests": [{"id": 1, "name_id": "chest"},
      {"id": 1, "name_id": "wooden", "type": "mystery", "reward_types": ["spells", "?"]}, {"id": 2},
      {"id": 3, "name_id": "later", "MinV": "2.0"}, {"id": 4, "name_id": "empty", "reward_types": []},
      {"id": 1, "name_id": "chest_gold"}],
    "alliance_chest": [{"alliance_tier": 1, "chest_level": 2, "amount_cards": 30, "MinV": "9.0"}],
    "wooden": [{"league_id": "first", "tier_id": "4", "min_gold": 5}, {"min_gold": 7}],
    "nobody": [{"league_id": "first"}],
    "league_chest_reward": {"anything": []},
    "chest_config": [{"Key": "slot", "Value": "gr-slot"}],
    "resource_card_rarity": [{"Resource": "Gold", "CardPrefab": "back"}]
  },
  "season": {
    "milestones": [{"Reward1": "chest"},
      {"Trophies": 100, "Reward1": "chest_gold", "Amount1": 3, "Reward2": "gold", "Amount2": 500},
      {"MaxV": "1.0"},
      {"Reward1": "", "Amount1": 5, "Reward2": "Gems", "Amount2": 10, "Reward4": "gold", "Reward3": "stone"}]
  },
  "shop": {
    "shop_items": [{"Id": 1}, {"Id": 1, "Price": 4.99, "ItemType": "CASH", "GrantedResourceType": null},
      {"Id": 0, "Price": 1}, {"Id": 2, "Price": "250", "MinV": "1.5"}, {"Id": 3, "Price": "250"}],
    "shop_card_base_price": [{"Common": 5}, {"Common": 10, "rare": 0, "Epic": 50},
      {"Common": 11, "MaxV": "1.0"}, {"Common": 20}],
    "shop_cards_pool": [{"League_id": "wood", "Rarity": "L"}, {"Id": 2, "Rarity": "X"}, {"Id": 0}],
    "globals": [{"Key": "a", "Value": 1}, {"Key": "a", "Value": 2}]
  },
  "alliances": {
    "countries": [{"id": "SPAIN"}, {"id": "SPAIN", "CountryCode": "ES", "FlagPrefab": "flag-ES"},
      {"CountryCode": "XX"}],
    "roles_permissions_new": [{"role": "lead", "kick_out": 2}, {"role": "gone", "MaxV": "1.0"},
      {"role": "member", "kick_out": 0}],
    "gift_tab": [{"Id": 1, "GiftType": "DRAGON_EVOLVE"}, {"Id": 2, "GiftType": "?"}, {"Id": 3}],
    "chest_levels": [{"Level": 1, "Contribution": 100, "Tier1Amount": 5}],
    "leaderboard_full": [{"top_rank": 1, "qty_increase": 0.5, "text_gradient": "#FF0000"}],
    "alliance_type": [{"id": 3, "name": "OPEN"}, {"name": "NOBODY"}, {"id": 3, "name": "CLOSED"}],
    "alliance_level": [{"AllianceLevel": 1, "AllianceScore": 50}],
    "roles": [{"role": "old"}],
    "globals": [{"Key": "icons", "Value": 12}]
  },
  "dragons_v2": {
    "dragons": [{"Id": 7, "AssetName": "cave", "BuildingType": "habitat", "PositionX": 1.5},
      {"Id": 8, "AssetName": "nowhere"}, {"Id": 0, "AssetName": "nothing"}]
  },
  "leagues": {
    "clouds": [{"id": 2, "x_position": -3, "height_collider": 4}],
    "leagues_steps": [{"id": 5, "LeagueLink": "IRON", "PromotionsTrophies": 300, "Reward": "gold_chest_1"},
      {"id": 6, "LeagueLink": "iron", "PromotionsTrophies": 250}],
    "leagues": [{"id": 1, "league_id": "iron", "promotion": 200}, {"id": 2, "league_id": "wood"},
      {"id": 3, "league_id": "gold", "MinV": "1.5"}],
    "training_league": [{"id": 9, "name_key": "OLD"}, {"id": 0, "name_key": "TRAINING"},
      {"id": 8, "MaxV": "1.0"}]
  },
  "matchmaking": {
    "matchmaking_countdown": [{"id": 2, "max_seconds": 7}, {"MinV": "2.0"}]
  },
  "chat": {
    "donations": [{"League": "wood", "Common_XP": 2}, {"Common_XP": 9},
      {"League": "wood", "Common_XP": 3, "Rare_XP": 5, "card_request_cooldown": 5000000000}],
    "donation_weight": [{"Rarity": "legendary", "Weight": 3}, {"Rarity": "?", "Weight": 2}, {"Weight": 9}]
  },
  "asset_versioning_v3": {
    "asset_versioning": [{"name": "a", "client": null, "version": "12", "parent": "b"},
      {"name": "b", "version": 1.5, "client": "1.3"}, {"name": "c", "MinV": "2.0"}, {"version": 4}]
  },
  "xp_v2": {
    "xp": [{"Level": 1, "CastleHealth": 1000}, {"Level": 2, "TotalXp": "20", "Xp": {}},
      {"TotalXp": 9, "MinV": "1.5"}, 7],
    "xp_cards": [{"Level": 1, "common": 1, "rare": 2, "epic": 3, "legendary": 4}],
    "xp_habitats": [{"Level": 1}, {"Level": 2, "habitat": 40, "common": 9}]
  },
  "volume_discount": {
    "gold_2_gems": [{"Unit": 10000000000, "Gems": 100}, {"Unit": 20000000000, "Gems": 150, "MaxV": "1.4.2"}],
    "time_2_gems": [{"Unit": 5, "Gems": 3}],
    "food_2_gems": [{"Unit": 1, "Gems": 1}]
  },
  "buildings_v2": {
    "buildings": [{"Id": 9, "Name": "gone"},
      {"Id": 1, "Name": "fire", "Level": 2, "Type": "hAbItAt", "GoldCost": 1200, "HammersCost": "3", "DragonsReq": -3,
       "GoldProductionRate": 0.5, "ColorMain": "#FF0000", "ColorBackground": "red"},
      {"Id": 2, "Type": "Farm"}, {"Id": 0}, {"Id": 3, "Name": "plain"}],
    "habitats": [{"Id": 1, "Name": "second"}],
    "obstacles": [{"RemoveCostType": "gold", "RemoveCostValue": 500, "Id": 4}],
    "notes": [{"Id": 5}]
  },
  "hints": {
    "hint_list": [{"Id": 9},
      {"Id": 1, "Type": "mentor", "Weight": 5, "CombatIntro": true,
       "CombatOutro": 1, "CombatIntroIDs": [3, "pvp", null, 5], "CombatOutroIDs": null},
      {"Id": 0}, {"Name": "no id"}]
  },
  "achievements": {
    "achievement_list": [{"Name": "gold", "Tier": 2, "Value": 100, "Visible": 1},
      {"Name": "gold", "Tier": 1, "Reward": 5, "Visible": true}, {"Tier": 3}]
  },
  "tutorials": {
    "forced_deck": [{"deck_name": "one", "aideck": "a, b,,c", "player": ""},
      {"deck_name": "two", "aideck": "d", "player": "e,f"}],
    "training_league": [
      {"battle_id": 1, "trainer_deck": "one", "arena_asset": "meadow", "opening_time": 5000000000,
       "forced_tutorial_rewards": {"cards": {"7": 3, "8": 1, "x": 1}, "gold": 50, "gems": null}},
      {"battle_id": 2, "trainer_deck": "two"}, {"battle_id": 3, "trainer_deck": "two"}],
    "tutorial_globals": [{"Key": "TutorialDefenseOrder", "Value": ["A", "B", "C", "D"]}],
    "counters": [{"dragon": "a", "counter": "b"}, {"dragon": "c"}],
    "alliances": [{"name": "Reds", "leader": "Ann"}, {"name": "Blues"}],
    "battle_2_drops": [{"dragon": "a", "lane": 2, "column": 9, "delay": 1.5}, {"lane": 1}],
    "beginnercard": [{"ID": 4, "ActionType": "openchest", "ActionAmount": 2}]
  },
  "inbox_v2": {
    "categories": [{"Id": "NEWS", "CategoryKey": "TAB_NEWS", "Default": true}]
  }
})";

}  // namespace KT::Model::Persistence
