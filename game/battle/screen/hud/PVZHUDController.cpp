#include "game/battle/screen/hud/PVZHUDController.h"

#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "framework/core/math/RandomUtils.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/IBattleTutorial.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/net/BattleSimulator.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/popups/PopupQuestPauseViewController.h"
#include "game/battle/screen/hand/PVZHUDCardsPresenter.h"
#include "game/battle/screen/hand/PVZHUDDefensesPresenter.h"
#include "game/battle/screen/hand/PVZHUDPlayerPresenter.h"
#include "game/battle/screen/hud/PVZHUDPresenter.h"
#include "game/battle/screen/hud/ZIZEmotesViewPresenter.h"
#include "game/battle/screen/hud/ZIZReplayController.h"
#include "game/battle/screen/hud/ZIZTeamHUDPresenter.h"
#include "game/battle/screen/notices/ZIZNotificationsViewPresenter.h"
#include "game/battle/screen/result/BattleReport.h"
#include "game/battle/screen/result/ZIZVictoryDefeatController.h"
#include "game/battle/sim/BattlePositionsConverter.h"
#include "game/battle/sim/MapController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/ServiceLocator.h"
#include "game/services/preload/EBLObjectPool.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/loading/SceneTransitionManager.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

namespace ViewsManager = ::Game::DeterministicBattle::View::DeterministicBattleViewsManager;

/// The towers are announced first.
constexpr float kDealDelayWithDefenses = 1;
constexpr float kTimeBetweenFirstCards = 0.2f;

Routine DealCards(Ref<PVZHUDPlayerPresenter> hand, int count, bool waitsForDefenses) {
  if (waitsForDefenses) co_yield Seconds{kDealDelayWithDefenses};
  for (int slot = 0; slot < count && hand; slot++) {
    ZIZPlayerDragonCardPresenter* card = hand->GetDragonCardPositionFromList(slot);
    if (!card) continue;
    hand->GetCardsPresenter().MoveNewCardToDestination(*card, slot, true);
    co_yield Seconds{kTimeBetweenFirstCards};
  }
  Raise(Events::BattleHUDIShown());
}

}  // namespace

// ---- life ----

PVZHUDController::PVZHUDController()
    : _battleController(&*ServiceLocator::GetBattleController()),
      _presenter(Engine::Require(Engine::Find<PVZHUDPresenter>())),
      _showsAIDeck(Engine::Preferences::Get().GetInt("ShowIADeck") > 0) {
  const bool isReplay = BattleController::IsReplayMatch();
  _presenter->Initialize(*this, isReplay || (_showsAIDeck && _battleController->IsSinglePlayerMode()));
  _presenter->PauseButtonClicked.Add({this, &PVZHUDController::HandlePauseButtonClicked});
  _hands = _presenter->GetHands();
  for (const Ref<PVZHUDPlayerPresenter>& hand : _hands) {
    const bool isLocal = hand == _hands.front();
    hand->Initialize(*this, isLocal && !isReplay,
                     isLocal ? _battleController->GetPlayerTeam() : _battleController->GetEnemyTeam());
  }
}

void PVZHUDController::ShowView() {
  BaseViewController::ShowView();
  LeaveBreadcrumb("ZIZDeck " + std::to_string(ServiceLocator::GetUserData()->GetLevel()));
}

void PVZHUDController::InitViewData() {
  Listen<Events::ShowBattleHUD>({this, &PVZHUDController::ShowHUD});
  Listen<Events::EmotesTouch>({this, &PVZHUDController::OnEmotesTouch});
}

void PVZHUDController::CleanViewData() {
  _provided.Reset();
  _hands.clear();
  if (_presenter) Engine::Destroy(_presenter->GetObject());
  StopListening<Events::ShowBattleHUD>({this, &PVZHUDController::ShowHUD});
  StopListening<Events::EmotesTouch>({this, &PVZHUDController::OnEmotesTouch});
}

SceneObject* PVZHUDController::GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic*) {
  const PVZHUDPlayerPresenter* hand = type == UIElementType::DefenseButton ? FindHand(0) : nullptr;
  return hand ? hand->GetDefensesPresenter().GetDefenseButtonObject() : nullptr;
}

ZIZNotificationsViewPresenter& PVZHUDController::GetNotifications() const {
  return _presenter->GetNotifications();
}

