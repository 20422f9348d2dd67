#pragma once

#include <utility>

/// `comparison(a, b)` moves an item in front of another only when it gives 1 or more for the two.
namespace Game::DeterministicBattle::ListExtensions {

/// Stands in for no other sort: the battle's comparisons are no orderings, and only these steps give the
/// result.
template <class List, class Comparison>
void InsertionSort(List& list, Comparison comparison) {
  for (std::size_t i = 1; i < list.size(); ++i) {
    auto item = std::move(list[i]);
    std::size_t j = i;
    for (; j > 0 && comparison(list[j - 1], item) >= 1; --j) list[j] = std::move(list[j - 1]);
    list[j] = std::move(item);
  }
}

}  // namespace Game::DeterministicBattle::ListExtensions
