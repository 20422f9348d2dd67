#include "game/persistence/gamedata/SheetParsers.h"

#include <gmock/gmock.h>

#include "game/model/alliances/AllianceGameData.h"
#include "game/model/assets/AssetVersioningDictionary.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/season/SeasonModel.h"
#include "game/model/shop/ShopJsonsData.h"
#include "tests/game/persistence/gamedata/SheetFixture.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {
namespace {

using Game::Dragons::DragonTypes::Rarity;
using testing::ElementsAre;
using testing::IsEmpty;

struct Sheets : SheetTest {
  using Parser = void (*)(GameData&, IStreamReader&, std::string_view);
};

TEST_F(Sheets, RefuseWhatIsNoObject) {
  const Parser parsers[] = {AllianceGameParser::Parse,
                            CardsParser::Parse,
                            ChatGameParser::Parse,
                            ChestModelParser::Parse,
                            DragonsParser::Parse,
                            LeaguesParser::Parse,
                            LeaguesParser::ParseMatchMakingLeague,
                            SeasonParser::Parse,
                            ShopItemsParser::Parse};
  for (Parser parse : parsers) {
    EXPECT_THROW(Read(parse, "[]"), Engine::FormatError);
    Read(parse, R"({"unknown": [{"a": {}}], "other": 5})");
  }
}

TEST_F(Sheets, ReplaceTheTablesThatADocumentRepeats) {
  for (int i = 0; i < 2; i++) {
    Read(CardsParser::Parse, R"({"levelup_cards": [{"common": 1}], "levelup_gold": [{"common": 1}]})");
    Read(ChestModelParser::Parse, R"({"chests": [{"id": 1, "name_id": "chest"}], "alliance_chest": [{}]})");
    Read(SeasonParser::Parse, R"({"milestones": [{"Reward1": "chest"}]})");
    Read(ShopItemsParser::Parse, R"({"shop_items": [{"Id": 1}], "shop_card_base_price": [{"Common": 5}]})");
    Read(AllianceGameParser::Parse, R"({"countries": [{"id": "SPAIN"}], "roles_permissions_new": [{}]})");
  }
  EXPECT_THAT(Data.GetDragons().DragonCards.FindByRarity(Rarity::Common).Levels, ElementsAre(1));
  EXPECT_EQ(Data.GetChests().GetCount(), 1);
  EXPECT_EQ(Data.GetSeasons().Milestones[0].Rewards[0].ChestModelReward,
            Data.GetChests().FindByNameId("chest"));
  EXPECT_EQ(Data.GetShopData().ShopItemsData.size(), 1u);
  EXPECT_EQ(Data.GetShopData().GetMaxCardToBuyPerRarity(Rarity::Common), 1);
  EXPECT_EQ(Data.GetAllianceGameData().Countries.size(), 1u);
  EXPECT_EQ(Data.GetAllianceGameData().Roles.size(), 1u);

  Read(ChestModelParser::Parse, R"({"chests": []})");
  EXPECT_THAT(Data.GetSeasons().Milestones, IsEmpty()) << "its rewards would point to chests that are gone";
}

TEST_F(Sheets, AddALevelToTheRaritiesThatARowNames) {
  Read(CardsParser::Parse, R"({
    "levelup_cards": [{"common": 1, "rare": 2}, {"common": 5, "MaxV": "1.0.0", "rare": 9}, {"MaxV": "1.0.0", "epic": 7}],
    "levelup_gold": [{"common": 100}, 5, {"common": "200"}]})");
  const auto& cards = Data.GetDragons().DragonCards;
  EXPECT_THAT(cards.FindByRarity(Rarity::Common).Levels, ElementsAre(1, 5));
  EXPECT_THAT(cards.FindByRarity(Rarity::Rare).Levels, ElementsAre(2));
  EXPECT_THAT(cards.FindByRarity(Rarity::Epic).Levels, IsEmpty());
  EXPECT_THAT(cards.FindByRarity(Rarity::Common).Gold, ElementsAre(100, 200));
}

TEST_F(Sheets, DressTheDragonsThatExist) {
  Data.GetDragons().Add(7, std::make_shared<Game::Dragons::DragonModel>());
  Read(DragonsParser::Parse, R"({"dragons": [
    {"Id": 7, "AssetName": "cave", "BuildingType": "habitat", "PositionX": 1.5},
    {"Id": 8, "AssetName": "nowhere"}, {"Id": 0, "AssetName": "nothing"}]})");
  EXPECT_EQ(Data.GetDragons()[7].AssetName, "cave");
  EXPECT_EQ(Data.GetDragons()[7].BuildingType, Game::Buildings::BuildingType::Habitat);
  EXPECT_EQ(Data.GetDragons()[7].PositionX, 1.5f);
  for (const char* row : {R"({"AssetName": "x", "Id": 7})", "{}"}) {
    EXPECT_THROW(Read(DragonsParser::Parse, (R"({"dragons": [)" + std::string(row) + "]}").c_str()),
                 PlacedFault)
        << row;
  }
}

