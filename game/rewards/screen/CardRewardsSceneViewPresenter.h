#pragma once

#include "game/player/Forward.h"
#include "game/rewards/screen/AllianceChestInfo.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Common::GUI {
class UILabelValueIncreaser;
}

namespace KT::Common::UI::Cards::Presenters {

/// What is written over the reward screen's scene: the cards left in the chest, the name of the card in the
/// middle, and the counters to which the cards fly.
class CardRewardsSceneViewPresenter final : public BaseViewPresenter {
 public:
  /// Where a card goes when it is dismissed.
  enum class Destination : int { Collection, Gems, Gold, Inventory };

  // Of the retry bar.
  Event<> BackButtonClicked;
  Event<> AddGemsButtonClicked;

  void Init(int gems, int gold);
  /// Counts up gems or gold.
  void Add(Destination counter, int amount);
  void ShowDestination(Destination destination, bool isShown) { GetGroup(destination).SetIsActive(isShown); }
  /// From 0 to 1 across the screen.
  Vector2 GetViewportPosition(Destination destination) const;
  /// The icon swells; a counter is hidden afterwards.
  void PlayCollect(Destination destination, Callback<void()> finished) {
    Run(DoPlayCollect(destination, std::move(finished)));
  }

  void ShowChestGroup(const std::string& thumbnail, int cards, bool withAllianceInfo);
  void HideChestGroup() { _chestGrp->SetIsActive(false); }
  void RemoveOneChestRewardNumber();
  void ShowExtraInfo(const AllianceChestInfo& info);
  void HideAlliancechestExtraInfo() { _allianceChestGrp->SetIsActive(false); }
  void ShowCardName(const Model::User::UnitBaseModel& unit, bool isDiscovered);
  void HideCardName();
  void ShowTapToContinue(bool isShown) { _tapToContinue->SetIsActive(isShown); }
  void ShowSpinner(bool isShown) { _spinner->SetIsActive(isShown); }
  /// The counters, with the buttons of the retry bar.
  void ShowHUD(bool show);
  void ShowRetryButtons(bool showOnlyOneButton);

  /// What tutorials point at.
  SceneObject* GetColliderButton() const { return _colliderButton.Get(); }

 private:
  using Counter = KT::Common::GUI::UILabelValueIncreaser;

  SceneObject& GetGroup(Destination destination) const;
  Routine DoPlayCollect(Destination destination, Callback<void()> finished);
  void OnBackButtonClicked() { BackButtonClicked(); }
  void OnAddGemsButtonClicked() { AddGemsButtonClicked(); }

  float _vuzazozuzarAnimationTime = 0.1f;
  Ref<SceneObject> _vuzazozuzarGrp, _gemsPointsGrp, _goldGrp, _inventoryGroup;
  Ref<Counter> _gemsLabelIncreaser, _goldLabelIncreaser;
  Ref<SceneObject> _buttonsGrp, _oneButtonGrp, _twoButtonsGrp;
  Ref<SceneObject> _chestGrp, _allianceChestGrp, _allianceChestLiteGrp;
  Ref<Picture> _chestTexture;
  Ref<Label> _cardsInChestLabel, _labelAllianceChestRank;
  Ref<Sprite> _spriteAllianceChestRank;
  // Each in the large group and in the small one.
  std::vector<Ref<Label>> _allianceChestLevelLabels, _allianceChestExtraCardsLabels;
  Ref<SceneObject> _cardNameGrp, _newCardDiscoveredGrp;
  Ref<Label> _unitNameLabel, _cardRarityLabel;
  Ref<SceneObject> _tapToContinue, _spinner, _colliderButton;

  int _cardsNumber = 0;

  BOOST_DESCRIBE_CLASS(CardRewardsSceneViewPresenter, (BaseViewPresenter), (), (),
                       (_vuzazozuzarAnimationTime, _vuzazozuzarGrp, _gemsPointsGrp, _goldGrp, _inventoryGroup,
                        _gemsLabelIncreaser, _goldLabelIncreaser, _buttonsGrp, _oneButtonGrp, _twoButtonsGrp,
                        _chestGrp, _allianceChestGrp, _allianceChestLiteGrp, _chestTexture,
                        _cardsInChestLabel, _labelAllianceChestRank, _spriteAllianceChestRank,
                        _allianceChestLevelLabels, _allianceChestExtraCardsLabels, _cardNameGrp,
                        _newCardDiscoveredGrp, _unitNameLabel, _cardRarityLabel, _tapToContinue, _spinner,
                        _colliderButton, OnBackButtonClicked, OnAddGemsButtonClicked))
};

}  // namespace KT::Common::UI::Cards::Presenters
