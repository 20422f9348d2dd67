#pragma once

#include "game/battle/screen/Forward.h"
#include "game/battle/screen/result/BattleReport.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {
class ButtonViewPresenter;
}

namespace KT::BuildMap::UI::Leagues {
class Chest3DObjectViewPresenter;
}

namespace KT::BuildMap::UI::ZIZ {

class PlayerPointsGroup;

/// The view at the end of a battle. It plays a sequence: both players, their banners one by one, the winner,
/// the rewards or else both decks, and at last the button.
///
/// All steps are scheduled at once, each with a delay; the functions for them take the second at which they
/// begin and return that at which they are over.
class ZIZVictoryDefeatPresenter final : public PopupViewPresenter {
 public:
  using ChestModel = BattleReport::ChestModel;

  /// The names are those of the player's state. Without hammers their text is empty.
  void Initialize(const BattleOutcome& outcome, int trophies, const std::string& hammers);
  /// The day's limit has been reached.
  void DisableHammers();

  void Show(Callback<void()> endAnimationCallback = {}) override;
  /// Without rewards and decks, for the training camp and replays.
  void ShowBattleTrainingCamp(Callback<void()> endAnimationCallback = {});

  /// Only the first call counts. Five seconds into the sequence the view stops waiting for it.
  void SetChest(const ChestModel* earnedChest);

  Common::Presenters::ButtonViewPresenter& GetOkButton() const { return *_okButton; }

 private:
  float PlayScore();
  float PlayNames(float time);
  float PlayTrophies(float time);
  float PlayHammers(float time);
  Routine PlayChest(float time);
  float ShowChest();
  Routine PlayButton(float delay);

  Ref<Common::Presenters::ButtonViewPresenter> _okButton;
  Ref<PlayerPointsGroup> _playerPoints;
  Ref<PlayerPointsGroup> _enemyPoints;
  Ref<Label> _winTrophiesLabel;
  Ref<Label> _drawLoseTrophiesLabel;
  Ref<Widget> _winHammerGroup;
  Ref<Label> _winHammerLabel;
  Ref<Sprite> _hammerSprite;
  Ref<Leagues::Chest3DObjectViewPresenter> _chest3DView;
  Ref<Label> _chestLabel;
  Ref<Picture> _noChestPicture;
  Ref<Engine::Grid> _gridRewards;
  Ref<AnimationPlayer> _backgroundAnimation;
  Ref<AnimationPlayer> _buttonAnimation;
  Ref<AnimationPlayer> _drawAnimation;
  Ref<AnimationPlayer> _vsAnimation;
  Ref<AnimationPlayer> _winTrophiesAnimation;
  Ref<AnimationPlayer> _drawLoseTrophiesAnimation;
  Ref<AnimationPlayer> _emptyChestAnimation;
  Ref<AnimationPlayer> _chestAnimation;
  Ref<AnimationPlayer> _rewardsAnimation;
  float _vsAnimationDelay = 1.2f;
  float _scorersAnimationDelay = 1.3f;
  float _bannersAnimationDelay = 0.2f;
  float _bannersAnimationDelayMultiplier = 0.5f;
  float _winnerAnimationDelay = 0.2f;
  float _rewardAnimationDelay = 0.3f;
  float _buttonAnimationDelay = 0.1f;

  BattleOutcome _outcome;
  std::optional<const ChestModel*> _chest;

  BOOST_DESCRIBE_CLASS(ZIZVictoryDefeatPresenter, (PopupViewPresenter), (), (),
                       (_okButton, _playerPoints, _enemyPoints, _winTrophiesLabel, _drawLoseTrophiesLabel,
                        _winHammerGroup, _winHammerLabel, _hammerSprite, _chest3DView, _chestLabel,
                        _noChestPicture, _gridRewards, _backgroundAnimation, _buttonAnimation, _drawAnimation,
                        _vsAnimation, _winTrophiesAnimation, _drawLoseTrophiesAnimation, _emptyChestAnimation,
                        _chestAnimation, _rewardsAnimation, _vsAnimationDelay, _scorersAnimationDelay,
                        _bannersAnimationDelay, _bannersAnimationDelayMultiplier, _winnerAnimationDelay,
                        _rewardAnimationDelay, _buttonAnimationDelay))
};

}  // namespace KT::BuildMap::UI::ZIZ