TEST_F(Sheets, SellWhatHasAnId) {
  Read(ShopItemsParser::Parse, R"({
    "shop_items": [{"Id": 1, "Price": 4.99, "ItemType": "CASH", "GrantedResourceType": null},
                   {"Id": 0, "Price": 1}, {"Id": 2, "Price": "250", "MinV": "1.5"}, {"Id": 3, "Price": "250"}],
    "shop_cards_pool": [{"League_id": "wood", "Rarity": "L"}, {"Id": 2, "Rarity": "X"}, {"Id": 0}],
    "shop_card_base_price": [{"Common": 10, "rare": 0, "Epic": 50}, {"Common": 11, "MaxV": "1.0"}, {"Common": 20}],
    "globals": [{"Key": "a", "Value": 1}, {"Key": "a", "Value": 2}]})");
  const Shop::ShopJsonsData& shop = Data.GetShopData();
  ASSERT_EQ(shop.ShopItemsData.size(), 2u);
  EXPECT_EQ(shop.ShopItemsData[0].Price, 0);
  EXPECT_EQ(shop.ShopItemsData[0].ShopPrice, 4.99);
  EXPECT_EQ(shop.ShopItemsData[0].ItemType, Shop::EShopItemType::Cash);
  EXPECT_EQ(shop.ShopItemsData[1].Price, 250);
  ASSERT_EQ(shop.ShopCards.size(), 2u);
  EXPECT_EQ(shop.ShopCards[0].Rarity, Rarity::Legendary);
  EXPECT_EQ(shop.ShopCards[1].Rarity, Rarity::Common);
  EXPECT_THAT(*shop.CardBasePrice.Find(Rarity::Common), ElementsAre(10, 11, 20));
  EXPECT_THAT(*shop.CardBasePrice.Find(Rarity::Rare), IsEmpty());
  EXPECT_EQ(shop.ShopGlobalsModel.GetInt("a", 0), 1);
}

TEST_F(Sheets, FillChestsFromTheTableOfTheirName) {
  Read(ChestModelParser::Parse, R"({
    "wooden": [{"league_id": "first", "tier_id": "4", "min_gold": 5}, {"min_gold": 7}],
    "nobody": [{"league_id": "first"}],
    "league_chest_reward": {"anything": []},
    "chests": [{"id": 1, "name_id": "wooden", "type": "mystery", "reward_types": ["spells", "?"]},
               {"id": 1, "name_id": "again"}, {"id": 2}, {"id": 3, "name_id": "later", "MinV": "2.0"},
               {"id": 4, "name_id": "empty", "reward_types": []}],
    "chest_config": [{"Key": "slot", "Value": "gr-slot"}],
    "resource_card_rarity": [{"Resource": "Gold", "CardPrefab": "back"}],
    "alliance_chest": [{"alliance_tier": 1, "chest_level": 2, "amount_cards": 30, "MinV": "9.0"}, {}]})");
  const Chests::ChestModelList& chests = Data.GetChests();
  ASSERT_EQ(chests.GetCount(), 2);
  const Chests::ChestModel& wooden = chests.GetByNameId("wooden");
  using RewardType = Chests::ChestModel::ChestRewardType;
  EXPECT_THAT(wooden.RewardTypes, ElementsAre(RewardType::Spells, RewardType::Dragons));
  EXPECT_EQ(wooden.ChestType, Chests::ChestModel::ChestModelType::Mystery);
  EXPECT_EQ(wooden.MinGold("4"), 5);
  EXPECT_EQ(wooden.MinGold("first"), -1);
  EXPECT_EQ(chests.GetByNameId("empty").GemsCost("first"), -1);
  EXPECT_EQ(chests.ChestGlobals.GetString("slot", ""), "gr-slot");
  EXPECT_THAT(chests.RaritiesConfig.GetAllPrefabNames(), ElementsAre("back"));
  EXPECT_EQ(chests.GetAllianceChestByTierAndLevel(1, 2)->Cards, 30);
  EXPECT_EQ(chests.AllianceChestLevels.size(), 2u);

  EXPECT_THROW(Read(ChestModelParser::Parse, R"({"a": [{"tier_id": 1}, {"tier_id": "1"}]})"), PlacedFault);
  EXPECT_THROW(Read(ChestModelParser::Parse, R"({"a": [], "a": []})"), PlacedFault);
}

