#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/model/base/OrderedMap.h"
#include "game/model/battle/PlayerInfo.h"
#include "game/player/Forward.h"
#include "game/player/progress/Missions.h"

/// The values of `UserData` that no rule connects: screens and services read and write them as they are.
namespace KT::Model::User {

/// These are saved with the player.
struct SavedPlayerValues {
  /// The types of the dragons and spells in the deck, and those of its defences.
  std::vector<std::string> Deck;
  std::vector<std::string> TowerDefensesDeck;
  /// How often each card was played in battle, by its id in the configuration.
  Model::Base::OrderedMap<int, int> CardsDeployed;
  /// Battles in the training camp give every card its tournament level.
  bool UseTournamentLevelCards = false;

  std::vector<int> CompletedTutorialObjectives;
  /// Requests that the alliance tutorial has answered by itself.
  int ManaRequestsDone = 0;
  int CardRequestsDone = 0;
  Game::Missions::Missions Missions;
  std::vector<int> ClaimedGoals;
  std::vector<int> CompletedGoals;
  /// The progress of each goal, under its id as a decimal number. Never null.
  std::shared_ptr<AttrDic> GoalsData;

  /// The indexes of all leagues that the player has been in.
  std::vector<int> LeaguesReached;
  // How far up the ladder the player has been shown to be: league indexes, and ids of its steps.
  int LastLeagueSeenId = 0;
  int LastHighestLeagueSeenId = 0;
  int LastLeagueRankingSeenId = 0;
  int LastHighestLeagueRankingSeenId = 0;
  /// The league whose replays were last shown.
  int LastLeagueSeenDovuzoVA = -1;

  /// The tier for which the alliance's upgrade was last celebrated.
  int LastAllianceTier = 0;
  /// The tier that counts while no alliance is loaded.
  int AllianceTierShop = 1;
  std::string CurrentAllianceChestId;
  int CurrentAllianceChestContributions = 0;
  std::string AllianceMilestoneSeasonID;
  int AllianceMilestoneSeasonTrophiesWon = 0;
  /// The player's last look at the chat, in Unix seconds.
  std::int64_t TimestampLastMessageRead = -1;

  std::vector<std::string> ReadServerMessages;
  /// The alliance's gifts that were paid out since the login. The backend gives the others again at the next
  /// one, so what a gift brings and its id are always saved together.
  std::vector<std::string> ReceivedGifts;
  /// The duels whose end the player has seen since the login. The backend tells of the others again, so the
  /// hammers that a victory brings and its id are always saved together.
  std::vector<std::string> SeenDuels;
  /// The same for what the player gave to mates, and for an alliance that was founded: the ids of their
  /// bills.
  std::vector<std::string> PaidBills;
  // How often the player was asked to rate the game, and to allow notifications.
  int RateAppCounter = 0;
  int PushNotificationCounter = 0;
  bool IsFirstLoad = false;
  bool HasCheckedSpecialDragons = false;
};

/// These last until the game restarts. Most carry a battle's set-up and result from screen to screen.
struct SessionPlayerValues {
  /// The screen that the home map opens when the player returns to it.
  enum class ComingFromScene : int { None, LeagueAndRewards, MyDeck, FromTutorial, DovuzoVA };
  enum class LeagueAnimation : int { None, Promote, UnlockLeague, Demote, GetReward };

  // The next battle, or the running one.
  ::Game::DeterministicBattle::Info::PlayerInfo Player;
  ::Game::DeterministicBattle::Info::PlayerInfo Opponent;
  std::string BattleSceneBundle;
  /// How fast mana fills, in per cent.
  int CurrentPlayerMultiplier = 100;
  int CurrentAIMultiplier = 100;
  int StartManaPlayer = 0;
  int StartManaAI = 0;
  /// Mana that the alliance has given.
  int ExtraMana = 0;
  float TrainingHQLife = 0;
  float WinRatio = 0;

  // What winning or losing it leads to: league indexes, the id of a step of the ladder, and trophies.
  int ExpectedLeagueWin = 0;
  int ExpectedLeagueLose = 0;
  /// The largest number means that the step stays.
  int ExpectedRankWin = 0;
  std::vector<RewardModel> ExpectedLeagueRankWinRewards;
  int ExpectedWinTrophies = 0;
  int ExpectedLoseTrophies = 0;

  // What the home map still has to show of the last battle.
  ComingFromScene ComingFromBattle = ComingFromScene::None;
  LeagueAnimation LeagueAnimationToPerform = LeagueAnimation::None;
  bool PendingTrainingBattleWon = false;
  bool PendingBattleWon = false;
  int PendingDragonPoints = 0;
  /// The slot of the chest that was won.
  int PendingBattleChestToSee = 0;
  /// Cards in the chest of a ladder step that the player didn't have before.
  int DiscoveredUnitsInLeagueChestReward = 0;

  std::string CurrentAllianceId;
  /// The ids of the replays that were watched.
  std::vector<std::string> DovuzoVABattlesViewed;
  /// What analytics are told about the next chest bought in the shop.
  std::string NextBoughtChestCategory;
  bool HideIntroAnimation = false;
  /// The tooltip that points to customer support.
  bool CSTooltipShown = false;
};

}  // namespace KT::Model::User
