#pragma once

#include <string_view>
#include <vector>

#include "game/model/base/EntityDictionary.h"
#include "game/player/cards/UnitBaseInstance.h"

namespace KT::Model::User {

/// Of several copies of one card, the ids of all but the first with the highest level. Each is logged.
std::vector<int> FindDuplicatedInstances(const std::vector<const UnitBaseInstance*>& instances);

/// A player's cards of one kind, by their own ids. The first match counts; null means none.
template <class Instance>
class UnitInstancesDictionary : public Model::Base::EntityDictionary<Instance> {
 public:
  Instance* FindByModelId(int id) {
    return this->Find([id](const Instance& card) { return card.BaseModelRef->Id == id; });
  }
  Instance* FindByModelType(std::string_view type) {
    return this->Find([type](const Instance& card) { return card.BaseModelRef->Type == type; });
  }

  /// The copies and levels of those that are removed go with them.
  void RemoveDuplicatedInstances() {
    std::vector<const UnitBaseInstance*> instances;
    for (const Instance& card : *this) instances.push_back(&card);
    for (const int id : FindDuplicatedInstances(instances)) this->Remove(id);
  }
};

}  // namespace KT::Model::User
