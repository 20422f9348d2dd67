#pragma once

#include "engine/core/Ref.h"

namespace Quarrow::Lockstep {

class LockstepClient;

/// Keeps a battle from stopping again and again where a turn comes late now and then.
///
/// A client that has waited for a turn catches up with the clock, so that it has no more time in hand than
/// before. This lets it run a little slower afterwards, until it is behind by what was missing: the next turn
/// that is as late comes in time. A line that was dead for longer than that is no reason.
class TurnCushion final : public Engine::Watched {
 public:
  /// In milliseconds.
  static constexpr int kMostBehind = 1500;
  static constexpr float kSlowed = 0.9f;

  /// Sets the client's speed factor, until it is destroyed.
  explicit TurnCushion(LockstepClient& client);
  ~TurnCushion();

 private:
  void OnStart(bool isReturning);
  void OnConnectionChanged();
  void OnSimulate(int milliseconds);
  void SetIsSlowed(bool isSlowed);

  Engine::Ref<LockstepClient> _client;
  /// When the turn was due that the client waits for.
  int _dueTime = 0;
  /// How far the battle is to fall behind by running slower.
  int _wanted = 0;
};

}  // namespace Quarrow::Lockstep
