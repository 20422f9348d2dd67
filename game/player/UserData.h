#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math/Vector.h"
#include "framework/core/AppVersion.h"
#include "framework/core/IDisposable.h"
#include "framework/social/members/IPlayerData.h"
#include "game/model/CurrentPlayer.h"
#include "game/model/resources/Resource.h"
#include "game/player/Amounts.h"
#include "game/player/PlayerValues.h"
#include "game/player/Reason.h"
#include "game/player/progress/LessonIds.h"

namespace Quarrow::ServerMessaging {
class Message;
}

namespace KT::Model::User {

/// Everything that one player owns, and the rules by which it changes. There is one for the local player, and
/// another one while somebody else's island is visited.
///
/// A `Reason` says why something changes, and travels in the events that analytics listen to. This header
/// names the parts of the state only: whoever uses one includes it.
class UserData final : public SavedPlayerValues,
                       public SessionPlayerValues,
                       public Quarrow::Social::IPlayerData,
                       public Game::ICurrentPlayer,
                       public virtual Quarrow::IDisposable,
                       public Engine::Watched {
 public:
  using CardDataList = std::vector<std::shared_ptr<UnitCardData>>;
  using ElementState = BuildMap::UI::Vuzazozuzar::Controllers::ElementState;
  using Version = Quarrow::Utils::AppVersion;

  static constexpr int mDeckLimit = 8;
  static constexpr int mTowersLimit = 3;
  /// Asks `GetUnitCardData` for the level of the player's own card.
  static constexpr int kOwnedLevel = Amounts::kMax;
  /// The parameter of a server message that names its tab in the inbox.
  static constexpr char kCategoryId[] = "CategoryId";
  // The keys of the chests that the backend sends at login.
  static constexpr char kChestTreasuresString[] = "treasure";
  static constexpr char kChestMysteryString[] = "mystery";
  static constexpr char kChestDragonString[] = "dragon";

  /// An empty state. Both arguments outlive it; the configuration may still be empty.
  UserData(GameData& gameData, EventDispatcher& eventDispatcher);
  ~UserData() override;
  UserData(const UserData&) = delete;
  UserData& operator=(const UserData&) = delete;
  void Dispose() override {}

  // ---- Loading and saving

  /// Fills the state from the player's dictionary. What can't be read is logged and thrown.
  UserData& Load(const Attr& userDataAttr);
  /// A load has failed. Such a state refuses to be written, since that would overwrite the real one.
  bool IsHalfRead() const { return _isHalfRead; }
  std::string ToJson();
  /// Saves the local player's state, whichever instance is asked. The callback runs once it is on its way.
  void SaveState(Action callback = {}) const;
  /// Makes a change of several steps, none of which is saved without the others: what asks for a save on the
  /// way gets one at the end.
  void ChangeAtOnce(const std::function<void()>& change);
  /// Half of such a change is done.
  bool IsChanging() const { return _awaitingSave.has_value(); }
  /// Turns a state that was just loaded into that of a visited island.
  void SetupForVisiting();

  // ---- The parts

  GameData& GetGameDataRef() const { return _gameData; }
  EventDispatcher& GetGameEventsDispatcher() const { return _dispatcher; }
  City& GetCity() const { return *_city; }
  Vuzazozuzar& GetVuzazozuzar() const { return *_vuzazozuzar; }
  Dragons::DragonInstancesDictionary& GetDragonDictionary() const { return *_dragons; }
  Towers::BattleTowerInstanceDictionary& GetTowerDefensesDictionary() const { return *_towers; }
  Spells::SpellInstancesDictionary& GetSpellDictionary() const { return *_spells; }
  Shop::ShopModel& GetShopDataModel() const { return *_shop; }
  /// The chests in the slots, the mystery chest and the dragon chest.
  Chests::ChestInstances& GetChests() const { return *_chests; }
  /// Chests that were bought and not opened yet.
  Chests::ChestInstances& GetChestsPendingShop() const { return *_chestsPendingShop; }
  HammerModel& GetHammers() const { return *_hammers; }
  Achievements::AchievementStatesCollection& GetAchievementStates() const { return *_achievementStates; }

  // ---- Profile and settings

  std::string GetId() const override { return _id; }
  void SetId(std::string id) { _id = std::move(id); }
  /// "You" until the training is over, since the name is chosen after it.
  std::string GetName() const override;
  void SetName(std::string name) { _name = std::move(name); }
  /// Tells the backend as well.
  void ChangeName(std::string name);
  // A missing code is replaced by the configuration's fallback.
  const std::string& GetCountryCode() const { return WithFallbackCountry(_countryCode); }
  void SetCountryCode(std::string code) { _countryCode = std::move(code); }
  const std::string& GetItinerantCountryCode() const { return WithFallbackCountry(_itinerantCountryCode); }
  void SetItinerantCountryCode(std::string code) { _itinerantCountryCode = std::move(code); }

  /// Two to four numbers with points between them; nothing for any other text.
  static std::optional<Version> ParseVersion(std::string_view text);
  const std::string& GetClientVersion() const { return _clientVersion; }
  /// Sets the current version too: 1.9 where the text is no version.
  void SetClientVersion(std::string version);
  const std::optional<Version>& GetClientCurrentVersion() const { return _clientCurrentVersion; }
  void SetClientCurrentVersion(std::optional<Version> version) { _clientCurrentVersion = std::move(version); }
  const std::optional<Version>& GetClientFirstLoadVersion() const { return _clientFirstLoadVersion; }
  void SetClientFirstLoadVersion(std::optional<Version> version) {
    _clientFirstLoadVersion = std::move(version);
  }

  // The daily period in seconds, and its start in Unix seconds. Unless set they are the configuration's.
  std::int64_t GetDailyItemsInterval() const;
  void SetDailyItemsInterval(std::int64_t seconds) { _dailyItemsInterval = seconds; }
  std::int64_t GetStartTimestamp() const;
  void SetStartTimestamp(std::int64_t timestamp) { _startTimestamp = timestamp; }

  bool IsMusicActive() const { return _isMusicActive; }
  void SetIsMusicActive(bool value) { _isMusicActive = value; }
  bool IsSoundEffectsActive() const { return _isSoundEffectsActive; }
  void SetIsSoundEffectsActive(bool value) { _isSoundEffectsActive = value; }
  /// The reward for linking a social account was given.
  bool IsFBIncentiveApplied() const { return _isFBIncentiveApplied; }
  void SetFBIncentiveApplied(bool value) { _isFBIncentiveApplied = value; }
  int GetVictoriesAfterRatePopup() const { return _victoriesAfterRatePopup; }
  void SetVictoriesAfterRatePopup(int value) { _victoriesAfterRatePopup = value; }
  int GetChestObtainedBeforePNPopup() const { return _chestObtainedBeforePNPopup; }
  void SetChestObtainedBeforePNPopup(int value) { _chestObtainedBeforePNPopup = value; }
  int GetDeckFilter() const { return _deckFilter; }
  void SetDeckFilter(int value) { _deckFilter = value; }
  bool IsBattleInTrainingCamp() const { return _isBattleInTrainingCamp; }
  void SetBattleInTrainingCamp(bool value) { _isBattleInTrainingCamp = value; }
  bool HasLastBattleBeenWon() const { return _hasLastBattleBeenWon; }
  void SetLastBattleHasBeenWon(bool value) { _hasLastBattleBeenWon = value; }

  // ---- Tutorials and goals

  bool IsMainTutorialCompleted() const { return HasCompletedObjective(LessonIds::kMain); }
  bool IsAllianceTutorialCompleted() const { return HasCompletedObjective(LessonIds::kJoinAlliance); }
  bool IsChestTutorialCompleted() const { return HasCompletedObjective(LessonIds::kAllianceChest); }
  bool IsChatTutorialCompleted() const { return HasCompletedObjective(LessonIds::kAllianceChat); }
  bool IsFullAllianceTutorialCompleted() const;
  void SkipTutorial(int tutorialId) { CompletedTutorialObjectives.push_back(tutorialId); }
  void CheckSpecialDragons() { HasCheckedSpecialDragons = true; }

  /// For a goal without data, a new dictionary that is not stored.
  std::shared_ptr<AttrDic> GetGoalData(int goalId) const;
  void SetGoalData(int goalId, std::shared_ptr<AttrDic> data);
  void RemoveGoalData(int goalId);

  // ---- The deck and the collection

  /// Unknown defences are dropped, and the others are owned afterwards. Without `towers` they stay. Always
  /// true.
  bool SetDeck(std::vector<std::string> deck, std::optional<std::vector<std::string>> towers);
  // A deck that isn't full gets the card at its end, whatever the index.
  void SetCardInDeck(int index, std::string typeDragon);
  void SetTowerDefenseInDeck(int index, std::string typeTowerDefense);
  bool UnitIsInDeck(const UnitBaseModel& unit) const;
  /// Unknown cards count as costing nothing; an empty deck gives 0.
  float GetAverageCostDeck() const;

  /// Drops second copies of a card and fills the album anew.
  void RegisterOwnedUnits();
  /// Lets new cards get ids above all that this player has ever used.
  void InitDragonIdSequential();
  void RefreshLastDragonSequentialId();
  int GetLastDragonSequentialId() const { return _lastDragonSequentialId; }
  void SetLastDragonSequentialId(int id) { _lastDragonSequentialId = id; }

  /// The player's own copy of the card with that id in the configuration, or null.
  UnitBaseInstance* FindUnitByModelId(int unitId) const;
  bool IsUnitOwned(const UnitBaseModel& model) const;
  std::vector<Dragons::DragonInstance*> GetInitialDragonInstances() const;
  std::vector<Spells::SpellInstance*> GetInitialSpellInstances() const;
  std::vector<Towers::BattleTowerInstance*> GetInitialDefenseInstances() const;
  int GetTotalNumerOfUnitsDiscovered() const;
  int GetTotalNumerOfUnits() const;
  /// How many cards are new (x), and how many can go up a level (y).
  Engine::Vector2 GetNewAndCanUpgradeUnits() const;

  /// Gives the city the building of every card that is shown in the game.
  void CheckIfUserHasAllBuildings();
  /// Makes the card's building without adding it. Null where it has none, or the city or the list has it.
  std::shared_ptr<Buildings::BuildingInstance> AddBuildingToCity(
      const UnitBaseModel& unit,
      const std::vector<std::shared_ptr<Buildings::BuildingInstance>>& currentBuildingsToAdd) const;
  /// Whether the city has this building at this level or a higher one.
  bool CheckOwnedBuilding(const BuildingModel* building) const;

  /// Which cards to describe. Where neither half of a pair is set, every card passes; where both are, the
  /// first one counts.
  struct CardFilter {
    bool GetOwned = false;
    bool GetNotOwned = false;
    bool GetInDeck = false;
    bool GetNotInDeck = false;
  };
  // These append what the card screens show of dragons, spells and defences.
  void GetUnitsCardData(CardDataList& unitsCardData, CardFilter filter) const;
  void GetDragonsCardData(CardDataList& unitsCardData, const std::vector<const DragonModel*>& units,
                          CardFilter filter) const;
  void GetSpellsCardData(CardDataList& unitsCardData, const std::vector<const SpellModel*>& units,
                         CardFilter filter) const;
  void GetDefensesCardData(CardDataList& unitsCardData, const std::vector<const BattleTowerModel*>& units,
                           CardFilter filter) const;
  /// Null for a card that is hidden or doesn't pass.
  std::shared_ptr<UnitCardData> GetUnitCardDataFromUnit(const UnitBaseModel* unit, CardFilter filter) const;
  /// `forceNew` marks the player's copy as new.
  std::shared_ptr<UnitCardData> GetUnitCardData(const UnitBaseModel& unitModel, bool forceNew = false,
                                                int level = kOwnedLevel) const;
  ElementState GetUnitState(const UnitBaseModel& unitModel) const;
  /// 1 for a card that the player doesn't have.
  int GetUnitLevel(const UnitBaseModel* unit) const;
  // These replace the list. Without a league the current one counts.
  void GetCardsByLeague(CardDataList& cardList, bool getComingSoon,
                        const LeagueModel* desiredLeague = nullptr) const;
  void GetCardsByAllianceTier(CardDataList& cardList, int minAllianceTier, int maxAllianceTier,
                              bool getComingSoon) const;

  /// Counts one more use of the card in battle.
  void AddFavoriteCard(int unitId);
  /// The id of the card that was used most; -1 before the first battle.
  int GetFavoriteCard() const;
  /// Tells the backend what opponents see of this player. The callback runs on success; during the training
  /// nothing is sent and it runs at once.
  void SendPlayerBattleData(Action finishedCallback = {});

  // ---- Getting cards and levelling them up

  /// Returns whether the player had no such card before.
  bool AddUnitCards(std::string_view unitNameID, int amountCards, const Reason& reason);
  // These give the first cards of a unit, and are false for one that is unknown or owned. `isNew` marks a
  // card outside the deck as new, and makes `DiscoverUnit` save the state; `changeTag` applies the mark to an
  // owned card too.
  bool DiscoverUnit(int unitId, int amount, const Reason& reason, bool isNew, bool changeTag);
  bool DiscoverDragon(int dragonId, int amount, const Reason& reason, bool isNew, bool changeTag);
  bool DiscoverSpell(int spellId, int amount, const Reason& reason, bool isNew, bool changeTag);
  bool DiscoverDefense(int id, int amount, const Reason& reason, bool isNew, bool changeTag);
  /// Does nothing for a card that the player doesn't have.
  void ReceiveCard(const UnitBaseModel& unit, int amount);
  void BuyCardByOffer(const UnitBaseModel& unit, int amount, const Reason& reason);
  /// Pays `quantity` of `type` in the card shop. Returns whether the slot is sold out now.
  bool BuyCard(UnitBaseInstance& unitInstance, int slot, int quantity, Resource::Type type, int cardsToBuy,
               int maxCardsToBuy);
  /// The same for a card that the player may not have. Returns whether it is a new one.
  bool DiscoverCardFromCardShop(std::string_view unitNameID, int amountCards, Resource::Type type, int slot,
                                int quantity, const Reason& reason);
  /// Gives one card away for gold and experience. Returns whether the player went up a level.
  bool DonateCard(const UnitBaseModel& unitModel, int exp, int gold, const std::string& requestId);
  /// Raises a card by one level; ask it `CanUpgrade` first. Without the gold `fail` runs, and the player is
  /// offered the rest for gems, which tries again.
  void TryBuyEvolve(const std::shared_ptr<UnitCardData>& baseCard, const Action& ok, const Action& fail);
  /// A copy to show, which belongs to no collection.
  static std::shared_ptr<UnitBaseInstance> CreateUnitInstanceByModel(const UnitBaseModel* model);

  // ---- Resources, experience and rewards

  // Only gold, gems and experience are added.
  void AddResources(const ResourceList& resources, const Reason& reason);
  void AddResource(const Resource& resource, const Reason& reason);
  /// Knows gold, hammers and the castle's level; of everything else the player has none.
  bool DoIHaveEnoughResources(const Resource& resourceNeeded) const;
  void PayByDonateMana(int amount, const std::string& requestId);
  /// Pays for it; the tutorial's alliance is free.
  void CreateAlliance();

  int GetLevel() const override { return _level; }
  void SetLevel(int level) { _level = level; }
  /// Within the current level.
  int GetExperience() const { return _experience; }
  void SetExperience(int experience) { _experience = experience; }
  int GetTotalExperience() const { return _totalExperience; }
  void SetTotalExperience(int experience) { _totalExperience = experience; }
  bool NeedShowCinematicNewLevel() const { return _needShowCinematicNewLevel; }
  void SetNeedShowCinematicNewLevel(bool value) { _needShowCinematicNewLevel = value; }
  bool IsAtLastLevel() const;
  /// What an offered amount is worth to the player: nothing at the last level. Screens promise and celebrate
  /// only this, and leave out a 0.
  int GetUsefulExperience(int experience) const { return IsAtLastLevel() ? 0 : experience; }
  // These return whether the player went up a level. One call gives one level at most.
  bool AddExp(int exp, const Reason& reason, bool needCheckLevelUp);
  bool AddCurrentExp(int exp, const Reason& reason, bool needCheckLevelUp, bool isNewExperienceLoop);
  bool CheckLevelUp();
  void LevelUp();

  /// Reads the chests that the backend sends at login.
  void ParseChests(const Attr& data);
  void ConsumeChest(const std::shared_ptr<Chests::ChestInstance>& chest, const std::string& category);
  /// Prices the shop's chests for this player's league and alliance tier. The prices are written into the
  /// catalogue rows of `GameData`: the one change of the configuration after login, which no battle reads.
  void UpdateChestModel();
  /// The points in the dragon chest. What they grow by is added to `PendingDragonPoints`.
  int GetDragonPoints() const;
  void SetDragonPoints(int points);

  /// Hands out the resources that a global value of the configuration lists, at once or through the inbox.
  void ClaimRewards(std::string_view globalKeyRewards, const std::string& category, bool inbox);
  /// Gems are added at once; other resources wait in the inbox.
  void ConsumeReward(const RewardModel& reward, const Reason& reason);
  /// Takes out the rewards without resources.
  static std::vector<RewardModel>& RemoveIrrelevantRewards(std::vector<RewardModel>& rewards);
  void RecoverLostDragon(const std::string& dragonType);
  void BuyOfferPack(const std::string& uidPackModel);
  void OfferPackExpired(const std::string& uidPackModel);

  // ---- Leagues and training

  int GetTrophies() const { return _trophies; }
  void SetTrophies(int trophies) { _trophies = std::max(trophies, 0); }
  // A league's id here is its index on the ladder.
  int GetCurrentLeagueId() const { return _currentLeagueId; }
  void SetCurrentLeagueId(int index) { _currentLeagueId = index; }
  /// The current one: no earlier one is kept.
  int GetPreviousLeagueId() const { return _currentLeagueId; }
  void SetPreviousLeagueId(int index) { _currentLeagueId = index; }
  int GetHighestLeagueId() const { return _highestLeagueId; }
  void SetHighestLeagueId(int index) { _highestLeagueId = index; }
  int GetCurrentLeagueRankingId() const { return _currentLeagueRankingId; }
  void SetCurrentLeagueRankingId(int id) { _currentLeagueRankingId = id; }

  // Null only where the configuration has no leagues or no steps.
  const LeagueModel* GetCurrentLeague() const override { return FindLeague(_currentLeagueId); }
  const LeagueModel* GetHighestLeague() const { return FindLeague(_highestLeagueId); }
  const LeagueModel* GetLastLeagueSeen() const override;
  const LeagueRankingModel* GetCurrentLeagueRanking() const override;
  // In the player's language.
  std::string GetCurrentLeagueName() const;
  std::string GetLastLeagueSeenName() const;
  int GetAllianceTier() const override;

  void PromoteToFirstLeague();
  /// Moves the player to where the expected values of the battle lead.
  void PromoteOrDemoteRanks(bool hadWin);
  void GiveLeagueRankingReward();
  void AddLeagueReached(int leagueIndex);
  /// Catches up with what has changed on the ladder since the player last looked.
  void CheckLeaguesInLogin();
  bool CheckToPromoteOrDemoteRanksInLogin();
  void ForceGiveLeagueAchievements(bool predownloadArenas);
  /// Notes that the player has seen the present place on the ladder.
  void UpdateRanksToCurrent();
  void PredownloadArenas(const LeagueModel* league, bool predownloadArenas) const;

  int GetTrainingBattlesPlayed() const { return _trainingBattlesPlayed; }
  /// The end of the training empties the dragon chest.
  void SetTrainingBattlesPlayed(int battles);
  int GetTotalTrainingBattles() const;
  bool IsBattleTrainingFinished() const { return _trainingBattlesPlayed >= GetTotalTrainingBattles(); }
  /// Sets up the next training battle, which must exist.
  void SetTrainingBattle();

  // ---- The inbox's badges. An empty category stands for all.

  int GetNewInboxMessagesCount() const;
  int GetNewServerMessagesCount(std::string_view category) const;
  int GetNewsNewMessages() const;
  /// Personal messages count in every category, read or not.
  int GetInboxBadgeMessagesCount(std::string_view category) const;
  int GetPersonalMessagesCount() const;
  void AddReadServerMessages(const std::vector<Quarrow::ServerMessaging::Message>& messages);
  bool IsNewMessage(std::string_view id) const;
  /// Forgets having read messages that no longer exist.
  void RemoveUnusedServerInboxIds();

 private:
  /// In the state of a player who hasn't chosen a name yet, and not for anybody to read.
  static constexpr char kNoName[] = "Cthulu";

  /// What follows the reading of the dictionary.
  void CompleteLoad();
  void RestoreNextCardId();
  bool HasCompletedObjective(int objective) const;
  const std::string& WithFallbackCountry(std::string& code) const;
  const LeagueModel* FindLeague(int index) const;
  bool IsTrainingLeague(int index) const;
  void AnnounceLeagueChange(bool isPromoted);
  void AnnounceNewHighestLeague();
  void Evolve(UnitCardData& card, int price);

  GameData& _gameData;
  EventDispatcher& _dispatcher;

  std::string _id;
  std::string _name = kNoName;
  mutable std::string _countryCode;
  mutable std::string _itinerantCountryCode;
  std::string _clientVersion;
  std::optional<Version> _clientCurrentVersion;
  std::optional<Version> _clientFirstLoadVersion;
  mutable std::int64_t _dailyItemsInterval = 0;
  mutable std::int64_t _startTimestamp = 0;
  int _level = 0;
  int _experience = 0;
  int _totalExperience = 0;
  int _trophies = 0;
  int _currentLeagueId = 0;
  int _highestLeagueId = 0;
  int _currentLeagueRankingId = 0;
  int _trainingBattlesPlayed = 0;
  int _lastDragonSequentialId = 0;
  /// Those who asked for a save during `ChangeAtOnce`.
  mutable std::optional<std::vector<Action>> _awaitingSave;
  /// The next card id of the process, as it was before this state was loaded.
  std::optional<int> _nextCardIdBeforeLoad;
  int _victoriesAfterRatePopup = 0;
  int _chestObtainedBeforePNPopup = 0;
  int _deckFilter = 0;
  bool _isMusicActive = false;
  bool _isSoundEffectsActive = false;
  bool _isFBIncentiveApplied = false;
  bool _isBattleInTrainingCamp = false;
  bool _hasLastBattleBeenWon = false;
  bool _needShowCinematicNewLevel = false;
  bool _isHalfRead = false;

  std::unique_ptr<City> _city;
  std::unique_ptr<Vuzazozuzar> _vuzazozuzar;
  std::unique_ptr<Dragons::DragonInstancesDictionary> _dragons;
  std::unique_ptr<Towers::BattleTowerInstanceDictionary> _towers;
  std::unique_ptr<Spells::SpellInstancesDictionary> _spells;
  std::unique_ptr<Shop::ShopModel> _shop;
  std::unique_ptr<Chests::ChestInstances> _chests;
  std::unique_ptr<Chests::ChestInstances> _chestsPendingShop;
  std::unique_ptr<HammerModel> _hammers;
  std::unique_ptr<Achievements::AchievementStatesCollection> _achievementStates;
};

}  // namespace KT::Model::User
