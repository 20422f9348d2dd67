#include "engine/core/Console.h"
#include "framework/attributes/JsonStreamReader.h"
#include "game/model/levels/XPModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/HammerModel.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/player/saved/UnknownParts.h"
#include "game/player/saved/UserDataAttrConverter.h"
#include "game/player/saved/UserDataParser.h"
#include "game/player/shop/ShopModel.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using Persistence::AttrConverters::UserDataAttrConverter::ToAttr;
using Quarrow::Attributes::AttrValueType;
using Quarrow::Attributes::JsonAttrSerializer;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

class SavedPlayer : public PracticePlayer {
 protected:
  /// The experience that leads from the first level to the second, and from there to the third.
  std::pair<int, int> GetFirstLevels() const {
    const auto& levels = Config.GetXPModel().XPLevels;
    return {levels.GetExperienceToNextLevel(1), levels.GetExperienceToNextLevel(2)};
  }
};

/// Every key, in the order of writing. Those that are read back have no value that they have when missing.
constexpr char kVeteran[] = R"({
  "RateAppCounter": 1, "PushNotificationCounter": 2, "CompletedTutorialObjectives": [1, 1100],
  "LeaguesViewed": [1, 2], "ClaimedGoals": [3], "CompletedGoals": [3, 4], "ReadServerMessages": ["m"],
  "AchievementStates": [{"Value": 5000000000, "Name": "collect_gold", "PendentClaims": 2}],
  "Vuzazozuzar": {"OwnedDragons": [1101], "OwnedTowers": [3001], "OwnedSpells": [2002]},
  "Name": "Ann", "Level": 2, "Experience": 5, "TotalExperience": 25,
  "IsMusicActive": false, "IsSoundEffectsActive": false, "IsFirstLoad": true, "FBIncentiveApplied": true,
  "HasCheckedSpecialDragons": true, "TutorialBattlesPlayed": 3, "ManaRequestsDone": 6, "CardRequestsDone": 7,
  "LastLeagueSeenId": 8, "LastLeagueRankingSeenId": 9, "LastLeagueSeenDovuzoVA": 10, "LastAllianceTier": 11,
  "AllianceTierShop": 12, "LastHighestLeagueSeenId": 13, "LastHighestLeagueRankingSeenId": 14,
  "TimeStampLastMessage": 15, "UseTournamentLevelCards": true, "isNewOfferRefreshed": true, "OffersId": "o",
  "City": {"Gold": 16, "Gems": 17, "Hammers": 18, "THLevel": 1, "LastObstacleRespawnTS": 19,
    "Works": [1101, -1, -1, -1, -1],
    "Stats": {"BuildingsBuilt": 20, "BuildingsUpgraded": 21, "CollectedGold": 6000000000, "IsPaidUser": false,
      "CollectedChests": {"chest_gold": 22}, "EarnedGems": 7000000000, "SpentGems": 8000000000,
      "EarnedHammers": 9000000000},
    "Buildings": [{"ModelRef": 101, "Id": 1, "CurrentGold": 2.5}, {"ModelRef": 201, "Id": 2},
      {"ModelRef": 1001, "UpgradeTS": 23, "Id": 1101, "StartProducingTS": 24, "StartProducingAmount": 25}],
    "InboxItems": [
      {"Title": "", "IsRead": true, "Description": "d", "ImageName": "i", "Category": "c", "Subcategory": "s",
       "Reward": {"NameId": "n", "Rarity": 3, "RewardType": "Resource", "EntityId": "",
                  "Resource": {"chest:league_chest": 1}},
       "Type": "Resource"},
      {"Title": "update", "IsRead": false, "Description": "", "ImageName": "", "Category": "", "Subcategory": "",
       "Url": "u", "Type": "Update"},
      {"Title": "link", "IsRead": false, "Description": "", "ImageName": "", "Category": "", "Subcategory": "",
       "Url": "l", "Type": "Link", "ExpirationTS": 4000000000}]},
  "Dragons": {"30": {"ModelRef": 1101, "Name": "Puff", "Level": 2, "Id": 30, "NumCards": 26, "IsNew": true}},
  "Towers": {"31": {"ModelRef": 3001, "Level": 3, "Id": 31, "IsNew": false, "NumCards": 27}},
  "Spells": {"32": {"ModelRef": 2002, "Level": 4, "Id": 32, "IsNew": true, "NumCards": 28}},
  "ShopCards": {"PoolId": "p", "NewCardNotification": true,
    "CardsBought": {"2": {"CardId": 1102, "CardsBought": 29, "SlotId": 2}}},
  "PendingShopChests": [{"id": "c", "ChestId": "league_chest", "Slot": -2, "unlock_finished_at": -1,
    "leagueId": "league_02"}],
  "Hammers": {"hammersObtained": 33, "timeStampHammers": 34}, "LastDragonSequentialId": 35,
  "ClientVersion": "1.12.3", "ClientFirstLoadVersion": "1.2.0", "GoalsData": {"4": {"Count": 36}},
  "CardsDeployed": {"1102": 37, "1101": 38}, "VictoriesAfterRatePopup": 39, "ChestOpenendBeforePNPopup": 40,
  "Deck": ["fire_01", "retired"], "TowerDefensesDeck": ["Archer"], "DeckFilter": 41,
  "CurrentAllianceChestContributions": 42, "CurrentAllianceChestId": "a", "AllianceMilestoneTrophiesWon": 43,
  "AllianceMilestoneSeasonID": "s", "ShopPendingID": 44,
  "Missions": {"FinishedStarterMissions": false, "NumPlayedBattles": 45, "NumChestsOpened": 46,
    "NumCardsUpgraded": 47, "NumHabitatUpgraded": 48}, "ReceivedGifts": [], "SeenDuels": [],
  "PaidBills": []})";

