#pragma once

#include <algorithm>
#include <utility>

#include "game/model/base/EntityRepository.h"

namespace KT::Model::Base {

/// Entities in a list. A copy lists the same entities, not copies of them.
template <class T>
class EntityCollection : public EntityRepository<T> {
  using Repository = EntityRepository<T>;
  using Repository::_entities;

 public:
  using typename Repository::Entities;

  /// The first entity with that id, or null.
  T* FindById(int id) {
    return Repository::Find([id](const T& entity) { return entity.Id == id; });
  }
  const T* FindById(int id) const {
    return Repository::Find([id](const T& entity) { return entity.Id == id; });
  }
  template <class Match>
  auto FindAll(Match match) {
    return Repository::FilterBy(match);
  }
  template <class Match>
  auto FindAll(Match match) const {
    return Repository::FilterBy(match);
  }

  T& operator[](int index) { return *Engine::Require(Engine::At(_entities, index)); }
  const T& operator[](int index) const { return *Engine::Require(Engine::At(_entities, index)); }
  void Set(int index, std::shared_ptr<T> item) { Engine::At(_entities, index) = std::move(item); }

  /// Null is ignored.
  void Add(std::shared_ptr<T> item) {
    if (item) _entities.push_back(std::move(item));
  }
  /// Null is ignored.
  void Insert(int index, std::shared_ptr<T> item) {
    if (!item) return;
    CheckPlace(index, _entities.size() + 1);
    _entities.insert(_entities.begin() + index, std::move(item));
  }
  void RemoveAt(int index) {
    CheckPlace(index, _entities.size());
    _entities.erase(_entities.begin() + index);
  }
  /// Takes out the first entity that equals the item.
  bool Remove(const T* item) {
    const int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void Clear() { _entities.clear(); }

  /// The place of the first entity that equals the item; -1 when there is none.
  int IndexOf(const T* item) const {
    if (!item) return -1;
    const auto found =
        std::find_if(_entities.begin(), _entities.end(), [item](const std::shared_ptr<T>& entity) {
          if (entity.get() == item) return true;
          if constexpr (std::equality_comparable<T>) return entity && *entity == *item;
          return false;
        });
    return found == _entities.end() ? -1 : static_cast<int>(found - _entities.begin());
  }
  bool Contains(const T* item) const { return IndexOf(item) >= 0; }

  /// Sorts by the `<` of the entities; equal ones keep their order.
  void Sort() {
    std::stable_sort(_entities.begin(), _entities.end(),
                     [](const std::shared_ptr<T>& a, const std::shared_ptr<T>& b) { return *a < *b; });
  }

  const Entities& GetInternalData() const { return _entities; }
  void SetInternalData(Entities entities) { _entities = std::move(entities); }

  std::string ToString() const {
    std::string text = "EntityCollection: " + Engine::Readable(typeid(*this).name()) + "\n";
    for (const T& entity : *this) text += Repository::DescribeEntity(entity) + "\n";
    return text;
  }

 private:
  static void CheckPlace(int index, std::size_t count) {
    if (static_cast<std::size_t>(index) >= count) Engine::ThrowIndex(static_cast<std::size_t>(index), count);
  }
};

}  // namespace KT::Model::Base
