#pragma once

#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/UnitInstancesDictionary.h"

namespace KT::Model::User::Dragons {

class DragonInstance : public UnitInstanceOf<DragonModel> {
 public:
  using UnitInstanceOf::UnitInstanceOf;

  /// That of its behaviour in battle: a card of level 1 may fight at level 3.
  int GetStartLevel() const override;

  bool IsMirror = false;
};

/// Takes copies of the same dragon for equal, as the hash and the equality of a set.
struct SameDragonEqualityComparer {
  bool operator()(const DragonInstance* x, const DragonInstance* y) const {
    return x->BaseModelRef->GetName() == y->BaseModelRef->GetName();
  }
  std::size_t operator()(const DragonInstance* dragon) const {
    return std::hash<std::string>()(dragon->BaseModelRef->GetName());
  }
};

class DragonInstancesDictionary : public UnitInstancesDictionary<DragonInstance> {
 public:
  using Rarity = Game::Dragons::DragonTypes::Rarity;
  using List = std::vector<DragonInstance*>;

  DragonInstance* FindFirstByType(std::string_view type) { return FindByModelType(type); }
  DragonInstance* FindByName(std::string_view dragonName) { return FindByModelType(dragonName); }
  /// A dragon that isn't there throws.
  DragonInstance& GetByName(std::string_view dragonName);
  DragonInstance* FindByLeagueId(std::string_view id);
  DragonInstance* FindByPathFile(std::string_view pathFile);
  List FindByType(std::string_view type);
  List FindByRarity(Rarity rarity);
  /// The dragons of that rarity and of the lower ones.
  List FindByMinRarity(Rarity rarity);

  /// The same instances, not copies of them.
  template <class Match>
  DragonInstancesDictionary GetSubSet(Match acceptPredicate) {
    DragonInstancesDictionary subset;
    for (DragonInstance* dragon : FilterBy(acceptPredicate)) {
      subset.Add(dragon->Id, std::static_pointer_cast<DragonInstance>(dragon->shared_from_this()));
    }
    return subset;
  }

  /// Null where none is left to draw from.
  DragonInstance* GetRandomDragon(const List& excludeDragons = {});
};

/// A dragon in its egg. Two eggs around the same dragon are equal.
class EggInstance : public Base::BaseInstance {
 public:
  bool Equals(const BaseInstance& other) const override;
  int GetHashCode() const override { return Engine::Require(DragonInstanceRef)->Id; }
  std::string ToString() const;

  std::shared_ptr<DragonInstance> DragonInstanceRef;
};

}  // namespace KT::Model::User::Dragons