std::string Json(const std::shared_ptr<Attr>& node) {
  return JsonAttrSerializer().SerializeString(*node);
}

void KeepFirst(AttrList& list, int count) {
  while (list.GetCount() > count) list.RemoveAt(count);
}

/// Every value of a tree, with the dictionary and the key that it stands under.
void ListPlaces(const std::shared_ptr<Attr>& node, std::vector<std::pair<AttrDic*, std::string>>& places) {
  if (node->IsDic()) {
    for (const std::string& key : node->AsDic()->GetKeys()) places.emplace_back(node->AsDic().get(), key);
    for (const auto& [key, child] : node->AsDic()->GetEntries()) ListPlaces(child, places);
  } else if (node->IsList()) {
    for (const auto& child : node->AsList()->GetElements()) ListPlaces(child, places);
  }
}

TEST_F(SavedPlayer, IsWrittenAsItWasRead) {
  const auto written = ToAttr(*Load(*Parse(kVeteran)));
  // The load adds the other achievements, and the homes of all cards.
  KeepFirst(*written->Get("AchievementStates")->AsList(), 1);
  KeepFirst(*written->Get("City")->AsDic()->Get("Buildings")->AsList(), 3);
  EXPECT_EQ(Json(written), Json(Parse(kVeteran)));
  EXPECT_EQ(written->GetCount(), 58);

  const auto city = written->Get("City")->AsDic();
  for (const auto& time : {written->GetValue("TimeStampLastMessage"), city->GetValue("LastObstacleRespawnTS"),
                           written->Get("Hammers")->AsDic()->GetValue("timeStampHammers")}) {
    EXPECT_EQ(time->GetAttrValueType(), AttrValueType::LONG);
  }
}

TEST_F(SavedPlayer, TheSameStateGivesTheSameTreeWhichSharesNothingWithIt) {
  Player->SetGoalData(4, Parse(R"({"Count": 1})")->AsDic());
  const auto first = ToAttr(*Player);
  EXPECT_EQ(ToAttr(*Player)->GetHashCode(), first->GetHashCode());

  const std::string before = Json(first);
  Player->GetGoalData(4)->SetValue("Count", 2);
  EXPECT_EQ(Json(first), before);
  EXPECT_NE(ToAttr(*Player)->GetHashCode(), first->GetHashCode());
}

