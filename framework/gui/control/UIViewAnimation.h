#pragma once

#include <memory>

#include "engine/core/Routine.h"

namespace Quarrow::GUIControl {

class UIViewController;

/// How a screen comes and goes. One animation serves one controller.
class UIViewAnimation {
 public:
  virtual ~UIViewAnimation() = default;

  virtual void Load(UIViewController& controller) = 0;
  virtual Engine::Routine Appear() = 0;
  virtual Engine::Routine Disappear() = 0;
  /// Puts what it moves back to rest.
  virtual void Reset() = 0;
  /// One of the same kind, for another controller.
  virtual std::shared_ptr<UIViewAnimation> Clone() const = 0;
};

}  // namespace Quarrow::GUIControl
