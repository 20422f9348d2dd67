#pragma once

#include "game/battle/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The mana bar. Each whole point pops in as a segment, and the bar glows while it is full.
class PVZHUDManaPresenter final : public BaseViewPresenter {
 public:
  /// The height of the cost's mark for one point; a template turns and scales the mark to fit its bar.
  static constexpr int kSlotSize = 108;

  void SetMaxEnergy(float maxEnergy);
  /// As a share of the maximum.
  void SetEnergy(float energy);
  /// Marks what the selected card will take; 0 hides the mark.
  void ShowCost(int manaCost);

 private:
  void AwakeEngineMsg() override;
  void SetIsGlowing(bool isGlowing);

  Ref<ProgressBarExtended> _energyProgressBar;
  std::vector<Ref<SceneObject>> _energySegments;
  Ref<Sprite> _dragonEnergyCost;
  Ref<Sprite> _barGlow;

  float _maxEnergy = 10;
  int _dragonCostPixelSize = 0;
  int _shownPoints = -1;
  bool _isGlowing = false;

  BOOST_DESCRIBE_CLASS(PVZHUDManaPresenter, (BaseViewPresenter), (), (),
                       (_energyProgressBar, _energySegments, _dragonEnergyCost, _barGlow))
};

}  // namespace KT::BuildMap::UI::ZIZ
