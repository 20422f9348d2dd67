#pragma once

#include "game/model/towers/BattleTowerModel.h"
#include "game/player/cards/UnitInstancesDictionary.h"

namespace KT::Model::User::Towers {

class BattleTowerInstance : public UnitInstanceOf<BattleTowerModel> {
 public:
  using UnitInstanceOf::UnitInstanceOf;
};

class BattleTowerInstanceDictionary : public UnitInstancesDictionary<BattleTowerInstance> {};

}  // namespace KT::Model::User::Towers
