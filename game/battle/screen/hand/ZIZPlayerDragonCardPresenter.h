#pragma once

#include "engine/ui/controls/DragItem.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace Engine {
class Collider;
}

namespace KT::BuildMap::UI::ZIZ {

/// One card of the hand. It greys while it can't be paid, but still takes touches: the battle decides when it
/// is dropped. A mirror card shows the card that it copies, and a question mark until there is one.
class ZIZPlayerDragonCardPresenter final : public BaseViewPresenter, public IHandCard {
 public:
  using Card = ZIZPlayerDragonCardPresenter;

  // Raised only while the card can be clicked.
  Event<Card&> ButtonClicked;
  Event<Card&> ButtonPressed;
  Event<Card&> DragStarted;

  /// Without a unit the card stays empty. One of the computer's hand is never grey.
  void InitDragonCardViewPresenter(UnitCard unitBaseInstance, bool isMirror, bool isAIDeck);
  /// For the mirror card: from now on it plays that unit, for one more mana.
  void MirrorDragonIfNeeded(const Model::User::UnitBaseInstance& lastDragonDeployed);

  const UnitCard& GetUnitInstance() const override { return _unitInstance; }
  /// Throws for an empty card.
  const Model::User::UnitBaseModel& GetModel() const;
  bool IsMirrorCard() const override { return _isMirror; }
  int GetLevel() const override { return _level; }
  int GetEnergyCost() const { return _energyCost; }
  bool IsEmpty() const { return !_isActive; }

  int GetCurrentDeckPosition() const override { return _currentDeckPosition; }
  void SetCurrentDeckPosition(int position) { _currentDeckPosition = position; }
  /// The card that will be drawn next.
  bool IsNextCard() const { return _currentDeckPosition == kNoSlot; }

  // ---- mana ----

  void SetEnergy(float energy, float manaCostUnitWaitingToBeDeployed);
  bool IsGrey() const { return _isGrey; }

  // ---- touches ----

  bool CanBeClicked() const { return _canBeClicked; }
  /// Switches its collider too. The next card stays off.
  void SetCanBeClicked(bool canBeClicked);
  /// Whether it can be clicked once it has been dealt; a tutorial may have asked for another card before
  /// that.
  bool StartActive = true;

  void OnButtonClicked() { Tell(ButtonClicked); }
  void OnButtonPressed() { Tell(ButtonPressed); }
  void OnDragStarted() { Tell(DragStarted); }

  // ---- how it stands in the hand ----

  bool IsSelected() const { return _isSelected; }
  void SetIsSelected(bool isSelected);
  float GetSelectedSize() const { return _selectedSize; }
  /// Both end a change of size that is under way.
  void SetSize(float size);
  void ChangeSize(const Vector3& scale, float seconds, Engine::Ease ease);
  void PlayRebound();
  void ForceCardDepth(bool isDragging);
  void ReduceCardDepth();
  /// What nobody could read on a small card: its name and level, and its cost.
  void ShowWriting(bool hasDetails, bool hasCost);

  void EnableCard(bool enable);
  void WaitForDeploy() override;
  /// Brings it back after a drop that came to nothing.
  void ShowWithoutAnimation();
  void SetEmpty();

  void OnFrame() override;

 private:
  /// Legendary cards have a set of widgets of their own.
  struct Face {
    Ref<SceneObject> Group;
    Ref<Picture> UnitThumb;
    Ref<Picture> Background;
    Ref<Picture> Radial;
    Ref<Widget> Selected;
    BOOST_DESCRIBE_CLASS(Face, (), (Group, UnitThumb, Background, Radial, Selected), (), ())
  };

  void Tell(const Event<Card&>& event);
  const Face& GetFace() const { return _isLegendary ? _legendary : _normal; }
  void SetupCardTypeByRarity();
  void SetEnergyCost(int cost);
  void CheckIfCanDisableThumb();
  void ChangeRaritySprite();
  void SetThumbDisabledStyle(bool isGrey);

  OptionalRef<ZIZDragDropCard> _dragDropCard;
  Ref<Panel> _parentPanel;
  Ref<Engine::Collider> _buttonCollider;
  Face _normal;
  Face _legendary;
  Ref<Sprite> _rarityBack;
  Ref<Sprite> _rarityFrame;
  /// Turns grey with the first lack of mana, and stays so.
  OptionalRef<Sprite> _frameSprite;
  OptionalRef<Sprite> _glowSprite;
  OptionalRef<Widget> _emptyWidget;
  Ref<Picture> _mirrorTexture;
  Ref<SceneObject> _details;
  Ref<SceneObject> _mana;
  OptionalRef<Label> _dragonNameLabel;
  Ref<Label> _elixirCostLabel;
  OptionalRef<Label> _dragonLevelLabel;
  float _selectedSize = 1;
  float _unSelectedSize = 0.9f;
  float _selectAnimTime = 0.5f;

  UnitCard _unitInstance;
  int _currentDeckPosition = 0;
  int _energyCost = 0;
  int _level = 0;
  float _playerEnergy = 0;
  float _manaCostUnitWaitingToBeDeployed = 0;
  bool _isMirror = false;
  bool _isLegendary = false;
  bool _isOfAIDeck = false;
  bool _isActive = false;
  bool _isSelected = false;
  bool _canBeClicked = false;
  bool _lacksEnergy = false;
  bool _isGrey = false;

  BOOST_DESCRIBE_CLASS(ZIZPlayerDragonCardPresenter, (BaseViewPresenter),
                       (OnButtonClicked, OnButtonPressed, OnDragStarted), (),
                       (_dragDropCard, _parentPanel, _buttonCollider, _normal, _legendary, _rarityBack,
                        _rarityFrame, _frameSprite, _glowSprite, _emptyWidget, _mirrorTexture, _details,
                        _mana, _dragonNameLabel, _elixirCostLabel, _dragonLevelLabel, _selectedSize,
                        _unSelectedSize, _selectAnimTime))
};

/// Lets a finger carry a card by itself, and tells the hand of it by events. A card without this is moved by
/// the battle's scene. No template uses it.
class ZIZDragDropCard final : public Engine::DragItem {
 public:
  void InitDragAndDrop(ZIZPlayerDragonCardPresenter& baseCardUnit);

  void CacheTransform() override;
  void OnFrame() override;
  void StartDragging() override;
  void OnDragDropMove(const Vector3& move) override;
  void OnDragDropRelease(SceneObject* surface) override;

 private:
  Ref<ZIZPlayerDragonCardPresenter> _baseCardUnit;

  BOOST_DESCRIBE_CLASS(ZIZDragDropCard, (DragItem), (), (), ())
};

}  // namespace KT::BuildMap::UI::ZIZ
