#pragma once

#include "framework/events/EventDispatcher.h"
#include "game/model/goals/GoalQueue.h"
#include "game/player/Forward.h"
#include "game/tutorials/manager/TutorialManager.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Goals {

using Model::Game::Goals::GoalModelJsonData;
using Model::Game::Goals::GoalTypes;
using Model::Game::Tutorials::Tutorial;
using Model::User::UserData;
using Quarrow::Attributes::AttrDic;
using Quarrow::ScriptEvents::EventDispatcher;
using Tutorials::TutorialConfigurator;

/// A task that a goal giver sets the player, and its reward.
///
/// The player's lists of completed and claimed goals outlast it, and overrule the state that it has. The
/// reward is fixed once, when the player first sees it or completes the goal. From then on the definition
/// itself holds it, and so does the player's record of the goal until the claim.
class GoalModel : public Model::Game::Goals::QueuedGoal, public BuildMap::Services::ITutorialGoal {
 public:
  Event<GoalModel&> GoalInProgress;

  /// Listens to the game until `Uninitialize`, and judges the state.
  void Init();
  void Uninitialize() { _listening = nullptr; }

  const GoalModelJsonData& GetGoal() const override { return *_goal; }
  bool IsVisible() const { return _isVisible; }
  void SetIsVisible(bool isVisible) override { _isVisible = isVisible; }
  /// The player has seen the goal by itself.
  bool IsRead() const { return _isRead; }
  void SetIsRead(bool isRead) { _isRead = isRead; }

  // ---- the state ----

  States GetState() const override { return _state; }
  void RefreshState() override;
  /// Announces it each time, unless the goal is claimed.
  void CompleteGoal();
  /// Pays out a completed goal, and does nothing for any other.
  void ClaimGoal();
  /// From available and unavailable only.
  void SetGoalInProgress();
  /// From any state, and unannounced. The next `RefreshState` judges it anew.
  void SetGoalAvailable() { _state = States::Available; }

  virtual bool IsGoalCompleted() = 0;
  virtual bool IsGoalAvailable() const = 0;
  bool HasEnoughLevel() const;
  /// Whether the goals of each giver that have to come first are completed.
  bool HasGoalsCompleted() const;

  // ---- what it counts ----

  int GetRequiredQuantity() const { return _requiredQuantity; }
  int GetCurrentQuantity() const { return _currentQuantity; }
  bool ShowsProgress() const { return _showProgress; }
  /// It still counts several things, and shows how many there are.
  virtual bool HasQuantity() const = 0;

  // ---- the reward ----

  bool IsRewardCalculated() const { return _isRewardCalculated; }
  void CalculateReward();

  // ---- the player's record of the goal, which lasts until the claim ----

  /// Changes in it are kept once they are saved. The fixed reward stands there too.
  const std::shared_ptr<AttrDic>& GetGoalData() const { return _goalData; }
  void SaveGoalData() const;

  // ---- in the player's language ----

  std::string GetTitle() const { return Describe(_goal->TitleLocKey, true); }
  std::string GetDescription() const { return Describe(_goal->DescriptionLocKey, true); }
  std::string GetCompletedText() const { return Describe(_goal->CompletedTextLocKey, false); }
  std::string GetNotAvailableText() const;

  virtual std::string ToString() const;

 protected:
  /// The definition belongs to the configuration, and changes with the reward.
  GoalModel(std::shared_ptr<GoalModelJsonData> goal, UserData& userData, EventDispatcher& eventDispatcher);

  virtual void RegisterEvents() = 0;
  template <class Event, class Listener>
  void Listen(Listener listener) {
    AddListener<Event>(_dispatcher, {_listening.get(), std::move(listener)});
  }
  /// A goal that can't be reached any more then counts as claimed, without its reward.
  virtual bool ShouldSkipGoal() const { return false; }

  UserData& GetUserData() const { return _userData; }
  EventDispatcher& GetDispatcher() const { return _dispatcher; }
  void SetState(States state) { _state = state; }

  int _level = 0;
  int _requiredQuantity = 1;
  int _currentQuantity = 0;
  bool _showProgress = false;

 private:
  void SaveCompletion();
  void SaveClaim();
  void RestoreReward();
  void SaveReward() const;
  std::string Describe(const std::string& key, bool tellsCastleLevel) const;

  std::shared_ptr<GoalModelJsonData> _goal;
  UserData& _userData;
  EventDispatcher& _dispatcher;
  std::shared_ptr<AttrDic> _goalData;
  States _state = States::Available;
  bool _isVisible = false;
  bool _isRead = false;
  bool _isRewardCalculated = false;
  /// Guards the listeners, which fall silent when it goes.
  std::unique_ptr<Watched> _listening;
};

}  // namespace KT::Common::Goals
