#pragma once

#include <string>
#include <vector>

/// What the command line asks for.
struct Options {
  bool IsHeadless = false;
  /// 0 runs until the client quits.
  int Frames = 0;
  std::string Scene = "splashscreen";
  bool AsksForHelp = false;

  /// Throws an `std::invalid_argument` that says what is wrong.
  static Options Parse(const std::vector<std::string>& arguments);
  static const char* GetHelp();
};
