#include "game/tutorials/manager/TutorialManager.h"

#include <ranges>

#include "engine/scene/Park.h"
#include "engine/scene/World.h"
#include "framework/attributes/AttrDic.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/TutorialEvents.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/manager/AlliancesTutorialManager.h"
#include "game/tutorials/manager/OverlaySteps.h"
#include "game/tutorials/manager/TutorialConfigurator.h"
#include "game/tutorials/model/Lessons.h"
#include "game/tutorials/model/TutorialObjectives.h"
#include "game/tutorials/view/TutorialViewController.h"
#include "game/ui/errors/PopupErrorViewController.h"

namespace KT::BuildMap::Services {
namespace {

using namespace KT::Common::Tutorials;

bool IsWaiting(const std::shared_ptr<Tutorial>& tutorial) {
  return !tutorial->CheckCompleted() && tutorial->CanStart(false);
}

void RecordWithSubObjectives(UserData& userData, const TutorialObjective& objective) {
  Record(userData, objective.Id);
  for (const auto& below : objective.SubObjectives) RecordWithSubObjectives(userData, *below);
}

bool CanBeApplied(const TutorialStepController& step) {
  return !step.IsCompleted() || step.CanBeAppliedMoreThanOnce();
}

}  // namespace

// ---- life ----

TutorialManager::TutorialManager(EventDispatcher& dispatcher)
    : _dispatcher(dispatcher),
      _overlay(Make<TutorialViewController>()),
      _configurator(std::make_unique<TutorialConfigurator>()) {}

TutorialManager::~TutorialManager() = default;

void TutorialManager::Init(Model::Game::GameData& gameData, UserData& userData) {
  Uninitialize();
  _configurator->Init(gameData, userData);
  _gameData = &gameData;
  _userData = &userData;
  _listening = std::make_unique<Watched>();

  gameData.SetTutorials(CreateTutorials(gameData));
  for (const auto& tutorial : gameData.GetTutorials()) {
    tutorial->Init(userData);
    if (tutorial->CheckCompleted()) continue;
    tutorial->StartTutorialConditionMet.Add(
        {_listening.get(), [this, id = tutorial->Id] { StartTutorialWithId(id); }});
    tutorial->RegisterStartEventConditions(_dispatcher);
  }
  Quarrow::ScriptEvents::AddListener<Events::CompleteTutorialActionEvent>(
      _dispatcher, {_listening.get(), [this](const auto& event) { OnCompleteTutorialAction(event); }});
  Quarrow::ScriptEvents::AddListener<Events::BattleFinishedEvent>(
      _dispatcher, {_listening.get(), [this](const auto&) { OnBattleFinished(); }});
  _alliances = Make<AlliancesTutorialManager>(userData, *this, _dispatcher);
}

void TutorialManager::Uninitialize() {
  if (!_listening) return;
  // From here on nothing starts, whatever the cancelled step brings back to the screen.
  _listening.reset();
  CancelCurrentTutorial();
  for (const auto& tutorial : _gameData->GetTutorials())
    tutorial->UnregisterStartEventConditions(_dispatcher);
  _alliances = nullptr;
}

void TutorialManager::Update() {
  if (!GetCurrentStep()) return;
  const float seconds = Engine::World::Get().GetTime().GetDelta();
  const Controller step = _stepControllers[_tutorialStepIndex];
  _updateRemainingTime -= seconds;
  if (_updateRemainingTime > 0 && step->IsApplied()) return;

  _updateRemainingTime = kUpdateTime;
  for (const Controller& controller : _stepControllers) controller->UpdateAvailability();
  if (step->IsApplied()) {
    _waitingForCurrentStepRemainingTime = _applyStepTimeout;
    if (!step->IsAvailable()) OnStepUnavailable(*step);
    return;
  }
  _waitingForCurrentStepRemainingTime -= seconds;
  ApplyCurrentStep();
  TutorialStepController* current = GetCurrentStep();
  if (current && (_waitingForCurrentStepRemainingTime <= 0 || IsLost(*current))) OnStepUnavailable(*current);
}

/// What an earlier step had opened may have closed before this one could be shown.
bool TutorialManager::IsLost(const TutorialStepController& current) const {
  const auto leadsBack = [](const Controller& earlier) {
    return earlier->CanBeAppliedMoreThanOnce() && earlier->IsAvailable();
  };
  return !current.IsApplied() &&
         std::ranges::any_of(_stepControllers | std::views::take(_tutorialStepIndex), leadsBack);
}

// ---- how it stands ----

TutorialStepController* TutorialManager::GetCurrentStep() const {
  return _tutorialStepIndex < _stepControllers.size() ? _stepControllers[_tutorialStepIndex].get() : nullptr;
}

bool TutorialManager::IsBattleTutorial() const {
  return IsRunning(Tutorial::kMainBattle1Id) || IsRunning(Tutorial::kMainBattle2Id) ||
         IsRunning(Tutorial::kMainBattle3Id);
}

bool TutorialManager::IsFinished(int tutorialId) const {
  return IsRecorded(*Engine::Require(_userData), tutorialId);
}

bool TutorialManager::CheckPendingTutorials() const {
  return _currentTutorial || (_gameData && std::ranges::any_of(_gameData->GetTutorials(), IsWaiting));
}

bool TutorialManager::IsTutorialObjectiveDeactivated(int objectiveId) const {
  return std::ranges::count(_gameData->GetGlobals().GetIntList("DeactivatedTutorialObjectives"),
                            objectiveId) > 0;
}

std::shared_ptr<Tutorial> TutorialManager::FindTutorial(int id) const {
  if (!_gameData) return nullptr;
  const auto found = std::ranges::find(_gameData->GetTutorials(), id, &Tutorial::Id);
  return found == _gameData->GetTutorials().end() ? nullptr : *found;
}

// ---- starting and ending ----

bool TutorialManager::StartTutorial(const std::shared_ptr<Tutorial>& tutorial,
                                    bool persistentTutorialProgress, EndCallback endTutorialCallback,
                                    float applyStepTimeout) {
  // It is uninitialised while another player's island is visited.
  if (!_listening || IsTutorialObjectiveDeactivated(tutorial->TutorialObjective->Id)) return false;

  const auto configured = tutorial->CheckCompleted() ? nullptr : _configurator->ConfigureTutorial(tutorial);
  if (configured && _currentTutorial &&
      (_currentTutorial->AbortOnUnavailableStep || configured->CanInterruptOtherTutorials))
    CancelCurrentTutorial();
  if (!configured || _currentTutorial) {
    endTutorialCallback(true);
    return false;
  }

  _currentTutorial = configured;
  _endTutorialCallback = std::move(endTutorialCallback);
  _persistentTutorialProgress = persistentTutorialProgress;
  _applyStepTimeout = _waitingForCurrentStepRemainingTime = applyStepTimeout;
  _overlay->ShowView();
  StartObjective(*Descend(*configured->TutorialObjective));
  return true;
}

bool TutorialManager::StartTutorialWithId(int id, bool persistentProgress, EndCallback endTutorialCallback) {
  const auto tutorial = FindTutorial(id);
  return tutorial && StartTutorial(tutorial, persistentProgress, std::move(endTutorialCallback), kNoTimeout);
}

void TutorialManager::CheckAndStartWaitingTutorials() {
  if (_currentTutorial) return;
  for (const auto& tutorial : _gameData->GetTutorials()) {
    if (IsWaiting(tutorial) && StartTutorial(tutorial, true, {}, kNoTimeout)) return;
  }
}

bool TutorialManager::StartGoalTutorial(ITutorialGoal& goal, EndCallback endTutorialCallback) {
  return StartConfiguredByGoal(goal.GetTutorialId(), goal, &ITutorialGoal::ConfigureTutorial,
                               std::move(endTutorialCallback));
}

bool TutorialManager::BoostGoalTutorial(ITutorialGoal& goal, EndCallback endTutorialCallback) {
  return StartConfiguredByGoal(goal.GetBoostTutorialId(), goal, &ITutorialGoal::ConfigureBoostTutorial,
                               std::move(endTutorialCallback));
}

bool TutorialManager::StartConfiguredByGoal(int id, ITutorialGoal& goal, Configure configure,
                                            EndCallback endTutorialCallback) {
  const auto original = FindTutorial(id);
  if (!original) return false;
  const auto tutorial = original->Clone();
  if (!(goal.*configure)(*tutorial, *_configurator)) {
    endTutorialCallback(true);
    return false;
  }
  tutorial->AbortOnUnavailableStep = true;
  if (_currentTutorial && _currentTutorial->AbortOnUnavailableStep) CancelCurrentTutorial();
  StartTutorial(tutorial, false, std::move(endTutorialCallback), kGoalTimeout);
  return true;
}

void TutorialManager::StartShowPushNotificationTutorial(const std::string& firstText,
                                                        const std::string& secondText, EndCallback callback) {
  const auto original = FindTutorial(Tutorial::kShowPushNotificationTutorialId);
  if (!original) return;
  const auto tutorial = original->Clone();
  tutorial->AbortOnUnavailableStep = true;
  if (_configurator->ConfigureShowPushNotificationTutorial(*tutorial, firstText, secondText))
    StartTutorial(tutorial, false, std::move(callback), kNoTimeout);
}

void TutorialManager::CancelCurrentTutorial() {
  if (!_currentTutorial) return;
  RestoreFunctionalities();
  if (TutorialStepController* step = GetCurrentStep()) step->Unapply();
  _overlay->HideAndDestroy();
  FinishTutorial(true);
}

void TutorialManager::FinishTutorial(bool isCancelled) {
  // All is cleared before the callback, which may start the next tutorial.
  DiscardStepControllers();
  _tutorialObjectives.clear();
  _currentObjective = nullptr;
  Engine::Park(std::exchange(_currentTutorial, nullptr));
  std::exchange(_endTutorialCallback, {})(isCancelled);
  TutorialFinished();
}

void TutorialManager::OnCompleteTutorialAction(const Events::CompleteTutorialActionEvent& event) {
  const int id = event.ActionData ? event.ActionData->Get<int>("TutorialId") : 0;
  const auto tutorial = id >= 1 ? FindTutorial(id) : nullptr;
  if (!tutorial) return;
  RecordWithSubObjectives(*_userData, *tutorial->TutorialObjective);
  // This lesson's chest opens in the next frame, and saves both at once.
  if (id != Tutorial::kTutorialAllianceRewardId) _userData->SaveState();
}

/// A training battle's victory is booked by now, and counts for whoever leaves while it is celebrated.
void TutorialManager::OnBattleFinished() {
  if (!IsBattleTutorial() || !_userData->PendingTrainingBattleWon) return;
  RecordWithSubObjectives(*_userData, *_currentTutorial->TutorialObjective);
  _userData->SaveState();
}

void TutorialManager::ShowErrorPopup() {
  Make<PopupSyncErrorViewController>()->ShowView();
}

// ---- objectives ----

const TutorialObjective* TutorialManager::Descend(const TutorialObjective& objective) {
  _tutorialObjectives.push_back(&objective);
  for (const auto& below : objective.SubObjectives) {
    if (!below->CheckCompleted(*_userData)) return Descend(*below);
  }
  return &objective;
}

/// Null when the root objective is over. A parent's own steps come after all of its sub-objectives.
const TutorialObjective* TutorialManager::FindNextObjective() {
  const TutorialObjective* finished = _tutorialObjectives.back();
  _tutorialObjectives.pop_back();
  if (_tutorialObjectives.empty()) return nullptr;

  const TutorialObjective* parent = _tutorialObjectives.back();
  bool isPast = false;
  for (const auto& sibling : parent->SubObjectives) {
    if (!isPast) {
      isPast = sibling.get() == finished;
    } else if (sibling->CheckCompleted(*_userData)) {
      ReportAutocompleted(*sibling);
    } else {
      return Descend(*sibling);
    }
  }
  return parent;
}

void TutorialManager::ReportAutocompleted(const TutorialObjective& objective) const {
  for (const auto& below : objective.SubObjectives) ReportAutocompleted(*below);
  if (!objective.SubObjectives.empty()) return;
  for (const auto& step : objective.Steps) ReportStep(_dispatcher, *_currentTutorial, *step, true);
}

void TutorialManager::StartObjective(const TutorialObjective& objective) {
  _updateRemainingTime = kUpdateTime;
  _currentObjective = &objective;
  DiscardStepControllers();
  if (!objective.CheckCompleted(*_userData)) LoadStepControllers(objective);
  if (_stepControllers.empty()) return OnObjectiveCompleted();

  ApplyFunctionalities(objective);
  _stepControllers.front()->UpdateAvailability();
  ApplyTutorialStepAtIndex(0);
}

void TutorialManager::OnObjectiveCompleted() {
  if (_persistentTutorialProgress) Record(*_userData, _currentObjective->Id);
  RestoreFunctionalities();
  if (const TutorialObjective* next = FindNextObjective()) return StartObjective(*next);

  const int id = _currentTutorial->Id;
  const bool leadsOn = id >= Tutorial::kMainBattle1Id && id <= Tutorial::kMainNameId;
  // The next lesson takes the overlay over, with its darkness.
  if (!leadsOn) _overlay->HideAndDestroy();
  FinishTutorial(false);
  if (id == Tutorial::kTutorialJoinAllianceId) {
    _alliances->TryToStartSomeAllianceTutorial();
  } else if (id == Tutorial::kMainTutorialId) {
    _dispatcher.Raise(Events::MainTutorialFinishedEvent());
    _userData->SaveState();
  } else if (leadsOn) {
    TryToStartMainMiniTutorial();
    if (!_currentTutorial) _overlay->HideAndDestroy();
    _userData->SaveState();
  }
}

void TutorialManager::ApplyFunctionalities(const TutorialObjective& objective) {
  RestoreFunctionalities();
  const auto set = [this](GameFunctionalityType feature, bool isEnabled) {
    auto& features = *ServiceLocator::GetGameFunctionalityConfiguration();
    _functionalitiesOldValues.emplace_back(feature, features.IsFunctionalityEnabled(feature));
    features.SetFunctionalityEnabled(feature, isEnabled);
  };
  for (const auto feature : objective.DisabledFunctionalities) set(feature, false);
  for (const auto feature : objective.EnabledFunctionalities) set(feature, true);
  _dispatcher.Raise(Events::ChangedGameFunctionalityConfigurationEvent());
}

void TutorialManager::RestoreFunctionalities() {
  for (const auto& [feature, wasEnabled] : std::exchange(_functionalitiesOldValues, {}))
    ServiceLocator::GetGameFunctionalityConfiguration()->SetFunctionalityEnabled(feature, wasEnabled);
  _dispatcher.Raise(Events::ChangedGameFunctionalityConfigurationEvent());
}

// ---- steps ----

void TutorialManager::LoadStepControllers(const TutorialObjective& objective) {
  TutorialStepShowTextController* texts = nullptr;
  for (const auto& step : objective.Steps) {
    if (texts && step->Type == TutorialStepType::ShowText) {
      texts->AddTextStep(dynamic_cast<TutorialStepShowText&>(*step));
      continue;
    }
    const Controller made = TutorialStepController::Create(*_currentTutorial, *step, *_overlay, _dispatcher);
    texts = dynamic_cast<TutorialStepShowTextController*>(made.get());
    if (!made) continue;
    made->StepCompleted.Add({this, [this, &sender = *made] { OnStepCompleted(sender); }});
    made->StepUnavailable.Add({this, [this, &sender = *made] { OnStepUnavailable(sender); }});
    _stepControllers.push_back(made);
  }
}

void TutorialManager::DiscardStepControllers() {
  for (const Controller& controller : std::exchange(_stepControllers, {})) {
    controller->UnregisterEvents();
    Engine::Park(controller);
  }
  _tutorialStepIndex = 0;
}

void TutorialManager::ApplyTutorialStepAtIndex(std::size_t index) {
  while (index < _stepControllers.size() && !CanBeApplied(*_stepControllers[index])) index++;
  if (index >= _stepControllers.size()) return OnObjectiveCompleted();
  _tutorialStepIndex = index;
  ApplyCurrentStep();
}

/// A step that isn't available waits for the next update, unless it may be passed over.
void TutorialManager::ApplyCurrentStep() {
  for (std::size_t index = _tutorialStepIndex; index < _stepControllers.size(); index++) {
    TutorialStepController& controller = *_stepControllers[index];
    const TutorialStep& step = controller.GetTutorialStep();
    if (controller.IsAvailable()) {
      if (step.AutoCompleteOnAvailable) return ApplyTutorialStepAtIndex(index + 1);
      _tutorialStepIndex = index;
      return controller.Apply();
    }
    if (!step.CanBeSkipped || !(controller.IsCompleted() || step.IsOptional)) return;
  }
}

void TutorialManager::OnStepCompleted(TutorialStepController& step) {
  ReportStep(_dispatcher, *_currentTutorial, step.GetTutorialStep());
  const auto* text = dynamic_cast<const TutorialStepShowText*>(&step.GetTutorialStep());
  if (GetCurrentStep() == &step && !(text && text->Keep)) step.Unapply();
  if (GetCurrentStep() == &step) ApplyTutorialStepAtIndex(_tutorialStepIndex + 1);
}

void TutorialManager::OnStepUnavailable(TutorialStepController& step) {
  if (!_currentTutorial) return;
  if (_currentTutorial->AbortOnUnavailableStep) {
    if (_persistentTutorialProgress) Record(*_userData, _currentObjective->Id);
    return CancelCurrentTutorial();
  }
  if (_tutorialStepIndex == 0 || GetCurrentStep() != &step) return;

  step.Unapply();
  std::size_t index = _tutorialStepIndex - 1;
  while (index > 0 && !(_stepControllers[index]->IsAvailable() && CanBeApplied(*_stepControllers[index])))
    index--;
  ApplyTutorialStepAtIndex(index);
}

}  // namespace KT::BuildMap::Services
