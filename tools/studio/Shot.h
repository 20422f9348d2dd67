#pragma once

#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/math/Color.h"

/// One picture to be drawn. `assets/README.md` tells the fields under "Portraits".
struct Shot {
  /// Where the picture is written.
  std::string File;
  /// A bundle's name, or the path of a shipped template, model or part.
  std::string Of;
  /// More of these, which the camera doesn't make room for.
  std::vector<std::string> With;
  Engine::Vector2 Size{256, 256};

  /// In degrees. At 0 the figure looks at the viewer, at 90 to the right.
  float Turn = 30;
  float Pitch = 12;
  float FieldOfView = 20;
  /// The joint that fills the picture, with all that hangs on it; the whole figure if left out.
  std::string Aim;
  float Zoom = 1;
  /// Moves the figure, in shares of the picture's height.
  Engine::Vector2 Shift;
  /// Above 0, the camera shows so many units around the target, whatever the size of the figure.
  float Height = 0;
  Engine::Vector3 Target;

  /// What its animator plays, and for how many seconds the figure has been there.
  std::string State;
  float Time = 0;

  /// From the middle to the corners; clear if left out.
  std::vector<Engine::Color> Background;
  /// How many times as wide as usual the lines around figures are.
  float Line = 3;
  bool Silhouette = false;
};
BOOST_DESCRIBE_STRUCT(Shot, (),
                      (File, Of, With, Size, Turn, Pitch, FieldOfView, Aim, Zoom, Shift, Height, Target,
                       State, Time, Background, Line, Silhouette))
