#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace KT::Model::Game::User {
struct UnitBaseModel;
}

namespace KT::BuildMap::UI {

/// The labels over a card that is being dragged onto the board, and over a tower: the name, and the mana that
/// is still missing. It has a label for the level too, which stays hidden.
class BattleLevelIndicator final : public Component {
 public:
  float GetBattleScale() const { return _battleScale; }

  /// The card that it tells of.
  const Model::Game::User::UnitBaseModel* UnitBaseModel = nullptr;
  bool IsMirror = false;
  /// Set this before the level.
  bool IsDragon = false;
  int ManaCost = 0;

  int GetLevel() const { return _level; }
  void SetLevel(int level);
  void SetDragonName(const std::string& name);
  /// Hides the level and the mana, whatever the argument.
  void SetActive(bool active);

  /// Shows the mana against the cost while it is short. Once it suffices, the label fades for good.
  void UpdateManaLabel(int currentMana);
  void StopUpdate() { _isFrozen = true; }

  void OnWake() override;

 private:
  OptionalRef<Label> _nameLabel;
  OptionalRef<Label> _levelLabel;
  OptionalRef<Label> _manaCostLabel;
  float _battleScale = 1;

  int _level = 1;
  bool _isManaShort = false;
  bool _isFrozen = false;

  BOOST_DESCRIBE_CLASS(BattleLevelIndicator, (), (), (),
                       (_nameLabel, _levelLabel, _manaCostLabel, _battleScale))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::BattleLevelIndicator;
}
