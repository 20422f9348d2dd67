#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Engine {

/// Asks the system for the addresses behind a host's name. That can take half a minute where the name server
/// is silent, so a thread waits for it, and nobody waits for the thread: not even who lets go of the lookup.
class NameLookup {
 public:
  explicit NameLookup(std::string host);

  bool IsDone() const;
  /// In digits, the preferred one first. None when the name is unknown, or before the lookup is done.
  std::vector<std::string> GetAddresses() const;

 private:
  struct Answer;
  std::shared_ptr<Answer> _answer;
};

}  // namespace Engine
