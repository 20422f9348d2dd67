/*
 * Translates room options for the service and adjusts its send tuning in two stages, before
 * connecting and after joining. The first tuning is kept so that it can be restored on disconnect.
 */
#include "framework/realtime/rooms/PhotonNetworkConfig.h"

namespace Quarrow::Network {

using Engine::RoomClient;

Engine::RoomOptions PhotonNetworkRoomConfig::ToPhoton() const {
  return {.IsVisible = IsVisible,
          .IsOpen = IsOpen,
          .MaxPlayers = MaxPlayers,
          .EmptyRoomTtl = EmptyRoomTtl,
          .PlayerTtl = PlayerTtl,
          .CleanupCacheOnLeave = CleanupCache,
          .PublishUserId = PublishUserId,
          .PropertiesForLobby = CustomLobbyProperties,
          .Plugins = Plugins};
}

RoomClient::SendTuning CustomPhotonConfig::Save(const RoomClient& service) {
  // Saved once only: the second stage already sees the changed transfer unit, and saving that
  // would spoil the restore.
  if (!_original) _original = service.GetTuning();
  return service.GetTuning();
}

void CustomPhotonConfig::SetConfigBeforeConnection(RoomClient& service) {
  if (!Enabled) return;
  RoomClient::SendTuning tuning = Save(service);
  tuning.MaximumTransferUnit = MaximumTransferUnit;
  service.SetTuning(tuning);
}

void CustomPhotonConfig::SetConfigOnJoinedRoom(RoomClient& service) {
  if (!Enabled) return;
  RoomClient::SendTuning tuning = Save(service);
  if (service.GetState() != RoomClient::State::Connected) return;
  tuning.SendInterval = UpdateInterval;
  tuning.SendIntervalOnSerialize = UpdateIntervalOnSerialize;
  tuning.SentCountAllowance = SentCountAllowance;
  tuning.QuickResendAttempts = QuickResendAttempts;
  service.SetTuning(tuning);
}

void CustomPhotonConfig::RestorePhotonConfig(RoomClient& service) const {
  // Doesn't depend on Enabled, so a tuning once saved is restored even if the switch was turned
  // off meanwhile.
  if (_original) service.SetTuning(*_original);
}

void CustomPhotonConfig::SendOutgoingCommands(RoomClient& service) {
  // Clearing the flag here makes one flush serve all messages registered since the last.
  if (Enabled && std::exchange(_hasPendingCommands, false)) service.SendOutgoingCommands();
}

}  // namespace Quarrow::Network