TEST_F(SavedPlayer, ALoadCompletesWhatTheDictionaryLeavesOut) {
  EXPECT_TRUE(Player->IsMusicActive() && Player->IsSoundEffectsActive());
  EXPECT_EQ(Player->GetTotalNumerOfUnitsDiscovered(), 11) << "the deck's defences are owned";
  EXPECT_EQ(Player->GetVuzazozuzar().GetNumCardsOwned(), 11);
  EXPECT_EQ(Home().Works, std::vector<int>(5, City::kFreeWorker));
  for (const std::string& type : Player->Deck) {
    EXPECT_TRUE(Home().GetBuildings().FindById(Config.FindUnitByNameId(type)->BuildingId)) << type;
  }
  LogIn(R"({"ClientFirstLoadVersion": null})");
  EXPECT_FALSE(Player->GetClientFirstLoadVersion());
}

TEST_F(SavedPlayer, TotalExperienceDecidesTheLevel) {
  struct Case {
    std::string Saved;
    int Level, Experience, Total;
  };
  const auto [second, third] = GetFirstLevels();
  const std::string total = R"("TotalExperience": )" + std::to_string(second + 5);
  for (const Case& c : {Case{R"({"Level": 3, "Experience": 7})", 3, 0, second + third},
                        Case{R"({"Level": 9, "Experience": 5, )" + total + "}", 2, 5, second + 5},
                        Case{R"({"Experience": 9999, )" + total + "}", 2, third, second + 5},
                        Case{R"({"Experience": -4, "TotalExperience": 1})", 1, 0, 1},
                        Case{R"({"Level": 3, "TotalExperience": -1})", 3, 0, second + third}}) {
    const auto player = Load(*Parse(c.Saved));
    EXPECT_EQ(std::tuple(player->GetLevel(), player->GetExperience(), player->GetTotalExperience()),
              std::tuple(c.Level, c.Experience, c.Total))
        << c.Saved;
  }
}

TEST_F(SavedPlayer, ExperienceCountsOnceWhenALevelUpWasStillDue) {
  const auto [second, third] = GetFirstLevels();
  Player->AddExp(second + third + 1, {"Test"}, /*needCheckLevelUp=*/false);
  const auto restarted = Load(*ToAttr(*Player));
  while (Player->CheckLevelUp()) {
  }
  EXPECT_EQ(std::pair(Player->GetLevel(), Player->GetExperience()), std::pair(3, 1));
  EXPECT_EQ(std::pair(restarted->GetLevel(), restarted->GetExperience()), std::pair(3, 1));
}

TEST_F(SavedPlayer, AMomentThatLiesInTheFutureCountsAsNow) {
  // Saved while the clock was a year ahead, and by a client that counted in milliseconds.
  for (const char* const ahead : {"1731536000", "1700000000000"}) {
    std::string saved =
        R"({"Hammers": {"hammersObtained": 5, "timeStampHammers": T}, "TimeStampLastMessage": T,
        "City": {"Buildings": [{"ModelRef": 1001, "Id": 1101, "UpgradeTS": T, "StartProducingTS": T}]}})";
    for (std::size_t at; (at = saved.find(" T")) != std::string::npos;) saved.replace(at + 1, 1, ahead);
    LogIn(saved);
    const auto* nest = Home().GetBuildings().FindById(1101);
    EXPECT_EQ(std::pair(nest->UpgradeStartTS, nest->StartProducingTS), std::pair(kStart, kStart));
    EXPECT_EQ(Player->GetHammers().GetTimeStampHammerObtained(), kStart);
    EXPECT_EQ(Player->TimestampLastMessageRead, kStart);
  }
}

