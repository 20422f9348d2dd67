#pragma once

#include <map>
#include <memory>
#include <string>

#include "tests/support/Line.h"
#include "tests/walks/runner/Act.h"

namespace Walks {

/// The players' lines to the backend. Each has its own, which begins as if the backend ran on the phone.
class Lines {
 public:
  Lines(int webPort, int datagramPort) : _webPort(webPort), _datagramPort(datagramPort) {}

  /// The address to which the player's name service sends everybody.
  const std::string& GetHost(const std::string& player) { return Get(player).Link.GetHost(); }
  /// Where the player's next client finds the backend. Only players whose line was chosen look up a name for
  /// it: that takes a thread, and so a number of frames that isn't always the same.
  std::string GetUrl(const std::string& player);
  /// Whether the player's name service is silent.
  bool AreNamesSilent(const std::string& player) { return Get(player).AreNamesSilent; }
  /// "line mobile", "line dead 20s" and the like. Gives what there is to show.
  std::string Change(const std::string& player, const Act& act, double now);
  /// Whether the backend can be reached at all.
  void SetAreOpen(bool areOpen);
  /// Whether anything has moved.
  bool Poll(double now);

 private:
  struct Entry {
    Testing::Line Link;
    bool IsChosen = false;
    bool AreNamesSilent = false;
  };
  Entry& Get(const std::string& player);

  int _webPort;
  int _datagramPort;
  bool _areOpen = true;
  std::map<std::string, std::unique_ptr<Entry>> _lines;
};

}  // namespace Walks
