#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Walks {

/// A page whose contents others change, as it stands on the screen.
class Page {
 public:
  /// The one in sight; nothing where there is none, or where something lies over it.
  static std::optional<Page> FindInSight();

  /// What has to be pressed, one after the other, to open it anew.
  const std::vector<std::string>& GetWay() const { return _way; }
  /// Brings its lists to their beginnings, which takes a frame.
  void Rewind() const;
  /// All that it says, beyond the edges of its lists too, from top to bottom. Leaves out times, which move
  /// on.
  std::vector<std::string> Read() const;

 private:
  Page(std::string name, std::vector<std::string> way, std::vector<std::string> changing);

  std::string _name;
  std::vector<std::string> _way;
  std::vector<std::string> _changing;
};

}  // namespace Walks
