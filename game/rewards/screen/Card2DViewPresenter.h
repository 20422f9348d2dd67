#pragma once

#include "game/player/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI {
class ProgressBar;
}

namespace KT::Common::UI::Cards::Presenters {

/// The printed face of a reward card: its picture and amount, and for a unit the bar into which the won
/// copies are counted. It is seen only from the front.
class Card2DViewPresenter final : public BaseViewPresenter {
 public:
  /// The unit is null for gold and gems.
  void Init(const Model::User::UnitBaseModel* unit, int rarity, bool isDiscovered,
            std::string particleDiscoverCard);
  void ShowThumbnail(const std::string& name);
  void SetAmountText(std::string text);
  void SetResourceAmountText(std::string text);
  void EnableResourceAmountLabel(bool isEnabled);

  /// The copies before the reward, those that the next level takes, and those that were won.
  void SetCurrentandMaxCards(float current, float max, float earned);
  /// Counts the won copies in, in two seconds.
  void UpdateCurrentMaxCards();
  /// Counts the rest at once.
  void StopUpdateCardsAnimation();

  /// The bar and the amount.
  void ShowCreatureInfo();
  void HideCreatureInfo();
  void ShowProgressBar(bool isShown);
  /// Without `overridePosition`, a coordinate of 0 stays as it is.
  void SetDragonProgressBarPosition(const Vector3& localPosition, bool overridePosition);
  /// In the colours of the unit's rarity; nothing without a unit.
  void SetRarityGlowActive(bool active);
  /// Celebrates a card that is new to the player.
  void SetDiscoverUnit();
  void DisableCardColor(bool isGrey);

  void OnLateFrame() override;

 private:
  void UpdateCardProgressionValues();
  Routine CountCards();

  Ref<Sprite> _back, _frame, _rarityGlow, _overlayColor;
  Ref<Picture> _thumbTexture, _resourceTexture;
  Ref<SceneObject> _face, _containerDefenseCard, _containerLegendaryCard, _resourceContainer;
  Ref<Label> _amountLabel, _resourceAmountLabel, _currentCardsLabel;
  Ref<BuildMap::UI::ProgressBar> _cardsBar;
  Ref<SceneObject> _barFillFull, _arrowSprite, _readyLabel;

  const Model::User::UnitBaseModel* _unitModel = nullptr;
  bool _isDiscovered = false;
  std::string _particleDiscoverCard;
  Ref<SceneObject> _particleNewCardDiscovered;
  float _currentCards = 0;
  float _maxCards = 0;
  float _earnedCards = 0;
  float _cardsToAdd = 0;
  /// The count that the last sound stood for.
  int _previousCards = 0;

  BOOST_DESCRIBE_CLASS(Card2DViewPresenter, (BaseViewPresenter), (), (),
                       (_back, _frame, _rarityGlow, _overlayColor, _thumbTexture, _resourceTexture, _face,
                        _containerDefenseCard, _containerLegendaryCard, _resourceContainer, _amountLabel,
                        _resourceAmountLabel, _currentCardsLabel, _cardsBar, _barFillFull, _arrowSprite,
                        _readyLabel))
};

}  // namespace KT::Common::UI::Cards::Presenters
