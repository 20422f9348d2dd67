#pragma once

#include "game/tutorials/model/Tutorial.h"
#include "game/utils/Service.h"

namespace KT::Common::Events {
struct CompleteTutorialActionEvent;
}

namespace KT::BuildMap::Services {

using KT::Common::Services::GameFunctionalityType;
using KT::Common::Tutorials::TutorialConfigurator;
using KT::Common::Tutorials::TutorialStepController;
using KT::Common::Tutorials::TutorialViewController;
using Model::Game::Tutorials::AlliancesTutorialManager;
using Model::Game::Tutorials::Tutorial;
using Model::Game::Tutorials::TutorialObjective;
using Model::User::UserData;
using Quarrow::ScriptEvents::EventDispatcher;

/// A goal, as far as it has tutorials that show how to reach it.
struct ITutorialGoal {
  virtual ~ITutorialGoal() = default;
  virtual int GetTutorialId() const = 0;
  virtual int GetBoostTutorialId() const = 0;
  // These fill in a copy of the tutorial, and are false where it has nothing to point at.
  virtual bool ConfigureTutorial(Tutorial& tutorial, TutorialConfigurator& configurator) = 0;
  virtual bool ConfigureBoostTutorial(Tutorial& tutorial, TutorialConfigurator& configurator) = 0;
};

/// Runs one tutorial at a time: it walks its objectives, applies their steps one after the other, and records
/// what the player has completed.
///
/// Steps complete from inside their own start and from inside any game event, so every call here may be
/// re-entered, and a whole tutorial may end within one.
class TutorialManager final : public Watched {
 public:
  /// Called once; true when the tutorial was cancelled or refused.
  using EndCallback = Callback<void(bool)>;

  /// Seconds between two looks at whether a step that is shown is still available.
  static constexpr float kUpdateTime = 0.3f;
  // How long a step may stay unshown before it counts as unavailable.
  static constexpr float kNoTimeout = 100000;
  static constexpr float kGoalTimeout = 2;

  explicit TutorialManager(EventDispatcher& dispatcher);
  ~TutorialManager() override;

  /// Builds the catalogue anew. Both live until `Uninitialize`.
  void Init(Model::Game::GameData& gameData, UserData& userData);
  void Uninitialize();
  void Update();

  /// Also after one was cancelled.
  Event<> TutorialFinished;

  // ---- how it stands ----

  const Tutorial* GetCurrentTutorial() const { return _currentTutorial.get(); }
  const TutorialObjective* GetCurrentObjective() const { return _currentObjective; }
  TutorialStepController* GetCurrentStep() const;
  bool IsRunning(int tutorialId) const { return _currentTutorial && _currentTutorial->Id == tutorialId; }
  bool IsBattleTutorial() const;
  bool IsFinished(int tutorialId) const;
  /// One is running, or could start now.
  bool CheckPendingTutorials() const;
  bool IsTutorialObjectiveDeactivated(int objectiveId) const;
  /// Null before `Init` and after `Uninitialize`.
  AlliancesTutorialManager* GetTutorialAlliancesManager() const { return _alliances.get(); }
  TutorialViewController& GetViewController() const { return *_overlay; }

  // ---- starting; the callback isn't called for an id that the catalogue lacks ----

  bool StartTutorial(const std::shared_ptr<Tutorial>& tutorial, bool persistentTutorialProgress,
                     EndCallback endTutorialCallback, float applyStepTimeout);
  bool StartTutorialWithId(int id, bool persistentProgress = true, EndCallback endTutorialCallback = {});
  void CheckAndStartWaitingTutorials();
  /// From scratch, unless a training battle's lesson is running already.
  void StartMainTutorial();
  /// The first lesson that isn't finished. True where that needs the leagues' screen with its chest.
  bool TryToStartMainMiniTutorial();
  bool StartGoalTutorial(ITutorialGoal& goal, EndCallback endTutorialCallback);
  bool BoostGoalTutorial(ITutorialGoal& goal, EndCallback endTutorialCallback);
  void StartShowPushNotificationTutorial(const std::string& firstText, const std::string& secondText,
                                         EndCallback callback);
  void CancelCurrentTutorial();

  /// Its button restarts the game.
  static void ShowErrorPopup();

 private:
  using Controller = std::shared_ptr<TutorialStepController>;
  using Configure = bool (ITutorialGoal::*)(Tutorial&, TutorialConfigurator&);

  std::shared_ptr<Tutorial> FindTutorial(int id) const;
  bool StartConfiguredByGoal(int id, ITutorialGoal& goal, Configure configure,
                             EndCallback endTutorialCallback);
  void FinishTutorial(bool isCancelled);
  void OnCompleteTutorialAction(const KT::Common::Events::CompleteTutorialActionEvent& event);
  void OnBattleFinished();

  // The main tutorial.
  void FillTrainingChestIfNeeded(int battleId, bool pendingBattleChestToSee);
  void GrantFirstCardsIfNeeded();

  // Objectives.
  const TutorialObjective* Descend(const TutorialObjective& objective);
  const TutorialObjective* FindNextObjective();
  void ReportAutocompleted(const TutorialObjective& objective) const;
  void StartObjective(const TutorialObjective& objective);
  void OnObjectiveCompleted();
  void ApplyFunctionalities(const TutorialObjective& objective);
  void RestoreFunctionalities();

  // Steps.
  void LoadStepControllers(const TutorialObjective& objective);
  void DiscardStepControllers();
  void ApplyTutorialStepAtIndex(std::size_t index);
  void ApplyCurrentStep();
  void OnStepCompleted(TutorialStepController& step);
  bool IsLost(const TutorialStepController& current) const;
  void OnStepUnavailable(TutorialStepController& step);

  EventDispatcher& _dispatcher;
  Model::Game::GameData* _gameData = nullptr;
  UserData* _userData = nullptr;
  /// Guards the listeners, from `Init` to `Uninitialize`.
  std::unique_ptr<Watched> _listening;
  std::shared_ptr<TutorialViewController> _overlay;
  std::unique_ptr<TutorialConfigurator> _configurator;
  std::shared_ptr<AlliancesTutorialManager> _alliances;

  std::shared_ptr<Tutorial> _currentTutorial;
  EndCallback _endTutorialCallback;
  bool _persistentTutorialProgress = true;
  /// The path from the tutorial's root objective to the one that runs.
  std::vector<const TutorialObjective*> _tutorialObjectives;
  const TutorialObjective* _currentObjective = nullptr;
  std::vector<std::pair<GameFunctionalityType, bool>> _functionalitiesOldValues;

  std::vector<Controller> _stepControllers;
  std::size_t _tutorialStepIndex = 0;
  float _updateRemainingTime = 0;
  float _applyStepTimeout = 0;
  float _waitingForCurrentStepRemainingTime = 0;

  Provided<TutorialManager> _provided{this};
};

}  // namespace KT::BuildMap::Services

namespace KT {
using BuildMap::Services::TutorialManager;
}
