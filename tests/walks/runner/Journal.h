#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "framework/attributes/AttrDic.h"
#include "tests/walks/runner/Act.h"

namespace Walks {

/// What each player has asked the backend for, and the notifications that it sent them. A walk goes through
/// it in its order: what was found, and all before it, isn't found again.
class Journal {
 public:
  void Write(std::uint64_t user, const std::string& name, const Quarrow::Attributes::AttrDic& content);
  /// Looks for the name that is the act's second word, with the members that follow it as "KEY=VALUE".
  bool Find(std::uint64_t user, const Act& act);
  /// The names that `Find` would still go through, without immediate repetitions.
  std::string List(std::uint64_t user);

 private:
  struct Entry {
    std::string Name;
    std::map<std::string, std::string> Members;
  };
  std::map<std::uint64_t, std::deque<Entry>> _entries;
};

}  // namespace Walks
