#pragma once

#include "game/battle/driver/CardPreviews.h"

namespace Game::Network::Events {
struct DroppedCardReceivedEvent;
struct DroppedSpellCardReceivedEvent;
}  // namespace Game::Network::Events

namespace KT {

/// Hears that the battle has taken a card of either side. The preview gives way to the real thing, the
/// reserved mana is released, and the next card comes into the hand.
class AppliedDrops final : public Watched {
 public:
  explicit AppliedDrops(BattleController& battle);

 private:
  struct Drop {
    const UnitBaseModel* Model;
    int TeamIdx;
    int Level;
    bool IsMirror;
  };

  void InstantiateNetworkDragon(const ::Game::Network::Events::DroppedCardReceivedEvent& e);
  void InstantiateNetworkSpell(const ::Game::Network::Events::DroppedSpellCardReceivedEvent& e);
  /// The other player may send anything.
  bool IsOfInterest(const Drop& drop) const;
  bool IsLocal(const Drop& drop) const { return drop.TeamIdx == _battle.GetPlayerTeamIdx(); }
  /// That of the local player's card, or null.
  CardPreviews::Slot* FindSlot(const Drop& drop) const;
  void Book(const Drop& drop) const;
  void UpdatePlayerDeck(const Drop& drop) const;

  BattleController& _battle;
};

}  // namespace KT
