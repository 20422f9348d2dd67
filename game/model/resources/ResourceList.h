#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Errors.h"
#include "game/model/resources/Resource.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT::Model::Game {

/// Resources in order, as costs and rewards have them. A copy has amounts of its own.
class ResourceList {
 public:
  ResourceList() = default;
  explicit ResourceList(std::vector<Resource> resources) : _resources(std::move(resources)) {}

  /// Adds to the amount of the equal resource that the list holds, or appends.
  void Add(Resource resource);
  /// Takes one unit, whatever the given amount, from the equal resource that the list holds.
  /// True when that was the last one and the resource is gone from the list.
  bool Remove(const Resource& resource);

  void Insert(int index, Resource resource);
  void RemoveAt(int index);
  void Clear() { _resources.clear(); }

  int GetCount() const { return static_cast<int>(_resources.size()); }
  Resource& operator[](int index) { return Engine::At(_resources, index); }
  const Resource& operator[](int index) const { return Engine::At(_resources, index); }
  auto begin() { return _resources.begin(); }
  auto end() { return _resources.end(); }
  auto begin() const { return _resources.begin(); }
  auto end() const { return _resources.end(); }

  /// The place of the first equal resource; -1 when there is none.
  int IndexOf(const Resource& resource) const;
  bool Contains(const Resource& resource) const { return IndexOf(resource) >= 0; }
  /// Null when there is none.
  const Resource* FindByResourceType(Resource::Type type) const;

  /// The sum over all resources of that kind.
  std::int32_t GetResourceAmountByType(Resource::Type type) const;
  std::int32_t GetGemsAmount() const { return GetResourceAmountByType(Resource::Type::GEMS); }

  /// "250 gold, 3 gems"
  std::string ToString() const;
  /// Amounts by the names of their kinds or chests, as the player's data keeps them.
  std::shared_ptr<Quarrow::Attributes::AttrDic> ToAttr() const;

 private:
  std::vector<Resource> _resources;
};

}  // namespace KT::Model::Game
