#include "tests/walks/runner/Journal.h"

#include <algorithm>

namespace Walks {
namespace {

/// A player who roams for hours is never asked about.
constexpr std::size_t kMostEntries = 5000;

}  // namespace

void Journal::Write(std::uint64_t user, const std::string& name,
                    const Quarrow::Attributes::AttrDic& content) {
  Entry entry{name, {}};
  for (const auto& [key, child] : content.GetEntries()) {
    if (child && child->IsValue()) entry.Members[key] = content.Get<std::string>(key);
  }
  std::deque<Entry>& entries = _entries[user];
  entries.push_back(std::move(entry));
  if (entries.size() > kMostEntries) entries.pop_front();
}

bool Journal::Find(std::uint64_t user, const Act& act) {
  const auto isWanted = [&act](const Entry& entry) {
    if (entry.Name != act[1]) return false;
    for (std::size_t i = 2; i < act.GetCount(); i++) {
      const std::size_t equals = act[i].find('=');
      if (equals == std::string::npos) throw Failure("\"" + act[i] + "\" is no KEY=VALUE");
      const auto member = entry.Members.find(act[i].substr(0, equals));
      if (member == entry.Members.end() || member->second != act[i].substr(equals + 1)) return false;
    }
    return true;
  };
  std::deque<Entry>& entries = _entries[user];
  const auto found = std::ranges::find_if(entries, isWanted);
  if (found == entries.end()) return false;
  entries.erase(entries.begin(), std::next(found));
  return true;
}

std::string Journal::List(std::uint64_t user) {
  std::string list, last;
  for (const Entry& entry : _entries[user]) {
    if (entry.Name != std::exchange(last, entry.Name)) list += "  " + entry.Name + "\n";
  }
  return list;
}

}  // namespace Walks