void PVZHUDController::InitGUI(Callback<void()> callback) {
  _introCallback = std::move(callback);
  _presenter->PositionHUDElements();
  const auto& user = *ServiceLocator::GetUserData();
  const auto& teams = _battleController->GetMap()->GetTeams();
  _presenter->FindTeam(ETeamType::PLAYER)
      ->SetInitValues(ETeamType::PLAYER, BattleLooks::GetPlayerName(),
                      user.IsMainTutorialCompleted() ? user.Player.Level : user.GetLevel(),
                      *Engine::At(teams, _battleController->GetPlayerTeamIdx()));
  _presenter->FindTeam(ETeamType::ENEMY)
      ->SetInitValues(ETeamType::ENEMY, user.Opponent.Name, user.Opponent.Level,
                      *Engine::At(teams, _battleController->GetEnemyTeamIdx()));
  _presenter->Show({this, [this] {
                      const bool isFirst = ServiceLocator::GetUserData()->GetTrainingBattlesPlayed() == 0;
                      if (!isFirst || !Service<IBattleTutorial>()) SlideIn();
                    }});
  Raise(Events::ZIZLoaded());
}

void PVZHUDController::SlideIn() {
  if (_presenter) _presenter->AnimateAndShowBattleHUD({this, &PVZHUDController::ShowInitialCards});
}

// ---- the hands ----

PVZHUDPlayerPresenter* PVZHUDController::FindHand(int index) const {
  return index >= 0 && index < std::ssize(_hands) ? Engine::At(_hands, index).Get() : nullptr;
}

IBattleHand* PVZHUDController::GetHand(int index) const {
  return FindHand(index);
}

void PVZHUDController::ShowInitialCards() {
  _owesCards = ViewsManager::IsViewCreationDisabled();
  if (_owesCards) return;
  // Also after a return: the battle may have caught up before there was a HUD to tell.
  std::exchange(_introCallback, {})();

  const bool hasDefenses =
      !Engine::At(_battleController->GetMap()->GetTeams(), 0)->GetRegisteredDefenses().empty();
  for (const Ref<PVZHUDPlayerPresenter>& hand : _hands) {
    PVZHUDCardsPresenter& cards = hand->GetCardsPresenter();
    cards.ResetCards();
    const UnitCards inHand = hand->GetTeam().GetCardsInHand();
    for (int slot = 0; slot < std::ssize(inHand); slot++) {
      if (const UnitCard& card = Engine::At(inHand, slot)) cards.CreateNextCard(card, false, slot);
    }
    cards.CreateNextCard(hand->GetTeam().GetNextCard(), true, IHandCard::kNoSlot);
    // A hand is dealt again after a return, and its mirror has copied something by then.
    const UnitCard& played = hand->GetTeam().LastPlayed;
    if (auto* mirror = hand->GetMirrorCard(); mirror && played) mirror->MirrorDragonIfNeeded(*played);
    ServiceLocator::GetInstance()->Run(DealCards(hand, static_cast<int>(inHand.size()), hasDefenses));
  }
}

void PVZHUDController::SetCardsClickable(bool canBeClicked) const {
  for (const Ref<PVZHUDPlayerPresenter>& hand : _hands) {
    for (const auto& card : hand->GetCardsPresenter().GetCards()) card->SetCanBeClicked(canBeClicked);
  }
}

void PVZHUDController::UpdateMaxEnergy(ETeamType teamType, float maxEnergy) {
  if (auto* hand = FindHand(static_cast<int>(teamType))) hand->UpdateMaxEnergy(maxEnergy);
}

void PVZHUDController::UpdateEnergyBar(ETeamType teamType, float energy, float energyPercent,
                                       int manaCostUnitWaitingToBeDeployed) {
  if (auto* hand = FindHand(static_cast<int>(teamType)))
    hand->UpdateEnergyBar(energy, energyPercent, manaCostUnitWaitingToBeDeployed);
}

void PVZHUDController::HighlightDefense(int playerControllerIndex, int idx, bool defensesAvailable) {
  if (auto* hand = FindHand(_hands.size() > 1 ? playerControllerIndex : 0))
    hand->GetDefensesPresenter().HighlightDefense(idx, defensesAvailable);
}

bool PVZHUDController::WePressedAnActivatedDefense(int idx) const {
  const auto* hand = FindHand(0);
  return hand && hand->GetDefensesPresenter().WePressedAnActivatedDefense(idx);
}

void PVZHUDController::ForceClearPressedAnActivatedDefense(int idx) {
  if (auto* hand = FindHand(0)) hand->GetDefensesPresenter().ForceClearPressedAnActivatedDefense(idx);
}

