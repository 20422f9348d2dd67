#pragma once

#include "game/player/Forward.h"
#include "game/rewards/bar/ChestFlights.h"
#include "game/ui/buttons/ButtonViewPresenter.h"

namespace Engine {
class ClipPlayer;
class TweenPlayer;
}  // namespace Engine

/// The single chests of the chest bar. Each counts its own time down, and changes its look when that is up.
namespace KT::BuildMap::UI::Leagues {

using Chest = std::shared_ptr<Model::User::Chests::ChestInstance>;

/// What opening a chest costs, so many seconds before its time.
int GetGemsToOpen(std::int64_t seconds);
/// The last gem is a gift.
bool IsFreeToOpen(std::int64_t seconds);

/// A chest's picture, and a look for each state that it can have.
class BaseChestButton : public ButtonViewPresenter {
 public:
  enum class EButtonState : int { ReadyToBeOpen, InProgress, InProgressFree, Locked, WaitingNextChest };

  EButtonState GetButtonState() const { return _buttonState; }
  const Chest& GetChestInstance() const { return _chestInstance; }

 protected:
  /// Without a look of its own, `InProgressFree` has that of `InProgress`.
  void ShowState(EButtonState state);
  void ShowPicture(const std::string& thumbnail);

  Chest _chestInstance;
  Ref<Picture> _chestTexture;
  Ref<Engine::ClipPlayer> _clipPlayer;

 private:
  EButtonState _buttonState = EButtonState::Locked;
  OptionalRef<SceneObject> _ready, _inProgress, _inProgressFree, _locked, _waiting;
  std::vector<Ref<Engine::TweenPlayer>> _chestReadyAnimation;

  BOOST_DESCRIBE_CLASS(BaseChestButton, (ButtonViewPresenter), (), (_chestTexture, _clipPlayer),
                       (_ready, _inProgress, _inProgressFree, _locked, _waiting, _chestReadyAnimation))
};

/// A chest that was won in battle: locked, counting down, or ready.
class BattleChestButtonViewPresenter final : public BaseChestButton {
 public:
  void SetChestState(Chest chestInstance);
  void InitNewChestAnimation(const ChestArrival& arrival) { Run(Arrive(arrival)); }
  void OnFrame() override;

 private:
  void ShowLock();
  void UpdateTimeLeft();
  Routine Arrive(ChestArrival arrival);

  Ref<Label> _inProgressTimeLeftLbl, _inProgressGemsPriceLbl, _lockedTimeLeftLbl;
  /// Of the league that it was won in. Its name is longer than a chest is wide.
  Ref<Picture> _leagueIcon;
  Ref<Sprite> _inProgressButtonSprite, _inProgressButtonGemsSprite, _lockedButtonSprite;
  Ref<Widget> _timerContainer;
  Color _lockedColor;

  BOOST_DESCRIBE_CLASS(BattleChestButtonViewPresenter, (BaseChestButton), (), (),
                       (_inProgressTimeLeftLbl, _inProgressGemsPriceLbl, _lockedTimeLeftLbl, _leagueIcon,
                        _inProgressButtonSprite, _inProgressButtonGemsSprite, _lockedButtonSprite,
                        _timerContainer, _lockedColor))
};

/// The free chest, which comes back after its cool-down. Two can pile up.
class MysteryBattleChestButtonPresenter final : public BaseChestButton {
 public:
  void SetChest(Chest chest);
  void OnFrame() override;

 private:
  Ref<Label> _waitingNextChestTimeLeftLbl;
  Ref<Picture> _stackTexture;
  // Keys of the chests' global values, which name the two pictures.
  std::string _keyChestTextureFront, _keyChestTextureBack;

  BOOST_DESCRIBE_CLASS(MysteryBattleChestButtonPresenter, (BaseChestButton), (), (),
                       (_waitingNextChestTimeLeftLbl, _stackTexture, _keyChestTextureFront,
                        _keyChestTextureBack))
};

class DragonPointBannerPresenter;

/// The chest that fills with the flags taken in battle. Those still in the air don't count yet.
class SpecialBattleChestButtonViewPresenter final : public BaseChestButton {
 public:
  void SetChest(Chest chest);
  /// Three flags fly at the most.
  void PlayChestAnimation(const FlagFlight& flight);
  void OnEnable() override;
  void OnFrame() override;

 private:
  void ShowPoints();
  void OnFlagLanded();
  Routine Fill();

  Ref<Label> _waitingNextChestTimeLeftLbl;
  Ref<SceneObject> _pointsBar;
  Ref<Sprite> _flashSprite;
  std::vector<Ref<DragonPointBannerPresenter>> _banners;

  BOOST_DESCRIBE_CLASS(SpecialBattleChestButtonViewPresenter, (BaseChestButton), (), (),
                       (_waitingNextChestTimeLeftLbl, _pointsBar, _flashSprite, _banners))
};

/// The chest that the members of an alliance fill together in a day.
class AllianceChestButtonViewPresenter final : public BaseChestButton {
 public:
  /// While the alliance's data is on its way, it stays as it is.
  void Refresh();
  void OnFrame() override;

 private:
  void ShowReady(int chests, int level);
  void ShowProgress();

  Ref<Label> _noLocalContributionsLabel, _noLocalAllianceTimeLeftLbl, _receivingAllianceTimeLeftLbl;
  Ref<Label> _chestLevelReadyToOpen, _chestBadgeReadyToOpen, _chestLevelInProgressChest;

  BOOST_DESCRIBE_CLASS(AllianceChestButtonViewPresenter, (BaseChestButton), (), (),
                       (_noLocalContributionsLabel, _noLocalAllianceTimeLeftLbl,
                        _receivingAllianceTimeLeftLbl, _chestLevelReadyToOpen, _chestBadgeReadyToOpen,
                        _chestLevelInProgressChest))
};

}  // namespace KT::BuildMap::UI::Leagues
