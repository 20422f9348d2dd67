#include "game/model/resources/ResourceList.h"

#include <algorithm>
#include <limits>

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"

namespace KT::Model::Game {

/// Amounts stop at the largest number instead of turning negative.
static std::int32_t Sum(std::int64_t a, std::int64_t b) {
  using Limits = std::numeric_limits<std::int32_t>;
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(a + b, Limits::min(), Limits::max()));
}

/// The name that `ResourceParser::Parse` reads back.
static std::string GetStoredName(const Resource& resource) {
  if (resource.ResourceType != Resource::Type::CHEST) return Engine::GetEnumName(resource.ResourceType);
  constexpr std::string_view kPrefix = "chest_";
  const std::string& name = resource.ChestName;
  return name.starts_with(kPrefix) ? "chest-" + name.substr(kPrefix.size()) : "chest:" + name;
}

void ResourceList::Add(Resource resource) {
  const int place = IndexOf(resource);
  if (place < 0) {
    _resources.push_back(std::move(resource));
  } else {
    std::int32_t& amount = (*this)[place].Amount;
    amount = Sum(amount, resource.Amount);
  }
}

bool ResourceList::Remove(const Resource& resource) {
  const int place = IndexOf(resource);
  if (place < 0) return false;
  std::int32_t& amount = (*this)[place].Amount;
  amount = Sum(amount, -1);
  if (amount != 0) return false;
  RemoveAt(place);
  return true;
}

void ResourceList::Insert(int index, Resource resource) {
  if (index != GetCount()) static_cast<void>((*this)[index]);
  _resources.insert(_resources.begin() + index, std::move(resource));
}

void ResourceList::RemoveAt(int index) {
  static_cast<void>((*this)[index]);
  _resources.erase(_resources.begin() + index);
}

int ResourceList::IndexOf(const Resource& resource) const {
  const auto found = std::find(_resources.begin(), _resources.end(), resource);
  return found == _resources.end() ? -1 : static_cast<int>(found - _resources.begin());
}

const Resource* ResourceList::FindByResourceType(Resource::Type type) const {
  for (const Resource& resource : _resources) {
    if (resource.ResourceType == type) return &resource;
  }
  return nullptr;
}

std::int32_t ResourceList::GetResourceAmountByType(Resource::Type type) const {
  std::int32_t sum = 0;
  for (const Resource& resource : _resources) sum = Sum(sum, resource.GetResourceAmountByType(type));
  return sum;
}

std::string ResourceList::ToString() const {
  std::string text;
  for (const Resource& resource : _resources) {
    if (!text.empty()) text += ", ";
    text += resource.ToString();
  }
  return text;
}

std::shared_ptr<Quarrow::Attributes::AttrDic> ResourceList::ToAttr() const {
  const auto attr = Engine::Make<Quarrow::Attributes::AttrDic>();
  for (const Resource& resource : _resources) {
    const std::string key = GetStoredName(resource);
    attr->SetValue(key, Sum(attr->Get<int>(key), resource.Amount));
  }
  return attr;
}

}  // namespace KT::Model::Game