TEST_F(Sheets, BuildTheLadder) {
  Read(LeaguesParser::Parse, R"({
    "clouds": [{"id": 2, "x_position": -3, "height_collider": 4}],
    "leagues_steps": [{"id": 5, "LeagueLink": "IRON", "PromotionsTrophies": 300, "Reward": "gold_chest_1"},
                      {"id": 6, "LeagueLink": "iron", "PromotionsTrophies": 250}],
    "leagues": [{"id": 1, "league_id": "iron", "promotion": 200}, {"id": 2, "league_id": "wood"},
                {"id": 3, "league_id": "gold", "MinV": "1.5"}],
    "training_league": [{"id": 9, "name_key": "OLD"}, {"id": 0, "name_key": "TRAINING"}, {"id": 8, "MaxV": "1.0"}]})");
  const Game::Leagues::LeagueModelList& ladder = Data.GetLeagues();
  EXPECT_EQ(ladder.GetTrainingLeagueModel()->ThemeNameLeagueKey, "TRAINING");
  EXPECT_EQ(ladder.GetFirstLeague()->LeagueID, "wood");
  EXPECT_EQ(ladder.GetLastLeague()->LeagueID, "iron");
  EXPECT_TRUE(ladder.GetLastRank()->IsChestReward());
  EXPECT_FALSE(ladder.GetFirtsLeagueRanking()->IsChestReward());
  EXPECT_EQ(ladder.GetLastRank()->LeagueIndex, 2);
  EXPECT_EQ(ladder.LeagueCloudsDataList[0].PositionCloud.x, Fix64(-3));
  EXPECT_EQ(ladder.LeagueCloudsDataList[0].SizeCollider.y, Fix64(4));

  Read(LeaguesParser::ParseMatchMakingLeague,
       R"({"matchmaking_countdown": [{"id": 2, "max_seconds": 7}, {"MinV": "2.0"}]})");
  EXPECT_EQ(ladder.MatchMakingCountDownLeague.size(), 1u);
  EXPECT_EQ(ladder.GetMatchMakingCoundown(2)->MaxSecondsCountdown, 7);

  Read(LeaguesParser::Parse, "{}");
  EXPECT_EQ(ladder.GetFirstLeague(), nullptr);
  EXPECT_EQ(ladder.GetTrainingLeagueModel()->NextLeague, nullptr);
}

TEST_F(Sheets, PairRewardsWithTheirAmounts) {
  Read(ChestModelParser::Parse, R"({"chests": [{"id": 1, "name_id": "chest_gold"}]})");
  Read(SeasonParser::Parse, R"({"milestones": [
    {"Trophies": 100, "Reward1": "chest_gold", "Amount1": 3, "Reward2": "gold", "Amount2": 500},
    {"MaxV": "1.0"},
    {"Reward1": "", "Amount1": 5, "Reward2": "Gems", "Amount2": 10, "Reward4": "gold", "Reward3": "stone"}]})");
  const auto& milestones = Data.GetSeasons().Milestones;
  ASSERT_EQ(milestones.size(), 2u);
  EXPECT_EQ(milestones[1].Level, 2);
  ASSERT_EQ(milestones[0].Rewards.size(), 2u);
  EXPECT_EQ(milestones[0].Rewards[0].ChestModelReward, Data.GetChests().FindByNameId("chest_gold"));
  EXPECT_EQ(milestones[0].Rewards[1].Resource->Amount, 500);
  ASSERT_EQ(milestones[1].Rewards.size(), 2u);
  EXPECT_EQ(milestones[1].Rewards[0].Resource->ResourceType, Game::Resource::Type::GEMS);
  EXPECT_EQ(milestones[1].Rewards[0].Resource->Amount, 10);
  EXPECT_FALSE(milestones[1].Rewards[1].Resource || milestones[1].Rewards[1].ChestModelReward);
}

