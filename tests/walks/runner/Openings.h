#pragma once

#include <filesystem>
#include <functional>
#include <set>
#include <string>

namespace Walks {

/// Measures the frames in which screens open, each for the first time: later it is quicker.
class Openings {
 public:
  /// They become lines of this file: milliseconds, and the screen's path.
  explicit Openings(std::filesystem::path file) : _file(std::move(file)) {}

  void Measure(const std::function<void()>& runFrame);

 private:
  std::filesystem::path _file;
  /// The ids of the objects.
  std::set<int> _shown;
  std::set<std::string> _known;
};

}  // namespace Walks
