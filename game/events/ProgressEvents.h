#pragma once

#include "game/events/GameEvent.h"
#include "game/model/resources/Resource.h"

namespace KT::Model::Game {
struct XPData;
namespace Leagues {
struct LeagueModel;
}
}  // namespace KT::Model::Game

/// What the player gains: experience, resources, leagues, goals and missions.
namespace KT::Common::Events {

struct LeagueInfoChangedEvent : GameEvent {};
struct LeagueUnlockedEvent : GameEvent {};
struct NextLeagueButtonEvent : GameEvent {};
struct NextLeagueButtonPressed : GameEvent {};
struct OnLeagueViewShown : GameEvent {};
struct OnLeagueViewChestShown : GameEvent {};
struct OnLeagueUnlockedViewShown : GameEvent {};
struct StarterMissionsButtonClicked : GameEvent {};
struct StarterMissionsCompletedEvent : GameEvent {};
struct ShowMissionHUDButtonEvent : GameEvent {};
struct ShowInactivityStarterMissionEvent : GameEvent {};
struct HideInactivityStarterMissionEvent : GameEvent {};

struct LeagueSelected : GameEvent {
  const Model::Game::Leagues::LeagueModel* League = nullptr;
};
struct ReachLeagueEvent : GameEvent {
  int League = 0;
  bool IsPromoted = false;
};
struct ForceReachLeagueEvent : GameEvent {
  int League = 0;
  bool IsPromoted = false;
};
struct ReachLeagueNotifyEvent : GameEvent {
  int League = 0;
  bool IsPromoted = false;
};
struct LeagueHasChanged : GameEvent {
  bool IsPromoted = false;
};

// Tutorials can't wait for these three: they aren't game events.
struct LevelUpEvent : Quarrow::ScriptEvents::EventObject {
  int Level = 0;
  const Model::Game::XPData* LevelInfo = nullptr;
};
struct XPUpdateEvent : Quarrow::ScriptEvents::EventObject {
  /// The experience before the gain, that of the level, and the gain.
  int Exp = 0;
  int LevelExp = 0;
  int IncrementExp = 0;
  bool MaxLevel = false;
  std::string Category;
  std::string Subcategory;
};
struct ResourceUpdateEvent : Quarrow::ScriptEvents::EventObject {
  Model::Game::Resource::Type ResourceType = Model::Game::Resource::Type::NONE;
  int Amount = 0;
  bool IsCityFull = false;
  std::string Category;
};

/// A resource was gained or spent.
struct ResourcesEvent : GameEvent {
  std::string ResourceName;
  std::string ResourceTrackName;
  int ResourceId = 0;
  std::string ResourceRarityName;
  int ResourceRarityId = 0;
  Model::Game::Resource::Type ResourceType = Model::Game::Resource::Type::NONE;
  std::string Category;
  std::string Subcategory;
  std::string ItemId;
  int Amount = 0;
};

struct GoalEvent : GameEvent {
  int Id = 0;
  int Order = 0;
  std::string GoalGiver;
};
struct GoalCompletedEvent : GoalEvent {};
struct GoalClaimedEvent : GoalEvent {};

struct MissionCompletedEvent : GameEvent {
  explicit MissionCompletedEvent(std::string groupName = {}, std::string name = {}, bool allCompleted = false)
      : GroupName(std::move(groupName)), Name(std::move(name)), AllCompleted(allCompleted) {}
  std::string GroupName;
  std::string Name;
  bool AllCompleted;
};

}  // namespace KT::Common::Events