void PVZHUDController::HideDefenseButtons() {
  for (const Ref<PVZHUDPlayerPresenter>& hand : _hands) hand->HideDefenseButtons();
}

// ---- the clock and the notices ----

void PVZHUDController::UpdateTimeLeft(int time) {
  _timeLeft = std::max(0, time / 1000);
  _presenter->UpdateTimeLeft(_timeLeft);
}

void PVZHUDController::ShowTime(bool active) const {
  _presenter->ShowTime(active);
}

void PVZHUDController::ShowCountDown(bool show) {
  _presenter->ShowCountDown(show);
}

void PVZHUDController::ShowNotice(BattleUIMessage message, Callback<void()> then) {
  // What came up while the battle was wound forward is no news any more.
  const bool isMissed = ViewsManager::IsViewCreationDisabled() || ViewsManager::HasReconnectionHappened();
  _presenter->ShowUIMessage(message, isMissed, std::move(then));
}

void PVZHUDController::ShowSuddenDeathInfo() {
  _isSuddenDeath = true;
  ShowNotice(BattleUIMessage::SuddenDeath, {this, [this] {
                                              // The banner may have fallen while the first notice stood.
                                              if (!_battleController->IsBattleEnded())
                                                ShowNotice(BattleUIMessage::ExtraTime);
                                            }});
}

void PVZHUDController::ShowGenericMessageUp(const std::string& message) {
  GetNotifications().ShowGenericMessageUp(message);
}

void PVZHUDController::ShowGenericMessageDown(const std::string& message) {
  GetNotifications().ShowGenericMessageDown(message);
}

// ---- the castles ----

void PVZHUDController::UpdateLife(ETeamType teamType, float life, float lifePercent, float firstHealth,
                                  float secondHealth, bool clampZero) {
  if (auto* team = _presenter->FindTeam(teamType))
    team->UpdateHealth(life, lifePercent, firstHealth, secondHealth, clampZero);
}

void PVZHUDController::UpdateShieldLife(ETeamType teamType, float life, float lifePercent) {
  if (auto* team = _presenter->FindTeam(teamType)) team->UpdateShieldHealth(life, lifePercent);
}

void PVZHUDController::NotifyBannerEarnt(const Utils::Fix64Vector& damagePosition, ETeamType teamType) {
  const bool isPlayers = teamType == ETeamType::PLAYER;
  BattleController& battle = *_battleController;
  BattleTeamController& player = battle.GetPlayerTeam();
  BattleTeamController& enemy = battle.GetEnemyTeam();
  BattleTeamController& loser = isPlayers ? enemy : player;
  const auto [x, y, z] = ::Game::DeterministicBattle::BattlePositionsConverter::GamePointToEngine(
      damagePosition, battle.IsLeftsidePlayer());

  _presenter->FindTeam(isPlayers ? ETeamType::ENEMY : ETeamType::PLAYER)->NotifyBannerEarnt();
  GetNotifications().ShowScore(isPlayers, {x, y, z}, loser.GetBannerLostNumber());
  loser.DestroyCastle();
  battle.AddColumn(isPlayers ? player : enemy, 0);

  if (isPlayers && ServiceLocator::GetUserData()->IsBattleInTrainingCamp() &&
      loser.GetBannerLostNumber() <= 2) {
    ShowEmote(1, Quarrow::Utils::RandomUtils::Range(static_cast<int>(EmoteType::TEXT_1),
                                                    static_cast<int>(EmoteType::COUNT)));
  }
}

// ---- emotes ----

bool PVZHUDController::IsEmotesPanelActive() const {
  return _presenter->GetEmotes().IsActive();
}

void PVZHUDController::ShowEmotesPanel(bool active) {
  _presenter->GetEmotes().ShowEmotesPanel(active);
}

void PVZHUDController::ShowEmote(int playerIndex, int emoteIndex) {
  ZIZEmotesViewPresenter& emotes = _presenter->GetEmotes();
  if (playerIndex != 0) return emotes.SetEnemyEmote(emoteIndex);
  emotes.ShowEmotesPanel(false);
  emotes.SetPlayerEmote(emoteIndex);
}

void PVZHUDController::OnEmotesTouch(const Events::EmotesTouch& e) {
  ShowEmote(0, e.EmoteIndex);
  if (_battleController->IsMultiplayerMode())
    Raise(::Game::Network::Events::SendEmoteEvent({_battleController->GetPlayerTeamIdx(), e.EmoteIndex}));
}

// ---- the end ----

