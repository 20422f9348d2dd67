#include "engine/render/Screen.h"

#include "engine/core/Errors.h"

namespace Engine::Screen {
namespace {

int width = 1920;
int height = 1080;
float dotsPerInch = 400;

}  // namespace

int GetWidth() {
  return width;
}
int GetHeight() {
  return height;
}
float GetDotsPerInch() {
  return dotsPerInch;
}

void SetSize(int newWidth, int newHeight, float newDotsPerInch) {
  if (newWidth < 1 || newHeight < 1) throw ArgumentError("A screen has at least one pixel");
  if (newDotsPerInch > 0) dotsPerInch = newDotsPerInch;
  if (newWidth == width && newHeight == height) return;
  width = newWidth;
  height = newHeight;
  Resized()();
}

Event<>& Resized() {
  static Event<> event;
  return event;
}

}  // namespace Engine::Screen
