#pragma once

#include "engine/ui/widgets/Picture.h"
#include "game/ui/cards/CardNames.h"
#include "game/ui/cards/CardProgressBar.h"
#include "game/ui/cards/DragonCardColorStorage.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::DragonCard::Presenters {

/// What a card shows of itself in a place of the game.
struct CardLook {
  static CardLook Of(const UnitCardData& card, ShowType showType, bool showMana);

  bool IsGrey = false;
  /// Otherwise the level stands there, in the places that show one.
  bool HasRarity = false;

  bool HasMana = false;
  bool HasLock = false;
};

/// The portrait with what surrounds it. A face has one for legendary cards and one for all others.
class CardFrame final : public Component {
 public:
  /// The sprites that exist in each rarity's colour, with their names ending in it.
  std::vector<Ref<Sprite>> RaritySprites;
  OptionalRef<SceneObject> ThumbGroup;
  OptionalRef<Picture> Portrait;
  /// Cut and greyed as the portrait is.
  OptionalRef<Picture> Background;
  OptionalRef<Sprite> Overlay;
  OptionalRef<Sprite> Glow;
  OptionalRef<SceneObject> GlowAnimation;
  OptionalRef<Label> LevelLabel;
  OptionalRef<Label> RarityLabel;

  BOOST_DESCRIBE_CLASS(CardFrame, (),
                       (RaritySprites, ThumbGroup, Portrait, Background, Overlay, Glow, GlowAnimation,
                        LevelLabel, RarityLabel),
                       (), ())
};

/// Draws a card: portrait, colours, labels and icons. What its template lacks is left out.
class UnitBaseCardUnitViewPresenter : public BaseViewPresenter {
 public:
  using UnitBaseInstance = Model::User::UnitBaseInstance;

  void ShowWithUnitCardData(SharedCard unit, bool showBar, ShowType showType, bool showMana);
  /// In colour and with its level, for an owned card that has no view data.
  void ShowWithUnitInstance(const UnitBaseInstance& unit);
  /// Only the level is drawn anew.
  void UpdateCardView(SharedCard unitCardData);

  void ShowLevel();
  /// In the place of the level.
  void ShowRarity(bool show);
  void ShowUnitName(bool show);
  void SetManaInfo(bool showMana);
  void SetLockInfo(bool showLock);
  void DisableCardColor(bool changeColorToDisabled);

  const SharedCard& GetUnitCardData() const { return _unitCardData; }
  int GetLevel() const { return _level; }
  void SetLevel(int level) { _level = level; }
  Label* GetLevelLabel() const { return _levelLabel.Get(); }
  SceneObject* GetUnitThumbGrp() const { return _frame ? _frame->ThumbGroup.Get() : nullptr; }
  Picture* GetUnitThumbTexture() const { return _frame ? _frame->Portrait.Get() : nullptr; }

 protected:
  using Colors = DragonCardColorStorage::DragonColors;

  virtual void PrepareFrame(CardFrame& /*frame*/, bool /*isLegendary*/) {}
  virtual bool HasGlow() const { return true; }
  virtual bool HasOverlay() const { return true; }

  const Model::User::UnitBaseModel* _unitBaseModel = nullptr;
  ShowType _showType = ShowType::Normal;

 private:
  void SetUnitModel(const Model::User::UnitBaseModel& model);
  void ChooseFrame();
  void RequestPortrait();
  void ChooseLevelLabel();

  OptionalRef<CardFrame> _normalFrame;
  OptionalRef<CardFrame> _legendaryFrame;
  /// The number alone, in place of the frame's label where cards are small.
  OptionalRef<Label> _bigLevelLabel;
  OptionalRef<Label> _unitName;
  OptionalRef<SceneObject> _manaSprite;
  OptionalRef<Label> _manaCostLabel;
  OptionalRef<SceneObject> _lockSprite;
  OptionalRef<BaseCardProgressBar> _cardProgressBar;

  Ref<CardFrame> _frame;   // the one in use
  Ref<Label> _levelLabel;  // the same
  SharedCard _unitCardData;
  int _level = 0;

  BOOST_DESCRIBE_CLASS(UnitBaseCardUnitViewPresenter, (BaseViewPresenter), (), (),
                       (_normalFrame, _legendaryFrame, _bigLevelLabel, _unitName, _manaSprite, _manaCostLabel,
                        _lockSprite, _cardProgressBar))
};

/// The face of dragons and spells. It cuts the portrait to its frame, and common cards don't glow.
class DragonCardDragonViewPresenter final : public UnitBaseCardUnitViewPresenter {
  void PrepareFrame(CardFrame& frame, bool isLegendary) override;
  bool HasGlow() const override;
  bool HasOverlay() const override;

  BOOST_DESCRIBE_CLASS(DragonCardDragonViewPresenter, (UnitBaseCardUnitViewPresenter), (), (), ())
};

class TowerDefenseCardTowerDefenseViewPresenter final : public UnitBaseCardUnitViewPresenter {
  BOOST_DESCRIBE_CLASS(TowerDefenseCardTowerDefenseViewPresenter, (UnitBaseCardUnitViewPresenter), (), (), ())
};

/// A square frame around the face of an owned dragon.
class DragonSquareCardViewPresenter final : public BaseViewPresenter {
 public:
  using Dragon = std::shared_ptr<Model::User::UnitBaseInstance>;

  void SetupDragon(int index, Dragon dragon);
  const Dragon& GetDragonInstance() const { return _dragonInstance; }
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  Ref<DragonCardDragonViewPresenter> _dragonCardDragonView;
  Dragon _dragonInstance;

  BOOST_DESCRIBE_CLASS(DragonSquareCardViewPresenter, (BaseViewPresenter), (), (), (_dragonCardDragonView))
};

}  // namespace KT::BuildMap::UI::DragonCard::Presenters