void PVZHUDController::ShowVictoryPanel(FinishState finishState, int playerDragonPoints,
                                        int enemyDragonPoints, const std::string& battleUID) {
  DisableCards();
  // The outcome is reported before the animations: it counts for whoever leaves or is killed during them.
  const auto screen = Report(finishState, playerDragonPoints, enemyDragonPoints, battleUID);
  const Callback<void()> showScore{this, [screen] {
                                     ServiceLocator::GetEBLObjectPool()->DestroyPooledParticles();
                                     screen->ShowView();
                                   }};
  _presenter->PlayBattleEnd({_battleController.Get(), &BattleController::AnimateCameraOut},
                            {this, [this, showScore] { _presenter->AnimateAndHideBattleHUD(showScore); }});
}

std::shared_ptr<ZIZVictoryDefeatController> PVZHUDController::Report(FinishState finishState,
                                                                     int playerDragonPoints,
                                                                     int enemyDragonPoints,
                                                                     const std::string& battleUID) {
  const auto screen = Make<ZIZVictoryDefeatController>(battleUID);
  screen->OnBackToIslandButtonClicked.Add({this, &PVZHUDController::HandleExitButtonClicked});
  // The globals are in milliseconds and the clock is in seconds: the backend has always been told this
  // mixture.
  const int duration = BattleLooks::GetCombatGlobal("NormalGameTime") - _timeLeft +
                       (_isSuddenDeath ? BattleLooks::GetCombatGlobal("SuddenDeathTime") : 0);
  const BattleOutcome outcome{finishState, playerDragonPoints, enemyDragonPoints, duration};
  if (ServiceLocator::GetUserData()->IsBattleInTrainingCamp()) {
    screen->SetTrainingCampFinishState(outcome);
  } else if (BattleController::IsReplayMatch()) {
    screen->SetReplayFinishState(outcome);
  } else {
    screen->SetFinishState(outcome);
  }
  return screen;
}

// ---- pausing and leaving ----

void PVZHUDController::HandlePauseButtonClicked() {
  Raise(Events::TimeScaleEvent(0));
  _battleController->PauseGame();
  const auto popup = Make<PopupQuestPauseViewController>();
  popup->OnResumeButtonClicked.Add({this, &PVZHUDController::HandleResumeButtonClicked});
  popup->OnExitButtonClicked.Add({this, &PVZHUDController::OnExitButtonTraningCampClicked});
  popup->ShowView();
}

void PVZHUDController::HandleResumeButtonClicked() {
  _presenter->GetReplayController().RestoreSpeedAfterPause();
  _battleController->ResumeGame();
}

void PVZHUDController::OnExitButtonTraningCampClicked() {
  if (ServiceLocator::GetUserData()->IsBattleInTrainingCamp())
    BattleReport::ReportTrainingCamp(_battleController->GetBattleUID(), {}, true);
  HandleExitButtonClicked();
}

void PVZHUDController::HandleExitButtonClicked() {
  if (_battleController->IsMultiplayerMode()) {
    Raise(Events::MatckmakerStateChangedEvent(Events::MatchmakerSteps::BattleEndButtonClaimReal));
  } else if (ServiceLocator::GetUserData()->IsMainTutorialCompleted() &&
             !ServiceLocator::GetNetworkConnectionsController()->GetConnectAttemptUID().empty()) {
    Raise(Events::MatckmakerStateChangedEvent(Events::MatchmakerSteps::BattleEndButtonClaimAI));
  }
  Raise(Events::TimeScaleEvent(1));
  ExitGame();
}

void PVZHUDController::ExitGame() {
  auto& user = *ServiceLocator::GetUserData();
  if (!user.IsBattleInTrainingCamp()) BattleReport::ConsumeExtraMana();
  if (BattleController::IsReplayMatch()) {
    // Also one that is left in the middle leads back to the list.
    user.ComingFromBattle = Model::User::UserData::ComingFromScene::DovuzoVA;
    BattleController::SetIsReplayMatch(false);
    if (const auto simulator = ServiceLocator::GetBattleSimulator()) simulator->Dispose();
  }
  user.SetBattleInTrainingCamp(false);
  auto& connection = *ServiceLocator::GetNetworkConnectionsController();
  connection.ClearConnectID();
  if (connection.IsClientConnected()) connection.StopClient();
  SceneTransitionManager::SwitchToScene(KT::Common::Services::SceneNames::kBuildmap);
}

}  // namespace KT::BuildMap::UI::ZIZ
