#pragma once

#include <deque>
#include <functional>
#include <map>
#include <vector>

namespace Quarrow::Utils {

/// An ordering upside down.
template <class TPriority, class Comparer = std::less<TPriority>>
class ReverseComparer {
 public:
  ReverseComparer(Comparer comparer = {}) : _comparer(std::move(comparer)) {}
  bool operator()(const TPriority& x, const TPriority& y) const { return _comparer(y, x); }

 private:
  Comparer _comparer;
};

/// Serves the greatest priority first, and values of one priority in the order in which they were added.
template <class TPriority, class TValue, class Comparer = std::less<TPriority>>
class PriorityQueue {
 public:
  explicit PriorityQueue(Comparer comparer = {}) : _queues(std::move(comparer)) {}

  void Add(TPriority priority, TValue obj) { _queues[std::move(priority)].push_back(std::move(obj)); }

  /// Takes the next value; a default one when there is none.
  TValue Remove() {
    for (auto& [priority, queue] : _queues) {
      if (queue.empty()) continue;
      TValue next = std::move(queue.front());
      queue.pop_front();
      return next;
    }
    return TValue();
  }
  /// Removes the value from every priority, as often as it is there. Whether it was.
  bool Remove(const TValue& value) {
    return RemoveWhere([&](const TValue& other) { return other == value; });
  }
  void Clear() { _queues.clear(); }

  int GetCount() const {
    std::size_t count = 0;
    for (const auto& [priority, queue] : _queues) count += queue.size();
    return static_cast<int>(count);
  }
  /// All values as they would be served.
  std::vector<TValue> GetAll() const {
    std::vector<TValue> all;
    for (const auto& [priority, queue] : _queues) all.insert(all.end(), queue.begin(), queue.end());
    return all;
  }

 protected:
  using Queues = std::map<TPriority, std::deque<TValue>, ReverseComparer<TPriority, Comparer>>;

  template <class Predicate>
  bool RemoveWhere(Predicate isUnwanted) {
    bool found = false;
    for (auto& [priority, queue] : _queues) found |= std::erase_if(queue, isUnwanted) > 0;
    return found;
  }

  /// A priority stays here when its values have gone.
  Queues _queues;
};

}  // namespace Quarrow::Utils
