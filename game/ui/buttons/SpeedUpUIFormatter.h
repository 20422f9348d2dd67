#pragma once

#include <optional>

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/utils/EngineNames.h"

namespace KT::Utils {

/// Keeps a speed-up button blue with its price in gems, or green and free. A presenter has one as a field;
/// what its template doesn't name is left out.
class SpeedUpUIFormatter {
 public:
  void SetSpeedupCost(int cost);

 private:
  void ApplyStyle(bool isFree);

  OptionalRef<Label> _quantityLabel;
  OptionalRef<Sprite> _progressBarSprite;
  OptionalRef<Sprite> _buttonSprite;
  OptionalRef<Widget> _glowEffect;
  OptionalRef<Sprite> _gemsIconSprite;
  Vector3 _freeQuantityLabelOffset;
  std::optional<int> _lastCost;
  Vector3 _quantityLabelDefaultPosition;

  BOOST_DESCRIBE_CLASS(SpeedUpUIFormatter, (), (), (),
                       (_quantityLabel, _progressBarSprite, _buttonSprite, _glowEffect, _gemsIconSprite,
                        _freeQuantityLabelOffset))
};

}  // namespace KT::Utils