TEST_F(Sheets, DescribeAlliances) {
  Read(AllianceGameParser::Parse, R"({
    "countries": [{"id": "SPAIN", "CountryCode": "ES", "FlagPrefab": "flag-ES"}, {"CountryCode": "XX"}],
    "gift_tab": [{"Id": 1, "GiftType": "DRAGON_EVOLVE"}, {"Id": 2, "GiftType": "?"}, {"Id": 3}],
    "chest_levels": [{"Level": 1, "Contribution": 100, "Tier1Amount": 5}],
    "leaderboard_full": [{"top_rank": 1, "qty_increase": 0.5, "text_gradient": "#FF0000"}],
    "alliance_type": [{"id": 3, "name": "OPEN"}, {"name": "NOBODY"}, {"id": 3, "name": "CLOSED"}],
    "alliance_level": [{"AllianceLevel": 1, "AllianceScore": 50}],
    "roles": [{"role": "old"}],
    "roles_permissions_new": [{"role": "lead", "kick_out": 2}, {"role": "gone", "MaxV": "1.0"},
                              {"role": "member", "kick_out": 0}],
    "globals": [{"Key": "icons", "Value": 12}]})");
  const auto& alliances = Data.GetAllianceGameData();
  EXPECT_EQ(alliances.Countries.size(), 1u);
  EXPECT_EQ(alliances.GetCountryFlagByCode("ES"), "flag-ES");
  ASSERT_EQ(alliances.AllianceGifts.size(), 2u);
  EXPECT_EQ(alliances.AllianceGifts[0].GetGiftTypeName(), "dragon_evolve");
  EXPECT_EQ(alliances.AllianceGifts[1].GetGiftTypeName(), "habitat_upgrade");
  EXPECT_EQ(alliances.AllianceChestLevel[0].Contributions, 100);
  EXPECT_EQ(alliances.GetChestLeaderBoardByRanking(1)->GradientColor, (Engine::Color{1, 0, 0, 1}));
  EXPECT_EQ(alliances.GetKeyAllianceType(3), "CLOSED");
  EXPECT_EQ(alliances.TypeAlliancesKeys.GetCount(), 1);
  EXPECT_EQ(alliances.GetScoreforLevel(1), 50);
  EXPECT_EQ(alliances.GetRoleNameById(1), "member");
  EXPECT_TRUE(alliances.CanMakeKickOut(0));
  EXPECT_FALSE(alliances.CanMakeKickOut(1));
  EXPECT_EQ(alliances.Globals.GetInt("icons", 10), 12);
}

TEST_F(Sheets, SetTheRulesOfDonations) {
  Read(ChatGameParser::Parse, R"({
    "donations": [{"League": "wood", "Common_XP": 2}, {"Common_XP": 9},
                  {"League": "wood", "Common_XP": 3, "Rare_XP": 5, "card_request_cooldown": 5000000000}],
    "donation_weight": [{"Rarity": "legendary", "Weight": 3}, {"Rarity": "?", "Weight": 2}, {"Weight": 9},
                        {"Rarity": "None", "Weight": 7}]})");
  const auto& alliances = Data.GetAllianceGameData();
  const auto* rules = alliances.FindByLeagueId("wood");
  ASSERT_NE(rules, nullptr);
  EXPECT_EQ(alliances.AllianceDonationData.GetCount(), 1);
  EXPECT_EQ(rules->CardRequestCooldown, 5000000000);
  EXPECT_EQ(rules->GetXPByRarity(Rarity::Epic), 3) << "only rare cards earn the rare experience";
  EXPECT_EQ(rules->GetXPByRarity(Rarity::Rare), 5);
  EXPECT_EQ(alliances.FindWeightByRarity(Rarity::Legendary), 3);
  EXPECT_EQ(alliances.FindWeightByRarity(Rarity::Common), 2);
  EXPECT_EQ(alliances.FindWeightByRarity(Rarity::None), 7);
  EXPECT_EQ(alliances.DonationWeights.GetCount(), 3);
}

TEST_F(Sheets, VersionTheBundles) {
  using Quarrow::AssetVersioning::AssetVersioningDictionary;
  AssetVersioningDictionary::SetDefaultClient("1.4");
  Read(AssetVersioningParser::Parse, R"({"asset_versioning": [
    {"name": "a", "client": null, "version": "12", "parent": "b"}, {"name": "b", "version": 1.5, "client": "1.3"},
    {"name": "c", "MinV": "2.0"}, {"version": 4}]})");
  const AssetVersioningDictionary& bundles = Data.GetAssetVersioning();
  EXPECT_EQ(bundles.GetCount(), 2);
  EXPECT_EQ(bundles["a"].Client, "1.4");
  EXPECT_EQ(bundles["a"].Version, 12);
  EXPECT_EQ(bundles["b"].Client, "1.3");
  EXPECT_EQ(bundles["b"].Version, 0);
  EXPECT_EQ(bundles["c"].Version, 1);
  EXPECT_THROW(Read(AssetVersioningParser::Parse, R"({"asset_versioning": [{"name": "a"}, {"name": "a"}]})"),
               PlacedFault);
  Read(AssetVersioningParser::Parse, "5");
  EXPECT_EQ(bundles.GetCount(), 0);
  AssetVersioningDictionary::SetDefaultClient("");
}

}  // namespace
}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