TEST_F(SavedPlayer, WhatAnOlderClientDoesNotKnowComesBackFromItAsItWas) {
  const Game::Buildings::BuildingModel* last = Config.GetBuildings().FindById(1001);
  while (last->UpgradesTo) last = last->UpgradesTo;
  // Under their keys, and none with the id of another one.
  const std::pair<std::string, std::string> unknown[] = {
      {"AchievementStates", R"({"Value":5,"Name":"later","PendentClaims":2})"},
      {"Dragons",
       R"({"ModelRef":9001,"Name":"L","Level":7,"Id":901,"NumCards":40,"IsNew":true,"Skin":"red"})"},
      {"Towers", R"({"ModelRef":9002,"Level":3,"Id":902,"IsNew":false,"NumCards":4})"},
      {"Spells", R"({"ModelRef":9003,"Level":2,"Id":903,"IsNew":false,"NumCards":1})"},
      {"PendingShopChests",
       R"({"id":"c","ChestId":"later","Slot":-2,"unlock_finished_at":-1,"leagueId":""})"},
      {"Later", R"({"Rows":[1,2]})"}};
  const std::string letters[] = {
      R"({"Title":"for later","Reward":{"RewardType":"Later"}})",
      R"({"Title":"pearls","Reward":{"RewardType":"Resource","Resource":{"PEARLS":5}}})",
      R"({"Title":"a vote","Type":"Vote","Reward":{"RewardType":"Resource","Resource":{"GOLD":5}}})"};
  std::string saved = R"({"City":{"Buildings":[{"ModelRef":9004,"Id":904,"StartProducingAmount":6},
      {"ModelRef":1099,"Id":1102,"StartProducingTS":5},{"ModelRef":)" +
                      std::to_string(last->Id) + R"(,"Id":1101,"UpgradeTS":1699999000}],
      "InboxItems":[)" +
                      letters[0] + "," + letters[1] + "," + letters[2] + R"(],
      "Pearls":5,"Stats":{"PearlsFound":6}},"TowerDefensesDeck":["Later","Archer"])";
  for (const auto& [key, record] : unknown) saved += ",\"" + key + "\":[" + record + "]";

  // The second login finds what the first one has saved.
  std::shared_ptr<AttrDic> written = NewPlayer(saved + R"(,"Deck":[]})");
  written->Get("Spells")->AsList()->Add(Parse(R"({"ModelRef":2002,"Level":99,"Id":905})"));
  for (int login = 0; login < 2; login++) {
    const auto player = Load(*written);
    EXPECT_FALSE(player->GetDragonDictionary().ContainsKey(901));
    const Persistence::UnknownParts parts(Config, *written, *ToAttr(*player));
    // A nest whose upgrade leads to nowhere here is built as it is.
    player->GetCity().GetBuildings().FindById(1101)->UpgradeStartTS = 0;
    written = ToAttr(*player);
    parts.AddTo(*written);
  }
  for (const auto& [key, record] : unknown) EXPECT_THAT(Json(written->Get(key)), HasSubstr(record));
  EXPECT_THAT(Json(written->Get("Spells")), HasSubstr(R"("ModelRef":2002,"Level":99,"Id":905)"));
  EXPECT_EQ(Json(written->Get("TowerDefensesDeck")), R"(["Later","Archer"])");
  const std::string city = Json(written->Get("City"));
  for (const std::string& record : {std::string(R"({"ModelRef":9004,"Id":904,"StartProducingAmount":6})"),
                                    std::string(R"({"ModelRef":1099,"Id":1102,"StartProducingTS":5,)"),
                                    std::string(R"("UpgradeTS":1699999000)"), std::string(R"("Pearls":5)"),
                                    std::string(R"("PearlsFound":6)"), letters[0], letters[1], letters[2]})
    EXPECT_THAT(city, HasSubstr(record));
  EXPECT_EQ(written->Get("City")->AsDic()->Get("InboxItems")->AsList()->GetCount(), 3);
}

