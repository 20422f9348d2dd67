#pragma once

#include "engine/tween/Curve.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Common::GUI {
class UILabelValueIncreaser;
}

namespace KT::BuildMap::UI::Leagues {

class LeagueLadder;

/// How the prizes of a battle are brought in, in seconds.
struct PrizeTimings {
  float TimeInitialAnimationDelay = 0.5f;
  float TimeChestAppearTime = 0.4f;
  float TimeChestMovement = 0.4f;
  float TimeFlagSpawnWaitBetweenAnimations = 0.3f;
  float TimeFlagIn = 0.5f;
  float TimeFlagMovement = 0.5f;
  float TimeHammersAnimate = 0.3f;
  float TimeHammersNumberAnimate = 0.3f;
  float TimeLeagueWaitForChanging = 1;
  float RadiusSpawnFlags = 0.2f;
  float RadiusSpawnHammers = 0.2f;
  float FinalFlagScale = 0.5f;
  Engine::Easing CurveMovementChest = Engine::Ease::InOutCubic;
  Engine::Easing CurveMovementFlags = Engine::Ease::InBack;
  Engine::Easing CurveScaleFlags = Engine::Ease::InQuad;
};
BOOST_DESCRIBE_STRUCT(PrizeTimings, (),
                      (TimeInitialAnimationDelay, TimeChestAppearTime, TimeChestMovement,
                       TimeFlagSpawnWaitBetweenAnimations, TimeFlagIn, TimeFlagMovement, TimeHammersAnimate,
                       TimeHammersNumberAnimate, TimeLeagueWaitForChanging, RadiusSpawnFlags,
                       RadiusSpawnHammers, FinalFlagScale, CurveMovementChest, CurveMovementFlags,
                       CurveScaleFlags))

/// The widgets around the ladder.
class LeagueNRewardsViewPresenter final : public BaseViewPresenter {
 public:
  Event<> BackButtonClicked;
  Event<> GemsButtonClicked;
  Event<> BattleButtonTouch;
  Event<> EditDeckButtonTouch;
  Event<> EditDefensesButtonTouch;
  Event<> OnLeaderboardsButtonClickedEvent;

  /// Shows what the player has, and which buttons are theirs to press.
  void Fill();
  void ShowTrophies();
  void SetGems(int gems);
  void SetHammers(int hammers);
  void SetBattleText(std::string text);
  /// New cards, or else those that can go up a level.
  void ShowNewUpgradeBadges();
  /// What mates have given for the next battle, once it is complete.
  void ShowBonusMana();
  /// Says so where a victory would bring no chest, since all places are taken.
  void ShowChestRoom();
  void ShowBattleGroupAnimated();
  /// Off, nothing on the screen can be touched.
  void SetIsTouchable(bool isTouchable);
  /// Until the screen can be touched again, its buttons look as deaf as they are.
  void ShadeButtons() { _buttonsShade->SetIsActive(true); }
  void ActivateBackgroundCollider(bool active);
  /// Hammers fly from a point of the world to their counter, which counts them in.
  void ShowHammersAnimation(int hammersEarned, const Vector3& origin);

  // The counters may stand in front of a popup. -1 puts them back.
  void SetResourceBarDepth(int depth);
  void SetResourceBarLayer(int layer);

  LeagueLadder& GetLadder() const { return *_ladder; }
  const PrizeTimings& GetTimings() const { return _timings; }
  SceneObject* GetBackButton() const { return _backBtn.Get(); }
  SceneObject* GetBattleButton() const { return _battleBtn.Get(); }

 private:
  using Counter = KT::Common::GUI::UILabelValueIncreaser;

  void AwakeEngineMsg() override;
  void FitLadder();
  Routine WaitForConnection();
  Routine CountHammers(int from, int to);

  void OnBackButtonClicked() { BackButtonClicked(); }
  void OnGemsPlusButtonClicked() { GemsButtonClicked(); }
  void OnBattleButtonTouch() { BattleButtonTouch(); }
  void OnEditDeckButtonTouch() { EditDeckButtonTouch(); }
  void OnDefensesDeckButtonTouch() { EditDefensesButtonTouch(); }
  void OnLeaderboardsButtonClicked();

  /// The window onto the ladder.
  Ref<Widget> _leagues;
  Ref<LeagueLadder> _ladder;
  Ref<SceneObject> _backdrop, _topCollider, _buttonsShade, _backBtn;
  Ref<Panel> _resourcePanel;
  Ref<Counter> _gemsValueLbl, _hammersLbl, _trophiesValueLbl;
  Ref<SceneObject> _trophiesTopGrp, _hammersGrp;
  Ref<SceneObject> _battleBtnGrp, _battleBtn, _battleGlow, _noChestRoom, _deckBtnGrp, _loading;
  Ref<Label> _battleLbl;
  Ref<Label> _labelBonusMana, _newDragonsLabel, _readyUpgradeLabel;
  bool _showWithGlow = true;
  PrizeTimings _timings;

  int _originalDepthResourceBar = 0;
  int _originalLayerResourceBar = 0;

  BOOST_DESCRIBE_CLASS(LeagueNRewardsViewPresenter, (BaseViewPresenter), (), (),
                       (_leagues, _ladder, _backdrop, _topCollider, _buttonsShade, _backBtn, _resourcePanel,
                        _gemsValueLbl, _hammersLbl, _trophiesValueLbl, _trophiesTopGrp, _hammersGrp,
                        _battleBtnGrp, _battleBtn, _battleGlow, _noChestRoom, _deckBtnGrp, _loading,
                        _battleLbl, _labelBonusMana, _newDragonsLabel, _readyUpgradeLabel, _showWithGlow,
                        _timings, OnBackButtonClicked, OnGemsPlusButtonClicked, OnBattleButtonTouch,
                        OnEditDeckButtonTouch, OnDefensesDeckButtonTouch, OnLeaderboardsButtonClicked))
};

}  // namespace KT::BuildMap::UI::Leagues
