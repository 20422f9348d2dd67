#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Stands on the kit's `ui/rest`, which keeps fingers off for a moment after a page has come up.
class Rest final : public Component {
 public:
  /// For a page that has come back. Whoever taps on through what lay over it has to pause first.
  static void Repeat(const SceneObject& page);

  void OnFrame() override;
};

}  // namespace KT