TEST_F(SavedPlayer, RecordsThatCannotBeUsedAreLeftOutAndTheirNeighboursRead) {
  LogIn(R"({
    "Dragons": {"a": {"ModelRef": 7, "Id": 1}, "b": {"Id": 2}, "c": {"ModelRef": 1101, "Id": 3, "Level": 2},
                "d": {"ModelRef": 1101, "Id": 4, "Level": 5}, "e": {"ModelRef": 1101, "Id": 5, "Level": 5}},
    "Spells": {"f": {"ModelRef": 2002, "Id": 6, "Level": 99}},
    "TowerDefensesDeck": ["Archer", "Trebuchet"],
    "PendingShopChests": [{"ChestId": "gone"}, {"ChestId": "chest_gold"}],
    "City": {"Gems": -3, "Buildings": [{"ModelRef": 101, "Id": 7}, {"ModelRef": 201, "Id": 7}, {"Id": 8}],
      "InboxItems": [{"Title": "no reward", "Reward": null}, {"Title": "none", "Type": "None"},
        {"Title": "which chest", "Reward": {"RewardType": "Resource", "Resource": {"CHEST": 1}}},
        {"Title": "no address", "Type": "Update"}, {"Title": "expired", "Type": "LINK", "Url": "u"},
        {"Title": "for a newer client", "Type": "Parcel"}, {"Title": "kept"}]}})");

  ASSERT_EQ(Player->GetDragonDictionary().GetCount(), 1);
  EXPECT_TRUE(Player->GetDragonDictionary().ContainsKey(4)) << "the first copy with the highest level";
  const auto& spell = *Player->GetSpellDictionary().FindByModelId(2002);
  EXPECT_EQ(spell.Level, spell.BaseModelRef->GetMaxLevel());
  EXPECT_THAT(Player->TowerDefensesDeck, ElementsAre("Archer"));
  EXPECT_EQ(Player->GetChestsPendingShop().size(), 1u);
  EXPECT_EQ(std::pair(Home().GetGold(), Home().GetGems()), std::pair(0, 0));
  EXPECT_EQ(Home().GetBuildings().NumberBuildingsWithName("alliance_hall"), 0);
  EXPECT_EQ(Home().GetBuildings().Headquarter->Id, 7);
  ASSERT_EQ(Home().GetInboxItems().GetCount(), 1);
  EXPECT_EQ(Home().GetInboxItems()[0].GetType(), "Resource");
}

TEST_F(SavedPlayer, ABuildingWhoseLevelHasGoneStandsAtTheLastOneThatThePlayerMayHave) {
  constexpr const char* kBuildings = R"("City": {"Buildings": [
      {"ModelRef": 199, "Id": 1, "CurrentGold": 0}, {"ModelRef": 1099, "Id": 1101, "StartProducingTS": 1}]}})";
  for (const int experience : {1, 2'000'000'000}) {
    LogIn(R"({"TotalExperience": )" + std::to_string(experience) + ", " + kBuildings);
    const auto isAtLastLevel = [this](int id) {
      return Engine::Require(Home().GetBuildings().FindById(id))->ModelRef->UpgradesTo == nullptr;
    };
    EXPECT_EQ(isAtLastLevel(1), experience > 1) << "the castle goes by the player's level";
    EXPECT_TRUE(isAtLastLevel(1101)) << "a home by nothing";
  }
}

TEST_F(SavedPlayer, AFailedLoadSaysWhyAndIsNeverWritten) {
  const std::pair<const char*, const char*> cases[] = {
      {"{}", "UserData AttrDic is empty"},
      {"7", "UserData AttrDic is empty"},
      {R"({"Name": "Ann"})", "no player level 0"},
      {R"({"Level": 1, "ClientFirstLoadVersion": "1.2-beta"})", "'1.2-beta' is no version"},
      {R"({"Level": 1, "CardsDeployed": {"seven": 1}})", "'seven' is no number"},
      {R"({"Level": 1, "PendingShopChests": [5]})", "no dictionary"},
      {R"({"Level": 1, "Spells": [{"ModelRef": 2001, "Id": 4}, {"ModelRef": 2002, "Id": 4}]})",
       "have the id 4"}};
  for (const auto& [json, reason] : cases) {
    UserData broken(Config, Dispatcher);
    const auto saved = Parse(json);
    EXPECT_THAT([&] { broken.Load(*saved); }, ThrowsMessage<std::exception>(HasSubstr(reason))) << json;
    EXPECT_THROW(broken.ToJson(), Engine::InvalidOperationError) << json;
  }
}

