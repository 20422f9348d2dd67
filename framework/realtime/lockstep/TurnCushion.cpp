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
  _wanted = 0;
  SetIsSlowed(false);
}

void TurnCushion::OnConnectionChanged() {
  if (!_client->IsConnected()) {
    _dueTime = (_client->GetCurrentTurnNumber() + 1) * _client->GetConfig().CommandStepDuration;
    // Otherwise a long wait would put the battle further behind than it is to be.
    return SetIsSlowed(false);
  }
  const int missing = _client->GetUpdateTime() - _dueTime;
  if (missing <= kMostBehind) _wanted = std::min(_client->GetTimeBehind() + missing, kMostBehind);
  SetIsSlowed(_client->GetTimeBehind() < _wanted);
}

void TurnCushion::OnSimulate(int) {
  if (_client->GetTimeBehind() >= _wanted) SetIsSlowed(false);
}

void TurnCushion::SetIsSlowed(bool isSlowed) {
  if (_client)
    _client->GetClientConfig().SpeedFactor = isSlowed ? kSlowed : LockstepClientConfig::DefaultSpeedFactor;
}

}  // namespace Quarrow::Lockstep
