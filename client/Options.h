#pragma once

#include <string>
#include <vector>

#include "client/Client.h"

/// What the command line asks for.
struct Options {
  bool IsHeadless = false;
  /// 0 runs until the client quits.
  int Frames = 0;
  /// The file for a picture of the last frame; empty for none.
  std::string Picture;
  /// Of the screen, where there is no window.
  int Width = 1280;
  int Height = 720;
  /// Names a player whose storage is kept apart; empty for the usual one.
  std::string Profile;
  Client::Setup Game;
  bool AsksForHelp = false;

  /// Throws an `std::invalid_argument` that says what is wrong.
  static Options Parse(const std::vector<std::string>& arguments);
  static const char* GetHelp();
};
