#include "game/player/saved/UserDataParser.h"

#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/Log.h"
#include "framework/core/text/Format.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/city/HammerModel.h"
#include "game/player/progress/AchievementStateModel.h"
#include "game/player/saved/ChestInstanceParser.h"
#include "game/player/saved/CityParser.h"
#include "game/player/shop/ShopModel.h"

namespace KT::Model::Persistence::Parsers::UserDataParsers {

using Quarrow::Utils::Format;
using User::UserData;

namespace {

void ReadProfile(UserData& player, const SavedRecord& saved) {
  saved.Read("Name", player, &UserData::SetName);
  saved.Read("IsFirstLoad", player.IsFirstLoad);
  saved.Read("ClientVersion", player, &UserData::SetClientVersion);
  if (saved.Has("ClientFirstLoadVersion")) {
    const auto text = saved.Get<std::string>("ClientFirstLoadVersion");
    player.SetClientFirstLoadVersion(UserData::ParseVersion(text));
    if (!player.GetClientFirstLoadVersion()) {
      throw Engine::FormatError(Format("The player's first version '{0}' is no version", text));
    }
  }

  player.SetIsMusicActive(true);
  player.SetIsSoundEffectsActive(true);
  saved.Read("IsMusicActive", player, &UserData::SetIsMusicActive);
  saved.Read("IsSoundEffectsActive", player, &UserData::SetIsSoundEffectsActive);
  saved.Read("FBIncentiveApplied", player, &UserData::SetFBIncentiveApplied);
  saved.Read("RateAppCounter", player.RateAppCounter);
  saved.Read("VictoriesAfterRatePopup", player, &UserData::SetVictoriesAfterRatePopup);
  saved.Read("PushNotificationCounter", player.PushNotificationCounter);
  saved.Read("ChestOpenendBeforePNPopup", player, &UserData::SetChestObtainedBeforePNPopup);
  saved.Read("ReadServerMessages", player.ReadServerMessages);
}

/// The total experience decides the level, so that a new table of levels takes nothing from anyone.
void ReadExperience(UserData& player, const SavedRecord& saved) {
  const Game::XPCollection& levels = player.GetGameDataRef().GetXPModel().XPLevels;
  int total = saved.Get<int>("TotalExperience");
  int withinLevel = saved.Get<int>("Experience");
  const Game::XPData* level = levels.GetXPDataByLevel(saved.Get<int>("Level"));
  // The table would take a negative total for one beyond its last level.
  if (total <= 0) {
    if (!level) throw Engine::FormatError(Format("There is no player level {0}", saved.Get<int>("Level")));
    total = level->TotalXp;
    withinLevel = 0;
  }
  player.SetTotalExperience(total);
  player.SetLevel(levels.GetLevelByExperience(total));
  // Saved before a level-up that was due: what that level took mustn't count towards the next one too.
  if (level && std::int64_t{level->TotalXp} + withinLevel == total) {
    withinLevel = total - levels.GetExperienceByLevel(player.GetLevel());
  }
  player.SetExperience(
      std::max(std::min(withinLevel, levels.GetExperienceToNextLevel(player.GetLevel())), 0));
}

void ReadProgress(UserData& player, const SavedRecord& saved) {
  saved.Read("CompletedTutorialObjectives", player.CompletedTutorialObjectives);
  saved.Read("TutorialBattlesPlayed", player, &UserData::SetTrainingBattlesPlayed);
  saved.Read("ClaimedGoals", player.ClaimedGoals);
  saved.Read("CompletedGoals", player.CompletedGoals);
  player.GoalsData = saved.GetRecord("GoalsData").GetDic();

  saved.Read("LeaguesViewed", player.LeaguesReached);
  saved.Read("LastLeagueSeenId", player.LastLeagueSeenId);
  saved.Read("LastLeagueRankingSeenId", player.LastLeagueRankingSeenId);
  saved.Read("LastHighestLeagueSeenId", player.LastHighestLeagueSeenId);
  saved.Read("LastHighestLeagueRankingSeenId", player.LastHighestLeagueRankingSeenId);
  saved.Read("LastLeagueSeenDovuzoVA", player.LastLeagueSeenDovuzoVA);

  const SavedRecord missions = saved.GetRecord("Missions");
  missions.Read("FinishedStarterMissions", player.Missions.FinishedStarterMissions);
  missions.Read("NumPlayedBattles", player.Missions.NumPlayedBattles);
  missions.Read("NumChestsOpened", player.Missions.NumChestsOpened);
  missions.Read("NumCardsUpgraded", player.Missions.NumCardsUpgraded);
  missions.Read("NumHabitatUpgraded", player.Missions.NumHabitatUpgraded);

  const SavedRecord hammers = saved.GetRecord("Hammers");
  player.GetHammers().InitHammers(hammers.Get<int>("hammersObtained"),
                                  hammers.GetPastTime("timeStampHammers"));
}

void ReadAchievements(UserData& player, const SavedRecord& saved) {
  const auto& groups = player.GetGameDataRef().GetAchievements().GetGroupedByName();
  for (const SavedRecord& state : saved.GetRecords("AchievementStates")) {
    const auto name = state.Get<std::string>("Name");
    if (const auto* tiers = groups.Find(name)) {
      player.GetAchievementStates().push_back(Engine::Make<User::Achievements::AchievementStateModel>(
          name, state.Get<std::int64_t>("Value"), *tiers, state.Get<int>("PendentClaims")));
    }
  }
}

void ReadAlliance(UserData& player, const SavedRecord& saved) {
  saved.Read("ManaRequestsDone", player.ManaRequestsDone);
  saved.Read("CardRequestsDone", player.CardRequestsDone);
  saved.Read("LastAllianceTier", player.LastAllianceTier);
  saved.Read("AllianceTierShop", player.AllianceTierShop);
  if (saved.Has("TimeStampLastMessage")) {
    player.TimestampLastMessageRead = saved.GetPastTime("TimeStampLastMessage");
  }
  saved.Read("CurrentAllianceChestId", player.CurrentAllianceChestId);
  saved.Read("CurrentAllianceChestContributions", player.CurrentAllianceChestContributions);
  saved.Read("AllianceMilestoneSeasonID", player.AllianceMilestoneSeasonID);
  saved.Read("AllianceMilestoneTrophiesWon", player.AllianceMilestoneSeasonTrophiesWon);
}

template <class Instance, class Models>
void ReadCards(User::UnitInstancesDictionary<Instance>& owned, const Models& models,
               const std::vector<SavedRecord>& records) {
  for (const SavedRecord& saved : records) {
    const auto* model = saved.Has("ModelRef") ? models.FindById(saved.Get<int>("ModelRef")) : nullptr;
    if (!model) continue;
    const auto card = Engine::Make<Instance>();
    card->SetModelRef(model);
    saved.Read("Id", card->Id);
    saved.Read("Level", card->Level);
    // The configuration may have had more levels. The backend lets nobody fight with such a card.
    if (const int last = model->GetMaxLevel(); last > 0) card->Level = std::min(card->Level, last);
    saved.Read("NumCards", card->NumCards);
    saved.Read("IsNew", card->IsNew);
    if constexpr (std::is_same_v<Instance, User::Dragons::DragonInstance>) saved.Read("Name", card->Name);

    if (owned.ContainsKey(card->Id)) {
      throw Engine::FormatError(Format("Two of the player's cards have the id {0}", card->Id));
    }
    owned.Add(card->Id, card);
  }
}

void ReadCollection(UserData& player, const SavedRecord& saved) {
  const Game::GameData& gameData = player.GetGameDataRef();
  ReadCards(player.GetDragonDictionary(), gameData.GetDragons(), saved.GetRecords("Dragons"));
  ReadCards(player.GetTowerDefensesDictionary(), gameData.GetBattleTowers(), saved.GetRecords("Towers"));
  ReadCards(player.GetSpellDictionary(), gameData.GetSpells(), saved.GetRecords("Spells"));
  saved.Read("LastDragonSequentialId", player, &UserData::SetLastDragonSequentialId);
  saved.Read("HasCheckedSpecialDragons", player.HasCheckedSpecialDragons);

  const SavedRecord album = saved.GetRecord("Vuzazozuzar");
  album.Read("OwnedDragons", player.GetVuzazozuzar().OwnedDragons);
  album.Read("OwnedTowers", player.GetVuzazozuzar().OwnedTowers);
  album.Read("OwnedSpells", player.GetVuzazozuzar().OwnedSpells);

  saved.Read("Deck", player.Deck);
  saved.Read("TowerDefensesDeck", player.TowerDefensesDeck);
  saved.Read("DeckFilter", player, &UserData::SetDeckFilter);
  saved.Read("UseTournamentLevelCards", player.UseTournamentLevelCards);
  player.CardsDeployed = CommonParsers::BasicDictionaryParser::ParseIntKeyIntValueDictionary(
      *saved.GetRecord("CardsDeployed").GetDic());
}

void ReadShop(UserData& player, const SavedRecord& saved) {
  using Shop::ShopModel;
  ShopModel& shop = player.GetShopDataModel();
  saved.Read("isNewOfferRefreshed", shop, &ShopModel::ParseNewNotification);
  saved.Read("OffersId", shop, &ShopModel::ParseOffersId);
  saved.Read("ShopPendingID", shop, &ShopModel::SetShopPendingItemId);
  saved.Read("ShopPendingOffer", shop.PendingItem.OfferId);
  const SavedRecord orders = saved.GetRecord("ShopOpenOrders");
  for (const std::string& id : orders.GetDic()->GetKeys()) {
    const SavedRecord order = orders.GetRecord(id);
    shop.OpenOrders[id] = {order.Get<int>("Item"), order.Get<std::string>("Offer")};
  }

  const SavedRecord pool = saved.GetRecord("ShopCards");
  shop.GetShopCardsModel().ParseInfo(pool.Get<std::string>("PoolId"), pool.Get<bool>("NewCardNotification"));
  for (const SavedRecord& slot : pool.GetRecords("CardsBought")) {
    shop.GetShopCardsModel().ParseCardModel(slot.Get<int>("CardId"), slot.Get<int>("CardsBought"),
                                            slot.Get<int>("SlotId"));
  }

  ChestInstanceParser::ParsePendingShopList(player.GetChestsPendingShop(),
                                            player.GetGameDataRef().GetChests(),
                                            *saved.GetList("PendingShopChests"));
}

}  // namespace

std::shared_ptr<User::AttrDic> UserDataParser::ReadDictionary(Quarrow::Attributes::IStreamReader& reader) {
  const auto element = ParseElement(reader);
  if (reader.GetToken() == Quarrow::Attributes::StreamToken::None) {
    throw Engine::FormatError("The player's dictionary is cut off");
  }
  return element->AsDic();
}

void UserDataParser::Parse(UserData& userData, const Quarrow::Attributes::Attr& dic) {
  const SavedRecord saved(dic.AsDic());
  if (saved.GetDic()->GetCount() == 0) throw Engine::ArgumentError("UserData AttrDic is empty");

  ReadProfile(userData, saved);
  ReadExperience(userData, saved);
  ReadProgress(userData, saved);
  ReadAchievements(userData, saved);
  ReadAlliance(userData, saved);
  ReadCollection(userData, saved);
  ReadShop(userData, saved);
  if (saved.Has("City")) CityParser::Parse(userData.GetCity(), saved.GetRecord("City"));
}

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers

namespace KT::Model::User {

UserData& UserData::Load(const Attr& userDataAttr) {
  _isHalfRead = true;
  _nextCardIdBeforeLoad = UnitBaseInstance::GetIdSequentialValue();
  try {
    Persistence::Parsers::UserDataParsers::UserDataParser::Parse(*this, userDataAttr);
    CompleteLoad();
  } catch (const std::exception& failure) {
    LOG_X(failure);
    RestoreNextCardId();
    throw;
  }
  _isHalfRead = false;
  return *this;
}

}  // namespace KT::Model::User
