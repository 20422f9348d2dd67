#pragma once

#include "framework/realtime/lockstep/LockstepClient.h"
#include "game/battle/net/BattleCommandLogics.h"
#include "game/battle/net/BattleNetworkEvents.h"

namespace Game::DeterministicBattle::Commands {

/// Owns a battle's lockstep client, and makes commands of what the players do: the screens and the computer
/// opponent never change the battle themselves, but raise the "Send" events of `Network::Events`. Whether an
/// action is allowed is for the sender to know.
class LockstepCommandsController final : public Engine::Watched {
 public:
  using LockstepClient = Quarrow::Lockstep::LockstepClient;

  static constexpr int kSimulationStepDuration = 33;
  static constexpr int kCommandStepDuration = 198;

  /// The target stays the caller's, and outlives this object.
  explicit LockstepCommandsController(Network::Commands::IBattleCommandTarget& target) : _target(target) {}
  ~LockstepCommandsController() override;

  /// In place of the client before, which loses its turns.
  void InitializeLockstepClient(Quarrow::Utils::IUpdateScheduler* updateScheduler, bool start);
  void StopLockstepClient();
  /// Null while there is none. Whoever runs its `Update` may hold it meanwhile.
  const std::shared_ptr<LockstepClient>& GetLockstepClient() const { return _lockstep; }

 private:
  void OnSendDeployCard(const Network::Events::SendDroppedCardEvent& event);
  void OnSendDeploySpellCard(const Network::Events::SendDroppedSpellCardEvent& event);
  void OnSendActivateDefense(const Network::Events::SendActivateDefenseEvent& event);
  void OnSendEmote(const Network::Events::SendEmoteEvent& event);
  /// Calls `act` with the dispatcher and each handler.
  template <class Act>
  void ForEachHandler(Act&& act);

  Network::Commands::IBattleCommandTarget& _target;
  std::shared_ptr<LockstepClient> _lockstep;
};

}  // namespace Game::DeterministicBattle::Commands
