#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/tooltips/TooltipViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// The button of the starter missions: it has a mark and a tooltip for a completed one, and wiggles for an
/// idle player.
class MissionButtonViewPresenter final : public ButtonViewPresenter {
 public:
  void ShowMissionsCompleted(bool completed);
  void ShowInactivityPromptAniamtion() { _inactivityAnimation->Play(); }
  /// Back in the first pose.
  void HideInactivityPromptAniamtion();
  TooltipViewPresenter* GetTooltip() const { return _tooltip.Get(); }

 private:
  Ref<SceneObject> _completedView;
  Ref<TooltipViewPresenter> _tooltip;
  Ref<Engine::ClipPlayer> _inactivityAnimation;

  BOOST_DESCRIBE_CLASS(MissionButtonViewPresenter, (ButtonViewPresenter), (), (),
                       (_completedView, _tooltip, _inactivityAnimation))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::MissionButtonViewPresenter;
}
