#pragma once

#include "engine/ui/text/Label.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// A speech bubble that pops up, and closes after a while of scaled time unless that is blocked.
class TooltipViewPresenter : public BaseViewPresenter {
 public:
  std::string GetText() const { return _label ? _label->GetText() : std::string(); }
  void SetText(std::string text);
  Label* GetLabel() const { return _label.Get(); }
  /// Moves the label, with the bubble that hangs on it, away from where the template has it.
  void MoveSpike(const Vector3& position);

  /// Also begins the countdown anew for one that is shown already.
  void Show(Callback<void()> endAnimationCallback = {}) override;
  // The choice holds for later calls of `Show` too.
  void ShowWithBlock(Callback<void()> endAnimationCallback = {});
  void ShowWithNoBlock(Callback<void()> endAnimationCallback = {});
  /// Runs when it has closed by itself.
  void SetEndAutoHideAnimationCallback(Callback<void()> callback) { _autoHidden = std::move(callback); }

  void OnFrame() override;

 protected:
  float PlayShowTransition() override;
  float PlayHideTransition() override;

 private:
  OptionalRef<Label> _label;
  float _timeToHide = 4;
  float _timeLeft = 0;
  bool _blockAutoHide = false;
  Vector3 _displacement;
  Callback<void()> _autoHidden;

  BOOST_DESCRIBE_CLASS(TooltipViewPresenter, (BaseViewPresenter), (), (), (_label, _timeToHide))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::TooltipViewPresenter;
}
