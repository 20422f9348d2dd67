#pragma once

#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// The castle's new level. It begins with the level and the health that it had before; the sequence hides its
/// parts and brings them in one by one.
class PopupUpgradeCastleViewPresenter final : public PopupViewPresenter {
 public:
  /// What the sequence moves.
  struct Parts {
    /// Stands in the middle at first, and ends at the place and in the size of `LevelRest`.
    Ref<Widget> LevelUpGroup;
    Ref<SceneObject> LevelRest;
    Ref<Label> LevelLabel;
    /// Holds the castle's model.
    Ref<SceneObject> DummyParent;
    Ref<Widget> HealthGroup;
    Ref<Label> HealthCastle;
    Ref<Label> IncreaseCastle;
    Ref<Widget> CloseButton;
    BOOST_DESCRIBE_CLASS(Parts, (),
                         (LevelUpGroup, LevelRest, LevelLabel, DummyParent, HealthGroup, HealthCastle,
                          IncreaseCastle, CloseButton),
                         (), ())
  };

  Event<> CloseButtonPressed;

  /// The model comes when its bundle has, if there is one.
  void Initialize(int level, int previousHealth, int health, const std::string& castleBundle);
  void HideElements();
  void UpdateLevelCastle() { _parts.LevelLabel->SetText(std::to_string(_levelCastle)); }

  const Parts& GetParts() const { return _parts; }
  int GetPreviousHealth() const { return _previousHealth; }
  int GetIncreaseHealth() const { return _increaseHealth; }

 private:
  void LoadAssetCastle(const std::string& bundle);
  void OnCloseButtonTouch();

  Parts _parts;
  Ref<SceneObject> _dummyPoint;
  Ref<SceneObject> _castleAsset;
  int _levelCastle = 0;
  int _previousHealth = 0;
  int _increaseHealth = 0;

  BOOST_DESCRIBE_CLASS(PopupUpgradeCastleViewPresenter, (PopupViewPresenter), (), (),
                       (_parts, _dummyPoint, OnCloseButtonTouch))
};

}  // namespace KT::Common::UI::Popups::Presenters
