#pragma once

#include "game/model/spells/SpellModel.h"
#include "game/player/cards/UnitInstancesDictionary.h"

namespace KT::Model::User::Spells {

class SpellInstance : public UnitInstanceOf<SpellModel> {
 public:
  using UnitInstanceOf::UnitInstanceOf;

  bool IsMirror = false;
};

class SpellInstancesDictionary : public UnitInstancesDictionary<SpellInstance> {};

}  // namespace KT::Model::User::Spells
