#pragma once

#include "engine/scene/SceneObject.h"
#include "game/model/cards/DragonTypes.h"
#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// The colours of cards by rarity. Each interface root carries one.
class DragonCardColorStorage final : public Component {
 public:
  using Rarity = Model::Game::Dragons::DragonTypes::Rarity;

  struct DragonColors {
    Color BaseColor;
    Color TextColor;
    Color GlowColor;
    Color OverlayColor;
    BOOST_DESCRIBE_CLASS(DragonColors, (), (BaseColor, TextColor, GlowColor, OverlayColor), (), ())
  };

  /// The newest one that is left, or null.
  static DragonCardColorStorage* GetInstance();

  /// Towers have colours of their own; spells take those of dragons.
  const DragonColors& GetUnitColorsByRarity(const Model::User::UnitBaseModel& model) const;
  const DragonColors& GetUnitColorsByRarity(Rarity rarity) const { return _dragons.Get(rarity); }
  const DragonColors& GetDefensesColors(Rarity rarity) const { return _defenses.Get(rarity); }

  void OnWake() override;

 private:
  struct Table {
    const DragonColors& Get(Rarity rarity) const;

    DragonColors Common;
    DragonColors Rare;
    DragonColors Epic;
    DragonColors Legend;
    BOOST_DESCRIBE_CLASS(Table, (), (Common, Rare, Epic, Legend), (), ())
  };

  Table _dragons;
  Table _defenses;

  BOOST_DESCRIBE_CLASS(DragonCardColorStorage, (), (), (), (_dragons, _defenses))
};

}  // namespace KT
