#pragma once

#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The button that builds one tower, grey while the mana is short. Without a button it is the tower's card in
/// a notice.
class ZIZDefenseSlotUIView final : public Component {
 public:
  Event<> OnButtonClicked;

  /// Shows it at once, unless it is shown already. Returns whether it offers a tower.
  bool Init(const DefenseSlotInfo& info);
  /// False for a record without a picture, which changes nothing.
  bool SetDefense(const DefenseSlotInfo& info);
  const std::string& GetNameID() const { return _info.NameID; }
  SceneObject* GetButtonObject() const;

  void ShowWithoutAnimation();
  /// Bounces in from the side.
  void Show(float animationTime, float delay);
  /// With a delay it slides away afterwards.
  void Hide(float delay);
  bool IsShown() const { return _isShown; }

  /// In points of mana.
  void UpdateMana(float amount);

  /// It was pressed, and its tower is on its way.
  void Highlight();
  void DisableHighlight();
  void ForceActivateDeployment() { _info.Active = false; }
  void ForceDeactivateDeployment() { _info.Active = true; }
  bool IsOffering() const { return _info.Active; }
  bool IsShownAndWaitingToBeDeployed() const { return _isShown && !_info.Active; }

  void SetTakesTouches(bool takesTouches);

  void OnWake() override;

 private:
  void ShowDefense(bool show);
  void SetIsGrey(bool isGrey);

  Ref<Widget> _widget;
  OptionalRef<Button> _button;
  Ref<Picture> _texture;
  Ref<Picture> _manaTimer;
  Ref<Sprite> _manaSprite;
  Ref<Label> _cost;
  Ref<SceneObject> _glow;

  DefenseSlotInfo _info;
  Ref<SceneObject> _sparkle;
  Vector3 _originalPos;
  bool _isShown = false;
  bool _isGrey = false;

  BOOST_DESCRIBE_CLASS(ZIZDefenseSlotUIView, (), (), (),
                       (_widget, _button, _texture, _manaTimer, _manaSprite, _cost, _glow))
};

/// The three tower buttons of a hand. An index is that of the tower's slot.
class PVZHUDDefensesPresenter final : public BaseViewPresenter {
 public:
  /// With the tower's name and its slot.
  Event<const std::string&, int> OnPlayerDefensePressed;

  void Initialize(ZIZNotificationsViewPresenter& notificationsPresenter);

  /// `showDefensesPanel` announces them too; `destroyCastle` says that a banner has just been lost.
  void ShowDefenseButtons(const DefenseSlots& defenses, int bannerLostNumber, bool destroyCastle,
                          bool showDefensesPanel);
  void HideDefenseButtons();
  /// Those on whose platform no tower can be put.
  void HideTakenButtons(const DefenseSlots& defenses);
  /// Off while a card is carried: the buttons lie over the own castle.
  void SetTakesTouches(bool takesTouches);

  /// That button was pressed. The others go too, unless another tower may be built.
  void HighlightDefense(int idx, bool defensesAvailable);
  /// Its tower wasn't built after all.
  void DisableDefenseHighlight(int idx);
  bool WePressedAnActivatedDefense(int idx) const;
  void ForceClearPressedAnActivatedDefense(int idx);

  void SetMaxEnergy(float maxEnergy) { _maxEnergy = maxEnergy; }
  /// As a share of the maximum.
  void SetEnergy(float energy);

  /// The one that tutorials point at.
  SceneObject* GetDefenseButtonObject() const { return GetButton(0).GetButtonObject(); }

 private:
  /// The buttons lie on their platforms, which a wide screen shows larger.
  void FollowBoard();
  void SetupDefense();
  ZIZDefenseSlotUIView& GetButton(int idx) const;

  std::vector<Ref<SceneObject>> _defensePositionForTablet;
  std::vector<Ref<SceneObject>> _defensePositionForPanoramic;

  std::vector<Ref<ZIZDefenseSlotUIView>> _defenseButtons;
  Ref<ZIZNotificationsViewPresenter> _notificationsPresenter;
  float _maxEnergy = 0;

  BOOST_DESCRIBE_CLASS(PVZHUDDefensesPresenter, (BaseViewPresenter), (), (),
                       (_defensePositionForTablet, _defensePositionForPanoramic))
};

}  // namespace KT::BuildMap::UI::ZIZ
