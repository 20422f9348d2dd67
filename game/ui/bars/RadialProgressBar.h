#pragma once

#include "engine/ui/widgets/Sprite.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenter {

/// A ring that eases to its fill. A full one blinks, empties and goes on with what is left over. No template
/// uses it.
class RadialProgressBar final : public BaseViewPresenter {
 public:
  /// During an animation the value counts only as what is left over, should the ring become full.
  void SetProgress(float value);
  void SetProgressWithoutAnim(float value);

  void OnDisable() override;

 private:
  Routine Fill();

  Ref<Sprite> _radialSprite;
  float _nextValue = 0;
  bool _isAnimating = false;

  BOOST_DESCRIBE_CLASS(RadialProgressBar, (BaseViewPresenter), (), (), (_radialSprite))
};

}  // namespace KT::BuildMap::UI::Common::Presenter

namespace KT {
using BuildMap::UI::Common::Presenter::RadialProgressBar;
}
