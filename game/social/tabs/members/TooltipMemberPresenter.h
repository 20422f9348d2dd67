#pragma once

#include "engine/ui/TweenPlayer.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/social/tabs/members/TooltipMemberController.h"
#include "game/social/tabs/members/TooltipMemberOption.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// A bubble with a name and a button for each option, and an arrow to the row that was tapped.
class TooltipMemberPresenter final : public BaseViewPresenter {
 public:
  Event<> EventTouchOutsideTooltip;
  void TouchOutsideTooltip() { EventTouchOutsideTooltip(); }

  /// For a member of the player's own alliance. The ranks are those of the player and of the member.
  void InitTooltipOwnAlliance(const TooltipMemberTarget& target, int roleIdMemberSelf, int roleIdMember,
                              Callback<void()> close);
  void InitTooltipUnknownAlliance(const TooltipMemberTarget& target, Callback<void()> close);
  /// What it offers is over. A finger that is on its way to it still ends there, and does nothing.
  void CloseSoon() {
    DisableButtons();
    Run(WaitAndClose());
  }
  void OnFrame() override;

 private:
  Routine WaitAndClose();
  void CreateButton(TooltipButtonMemberType type, int rank = 0);
  void CheckIfCreateOptionPromote(int own, int member);
  void CheckIfCreateOptionDemote(int own, int member);
  void CheckIfCreateOptionKick(int own, int member);
  void Begin(const TooltipMemberTarget& target, Callback<void()> close);
  void RecaulculateSizeTooltip();

  Ref<SceneObject> _tooltipMemberOptionButton;
  Ref<SceneObject> _rankOptionButton;
  Ref<Label> _labelNameUser;
  Ref<Engine::Grid> _grid;
  Ref<Widget> _containerTooltip;
  Ref<SceneObject> _pickTooltip;
  Ref<Engine::TweenAlpha> _rest;

  TooltipMemberTarget _target;
  Callback<void()> _close;

  BOOST_DESCRIBE_CLASS(TooltipMemberPresenter, (BaseViewPresenter), (TouchOutsideTooltip), (),
                       (_tooltipMemberOptionButton, _rankOptionButton, _labelNameUser, _grid,
                        _containerTooltip, _pickTooltip, _rest))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::TooltipMemberPresenter;
}
