#pragma once

#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"

namespace KT {

/// A screen's place on the back key's stack. However often the screen is shown and in whatever way it closes,
/// it holds one place at most and gives it back once.
class BackAction {
 public:
  void Take(Engine::Callback<void()> action) {
    if (!std::exchange(_isHeld, true)) Raise(Events::OpenScreenEvent(std::move(action), this));
  }
  void Release() {
    if (std::exchange(_isHeld, false)) Raise(Events::CloseScreenEvent(this));
  }

 private:
  bool _isHeld = false;
};

}  // namespace KT
