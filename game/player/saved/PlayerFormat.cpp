/*
 * Describes how a player is turned into a dictionary and back, as tables that pair a key with a
 * way to read it and a way to write it. Reading walks the player's table from top to bottom, skips
 * keys that the record lacks and changes the player in place; writing walks the same table and
 * builds a new dictionary. Cards, the album and the missions have smaller tables, which entries of
 * the big one use. Achievements, the card shop and orders have pairs of functions instead, whose
 * keys must be kept alike on both sides.
 */
#include "game/player/saved/PlayerFormat.h"

#include "framework/attributes/MakeDic.h"
#include "game/model/GameData.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/HammerModel.h"
#include "game/player/progress/AchievementStateModel.h"
#include "game/player/progress/PendingExperience.h"
#include "game/player/progress/UnconfirmedCards.h"
#include "game/player/saved/ChestInstanceParser.h"
#include "game/player/saved/CityFormat.h"
#include "game/player/shop/ShopModel.h"
#include "game/utils/Service.h"

namespace KT::Model::Persistence {

namespace ChestInstanceParser = Parsers::UserDataParsers::ChestInstanceParser;

using Game::Missions::Missions;
using Parsers::CommonParsers::BasicDictionaryParser::ParseIntKeyIntValueDictionary;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::MakeDic;
using Quarrow::Utils::Format;
using Shop::ShopModel;
using User::UnitBaseInstance;
using User::UserData;
using User::Vuzazozuzar;

namespace {

// ---- Cards

/// The reader looks the model up before it makes the card.
constexpr auto kWriteCardModel = [](const UnitBaseInstance& card) { return card.BaseModelRef->Id; };

// Name is saved for dragons but not for towers and spells, hence two tables. A new field that has
// to last for all three kinds goes into both.
const SavedFormat<UnitBaseInstance> kDragonFormat = {
    {"ModelRef", Saved::kNotReadHere, kWriteCardModel},
    {"Name", Saved::Field<&UnitBaseInstance::Name>},
    {"Level", Saved::Field<&UnitBaseInstance::Level>},
    {"Id", Saved::Field<&UnitBaseInstance::Id>},
    {"NumCards", Saved::Field<&UnitBaseInstance::NumCards>},
    {"IsNew", Saved::Field<&UnitBaseInstance::IsNew>},
};

const SavedFormat<UnitBaseInstance> kTowerOrSpellFormat = {
    {"ModelRef", Saved::kNotReadHere, kWriteCardModel},
    {"Level", Saved::Field<&UnitBaseInstance::Level>},
    {"Id", Saved::Field<&UnitBaseInstance::Id>},
    {"IsNew", Saved::Field<&UnitBaseInstance::IsNew>},
    {"NumCards", Saved::Field<&UnitBaseInstance::NumCards>},
};

// Fills one of the player's card dictionaries, using the models and the table of that kind. Cards
// are added to what the dictionary already holds, so reading the same save into it twice would
// meet the same ids and throw.
template <class Instance, class Models>
void ReadCards(User::UnitInstancesDictionary<Instance>& owned, const Models& models,
               const SavedFormat<UnitBaseInstance>& format, const std::vector<SavedRecord>& records) {
  for (const SavedRecord& saved : records) {
    // A card of a model that the configuration lacks is skipped together with its level and count.
    // As WriteCards starts from the dictionary, a later save no longer has it.
    const auto* model = saved.Has("ModelRef") ? models.FindById(saved.Get<int>("ModelRef")) : nullptr;
    if (!model) continue;
    const auto card = Engine::Make<Instance>();
    card->SetModelRef(model);
    // Level comes in unchecked and is cut down next: a saved 12 becomes 10 where the model's last
    // level is 10. A last level of 0 or less sets no limit.
    format.Read(*card, saved);
    // The configuration may have had more levels. The backend lets nobody fight with such a card.
    if (const int last = model->GetMaxLevel(); last > 0) card->Level = std::min(card->Level, last);

    // The id is known once the table has been read, so the check can't come earlier. It covers the
    // one dictionary that was passed in, so a dragon and a tower may share an id. The throw ends
    // the reading, and cards added before it stay.
    if (owned.ContainsKey(card->Id)) {
      throw Engine::FormatError(Format("Two of the player's cards have the id {0}", card->Id));
    }
    owned.Add(card->Id, card);
  }
}

// Card 17 stands under the key "17" and carries the Id 17 as well. ReadCards relies on the inner
// one, because GetRecords gives it the values without their keys.
template <class Cards>
std::shared_ptr<AttrDic> WriteCards(const Cards& cards, const SavedFormat<UnitBaseInstance>& format) {
  const auto dic = MakeDic();
  for (const UnitBaseInstance& card : cards) dic->Set(std::to_string(card.Id), format.Write(card));
  return dic;
}

const SavedFormat<Vuzazozuzar> kAlbumFormat = {
    {"OwnedDragons", Saved::Field<&Vuzazozuzar::OwnedDragons>},
    {"OwnedTowers", Saved::Field<&Vuzazozuzar::OwnedTowers>},
    {"OwnedSpells", Saved::Field<&Vuzazozuzar::OwnedSpells>},
};

// ---- Progress

const SavedFormat<Missions> kMissionsFormat = {
    {"FinishedStarterMissions", Saved::Field<&Missions::FinishedStarterMissions>},
    {"NumPlayedBattles", Saved::Field<&Missions::NumPlayedBattles>},
    {"NumChestsOpened", Saved::Field<&Missions::NumChestsOpened>},
    {"NumCardsUpgraded", Saved::Field<&Missions::NumCardsUpgraded>},
    {"NumHabitatUpgraded", Saved::Field<&Missions::NumHabitatUpgraded>},
};

// Appends to the player's states, so the list must be empty beforehand, or achievements would be
// in it twice.
void ReadAchievements(UserData& player, const std::vector<SavedRecord>& records) {
  const auto& groups = player.GetGameDataRef().GetAchievements().GetGroupedByName();
  for (const SavedRecord& saved : records) {
    const auto name = saved.Get<std::string>("Name");
    // The tiers come from the configuration, by the achievement's name. A state whose name isn't
    // found there is dropped.
    if (const auto* tiers = groups.Find(name)) {
      player.GetAchievementStates().push_back(Engine::Make<User::Achievements::AchievementStateModel>(
          name, saved.Get<std::int64_t>("Value"), *tiers, saved.Get<int>("PendentClaims")));
    }
  }
}

// The tiers aren't written, since ReadAchievements looks them up again by name.
std::shared_ptr<AttrDic> WriteAchievement(
    const std::shared_ptr<User::Achievements::AchievementStateModel>& state) {
  return MakeDic({{"Value", state->GetCurrentValue()},
                  {"Name", state->GetName()},
                  {"PendentClaims", state->GetPendentClaims()}});
}

/// With what a card's new level has earned and isn't paid yet.
int AddPendingExperience(int experience) {
  // The service may be absent, which counts as 0. The sum goes into the save while the player
  // keeps the old figure: with 120 experience and 30 pending, 150 is written. Experience and
  // TotalExperience both come through here, so they grow by the same amount.
  const Service<User::PendingExperience> pending;
  return User::Amounts::Add(experience, pending ? pending->Amount : 0);
}

// ---- The shop

void ReadCardShop(Shop::ShopCardsModel& shop, const SavedRecord& saved) {
  shop.ParseInfo(saved.Get<std::string>("PoolId"), saved.Get<bool>("NewCardNotification"));
  // The keys that the slots are saved under are lost here, so the SlotId inside the record tells
  // where a purchase belongs.
  for (const SavedRecord& slot : saved.GetRecords("CardsBought")) {
    shop.ParseCardModel(slot.Get<int>("CardId"), slot.Get<int>("CardsBought"), slot.Get<int>("SlotId"));
  }
}

// "CardsBought" is used on two levels, outside for the dictionary of slots and inside for a slot's
// count. Three of card 41 in slot 2 are saved under "2", with CardId 41, CardsBought 3 and SlotId
// 2.
std::shared_ptr<AttrDic> WriteCardShop(const Shop::ShopCardsModel& shop) {
  const auto slots = MakeDic();
  for (const auto& [slot, bought] : shop.GetCardsSlot()) {
    slots->Set(
        std::to_string(slot),
        MakeDic({{"CardId", bought.CardId}, {"CardsBought", bought.CardsBought}, {"SlotId", bought.SlotId}}));
  }
  return MakeDic({{"PoolId", shop.GetPoolId()},
                  {"NewCardNotification", shop.IsCardShopRefreshed()},
                  {"CardsBought", slots}});
}

// An order's id is saved nowhere but in its key, so this goes over the keys instead of using
// GetRecords. An id that is already in the map is overwritten, and the other entries stay.
void ReadOrders(std::map<std::string, Shop::PaidItem>& orders, const SavedRecord& saved) {
  for (const std::string& id : saved.GetDic()->GetKeys()) {
    const SavedRecord order = saved.GetRecord(id);
    orders[id] = {order.Get<int>("Item"), order.Get<std::string>("Offer")};
  }
}

/// Null where there are none.
std::shared_ptr<AttrDic> WriteOrders(const std::map<std::string, Shop::PaidItem>& orders) {
  // A null node makes the format leave the key out. When such a save is read, ReadOrders isn't
  // called and the player's orders stay as they were.
  if (orders.empty()) return nullptr;
  const auto dic = MakeDic();
  for (const auto& [id, paid] : orders) {
    dic->Set(id, MakeDic({{"Item", paid.ItemId}, {"Offer", paid.OfferId}}));
  }
  return dic;
}

// ---- The player

using Key = std::string_view;

// The strings are the saved names and needn't match the members: LeaguesViewed holds
// LeaguesReached, for one. Renaming a key would make its value in existing saves count as missing.
// Entries with kNotReadHere are written from here, but whoever loads a player must set them in
// another way, Level and both experiences among them. An exception in one entry leaves those below
// it unread.
const SavedFormat<UserData> kPlayerFormat = {
    {"RateAppCounter", Saved::Field<&UserData::RateAppCounter>},
    {"PushNotificationCounter", Saved::Field<&UserData::PushNotificationCounter>},
    {"CompletedTutorialObjectives", Saved::Field<&UserData::CompletedTutorialObjectives>},
    {"LeaguesViewed", Saved::Field<&UserData::LeaguesReached>},
    {"ClaimedGoals", Saved::Field<&UserData::ClaimedGoals>},
    {"CompletedGoals", Saved::Field<&UserData::CompletedGoals>},
    {"ReadServerMessages", Saved::Field<&UserData::ReadServerMessages>},
    {"AchievementStates",
     [](UserData& player, const SavedRecord& saved, Key key) {
       ReadAchievements(player, saved.GetRecords(key));
     },
     [](const UserData& player) {
       return Saved::WriteList(player.GetAchievementStates(), WriteAchievement);
     }},
    {"Vuzazozuzar", Saved::Record<&UserData::GetVuzazozuzar, kAlbumFormat>},
    {"Name", Saved::Property<&UserData::GetName, &UserData::SetName>},
    {"Level", Saved::kNotReadHere, [](const UserData& player) { return player.GetLevel(); }},
    {"Experience", Saved::kNotReadHere,
     [](const UserData& player) { return AddPendingExperience(player.GetExperience()); }},
    {"TotalExperience", Saved::kNotReadHere,
     [](const UserData& player) { return AddPendingExperience(player.GetTotalExperience()); }},
    {"IsMusicActive", Saved::Property<&UserData::IsMusicActive, &UserData::SetIsMusicActive>},
    {"IsSoundEffectsActive",
     Saved::Property<&UserData::IsSoundEffectsActive, &UserData::SetIsSoundEffectsActive>},
    {"IsFirstLoad", Saved::Field<&UserData::IsFirstLoad>},
    {"FBIncentiveApplied",
     Saved::Property<&UserData::IsFBIncentiveApplied, &UserData::SetFBIncentiveApplied>},
    {"HasCheckedSpecialDragons", Saved::Field<&UserData::HasCheckedSpecialDragons>},
    {"TutorialBattlesPlayed",
     [](UserData& player, const SavedRecord& saved, Key key) {
       player.SetTrainingBattlesPlayed(saved.Get<int>(key));
     },
     [](const UserData& player) {
       // Once the main tutorial is completed, the total is written whatever the counter says: with
       // 3 battles played of 5, a 5 is saved, and the next load sets the counter to it.
       return player.IsMainTutorialCompleted() ? player.GetTotalTrainingBattles()
                                               : player.GetTrainingBattlesPlayed();
     }},
    {"ManaRequestsDone", Saved::Field<&UserData::ManaRequestsDone>},
    {"CardRequestsDone", Saved::Field<&UserData::CardRequestsDone>},
    {"LastLeagueSeenId", Saved::Field<&UserData::LastLeagueSeenId>},
    {"LastLeagueRankingSeenId", Saved::Field<&UserData::LastLeagueRankingSeenId>},
    {"LastLeagueSeenDovuzoVA", Saved::Field<&UserData::LastLeagueSeenDovuzoVA>},
    {"LastAllianceTier", Saved::Field<&UserData::LastAllianceTier>},
    {"AllianceTierShop", Saved::Field<&UserData::AllianceTierShop>},
    {"LastHighestLeagueSeenId", Saved::Field<&UserData::LastHighestLeagueSeenId>},
    {"LastHighestLeagueRankingSeenId", Saved::Field<&UserData::LastHighestLeagueRankingSeenId>},
    {"TimeStampLastMessage", Saved::PastTime<&UserData::TimestampLastMessageRead>},
    {"UseTournamentLevelCards", Saved::Field<&UserData::UseTournamentLevelCards>},
    {"isNewOfferRefreshed",
     Saved::Of<&UserData::GetShopDataModel,
               Saved::Property<&ShopModel::IsNewOfferRefreshed, &ShopModel::ParseNewNotification>>},
    {"OffersId", Saved::Of<&UserData::GetShopDataModel,
                           Saved::Property<&ShopModel::GetOffersId, &ShopModel::ParseOffersId>>},
    {"City",
     [](UserData& player, const SavedRecord& saved, Key key) {
       ReadCity(player.GetCity(), saved.GetRecord(key));
     },
     [](const UserData& player) { return WriteCity(player.GetCity()); }},
    {"Dragons",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // ModelRef is looked up in the collection passed here, so its number has a meaning within
       // one kind of card.
       ReadCards(player.GetDragonDictionary(), player.GetGameDataRef().GetDragons(), kDragonFormat,
                 saved.GetRecords(key));
     },
     [](const UserData& player) { return WriteCards(player.GetDragonDictionary(), kDragonFormat); }},
    {"Towers",
     [](UserData& player, const SavedRecord& saved, Key key) {
       ReadCards(player.GetTowerDefensesDictionary(), player.GetGameDataRef().GetBattleTowers(),
                 kTowerOrSpellFormat, saved.GetRecords(key));
     },
     [](const UserData& player) {
       return WriteCards(player.GetTowerDefensesDictionary(), kTowerOrSpellFormat);
     }},
    {"Spells",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // Spells have a dictionary and models of their own but share the towers' table, so a field
       // added there is saved for both.
       ReadCards(player.GetSpellDictionary(), player.GetGameDataRef().GetSpells(), kTowerOrSpellFormat,
                 saved.GetRecords(key));
     },
     [](const UserData& player) { return WriteCards(player.GetSpellDictionary(), kTowerOrSpellFormat); }},
    {"ShopCards",
     [](UserData& player, const SavedRecord& saved, Key key) {
       ReadCardShop(player.GetShopDataModel().GetShopCardsModel(), saved.GetRecord(key));
     },
     [](const UserData& player) { return WriteCardShop(player.GetShopDataModel().GetShopCardsModel()); }},
    {"PendingShopChests",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // What ToAttr writes has to stay readable for ParsePendingShopList, as the keys of a chest
       // are settled there and not in this table.
       ChestInstanceParser::ParsePendingShopList(player.GetChestsPendingShop(),
                                                 player.GetGameDataRef().GetChests(), *saved.GetList(key));
     },
     [](const UserData& player) { return player.GetChestsPendingShop().ToAttr(); }},
    {"Hammers",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // Not to be confused with the "Hammers" of the city's record, which is a plain number in
       // the purse. This one is a dictionary, and its inner keys begin with a small letter.
       const SavedRecord hammers = saved.GetRecord(key);
       // One call sets both values, so a missing one becomes 0 instead of keeping what the player
       // had. The time is held to the present: with the clock at 1000, a saved 1500 gives 1000.
       player.GetHammers().InitHammers(hammers.Get<int>("hammersObtained"),
                                       hammers.GetPastTime("timeStampHammers"));
     },
     [](const UserData& player) {
       return MakeDic({{"hammersObtained", player.GetHammers().GetMaxHammerObtained()},
                       {"timeStampHammers", player.GetHammers().GetTimeStampHammerObtained()}});
     }},
    {"LastDragonSequentialId",
     Saved::Property<&UserData::GetLastDragonSequentialId, &UserData::SetLastDragonSequentialId>},
    {"ClientVersion", Saved::Property<&UserData::GetClientVersion, &UserData::SetClientVersion>},
    {"ClientFirstLoadVersion",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // A null or empty value counts as no version and changes nothing, whereas text that can't
       // be parsed ends the whole reading.
       if (!saved.HasValue(key)) return;
       const auto text = saved.Get<std::string>(key);
       player.SetClientFirstLoadVersion(UserData::ParseVersion(text));
       // The test looks at what the setter stored, so at the throw the player holds no first
       // version any more, and the entries further up have already been applied.
       if (!player.GetClientFirstLoadVersion())
         throw Engine::FormatError(Format("The player's first version '{0}' is no version", text));
     },
     [](const UserData& player) {
       // An empty optional keeps the key out of the save, so the next reading doesn't touch the
       // version.
       const auto& version = player.GetClientFirstLoadVersion();
       return version ? std::optional(version->ToString()) : std::nullopt;
     }},
    {"GoalsData",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // Kept as a dictionary, without being converted into fields. The writer clones it, so that
       // later changes to the goals don't reach a save that is already made. GoalsData must
       // therefore point to a dictionary whenever a player is written.
       player.GoalsData = saved.GetRecord(key).GetDic();
     },
     [](const UserData& player) { return player.GoalsData->Clone(); }},
    {"CardsDeployed",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // The counts are saved with their keys as text, so a count of 4 for the key 12 stands as
       // "12": 4, and the numbers are parsed back here.
       player.CardsDeployed = ParseIntKeyIntValueDictionary(*saved.GetRecord(key).GetDic());
     },
     [](const UserData& player) { return Saved::WriteCounts(player.CardsDeployed); }},
    {"VictoriesAfterRatePopup",
     Saved::Property<&UserData::GetVictoriesAfterRatePopup, &UserData::SetVictoriesAfterRatePopup>},
    {"ChestOpenendBeforePNPopup",
     Saved::Property<&UserData::GetChestObtainedBeforePNPopup, &UserData::SetChestObtainedBeforePNPopup>},
    {"Deck", Saved::Field<&UserData::Deck>},
    {"TowerDefensesDeck", Saved::Field<&UserData::TowerDefensesDeck>},
    {"DeckFilter", Saved::Property<&UserData::GetDeckFilter, &UserData::SetDeckFilter>},
    {"CurrentAllianceChestContributions", Saved::Field<&UserData::CurrentAllianceChestContributions>},
    {"CurrentAllianceChestId", Saved::Field<&UserData::CurrentAllianceChestId>},
    {"AllianceMilestoneTrophiesWon", Saved::Field<&UserData::AllianceMilestoneSeasonTrophiesWon>},
    {"AllianceMilestoneSeasonID", Saved::Field<&UserData::AllianceMilestoneSeasonID>},
    {"ShopPendingID",
     [](UserData& player, const SavedRecord& saved, Key key) {
       // The pending item is spread over two top-level keys, this one for its ItemId and
       // ShopPendingOffer for its OfferId. ItemId is written without a condition, the offer just
       // when it has text.
       saved.Read(key, player.GetShopDataModel().PendingItem.ItemId);
     },
     [](const UserData& player) { return player.GetShopDataModel().PendingItem.ItemId; }},
    {"Missions", Saved::Record<&UserData::Missions, kMissionsFormat>},
    {"ReceivedGifts", Saved::kNotReadHere, [](const UserData& player) { return player.ReceivedGifts; }},
    {"SeenDuels", Saved::kNotReadHere, [](const UserData& player) { return player.SeenDuels; }},
    {"PaidBills", Saved::kNotReadHere, [](const UserData& player) { return player.PaidBills; }},
    {"ShopPendingOffer",
     [](UserData& player, const SavedRecord& saved, Key key) {
       saved.Read(key, player.GetShopDataModel().PendingItem.OfferId);
     },
     [](const UserData& player) {
       // With no offer the key is left out. Reading such a save leaves OfferId untouched, so a
       // player that already had an offer would keep it beside the new ItemId.
       const std::string& offer = player.GetShopDataModel().PendingItem.OfferId;
       return offer.empty() ? std::nullopt : std::optional(offer);
     }},
    {"ShopOpenOrders",
     [](UserData& player, const SavedRecord& saved, Key key) {
       ReadOrders(player.GetShopDataModel().OpenOrders, saved.GetRecord(key));
     },
     [](const UserData& player) { return WriteOrders(player.GetShopDataModel().OpenOrders); }},
    // These come back with the login's donations.
    {"UnconfirmedCards", Saved::kNotReadHere,
     [](const UserData&) {
       // The cards come from a service and not from the player, hence the unnamed parameter. An
       // absent service and an empty collection both give null, which leaves the key out.
       const Service<User::UnconfirmedCards> unconfirmed;
       return unconfirmed && !unconfirmed->Cards.empty() ? unconfirmed->ToAttr() : nullptr;
     }},
};

}  // namespace

// The table lives as long as the program, so callers may keep the reference. It is filled during
// static initialization, so the initializer of a static object in another source file can't count
// on it.
const SavedFormat<UserData>& GetPlayerFormat() {
  return kPlayerFormat;
}

}  // namespace KT::Model::Persistence