TEST_F(SavedPlayer, ATextThatIsCutOffAnywhereIsRefused) {
  const auto read = [](std::string text) {
    Quarrow::Attributes::JsonStreamReader reader(std::move(text));
    reader.Read();
    return Persistence::Parsers::UserDataParsers::UserDataParser::ReadDictionary(reader);
  };
  const std::string whole = Json(Parse(kVeteran));
  EXPECT_EQ(Json(read(whole)), whole);
  for (std::size_t length = 0; length < whole.size(); length++) {
    ASSERT_THROW(read(whole.substr(0, length)), Engine::FormatError) << whole.substr(0, length);
  }
}

TEST_F(SavedPlayer, AnyValueOfAnyKindLoadsToAStableStateOrFails) {
  const auto values = Parse(R"([null, 2147483647, "x", [{}, 1]])")->AsList();
  const auto saved = Parse(kVeteran);
  std::vector<std::pair<AttrDic*, std::string>> places;
  ListPlaces(saved, places);

  Engine::Console::SetIsPrinting(false);
  for (const auto& [dic, key] : places) {
    const auto original = dic->Get(key);
    for (const auto& value : values->GetElements()) {
      dic->Set(key, value);
      UserData player(Config, Dispatcher);
      try {
        player.Load(*saved);
      } catch (const std::exception&) {
        EXPECT_TRUE(player.IsHalfRead());
        continue;
      }
      const auto written = ToAttr(player);
      EXPECT_TRUE(Attr::Equals(ToAttr(*Load(*written)), written)) << key << ": " << Json(value);
    }
    dic->Set(key, original);
  }
  Engine::Console::SetIsPrinting(true);
}

TEST_F(SavedPlayer, AVisitLeavesTheLocalPlayersIdsAndPricesAlone) {
  LogIn(R"({"LastDragonSequentialId": 500})");
  const int nextId = UnitBaseInstance::GetIdSequentialValue();
  const CurrencyConverter* prices = &City::GetCurrencyConversion();

  auto host = Load(*Parse(kVeteran));
  host->SetupForVisiting();
  EXPECT_FALSE(host->GetCity().GetBuildings().FindById(1101)->IsUpgrading());
  EXPECT_EQ(UnitBaseInstance::GetIdSequentialValue(), nextId);
  host.reset();
  EXPECT_EQ(&City::GetCurrencyConversion(), prices);
}

TEST_F(SavedPlayer, TheBackendsChestsAreRead) {
  Player->ParseChests(*Parse(R"({
    "treasure": [{"name_id": "chest_wooden", "slot": 2, "chest_id": 3, "ready_ts": null, "amount": 4},
                 {"name_id": "gone"},
                 {"name_id": "chest_gold", "chest_id": "", "ready_ts": 1700000060, "open_time": 90}],
    "mystery": {"name_id": "chest_mystery", "ready_ts": 1800000000, "last_open_time": 0},
    "dragon": {"name_id": "dragon_chest", "amount": 50, "required_amount": 10}})"));

  const auto slots = Player->GetChests().GetTreasureChests();
  ASSERT_EQ(slots.size(), 2u);
  EXPECT_EQ(std::tuple(slots[0]->Id, slots[0]->TutorialChestId, slots[0]->SlotId), std::tuple("3", 3, 2));
  EXPECT_TRUE(slots[0]->IsLocked());
  EXPECT_FALSE(slots[1]->Id.empty());
  EXPECT_EQ(slots[1]->GetStartedOpeningTS(), kStart - 30);
  EXPECT_EQ(Player->GetChests().GetMysteryChest()->GetSecondsUntilUnlockChest(), 0);
  EXPECT_EQ(Player->GetDragonPoints(), 10);
  EXPECT_THROW(Player->ParseChests(*Parse(R"({"treasure": [5]})")), Engine::FormatError);
}

}  // namespace
}  // namespace KT::Model::User
