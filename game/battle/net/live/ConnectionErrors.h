#pragma once

#include "framework/core/Error.h"

namespace Game::Network::Controllers {

enum class ConnectionState : int {
  Disconnected = 0,
  Connected = 1,
  /// The game was started again, and catches up with the match that its login told of.
  ReconnectingFromLogin = 2,
  /// The room was lost, and the battle waits as it stands.
  ReconnectingWithoutReset = 3
};

namespace ClientControllerErrorCode {
inline constexpr int PlayerReadyTimeout = 4001;
inline constexpr int ConnectionTimeout = 4002;
inline constexpr int BattleEndServerTimeout = 4003;
inline constexpr int GameDoesNotExist = 4004;
inline constexpr int ConfigChanges = 482;
}  // namespace ClientControllerErrorCode

/// What a battle's client does about an error of the room, or about one of its own time-outs.
enum class ErrorRemedy : int {
  /// The host has dismissed the player.
  GiveUp,
  /// The connection is ending by itself.
  RetryWhenDisconnected,
  /// The connection stands but is of no use.
  DisconnectAndRetry,
  ReportMissingGame,
  ReportChangedConfiguration,
  /// No connection came about.
  RetryNow,
  Report
};

/// The room service and the host give their reasons in the error's text, so that is what decides.
ErrorRemedy ChooseRemedy(const Quarrow::Base::Error& error);

}  // namespace Game::Network::Controllers
