#pragma once

#include "engine/core/Event.h"
#include "engine/core/math/Vector.h"

/// The surface that the client is shown on. Points on it are counted in pixels from the bottom left. Without
/// a window it keeps the size that it was given.
namespace Engine::Screen {

int GetWidth();
int GetHeight();
inline Vector2 GetSize() {
  return {static_cast<float>(GetWidth()), static_cast<float>(GetHeight())};
}
/// Never 0.
float GetDotsPerInch();

/// Sizes below one pixel are refused; a density of 0 keeps the present one.
void SetSize(int width, int height, float dotsPerInch = 0);

Event<>& Resized();

}  // namespace Engine::Screen
