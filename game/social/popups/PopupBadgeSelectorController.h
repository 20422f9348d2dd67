#pragma once

#include "engine/ui/layout/Grid.h"
#include "game/social/popups/AlliancePopupController.h"

namespace KT::Common::UI::Popups::Presenters {

/// All badges that an alliance can have.
class PopupBadgeSelectorPresenter final : public PopupViewPresenter {
 public:
  /// With the badge's number, from 0.
  Event<int> BadgePressed;

  void Init(int maxIcons);

 private:
  void OnPressedBadge(Button* cell);

  Ref<Engine::Grid> _grid;
  Ref<SceneObject> _cell;

  BOOST_DESCRIBE_CLASS(PopupBadgeSelectorPresenter, (PopupViewPresenter), (), (),
                       (_grid, _cell, OnPressedBadge))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// Lets the player choose the badge of an alliance.
class PopupBadgeSelectorController final : public AlliancePopupController {
 public:
  using CallbackSetIcon = Callback<void(int)>;

  /// Called with the badge's number, from 0, once the popup closes.
  explicit PopupBadgeSelectorController(CallbackSetIcon callbackSetIcon);

 private:
  void InitViewData() override;
  void OnClickIcon(int icon);

  CallbackSetIcon _callbackSetIcon;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupBadgeSelectorController;
}
