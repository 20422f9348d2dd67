#include "game/battle/screen/hud/PVZHUDPresenter.h"

#include "engine/ui/Pointer.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/screen/hand/PVZHUDPlayerPresenter.h"
#include "game/battle/screen/hud/PVZHUDController.h"
#include "game/battle/screen/hud/ZIZEmotesViewPresenter.h"
#include "game/battle/screen/hud/ZIZReplayController.h"
#include "game/battle/screen/hud/ZIZTeamHUDPresenter.h"
#include "game/battle/screen/notices/ZIZNotificationsViewPresenter.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/BattleEvents.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

namespace ViewsManager = ::Game::DeterministicBattle::View::DeterministicBattleViewsManager;

constexpr float kSlideTime = 1;
const Vector3 kOverTheSecondHand{0, 126, 0};

ENGINE_REGISTER([] { Engine::Register<PVZHUDPresenter>("KT.BuildMap.UI.ZIZ.PVZHUDPresenter"); });

}  // namespace

void PVZHUDPresenter::AwakeEngineMsg() {
  _pauseButton->GetObject()->SetIsActive(true);
  _replayController->GetObject()->SetIsActive(true);
  _timeLeft->SetText({});
  // Training battles have no clock: it appears with the first time that it is told.
  _timeGrp->SetAlpha(0);
}

void PVZHUDPresenter::Initialize(PVZHUDController& hudController, bool showsBothHands) {
  _hudController = &hudController;
  _showsBothHands = showsBothHands;
  _onePlayerHUD->SetIsActive(!showsBothHands);
  _twoPlayersHUD->SetIsActive(showsBothHands);
  if (showsBothHands) {
    Engine::Transform& icon = _emotesIcon->GetTransform();
    icon.SetLocalPosition(icon.GetLocalPosition() + kOverTheSecondHand);
  }
  _replayController->PauseButtonClicked.Add({this, [this] { PauseButtonClicked(); }});
  if (!ServiceLocator::GetGUIController()->IsAspectRatioBaseTablet())
    _topUIGroup->GetTransform().SetLocalScale(Vector3::One() * _iphoneScale);
  _emotes->Initialize();
  _notifications->Initialize();
  const bool isTutorialCompleted = ServiceLocator::GetUserData()->IsMainTutorialCompleted();
  ChangeTimer(isTutorialCompleted ? Localize("HUD_COMBAT_TIME_LEFT_TITLE_KEY") : std::string());
}

void PVZHUDPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  _playerTeam->Show();
  _enemyTeam->Show();
  const auto& user = *ServiceLocator::GetUserData();
  _emotesIcon->SetIsActive(!user.IsBattleInTrainingCamp() && user.IsMainTutorialCompleted() &&
                           !BattleController::IsReplayMatch());
  if (_showsBothHands) {
    _replayController->Show();
  } else if (user.IsBattleInTrainingCamp()) {
    _pauseButton->Show();
  }
}

ZIZTeamHUDPresenter* PVZHUDPresenter::FindTeam(ETeamType teamType) const {
  if (teamType == ETeamType::PLAYER) return _playerTeam.Get();
  return teamType == ETeamType::ENEMY ? _enemyTeam.Get() : nullptr;
}

// ---- coming and going ----

void PVZHUDPresenter::PositionHUDElements() const {
  for (const auto& element : _animatingElements) element.SetInitialPosition();
}

void PVZHUDPresenter::AnimateAndShowBattleHUD(Callback<void()> callback) {
  Run(AnimateHUD(std::move(callback), true));
}

void PVZHUDPresenter::AnimateAndHideBattleHUD(Callback<void()> callback) {
  if (!_showsBothHands) {
    Run(AnimateHUD(std::move(callback), false));
    return;
  }
  _topUIGroup->SetIsActive(false);
  _twoPlayersHUD->SetIsActive(false);
  _emotesIcon->SetIsActive(false);
  _replayController->GetObject()->SetIsActive(false);
  callback();
}

