#pragma once

#include <array>

#include "game/battle/driver/BattleCards.h"
#include "game/battle/driver/BattleController.h"
#include "game/creatures/stage/Effect.h"

namespace KT::Battle::Creatures {
class CreatureController;
}
namespace KT::BuildMap::UI {
class BattleLevelIndicator;
}

namespace KT {

/// What the board shows of a card before the battle takes it: ghosts of its dragons or the area of its spell,
/// with its name above, or a lit castle. Each of the hand's four slots has a preview of its own, since one
/// card may still be on its way while the next is being placed.
class CardPreviews {
 public:
  using ESpecialUnits = BattleController::ESpecialUnits;
  using Ghost = Ref<Battle::Creatures::CreatureController>;
  static constexpr int kSlots = 4;

  struct Slot {
    /// Null unless a card is being placed. One that the mirror plays has the copy in `MirrorAsDragon`.
    UnitCard Unit;
    std::vector<Ghost> Ghosts;
    /// Those of a drop that was sent.
    std::vector<Ghost> Deploying;
    BattleViews::Effect DeployMarker;
    /// The place of a spell, and the effect that shows its area.
    Ref<SceneObject> SpellTarget;
    BattleViews::Effect SpellArea;
    std::string SpellAreaName;
    Ref<BuildMap::UI::BattleLevelIndicator> Indicator;
  };

  explicit CardPreviews(BattleController& battle) : _battle(battle) {}

  /// What a card brings into battle: for the mirror card what it copies. Null where that is nothing.
  static const UnitBaseModel* GetPlayedModel(const IHandCard* card);
  static bool IsSpecialUnit(ESpecialUnits kind, const IHandCard* card);

  /// Null for a card that has no slot, and for null.
  Slot* FindSlot(const IHandCard* card);
  Slot* FindSlot(int position);
  Slot* FindActiveSlot() { return FindSlot(BattleController::GetActiveDragonCard()); }
  /// Whether the slot shows anything, or a castle is lit.
  bool IsThereControllers(const Slot* slot) const;
  bool IsAnyController() const;
  /// Whether the ghosts of that card stand in more than one lane.
  bool GetLaneToDeploy(int unitModelId) const;

  // ---- the active card under a finger ----

  /// Builds its preview.
  void PrepareUnit(LaneController& lane, const Vector3& position);
  /// Moves the preview. Without a lane, only one over a castle is brought up to date.
  void UpdateUnitIntoLane(LaneController* lane, const Vector3& position);
  /// Where a dragon's or a wall's ghost stands.
  Vector3 GetPlayerPosition(const Vector3& position, const LaneController& lane, bool units) const;
  void AimAtCastle(BattleTeamController& castle);
  /// Null while none is aimed at.
  BattleTeamController* GetSelectedCastle() const { return _selectedCastle.Get(); }
  void ResetCastleSelection();
  void UpdateManaLabel();

  // ---- taking them away ----

  /// Unless the slot's card waits for mana.
  void RemoveSelectedUnit(Slot* slot);
  /// All but the ghosts of a drop that was sent.
  static void Clear(Slot& slot);
  static void Destroy(std::vector<Ghost>& ghosts);

 private:
  /// The slot, with the active card in it; null where that has nothing to show now.
  Slot* TakeActiveCard();
  void PrepareDragonUnits(Slot& slot, const DragonModel& model, const LaneController& lane);
  void MoveGhosts(Slot& slot, const DragonModel& model, const LaneController& lane, const Vector3& position);
  void MoveSpellArea(Slot& slot, const SpellModel& model, const LaneController& lane,
                     const Vector3& position);
  void ShowUnitIndicator(Slot& slot, SceneObject& target, float offset) const;
  static void DestroyLevelIndicator(Slot& slot);
  static void DestroySpellFX(Slot& slot);

  BattleController& _battle;
  std::array<Slot, kSlots> _slots;
  Ref<BattleTeamController> _selectedCastle;
};

}  // namespace KT
