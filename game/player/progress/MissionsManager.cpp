/*
 * Counts battles, opened chests, card upgrades and habitat upgrades against the configured
 * amounts, in counters that are part of the player's data. Init starts counting at once, or waits
 * for the main tutorial to finish. From then on the listeners send what they count through
 * Advance, which restarts the idle clock and raises the completion events. Update compares that
 * clock with the configured delay once InitTimers has set it running. The counters can't be
 * reached before Init or after Dispose.
 */
#include "game/player/progress/MissionsManager.h"

#include "engine/core/Enums.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"

namespace KT::Model::Game::Missions {

namespace Events = Common::Events;
namespace TimeUtils = Quarrow::Utils::TimeUtils;

namespace {

// GetCounter needs a branch for each entry, since it takes whatever it doesn't recognise for
// habitat upgrades.
constexpr StarterMissionActionTypes kAllMissions[] = {
    StarterMissionActionTypes::PlayBattle, StarterMissionActionTypes::OpenChest,
    StarterMissionActionTypes::UpgradeDragon, StarterMissionActionTypes::UpgradeHabitat};

bool IsWonInBattle(const Model::User::Chests::ChestInstance& chest) {
  return chest.GetChestModelRef()->ChestType == Chests::ChestModel::ChestModelType::Treasure &&
         !chest.TryingOpenShopChest;
}

}  // namespace

template <class Event, class Listener>
void MissionsManager::Listen(Listener listener) {
  // Registered under _listening, so Init has to create that object before the first call here.
  AddListener<Event>(_dispatcher, {_listening.get(), std::move(listener)});
}

void MissionsManager::Init(const GameData& gameData, Model::User::UserData& userData) {
  // A second Init drops the earlier listeners first; otherwise each event would be counted twice.
  Dispose();
  _gameData = &gameData;
  _userData = &userData;
  // The flag is true by default, so this is what opens the missions to a player who is still in
  // the tutorial.
  if (!userData.IsMainTutorialCompleted()) userData.Missions.FinishedStarterMissions = false;
  if (userData.Missions.FinishedStarterMissions) return;

  for (const Type type : kAllMissions) {
    if (!gameData.GetMissions().FindStarterMissionByActionType(type)) {
      LOG_E("Missions", "the starter mission " + Engine::GetEnumName(type) + " is missing");
    }
  }
  const auto& globals = gameData.GetTutorialGlobals();
  _promptDelay = globals.GetInt(KBeginnerCardPromptDelay, 0);
  _finalChest = gameData.GetChests().FindByNameId(globals.GetString(kBeginnerCardReward, ""));

  _listening = std::make_unique<Engine::Watched>();
  if (userData.IsMainTutorialCompleted()) {
    StartCounting();
  } else {
    // Init starts no clock itself: here the end of the tutorial does, and for later sessions the
    // end of the intro.
    Listen<Events::MainTutorialFinishedEvent>([this](const auto&) {
      InitTimers();
      StartCounting();
    });
  }
}

void MissionsManager::StartCounting() {
  // Makes a repeated call harmless, as when the tutorial's event comes twice.
  if (std::exchange(_isCounting, true)) return;
  Listen<Events::IntroFinishedEvent>([this](const auto&) {
    if (_userData->IsMainTutorialCompleted()) InitTimers();
  });
  Listen<Events::BuildingUpgradeEvent>([this](const auto& event) {
    if (event.BuildingLevel > kminHabitatLevelToUpgrade) UpgradeHabitatMission(1);
  });
  Listen<Events::LevelUpCardEvent>([this](const auto&) { CardLevelUpMission(1); });
  Listen<Events::ChestConsumptionStartedEvent>([this](const auto& event) {
    if (event.ChestInstance && IsWonInBattle(*event.ChestInstance)) CollectChestsMission(1);
  });
  Listen<Events::BattleFinishedEvent>([this](const auto& event) {
    if (!event.IsRTMPorAImatch()) return;
    BattleMission(1);
    // The result of a battle against the computer is saved already, and that of a duel only after this.
    if (event.AIMatch) _userData->SaveState();
  });
  Listen<Events::ShowMissionHUDButtonEvent>([this](const auto&) {
    // Update raises the event just once, so a button that appears during the shaking has to be
    // told again.
    if (_isShaking) _dispatcher.Raise(Events::ShowInactivityStarterMissionEvent());
  });
}

void MissionsManager::Update() {
  if (!_userData || _userData->Missions.FinishedStarterMissions || !_isTimerRunning || _isShaking) return;
  // The delay must be exceeded: with 30 seconds and an action at 1000, nothing happens at 1030,
  // and the shaking starts from 1031.
  if (TimeUtils::GetTimestamp() <= _idleSince + _promptDelay) return;
  _dispatcher.Raise(Events::ShowInactivityStarterMissionEvent());
  _isShaking = true;
}

void MissionsManager::Dispose() {
  // The listeners go first, as they use the pointers cleared below.
  _listening = nullptr;
  _gameData = nullptr;
  _userData = nullptr;
  _finalChest = nullptr;
  _isCounting = false;
  _isTimerRunning = false;
  _isShaking = false;
}

bool MissionsManager::HasCompletedAllStarterMissions() const {
  return std::ranges::all_of(kAllMissions, [this](Type type) { return IsCompleted(type); });
}

void MissionsManager::CompleteAllStarterMissions() {
  // Adds the full amount to what is there, so a mission at 3 of 5 ends at 8. Completed missions
  // are left alone.
  for (const Type type : kAllMissions) Complete(type);
}

void MissionsManager::RestartAllStarterMissions() {
  for (const Type type : kAllMissions) GetCounter(type) = 0;
}

int& MissionsManager::GetCounter(Type type) const {
  Missions& counters = Engine::Require(_userData)->Missions;
  if (type == Type::PlayBattle) return counters.NumPlayedBattles;
  if (type == Type::OpenChest) return counters.NumChestsOpened;
  return type == Type::UpgradeDragon ? counters.NumCardsUpgraded : counters.NumHabitatUpgraded;
}

int MissionsManager::GetActionAmount(Type type) const {
  const auto* mission = Engine::Require(_gameData)->GetMissions().FindStarterMissionByActionType(type);
  return mission ? mission->ActionAmount : 0;
}

void MissionsManager::Advance(Type type, int count) {
  // Keeps a completed mission from raising its events again and from restarting the idle clock.
  if (IsCompleted(type)) return;
  GetCounter(type) = Model::User::Amounts::Add(GetCounter(type), count);
  ResetTimer();
  if (IsCompleted(type)) {
    _dispatcher.Raise(Events::MissionCompletedEvent(KstarterMissionGroupName, Engine::GetEnumName(type),
                                                    HasCompletedAllStarterMissions()));
  }
  if (HasCompletedAllStarterMissions()) _dispatcher.Raise(Events::StarterMissionsCompletedEvent());
}

void MissionsManager::InitTimers() {
  _isTimerRunning = true;
  _idleSince = TimeUtils::GetTimestamp();
  _isShaking = false;
}

// Leaves _isTimerRunning as it is, so an action before the intro's end doesn't start the clock.
void MissionsManager::ResetTimer() {
  _idleSince = TimeUtils::GetTimestamp();
  _isShaking = false;
  _dispatcher.Raise(Events::HideInactivityStarterMissionEvent());
}

}  // namespace KT::Model::Game::Missions
