#pragma once

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "game/model/base/EntityRepository.h"

namespace KT::Model::Base {

/// Entities by their id, walked in the order in which they were added. Storing an entity under a key makes
/// the key its id.
template <class T>
class EntityDictionary : public EntityRepository<T> {
  using Repository = EntityRepository<T>;
  using Repository::_entities;

 public:
  /// The entity with that id, or null.
  T* FindById(int id) { return Lookup(id); }
  const T* FindById(int id) const { return Lookup(id); }
  T* GetById(int id) { return Lookup(id); }
  const T* GetById(int id) const { return Lookup(id); }
  bool ContainsKey(int id) const { return _byId.contains(id); }

  /// The entity with that id, which must be there.
  T& operator[](int id) { return *Demand(id); }
  const T& operator[](int id) const { return *Demand(id); }

  /// Adds an entity under a key that isn't taken; a taken one is an error.
  T& Add(int id, std::shared_ptr<T> entity) {
    if (ContainsKey(id))
      throw Engine::DuplicateKeyError("there is an entity with the id " + std::to_string(id));
    return Append(id, std::move(entity));
  }
  /// Stores an entity in place of the one that had the key.
  T& Set(int id, std::shared_ptr<T> entity) {
    const auto present = _byId.find(id);
    if (present == _byId.end()) return Append(id, std::move(entity));
    Engine::Require(entity)->Id = id;
    *Place(present->second) = entity;
    return *(present->second = entity.get());
  }
  bool Remove(int id) {
    const auto present = _byId.find(id);
    if (present == _byId.end()) return false;
    const auto place = Place(present->second);
    _byId.erase(present);
    _entities.erase(place);
    return true;
  }
  void Clear() {
    _byId.clear();
    _entities.clear();
  }

  /// Takes over the entities of another dictionary, in place of its own.
  void SetInternalData(EntityDictionary&& other) {
    _entities = std::exchange(other._entities, {});
    _byId = std::exchange(other._byId, {});
  }

  std::string ToString() const {
    std::string text = "EntityDictionary: " + Engine::Readable(typeid(*this).name()) + "\n";
    for (const T& entity : *this) {
      text += "\tId: " + std::to_string(entity.Id) + "\n\t" + Repository::DescribeEntity(entity) + "\n";
    }
    return text;
  }

 private:
  T* Lookup(int id) const {
    const auto present = _byId.find(id);
    return present == _byId.end() ? nullptr : present->second;
  }
  T* Demand(int id) const {
    if (T* entity = Lookup(id)) return entity;
    throw Engine::KeyNotFoundError("there is no entity with the id " + std::to_string(id));
  }
  T& Append(int id, std::shared_ptr<T> entity) {
    Engine::Require(entity)->Id = id;
    _byId.emplace(id, entity.get());
    return *_entities.emplace_back(std::move(entity));
  }
  auto Place(const T* entity) {
    return std::find_if(_entities.begin(), _entities.end(),
                        [entity](const auto& other) { return other.get() == entity; });
  }

  std::unordered_map<int, T*> _byId;
};

}  // namespace KT::Model::Base
