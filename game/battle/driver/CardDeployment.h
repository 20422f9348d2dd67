#pragma once

#include "game/battle/driver/CardPreviews.h"

namespace KT {

/// What becomes of a card when the finger lets go of it: it is cancelled, refused for want of mana, kept
/// waiting on the board for the little that is missing, or sent.
class CardDeployment {
 public:
  explicit CardDeployment(BattleController& battle) : _battle(battle) {}

  /// The active card is released over a lane, or with null over a castle.
  void DropUnitAfterFingerReleased(LaneController* lane, const Vector3& position);
  /// Sends the card that waits, once its mana is there.
  void UpdateWaitingCard();
  /// Takes back all that the battle hasn't answered: the connection is lost.
  void CancelUnitsDeployment();
  /// Takes every preview away, and forgets the card that waits.
  void ClearBoard();

  /// False for null.
  bool IsWaitingForMana(const UnitBaseModel* model) const {
    return _waiting && _waiting->Unit->BaseModelRef == model;
  }
  /// The hand has been dealt again, with the card that waits for mana.
  void HideWaitingCard() const;
  int GetManaCostUnitWaitingToBeDeployed() const { return _waiting ? _waiting->Cost : 0; }

  /// While set, the hand's active card follows the finger.
  bool IsDraggingCard = false;

 private:
  struct Release {
    UnitCard Unit;
    /// The mirror card through which it is played, or null.
    UnitCard Mirror;
    int Cost = 0;
    CardPreviews::Slot* Slot = nullptr;
    /// From 1; of a dragon.
    int LaneId = 0;
    /// Of a spell, unless it goes to a point of the board.
    Ref<BattleTeamController> Castle;
  };

  Release Describe(CardPreviews::Slot& slot, const LaneController* lane) const;
  void Wait(Release release);
  void Refuse(const Release& release);
  void Send(const Release& release);
  void SendDragon(const Release& release, int level, int mirrorId) const;
  void SendSpell(const Release& release, int level, int mirrorId) const;
  void CancelUnitDeployment();
  void EndDrag();

  BattleController& _battle;
  /// One at most.
  std::optional<Release> _waiting;
};

}  // namespace KT