Routine PVZHUDPresenter::AnimateHUD(Callback<void()> callback, bool easeIn) {
  const auto& elements = easeIn ? _animatingElements : _animatingElementsOut;
  for (const auto& element : elements) element.StartMoving();
  co_yield Seconds{kSlideTime};
  callback();
  if (easeIn) co_return;
  for (const auto& element : elements) {
    if (element.ObjectToMove) element.ObjectToMove->SetIsActive(false);
  }
}

void PVZHUDPresenter::PlayBattleEnd(Callback<void()> cameraCallback, Callback<void()> finishCallback) {
  _pauseButton->GetObject()->SetIsActive(false);
  _redPulse->GetObject()->SetIsActive(false);
  _countDownAnimation->GetObject()->SetIsActive(false);
  ShowCountDown(false);
  for (ZIZTeamHUDPresenter* team : {_playerTeam.Get(), _enemyTeam.Get()})
    team->SetAnimationFinishedCallback({this, [this] { _animationsFinished++; }});
  _notifications->ShowGameOver(_animationsFinished, std::move(cameraCallback), std::move(finishCallback));
}

// ---- the clock ----

void PVZHUDPresenter::UpdateTimeLeft(int time) {
  if (_countDownLabel->GetObject()->IsActive() && std::exchange(_lastTime, time) != time) {
    _countDownLabel->SetText(std::to_string(time));
    _countDownAnimation->PlayAnimation(AnimationPlayer::AnimationType::In);
    if (time > 0) ViewsManager::RaiseNewsSound(Sounds::LastTenSecondsSound);
  }
  if (std::exchange(_shownTime, time) == time) return;
  _timeGrp->SetAlpha(1);
  _timeLeft->SetText(Utils::GameTimeUtils::FormatTimeForBattle(static_cast<float>(time)));
}

void PVZHUDPresenter::ShowTime(bool active) const {
  _timeGrp->GetObject()->SetIsActive(active);
}

void PVZHUDPresenter::ShowCountDown(bool show) const {
  _countDownLabel->GetObject()->SetIsActive(show);
}

void PVZHUDPresenter::ChangeTimer(const std::string& title) {
  _timeTitle->SetText(title);
  _timeLeft->SetColor(Color::White());
}

void PVZHUDPresenter::ShowUIMessage(BattleUIMessage uiMessage, bool ignoreText, Callback<void()> callback) {
  if (!ignoreText) _notifications->InitializeUIMessage(uiMessage, std::move(callback));
  switch (uiMessage) {
    case BattleUIMessage::SecondsLeft:
      _timeLeft->SetColor(_colorRed);
      break;
    case BattleUIMessage::SuddenDeath:
      ChangeTimer(Localize("HUD_COMBAT_OVERTIME_TITLE_KEY"));
      ShowRedImagePulse();
      break;
    case BattleUIMessage::DoubleMana:
      ShowDoubleManaImage();
      break;
    case BattleUIMessage::ExtraTime:
      break;
  }
}

void PVZHUDPresenter::ShowUIMessageExtraTime() {
  ShowUIMessage(BattleUIMessage::ExtraTime, ViewsManager::IsViewCreationDisabled(),
                {this, &PVZHUDPresenter::ShowRedImagePulse});
}

void PVZHUDPresenter::ShowDoubleManaImage() {
  _doubleManaLabel->SetText(BattleLooks::DescribeManaRefill());
  _doubleManaAnimation->GetObject()->SetIsActive(true);
  _doubleManaAnimation->PlayAnimation(AnimationPlayer::AnimationType::In);
}

void PVZHUDPresenter::ShowRedImagePulse() {
  _redPulse->SetColor({1, 0, 0, 0});
  _redPulse->GetObject()->SetIsActive(true);
}

// ---- buttons ----

void PVZHUDPresenter::OnPauseButtonClicked() {
  RaiseButtonSound("ShopCategory");
  PauseButtonClicked();
}

void PVZHUDPresenter::OnEmotesButtonClicked() {
  if (!Engine::Pointer::Get().IsSecondClick() && !_hudController->GetHands().front()->IsCardDragging())
    _emotes->ShowEmotesPanel(!_emotes->IsActive());
}

}  // namespace KT::BuildMap::UI::ZIZ
