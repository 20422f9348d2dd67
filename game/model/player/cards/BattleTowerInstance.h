#pragma once

#include "game/model/player/cards/UnitInstancesDictionary.h"
#include "game/model/towers/BattleTowerModel.h"

namespace KT::Model::User::Towers {

class BattleTowerInstance : public UnitInstanceOf<BattleTowerModel> {
 public:
  using UnitInstanceOf::UnitInstanceOf;
};

class BattleTowerInstanceDictionary : public UnitInstancesDictionary<BattleTowerInstance> {};

}  // namespace KT::Model::User::Towers
