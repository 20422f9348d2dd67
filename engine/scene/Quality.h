#pragma once

#include <string>

namespace Engine {

/// How much effort the engine takes, for all that is shown. Whoever draws goes by it.
struct Quality {
  /// The name under which a client chose the rest: "Fastest", "Fast", "Simple", "Good", "Beautiful" or
  /// "Fantastic".
  std::string Level = "Good";
  /// Frames per second; below 1 as many as the screen shows.
  int FrameRate = 60;
  /// Seconds of game time between two fixed steps; 0 for the usual ones.
  float FixedStep = 0;
  bool HasAntiAliasing = true;
  /// Pictures are shown at half their size, so many times over.
  int TextureLimit = 0;
  /// Only stored: each shader has one form, which the weakest device can draw.
  int MaxShaderDetail = 600;
  /// Above 1, finer models are shown at a greater distance.
  float DetailBias = 1;
  /// The finest level of detail that is shown at all.
  int MaxDetailLevel = 0;
  /// Only stored: a vertex always hangs on one joint.
  int BoneWeights = 4;
  /// Frames of the screen for each frame drawn; 0 waits for none.
  int VerticalSync = 1;
  // Of pictures that are loaded while the game runs.
  int UploadBufferMegabytes = 4;
  int UploadMilliseconds = 2;

  static Quality& Get();
};

}  // namespace Engine
