#pragma once

#include "game/battle/driver/Forward.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"

namespace KT::BuildMap::UI::ZIZ {

/// A dragon or spell that belongs to no collection and uses up no id. Null for any other model.
inline UnitCard MakePassingCard(const Model::User::UnitBaseModel& model) {
  namespace User = Model::User;
  constexpr int kPassingId = -2;
  if (const auto* dragon = dynamic_cast<const User::DragonModel*>(&model))
    return Engine::Make<User::Dragons::DragonInstance>(dragon, kPassingId);
  if (const auto* spell = dynamic_cast<const User::SpellModel*>(&model))
    return Engine::Make<User::Spells::SpellInstance>(spell, kPassingId);
  return nullptr;
}

}  // namespace KT::BuildMap::UI::ZIZ
