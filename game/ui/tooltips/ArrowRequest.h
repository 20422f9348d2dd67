#pragma once

#include <utility>

#include "game/utils/EngineNames.h"
#include "game/utils/Service.h"

namespace KT {

/// The tutorials' arrow. Without one, nothing is pointed at.
struct ITutorialArrow {
  virtual ~ITutorialArrow() = default;
  virtual void ShowArrow(SceneObject& target, const Vector3& offset, bool stablePosition, float rotation) = 0;
  virtual void HideArrow() = 0;
};

/// One user's claim on the arrow: it takes down only an arrow that it has put up.
class ArrowRequest {
 public:
  void Show(SceneObject& target, float rotation) {
    Hide();
    if (kArrow) kArrow->ShowArrow(target, {40, 60, 0}, true, rotation);
    _isShowing = true;
  }
  void Hide() {
    if (std::exchange(_isShowing, false) && kArrow) kArrow->HideArrow();
  }

 private:
  static constexpr Service<ITutorialArrow> kArrow{};
  bool _isShowing = false;
};

}  // namespace KT
