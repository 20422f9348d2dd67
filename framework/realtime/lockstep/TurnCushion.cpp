#include "framework/realtime/lockstep/TurnCushion.h"

#include "framework/realtime/lockstep/LockstepClient.h"

namespace Quarrow::Lockstep {

TurnCushion::TurnCushion(LockstepClient& client) : _client(&client) {
  client.LockstepClientStarts.Add({this, &TurnCushion::OnStart});
  client.ConnectionChanged.Add({this, &TurnCushion::OnConnectionChanged});
  client.Simulate.Add({this, &TurnCushion::OnSimulate});
}

TurnCushion::~TurnCushion() {
  SetIsSlowed(false);
}

/// The host has told a returning client where the battle is.
void TurnCushion::OnStart(bool) {
  _behind = 0;
  SetIsSlowed(false);
}

void TurnCushion::OnConnectionChanged() {
  if (!_client->IsConnected()) {
    _dueTime = (_client->GetCurrentTurnNumber() + 1) * _client->GetConfig().CommandStepDuration;
    return;
  }
  const int missing = _client->GetUpdateTime() - _dueTime;
  if (missing > kMostBehind) return;
  _wanted = std::min<float>(_behind + static_cast<float>(missing), kMostBehind);
  SetIsSlowed(true);
}

void TurnCushion::OnSimulate(int milliseconds) {
  if (!_isSlowed) return;
  _behind += static_cast<float>(milliseconds) * (1 / kSlowed - 1);
  if (_behind >= _wanted) SetIsSlowed(false);
}

void TurnCushion::SetIsSlowed(bool isSlowed) {
  _isSlowed = isSlowed;
  if (_client)
    _client->GetClientConfig().SpeedFactor = isSlowed ? kSlowed : LockstepClientConfig::DefaultSpeedFactor;
}

}  // namespace Quarrow::Lockstep
