#pragma once

#include <string>
#include <vector>

#include "engine/core/math/Vector.h"

namespace Engine {

/// What stands in for the device's own alert and keyboard: a box over the game that takes fingers and keys
/// from the `Input` before the game sees them. Enter presses the first button, and the back key cancels the
/// keyboard.
struct Dialog {
  enum class Kind : int { Curtain, Box, Title, Message, Field, Placeholder, Button };
  struct Piece {
    Kind Is;
    /// In pixels from the bottom left of the screen.
    Rect Place;
    std::string Text;
  };

  /// From the back to the front: of the latest alert, else of the keyboard; none while neither is open.
  static std::vector<Piece> GetPieces();
  /// The pixels of a unit, of which the screen's height has 720.
  static float GetScale();
};

}  // namespace Engine
