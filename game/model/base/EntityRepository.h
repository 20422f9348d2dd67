#pragma once

#include <concepts>
#include <cstddef>
#include <iterator>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Errors.h"

namespace KT::Model::Base {

/// A number from 0 up to and excluding `count`. Nothing that must be repeatable draws from it.
int DrawIndex(int count);

/// Entities in an order, at addresses that don't move. An entity is anything with a public `int Id`.
/// What `EntityCollection`, a list, and `EntityDictionary`, a map from id to entity, have in common.
///
/// The repository owns its entities. Whoever keeps one beyond that derives it from
/// `std::enable_shared_from_this`; everybody else holds a plain pointer.
template <class T>
class EntityRepository {
 protected:
  using Entities = std::vector<std::shared_ptr<T>>;

  template <class E>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    using pointer = E*;
    using reference = E&;

    Iterator() = default;
    explicit Iterator(typename Entities::const_iterator place) : _place(place) {}
    E& operator*() const { return *Engine::Require(*_place); }
    E* operator->() const { return &**this; }
    Iterator& operator++() {
      ++_place;
      return *this;
    }
    Iterator operator++(int) { return Iterator(_place++); }
    friend bool operator==(const Iterator&, const Iterator&) = default;

   private:
    typename Entities::const_iterator _place;
  };

 public:
  auto begin() { return Iterator<T>(_entities.begin()); }
  auto end() { return Iterator<T>(_entities.end()); }
  auto begin() const { return Iterator<const T>(_entities.begin()); }
  auto end() const { return Iterator<const T>(_entities.end()); }
  int GetCount() const { return static_cast<int>(_entities.size()); }
  bool IsEmpty() const { return _entities.empty(); }

  /// The first match in order, or null.
  template <std::predicate<const T&> Match>
  T* Find(Match match) {
    return FirstOf(*this, match);
  }
  template <std::predicate<const T&> Match>
  const T* Find(Match match) const {
    return FirstOf(*this, match);
  }

  /// All matches in order.
  template <std::predicate<const T&> Match>
  std::vector<T*> FilterBy(Match match) {
    return AllOf<T>(*this, match);
  }
  template <std::predicate<const T&> Match>
  std::vector<const T*> FilterBy(Match match) const {
    return AllOf<const T>(*this, match);
  }

  /// The id of any entity, each as likely as the others; 0 when there is none.
  int GetRandomId() const { return IsEmpty() ? 0 : Engine::Require(_entities[DrawIndex(GetCount())])->Id; }
  const T* FindRandom() const {
    const int id = GetRandomId();
    return Find([id](const T& entity) { return entity.Id == id; });
  }
  /// Draws up to ten times, until the predicate accepts.
  template <std::predicate<const T&> Match>
  const T* FindRandomIf(Match match) const {
    for (int draw = 0; draw < 10 && !IsEmpty(); draw++) {
      const T* drawn = FindRandom();
      if (match(*drawn)) return drawn;
    }
    return nullptr;
  }

 protected:
  ~EntityRepository() = default;

  static std::string DescribeEntity(const T& entity) {
    if constexpr (requires { entity.ToString(); }) {
      return entity.ToString();
    } else {
      return Engine::Readable(typeid(T).name());
    }
  }

  Entities _entities;

 private:
  template <class Self, class Match>
  static auto FirstOf(Self& self, Match& match) -> decltype(&*self.begin()) {
    for (auto& entity : self) {
      if (match(entity)) return &entity;
    }
    return nullptr;
  }
  template <class E, class Self, class Match>
  static std::vector<E*> AllOf(Self& self, Match& match) {
    std::vector<E*> result;
    for (auto& entity : self) {
      if (match(entity)) result.push_back(&entity);
    }
    return result;
  }
};

}  // namespace KT::Model::Base
