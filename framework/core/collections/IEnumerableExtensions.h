#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <stdexcept>
#include <vector>

#include "engine/core/Errors.h"

/// Small questions to any sequence, walked once from front to back.
namespace Quarrow::Base::IEnumerableExtensions {

template <class Sequence>
using ItemOf = std::iter_value_t<decltype(std::begin(std::declval<const Sequence&>()))>;

template <class Sequence, class Predicate>
std::vector<ItemOf<Sequence>> Where(const Sequence& source, Predicate predicate) {
  std::vector<ItemOf<Sequence>> found;
  std::copy_if(std::begin(source), std::end(source), std::back_inserter(found), predicate);
  return found;
}

template <class Sequence, class Selector>
auto Select(const Sequence& source, Selector selector) {
  std::vector<std::decay_t<std::invoke_result_t<Selector&, const ItemOf<Sequence>&>>> selected;
  for (const auto& item : source) selected.push_back(std::invoke(selector, item));
  return selected;
}

template <class Sequence>
std::vector<ItemOf<Sequence>> ToList(const Sequence& source) {
  return {std::begin(source), std::end(source)};
}

template <class Sequence>
bool Contains(const Sequence& source, const ItemOf<Sequence>& item) {
  return std::find(std::begin(source), std::end(source), item) != std::end(source);
}

template <class Sequence>
ItemOf<Sequence> ElementAt(const Sequence& source, int index) {
  int count = 0;
  for (const auto& item : source) {
    if (count++ == index) return item;
  }
  Engine::ThrowIndex(static_cast<std::size_t>(index), static_cast<std::size_t>(count));
}

/// The default value when there is no item.
template <class Sequence>
ItemOf<Sequence> First(const Sequence& source) {
  return std::begin(source) == std::end(source) ? ItemOf<Sequence>() : *std::begin(source);
}

/// The default value when no item fits.
template <class Sequence, class Predicate>
ItemOf<Sequence> FirstOrDefault(const Sequence& source, Predicate predicate) {
  const auto found = std::find_if(std::begin(source), std::end(source), predicate);
  return found == std::end(source) ? ItemOf<Sequence>() : *found;
}

template <class First, class Second>
bool SequenceEqual(const First& first, const Second& second) {
  return std::equal(std::begin(first), std::end(first), std::begin(second), std::end(second));
}

/// Starts from the first item. Throws `InvalidOperationError` when there is none.
template <class Sequence, class Function>
ItemOf<Sequence> Aggregate(const Sequence& source, Function function) {
  auto item = std::begin(source);
  if (item == std::end(source)) throw Engine::InvalidOperationError("No elements");
  ItemOf<Sequence> result = *item;
  while (++item != std::end(source)) result = std::invoke(function, std::move(result), *item);
  return result;
}

}  // namespace Quarrow::Base::IEnumerableExtensions
