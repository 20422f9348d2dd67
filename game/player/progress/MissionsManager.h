#pragma once

#include <cstdint>
#include <vector>

#include "framework/core/IDisposable.h"
#include "game/model/missions/MissionsModel.h"
#include "game/player/Forward.h"

namespace KT::Model::Game::Missions {

/// Counts what a new player does towards the four starter missions, and has their button shake when nothing
/// has happened for a while.
class MissionsManager final : public virtual Quarrow::IDisposable, public Engine::Watched {
 public:
  static constexpr char KstarterMissionGroupName[] = "starter_mission";
  // Keys of the tutorials' global values: the final chest, and the seconds before the button shakes.
  static constexpr char kBeginnerCardReward[] = "BeginnerCardReward";
  static constexpr char KBeginnerCardPromptDelay[] = "BeginnerCardPromptDelay";
  /// Reaching this level is building, not upgrading.
  static constexpr int kminHabitatLevelToUpgrade = 1;

  explicit MissionsManager(Quarrow::ScriptEvents::EventDispatcher& eventDispatcher)
      : _dispatcher(eventDispatcher) {}

  /// Both live until `Dispose`.
  void Init(const GameData& gameData, Model::User::UserData& userData);
  /// Once in every frame.
  void Update();
  void Dispose() override;

  /// Null where the configuration names none.
  const Chests::ChestModel* GetFinalChestRewardModel() const { return _finalChest; }

  // A mission that the configuration lacks counts as completed.
  bool HasCompletedAllStarterMissions() const;
  bool PlayedBattlesMissionCompleted() const { return IsCompleted(Type::PlayBattle); }
  bool OpenChestsMissionCompleted() const { return IsCompleted(Type::OpenChest); }
  bool UpgradeCardsMissionCompleted() const { return IsCompleted(Type::UpgradeDragon); }
  bool UpgradeHabitatsMissionCompleted() const { return IsCompleted(Type::UpgradeHabitat); }

  void BattleMission(int numBattles) { Advance(Type::PlayBattle, numBattles); }
  void CollectChestsMission(int numChests) { Advance(Type::OpenChest, numChests); }
  void CardLevelUpMission(int numUpgrades) { Advance(Type::UpgradeDragon, numUpgrades); }
  void UpgradeHabitatMission(int numUpgrades) { Advance(Type::UpgradeHabitat, numUpgrades); }

  void CompleteAllStarterMissions();
  void CompleteBattlesStarterMissions() { Complete(Type::PlayBattle); }
  void CompleteChestsStarterMissions() { Complete(Type::OpenChest); }
  void CompleteUUpgradeCardsStarterMissions() { Complete(Type::UpgradeDragon); }
  void CompleteUpgradeHabitatsStarterMissions() { Complete(Type::UpgradeHabitat); }
  void RestartAllStarterMissions();

 private:
  using Type = StarterMissionActionTypes;

  template <class Event, class Listener>
  void Listen(Listener listener);
  void StartCounting();
  int& GetCounter(Type type) const;
  int GetActionAmount(Type type) const;
  bool IsCompleted(Type type) const { return GetCounter(type) >= GetActionAmount(type); }
  void Advance(Type type, int count);
  void Complete(Type type) { Advance(type, GetActionAmount(type)); }
  void InitTimers();
  void ResetTimer();

  Quarrow::ScriptEvents::EventDispatcher& _dispatcher;
  const GameData* _gameData = nullptr;
  Model::User::UserData* _userData = nullptr;
  const Chests::ChestModel* _finalChest = nullptr;
  /// Guards the listeners, which fall silent when it goes.
  std::unique_ptr<Engine::Watched> _listening;
  bool _isCounting = false;
  bool _isTimerRunning = false;
  bool _isShaking = false;
  std::int64_t _idleSince = 0;
  int _promptDelay = 0;
};

}  // namespace KT::Model::Game::Missions
