#pragma once

#include "engine/ui/controls/Button.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Gives a button one of two sprites and text colours. No template uses it.
class TwoStylesButton final : public Component {
 public:
  bool IsSelected() const { return _selected; }
  void SetIsSelected(bool isSelected);
  void ApplySelectedStyle();

 private:
  Ref<Sprite> _buttonSprite;
  Ref<Label> _buttonText;
  std::string _selectedSpriteName;
  std::string _unselectedSpriteName;
  Color _selectedFontColor;
  Color _unselectedFontColor;
  bool _selected = false;

  BOOST_DESCRIBE_CLASS(TwoStylesButton, (), (), (),
                       (_buttonSprite, _buttonText, _selectedSpriteName, _unselectedSpriteName,
                        _selectedFontColor, _unselectedFontColor, _selected))
};

/// A tab with a count: the kit's `ui/badge_tab`.
class TabBadgePresenter final : public Component {
 public:
  /// Leaves it unselected.
  void Init(std::string id, const std::string& tabKey, int badgeCount);
  const std::string& GetId() const { return _id; }
  void SetBadgeCount(int count);
  void SetSelect(bool isSelected);
  Button* GetTabBtn() const { return _tabBtn ? _tabBtn.Get() : Engine::Require(Get<Button>()); }

 private:
  std::string _id;
  Ref<Label> _tabLbl;
  Ref<Label> _badgeLbl;
  Ref<SceneObject> _badgeGO;
  OptionalRef<SceneObject> _highlightGO;
  /// Never shown.
  OptionalRef<SceneObject> _unSelectedGO;
  /// That on its own object, unless another is named.
  OptionalRef<Button> _tabBtn;
  Color _selectedColor;
  Color _unselectedColor;

  BOOST_DESCRIBE_CLASS(TabBadgePresenter, (), (), (),
                       (_tabLbl, _badgeLbl, _badgeGO, _highlightGO, _unSelectedGO, _tabBtn, _selectedColor,
                        _unselectedColor))
};

}  // namespace KT
