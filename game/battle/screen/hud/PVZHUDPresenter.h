#pragma once

#include "game/battle/screen/Forward.h"
#include "game/ui/motion/Flights.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The view of the battle's HUD: it holds the hands, both castles' bars, the notices and the emotes, and
/// shows the clock itself.
class PVZHUDPresenter final : public BaseViewPresenter {
 public:
  /// Its own pause button, or that of a replay.
  Event<> PauseButtonClicked;

  /// With both hands come the controls of a replay.
  void Initialize(PVZHUDController& hudController, bool showsBothHands);
  void Show(Callback<void()> endAnimationCallback = {}) override;

  const std::vector<Ref<PVZHUDPlayerPresenter>>& GetHands() const {
    return _showsBothHands ? _twoPlayersPresenter : _onePlayerPresenter;
  }
  /// Null for what is neither side.
  ZIZTeamHUDPresenter* FindTeam(ETeamType teamType) const;
  ZIZNotificationsViewPresenter& GetNotifications() const { return *_notifications; }
  ZIZEmotesViewPresenter& GetEmotes() const { return *_emotes; }
  ZIZReplayController& GetReplayController() const { return *_replayController; }

  // ---- coming and going; a slide calls back after a second ----

  /// Outside the screen.
  void PositionHUDElements() const;
  void AnimateAndShowBattleHUD(Callback<void()> callback);
  /// With both hands nothing slides, and it calls back at once.
  void AnimateAndHideBattleHUD(Callback<void()> callback);
  void PlayBattleEnd(Callback<void()> cameraCallback, Callback<void()> finishCallback);

  // ---- the clock ----

  /// In whole seconds.
  void UpdateTimeLeft(int time);
  void ShowTime(bool active) const;
  void ShowCountDown(bool show) const;
  /// With `ignoreText` only the HUD's look changes, and nothing calls back.
  void ShowUIMessage(BattleUIMessage uiMessage, bool ignoreText, Callback<void()> callback = {});
  void ShowUIMessageExtraTime();

  void OnPauseButtonClicked();
  void OnEmotesButtonClicked();

 private:
  void AwakeEngineMsg() override;
  Routine AnimateHUD(Callback<void()> callback, bool easeIn);
  void ChangeTimer(const std::string& title);
  void ShowDoubleManaImage();
  void ShowRedImagePulse();

  Ref<SceneObject> _topUIGroup;
  /// Of the top group, on screens that aren't shaped like a tablet's.
  float _iphoneScale = 1.2f;
  Ref<SceneObject> _onePlayerHUD;
  Ref<SceneObject> _twoPlayersHUD;
  std::vector<Ref<PVZHUDPlayerPresenter>> _onePlayerPresenter;
  std::vector<Ref<PVZHUDPlayerPresenter>> _twoPlayersPresenter;
  Ref<ZIZTeamHUDPresenter> _playerTeam;
  Ref<ZIZTeamHUDPresenter> _enemyTeam;
  Ref<ZIZNotificationsViewPresenter> _notifications;
  Ref<ZIZEmotesViewPresenter> _emotes;
  Ref<SceneObject> _emotesIcon;
  Ref<ZIZReplayController> _replayController;
  Ref<BaseViewPresenter> _pauseButton;
  Ref<Widget> _timeGrp;
  Ref<Label> _timeTitle;
  Ref<Label> _timeLeft;
  Ref<Label> _countDownLabel;
  Ref<AnimationPlayer> _countDownAnimation;
  Ref<AnimationPlayer> _doubleManaAnimation;
  Ref<Label> _doubleManaLabel;
  Ref<Sprite> _redPulse;
  std::vector<Utils::MoveFromToElementInTime> _animatingElements;
  std::vector<Utils::MoveFromToElementInTime> _animatingElementsOut;
  Color _colorRed{246 / 255.f, 35 / 255.f, 55 / 255.f, 1};

  Ref<PVZHUDController> _hudController;
  bool _showsBothHands = false;
  // The seconds that the clock and the count-down show.
  int _shownTime = -1;
  int _lastTime = 0;
  /// How many of the two castles' bars have finished with their banners.
  int _animationsFinished = 0;

  BOOST_DESCRIBE_CLASS(PVZHUDPresenter, (BaseViewPresenter), (OnPauseButtonClicked, OnEmotesButtonClicked),
                       (),
                       (_topUIGroup, _iphoneScale, _onePlayerHUD, _twoPlayersHUD, _onePlayerPresenter,
                        _twoPlayersPresenter, _playerTeam, _enemyTeam, _notifications, _emotes, _emotesIcon,
                        _replayController, _pauseButton, _timeGrp, _timeTitle, _timeLeft, _countDownLabel,
                        _countDownAnimation, _doubleManaAnimation, _doubleManaLabel, _redPulse,
                        _animatingElements, _animatingElementsOut, _colorRed))
};

}  // namespace KT::BuildMap::UI::ZIZ
