#pragma once

#include "game/battle/units/spells/BattleSpellController.h"
#include "game/battle/view/BattleView.h"

namespace KT::Model::Game::Spells {
struct SpellModel;
}

namespace Game::DeterministicBattle::View {

/// Shows where a spell will land, and then where it acts. What it throws, and what it leaves on the ground or
/// on dragons, has views of its own.
class BattleSpellView final : public BattleView {
 public:
  void Init(BattleSpellController* controller);
  void OnFrame() override;

 private:
  void ShowMarker(bool isActing);
  void RemoveMarkers();

  BattleSpellController* _controller = nullptr;
  const KT::Model::Game::Spells::SpellModel* _dataModel = nullptr;
  bool _isPlayer = false;
  bool _hasActed = false;
  Effect _marker;
  Effect _groundFx;
};

/// How a spell's effects lie on the board.
struct SpellPlace {
  /// `height` is that of the local player's spells, which lie above the enemy's.
  SpellPlace(const BattleSpellController& spell, std::string_view behaviorSet, float height);

  /// The origin for a spell on a castle, whose effects are drawn at the castle.
  Vector3 Position;
  Quaternion Rotation;
  /// Which entry of a list of effects fits: a tornado on an outer lane takes the second.
  int Variant = 0;
};

}  // namespace Game::DeterministicBattle::View
