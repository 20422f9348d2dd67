#pragma once

#include <map>
#include <optional>

#include "framework/core/IDisposable.h"
#include "framework/realtime/lockstep/LockstepClient.h"

namespace Quarrow::Lockstep {

/// Writes down the turns that a lockstep client applies, and feeds them to one again. Turns are kept by their
/// number less 1, and only those with commands.
class LockstepReplay final : public virtual IDisposable,
                             public IO::INetworkShareable,
                             public Engine::Watched {
 public:
  /// No battle has as many turns.
  static constexpr int kMaxTurns = 1'000'000;

  /// Both stay the caller's; the factory has to outlive this object.
  LockstepReplay(LockstepClient& clientLockstep, const LockstepCommandFactory& commandFactory)
      : _client(&clientLockstep), _commandFactory(commandFactory) {}

  int GetCommandCount() const;

  /// Starts over with the next turn, and goes on until `Dispose`.
  void Record();
  /// Confirms the recorded turns to the client, which must not have any. Its owner then starts it.
  void Replay();
  void Clear();
  /// Forgets the turns and their lengths, but not the seed.
  void Reset();
  void Dispose() override;

  void AddTurn(int num, ClientTurnData turn);
  void AddCommand(int turnNum, std::shared_ptr<const ClientCommandData> data);
  /// All turns up to the last one that is kept.
  std::vector<const ClientTurnData*> GetTurnsEnumerator() const;

  /// Throws for turns that no battle can have.
  void Deserialize(IO::IReader& reader) override;
  /// Writes nothing at all where there is no recording.
  void Serialize(IO::IWriter& writer) const override;

 private:
  void OnTurnApplied(const ClientTurnData& turn, int processTime);

  Engine::Ref<LockstepClient> _client;
  const LockstepCommandFactory& _commandFactory;
  std::map<int, ClientTurnData> _turns;
  std::optional<LockstepConfig> _config;
  std::optional<LockstepGameParams> _gameParams;
};

}  // namespace Quarrow::Lockstep
