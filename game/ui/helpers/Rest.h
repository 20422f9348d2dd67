#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Stands on the kit's `ui/rest`, which keeps fingers off for a moment after a page has come up.
class Rest final : public Component {
 public:
  /// For whatever has come back in sight after a chest or a celebration. Whoever taps on through that has to
  /// pause first, but waits for two seconds at most.
  static void Repeat();

  void OnEnable() override;
  void OnFrame() override;

 private:
  void Begin(float seconds);

  float _seconds = 0;
};

}  // namespace KT
