#include "game/player/saved/UserDataAttrConverter.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/text/Format.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/HammerModel.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/city/Stats.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/player/inbox/InboxItemFactory.h"
#include "game/player/progress/AchievementStateModel.h"
#include "game/player/progress/PendingExperience.h"
#include "game/player/progress/UnconfirmedCards.h"
#include "game/player/shop/ShopModel.h"
#include "game/utils/Service.h"

namespace KT::Model::Persistence::AttrConverters {

using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;
using Quarrow::Attributes::MakeDic;
using Quarrow::Attributes::SetAll;
using Record = std::shared_ptr<AttrDic>;

namespace {

template <class T>
std::shared_ptr<AttrList> ListValues(const std::vector<T>& values) {
  const auto list = Engine::Make<AttrList>();
  for (const T& value : values) list->AddValue(value);
  return list;
}

template <class Range, class Write>
std::shared_ptr<AttrList> ListRecords(const Range& range, Write write) {
  const auto list = Engine::Make<AttrList>();
  for (const auto& element : range) list->Add(write(element));
  return list;
}

template <class Key>
Record CountsToAttr(const Base::OrderedMap<Key, int>& counts) {
  const Record dic = MakeDic();
  for (const auto& [key, count] : counts) dic->SetValue(Quarrow::Utils::ToText(key), count);
  return dic;
}

// ---- Cards

Record DragonToAttr(const User::UnitBaseInstance& dragon) {
  return MakeDic({{"ModelRef", dragon.BaseModelRef->Id},
                  {"Name", dragon.Name},
                  {"Level", dragon.Level},
                  {"Id", dragon.Id},
                  {"NumCards", dragon.NumCards},
                  {"IsNew", dragon.IsNew}});
}

Record TowerOrSpellToAttr(const User::UnitBaseInstance& card) {
  return MakeDic({{"ModelRef", card.BaseModelRef->Id},
                  {"Level", card.Level},
                  {"Id", card.Id},
                  {"IsNew", card.IsNew},
                  {"NumCards", card.NumCards}});
}

template <class Cards>
Record CardsToAttr(const Cards& cards, Record (*write)(const User::UnitBaseInstance&)) {
  const Record dic = MakeDic();
  for (const User::UnitBaseInstance& card : cards) dic->Set(std::to_string(card.Id), write(card));
  return dic;
}

Record AlbumToAttr(const User::Vuzazozuzar& album) {
  return MakeDic({{"OwnedDragons", ListValues(album.OwnedDragons)},
                  {"OwnedTowers", ListValues(album.OwnedTowers)},
                  {"OwnedSpells", ListValues(album.OwnedSpells)}});
}

Record CardShopToAttr(const Shop::ShopCardsModel& shop) {
  const Record slots = MakeDic();
  for (const auto& [slot, bought] : shop.GetCardsSlot()) {
    slots->Set(
        std::to_string(slot),
        MakeDic({{"CardId", bought.CardId}, {"CardsBought", bought.CardsBought}, {"SlotId", bought.SlotId}}));
  }
  return MakeDic({{"PoolId", shop.GetPoolId()},
                  {"NewCardNotification", shop.IsCardShopRefreshed()},
                  {"CardsBought", slots}});
}

Record OrdersToAttr(const std::map<std::string, Shop::PaidItem>& orders) {
  const Record dic = MakeDic();
  for (const auto& [id, paid] : orders) {
    dic->Set(id, MakeDic({{"Item", paid.ItemId}, {"Offer", paid.OfferId}}));
  }
  return dic;
}

// ---- The city

Record StatsToAttr(const User::Stats& stats) {
  return MakeDic({{"BuildingsBuilt", stats.BuildingsBuilt},
                  {"BuildingsUpgraded", stats.BuildingsUpgraded},
                  {"CollectedGold", stats.CollectedGold},
                  {"IsPaidUser", stats.IsPaidUser()},
                  {"CollectedChests", CountsToAttr(stats.CollectedChests)},
                  {"EarnedGems", stats.EarnedGems},
                  {"SpentGems", stats.SpentGems},
                  {"EarnedHammers", stats.EarnedHammers}});
}

Record BuildingToAttr(const User::Buildings::BuildingInstance& building) {
  const Record dic = MakeDic({{"ModelRef", building.ModelRef->Id}});
  if (building.IsUpgrading()) dic->SetValue("UpgradeTS", building.UpgradeStartTS);
  dic->SetValue("Id", building.Id);
  if (building.ModelRef->IsHeadquarter()) dic->SetValue("CurrentGold", building.GetCurrentGold());
  if (building.ModelRef->IsHabitat()) {
    SetAll(*dic, {{"StartProducingTS", building.StartProducingTS},
                  {"StartProducingAmount", building.StartProducingAmount}});
  }
  return dic;
}

Record InboxItemToAttr(const User::Inbox::InboxItem& item) {
  using namespace User::Inbox;
  const Record dic = MakeDic({{"Title", item.Title},
                              {"IsRead", item.IsRead},
                              {"Description", item.Description},
                              {"ImageName", item.ImageName},
                              {"Category", item.Category},
                              {"Subcategory", item.Subcategory}});
  if (item.Reward) dic->Set("Reward", item.Reward->ToAttr());
  if (const auto* link = dynamic_cast<const LinkInboxItem*>(&item)) dic->SetValue("Url", link->LinkUrl);
  dic->SetValue("Type", Engine::GetEnumName(InboxItemFactory::ToJsonModel(item).Type));
  if (const auto* link = dynamic_cast<const UrlLinkInboxItem*>(&item))
    dic->SetValue("ExpirationTS", link->ExpirationTS);
  return dic;
}

Record CityToAttr(const User::City& city) {
  const Record dic = MakeDic({{"Gold", city.GetGold()},
                              {"Gems", city.GetGems()},
                              {"Hammers", city.GetHammer()},
                              {"THLevel", city.GetBuildings().GetHeadquarterLevel()},
                              {"LastObstacleRespawnTS", city.LastObstacleRespawnTS}});
  if (city.Works) dic->Set("Works", ListValues(*city.Works));
  SetAll(*dic, {{"Stats", StatsToAttr(city.GetStats())},
                {"Buildings", ListRecords(city.GetBuildings(), BuildingToAttr)},
                {"InboxItems", ListRecords(city.GetInboxItems(), InboxItemToAttr)}});
  return dic;
}

// ---- Progress

Record AchievementToAttr(const std::shared_ptr<User::Achievements::AchievementStateModel>& state) {
  return MakeDic({{"Value", state->GetCurrentValue()},
                  {"Name", state->GetName()},
                  {"PendentClaims", state->GetPendentClaims()}});
}

Record HammersToAttr(const User::HammerModel& hammers) {
  return MakeDic({{"hammersObtained", hammers.GetMaxHammerObtained()},
                  {"timeStampHammers", hammers.GetTimeStampHammerObtained()}});
}

Record MissionsToAttr(const Game::Missions::Missions& missions) {
  return MakeDic({{"FinishedStarterMissions", missions.FinishedStarterMissions},
                  {"NumPlayedBattles", missions.NumPlayedBattles},
                  {"NumChestsOpened", missions.NumChestsOpened},
                  {"NumCardsUpgraded", missions.NumCardsUpgraded},
                  {"NumHabitatUpgraded", missions.NumHabitatUpgraded}});
}

}  // namespace

Record UserDataAttrConverter::ToAttr(User::UserData& userData) {
  if (userData.IsHalfRead())
    throw Engine::InvalidOperationError("A player who failed to load can't be saved");
  userData.RefreshLastDragonSequentialId();
  const User::UserData& player = userData;
  const Shop::ShopModel& shop = player.GetShopDataModel();
  const int trainingBattles =
      player.IsMainTutorialCompleted() ? player.GetTotalTrainingBattles() : player.GetTrainingBattlesPlayed();
  const Service<User::PendingExperience> pending;
  const int pendingExperience = pending ? pending->Amount : 0;

  const Record dic = MakeDic({
      {"RateAppCounter", player.RateAppCounter},
      {"PushNotificationCounter", player.PushNotificationCounter},
      {"CompletedTutorialObjectives", ListValues(player.CompletedTutorialObjectives)},
      {"LeaguesViewed", ListValues(player.LeaguesReached)},
      {"ClaimedGoals", ListValues(player.ClaimedGoals)},
      {"CompletedGoals", ListValues(player.CompletedGoals)},
      {"ReadServerMessages", ListValues(player.ReadServerMessages)},
      {"AchievementStates", ListRecords(player.GetAchievementStates(), AchievementToAttr)},
      {"Vuzazozuzar", AlbumToAttr(player.GetVuzazozuzar())},
      {"Name", player.GetName()},
      {"Level", player.GetLevel()},
      {"Experience", User::Amounts::Add(player.GetExperience(), pendingExperience)},
      {"TotalExperience", User::Amounts::Add(player.GetTotalExperience(), pendingExperience)},
      {"IsMusicActive", player.IsMusicActive()},
      {"IsSoundEffectsActive", player.IsSoundEffectsActive()},
      {"IsFirstLoad", player.IsFirstLoad},
      {"FBIncentiveApplied", player.IsFBIncentiveApplied()},
      {"HasCheckedSpecialDragons", player.HasCheckedSpecialDragons},
      {"TutorialBattlesPlayed", trainingBattles},
      {"ManaRequestsDone", player.ManaRequestsDone},
      {"CardRequestsDone", player.CardRequestsDone},
      {"LastLeagueSeenId", player.LastLeagueSeenId},
      {"LastLeagueRankingSeenId", player.LastLeagueRankingSeenId},
      {"LastLeagueSeenDovuzoVA", player.LastLeagueSeenDovuzoVA},
      {"LastAllianceTier", player.LastAllianceTier},
      {"AllianceTierShop", player.AllianceTierShop},
      {"LastHighestLeagueSeenId", player.LastHighestLeagueSeenId},
      {"LastHighestLeagueRankingSeenId", player.LastHighestLeagueRankingSeenId},
      {"TimeStampLastMessage", player.TimestampLastMessageRead},
      {"UseTournamentLevelCards", player.UseTournamentLevelCards},
      {"isNewOfferRefreshed", shop.IsNewOfferRefreshed()},
      {"OffersId", shop.GetOffersId()},
      {"City", CityToAttr(player.GetCity())},
      {"Dragons", CardsToAttr(player.GetDragonDictionary(), DragonToAttr)},
      {"Towers", CardsToAttr(player.GetTowerDefensesDictionary(), TowerOrSpellToAttr)},
      {"Spells", CardsToAttr(player.GetSpellDictionary(), TowerOrSpellToAttr)},
      {"ShopCards", CardShopToAttr(shop.GetShopCardsModel())},
      {"PendingShopChests", player.GetChestsPendingShop().ToAttr()},
      {"Hammers", HammersToAttr(player.GetHammers())},
      {"LastDragonSequentialId", player.GetLastDragonSequentialId()},
      {"ClientVersion", player.GetClientVersion()},
  });
  if (const auto& version = player.GetClientFirstLoadVersion()) {
    dic->SetValue("ClientFirstLoadVersion", version->ToString());
  }
  SetAll(*dic, {
                   {"GoalsData", player.GoalsData->Clone()},
                   {"CardsDeployed", CountsToAttr(player.CardsDeployed)},
                   {"VictoriesAfterRatePopup", player.GetVictoriesAfterRatePopup()},
                   {"ChestOpenendBeforePNPopup", player.GetChestObtainedBeforePNPopup()},
                   {"Deck", ListValues(player.Deck)},
                   {"TowerDefensesDeck", ListValues(player.TowerDefensesDeck)},
                   {"DeckFilter", player.GetDeckFilter()},
                   {"CurrentAllianceChestContributions", player.CurrentAllianceChestContributions},
                   {"CurrentAllianceChestId", player.CurrentAllianceChestId},
                   {"AllianceMilestoneTrophiesWon", player.AllianceMilestoneSeasonTrophiesWon},
                   {"AllianceMilestoneSeasonID", player.AllianceMilestoneSeasonID},
                   {"ShopPendingID", shop.GetShopPendingItemId()},
                   {"Missions", MissionsToAttr(player.Missions)},
                   {"ReceivedGifts", ListValues(player.ReceivedGifts)},
               });
  if (!shop.PendingItem.OfferId.empty()) dic->SetValue("ShopPendingOffer", shop.PendingItem.OfferId);
  if (!shop.OpenOrders.empty()) dic->Set("ShopOpenOrders", OrdersToAttr(shop.OpenOrders));
  const Service<User::UnconfirmedCards> unconfirmed;
  if (unconfirmed && !unconfirmed->Cards.empty()) dic->Set("UnconfirmedCards", unconfirmed->ToAttr());
  return dic;
}

}  // namespace KT::Model::Persistence::AttrConverters

namespace KT::Model::User {

std::string UserData::ToJson() {
  const auto saved = Persistence::AttrConverters::UserDataAttrConverter::ToAttr(*this);
  return Quarrow::Attributes::JsonAttrSerializer().SerializeString(*saved);
}

}  // namespace KT::Model::User
