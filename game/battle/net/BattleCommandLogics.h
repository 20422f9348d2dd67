#pragma once

#include "framework/events/EventDispatcher.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/sim/Forward.h"

namespace Game::Network::Commands {

/// What commands act on when their turn is applied.
class IBattleCommandTarget {
 public:
  virtual ~IBattleCommandTarget() = default;
  /// The battle under way; commands of a battle that there isn't fail.
  virtual DeterministicBattle::Controller::MapController* GetMap() = 0;
  virtual Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() = 0;
  /// A match that goes on after a login is being caught up with: the screen hasn't seen what was paid.
  virtual bool IsReconnectingFromLogin() const { return false; }
  /// Tells the screen of a cost then. `isPending` says that the mana is still to be taken off as well.
  virtual void ChargeDeployment(int /*teamIdx*/, int /*cost*/, bool /*isPending*/) {}
};

/// Carries out commands of one class, then raises the event that tells of it. A command that the battle
/// refuses with an exception is logged, and told of all the same.
template <class Command>
class BattleCommandLogic : public Quarrow::Lockstep::ILockstepCommandLogicOf<Command> {
 public:
  /// The target stays the caller's.
  explicit BattleCommandLogic(IBattleCommandTarget& target) : _target(target) {}
  void Apply(const Command& command, std::uint8_t playerNum) override;

 private:
  IBattleCommandTarget& _target;
};

using AddCardToMapCommandLogic = BattleCommandLogic<AddCardToMapCommand>;
using AddSpellCardToMapCommandLogic = BattleCommandLogic<AddSpellCardToMapCommand>;
using ActivateDefenseCommandLogic = BattleCommandLogic<ActivateDefenseCommand>;
using AddEmoteCommandLogic = BattleCommandLogic<AddEmoteCommand>;

template <>
void AddCardToMapCommandLogic::Apply(const AddCardToMapCommand& command, std::uint8_t playerNum);
template <>
void AddSpellCardToMapCommandLogic::Apply(const AddSpellCardToMapCommand& command, std::uint8_t playerNum);
template <>
void ActivateDefenseCommandLogic::Apply(const ActivateDefenseCommand& command, std::uint8_t playerNum);
template <>
void AddEmoteCommandLogic::Apply(const AddEmoteCommand& command, std::uint8_t playerNum);

}  // namespace Game::Network::Commands
