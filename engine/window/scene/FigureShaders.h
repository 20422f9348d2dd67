#pragma once

#include <compare>
#include <memory>

#include "engine/window/Program.h"

namespace Engine {

/// What a program for figures has to do. Each combination is a program of its own, since a renderer without a
/// graphics card pays for every branch, taken or not.
struct FigureFeatures {
  bool Outline = false;
  bool Light = false;
  bool Lamps = false;
  bool Picture = false;
  bool Fog = false;

  friend auto operator<=>(const FigureFeatures&, const FigureFeatures&) = default;
};

std::unique_ptr<Program> MakeFigureProgram(const FigureFeatures& features);

}  // namespace Engine
