#pragma once

#include <boost/describe.hpp>
#include <limits>
#include <memory>
#include <string>

#include "framework/core/io/INetworkShareable.h"

namespace Quarrow::Attributes {
class AttrDic;
}

/// Battles in lockstep: every player simulates the whole battle, and the players exchange nothing but
/// commands. The host gathers them into turns; a command takes effect when its turn is applied, at the same
/// simulated time for everybody.
///
/// All times are milliseconds.
namespace Quarrow::Lockstep {

/// The lengths that everybody in a match has to share.
struct LockstepConfig final : IO::INetworkShareable {
  static constexpr int DefaultSimulationStepDuration = 10;
  static constexpr int DefaultCommandStepDuration = 100;
  static constexpr int DefaultMaxSkippedEmptyTurns = 0;
  /// More steps in one turn are no battle, but a way to keep a client busy.
  static constexpr int MaxStepsInTurn = 1000;

  static constexpr char CommandStepDurationAttrKey[] = "command_step_duration";
  static constexpr char SimulationStepDurationAttrKey[] = "simulation_step_duration";
  static constexpr char MaxSkippedEmptyTurnsAttrKey[] = "max_skipped_empty_turns";

  /// Whether a battle can run with these lengths.
  bool IsValid() const;

  // The turn's length travels first, and the skipped turns don't travel.
  void Deserialize(IO::IReader& reader) override;
  void Serialize(IO::IWriter& writer) const override;
  std::string ToString() const;
  std::shared_ptr<Attributes::AttrDic> ToAttr() const;

  int SimulationStepDuration = DefaultSimulationStepDuration;
  /// The length of a turn.
  int CommandStepDuration = DefaultCommandStepDuration;
  /// For a client, how many turns may be missing before it says that it waits; for the host, how many empty
  /// turns it sends as one.
  int MaxSkippedEmptyTurns = DefaultMaxSkippedEmptyTurns;
  BOOST_DESCRIBE_CLASS(LockstepConfig, (),
                       (SimulationStepDuration, CommandStepDuration, MaxSkippedEmptyTurns), (), ())
};

struct LockstepGameParams final : IO::INetworkShareable {
  /// With a fresh seed.
  LockstepGameParams();
  explicit LockstepGameParams(std::uint32_t randomSeed) : RandomSeed(randomSeed) {}

  void Deserialize(IO::IReader& reader) override { RandomSeed = reader.ReadUInt32(); }
  void Serialize(IO::IWriter& writer) const override { writer.Write(RandomSeed); }

  std::uint32_t RandomSeed;
};

/// How one client keeps up.
struct LockstepClientConfig {
  static constexpr int DefaultLocalSimulationDelay = 1000;
  static constexpr int DefaultMaxSimulationStepsPerFrame = 0;
  static constexpr float DefaultSpeedFactor = 1;
  static constexpr bool DefaultRecoverGracefully = true;
  static constexpr float DefaultGracefulTurnReceptionDurationFactor = 1.1f;
  static constexpr int DefaultTurnReceptionDurationAverageSize = 10;

  std::string ToString() const;

  /// Without a host: how far ahead of the last turn a command is placed.
  int LocalSimulationDelay = DefaultLocalSimulationDelay;
  /// An update that reaches the limit runs one step more; 0 sets none.
  int MaxSimulationStepsPerFrame = DefaultMaxSimulationStepsPerFrame;
  float SpeedFactor = DefaultSpeedFactor;
  /// After a wait, go on only when turns come in regularly again.
  bool RecoverGracefully = DefaultRecoverGracefully;
  /// The longest time between turns, in turns, that counts as regular.
  float GracefulTurnReceptionDurationFactor = DefaultGracefulTurnReceptionDurationFactor;
  int TurnReceptionDurationAverageSize = DefaultTurnReceptionDurationAverageSize;
  /// The most that one frame may add. A recording waits for a viewer who is away.
  int LongestFrame = std::numeric_limits<int>::max();
  BOOST_DESCRIBE_CLASS(LockstepClientConfig, (),
                       (LocalSimulationDelay, MaxSimulationStepsPerFrame, SpeedFactor, RecoverGracefully,
                        GracefulTurnReceptionDurationFactor, TurnReceptionDurationAverageSize),
                       (), ())
};

struct LockstepServerConfig {
  static constexpr std::uint8_t DefaultMaxPlayers = 2;
  static constexpr int DefaultClientStartDelay = 3000;
  static constexpr int DefaultClientSimulationDelay = 1000;
  static constexpr int DefaultBattleStartWithoutAllPlayersTimeout = 10;
  static constexpr int DefaultBattleEndedWithoutConfirmationTimeout = 10;
  static constexpr int DefaultMetricSendInterval = 10000;
  static constexpr bool DefaultAllowBattleStartWithOnePlayerConnected = false;
  static constexpr bool DefaultAllowBattleStartWithOnePlayerReady = false;
  static constexpr bool DefaultUsePluginHttpClient = false;
  static constexpr bool DefaultCleanupGameLogicOnBattleEnd = false;

  static constexpr char MaxPlayersAttrKey[] = "max_players";
  static constexpr char ClientStartDelayAttrKey[] = "client_start_delay";
  static constexpr char ClientSimulationDelayAttrKey[] = "client_simulation_delay";

  std::string ToString() const;
  std::shared_ptr<Attributes::AttrDic> ToAttr() const;

  std::uint8_t MaxPlayers = DefaultMaxPlayers;
  /// From the start message to the clients' time 0.
  int ClientStartDelay = DefaultClientStartDelay;
  /// How far the host runs ahead of the clients.
  int ClientSimulationDelay = DefaultClientSimulationDelay;
  /// Seconds to wait for missing players before the battle begins without them.
  int BattleStartWithoutAllPlayersTimeout = DefaultBattleStartWithoutAllPlayersTimeout;
  /// Seconds to wait for the players' results once the host's simulation has ended.
  int BattleEndedWithoutConfirmationTimeout = DefaultBattleEndedWithoutConfirmationTimeout;
  /// The last wait may end before all players are connected.
  bool AllowBattleStartWithOnePlayerConnected = DefaultAllowBattleStartWithOnePlayerConnected;
  /// The battle may begin before all players are ready.
  bool AllowBattleStartWithOnePlayerReady = DefaultAllowBattleStartWithOnePlayerReady;
  // For the program around the host.
  int MetricSendInterval = DefaultMetricSendInterval;
  bool UsePluginHttpClient = DefaultUsePluginHttpClient;
  bool CleanupGameLogicOnBattleEnd = DefaultCleanupGameLogicOnBattleEnd;
  BOOST_DESCRIBE_CLASS(LockstepServerConfig, (),
                       (MaxPlayers, ClientStartDelay, ClientSimulationDelay,
                        BattleStartWithoutAllPlayersTimeout, BattleEndedWithoutConfirmationTimeout,
                        AllowBattleStartWithOnePlayerConnected, AllowBattleStartWithOnePlayerReady,
                        MetricSendInterval, UsePluginHttpClient, CleanupGameLogicOnBattleEnd),
                       (), ())
};

}  // namespace Quarrow::Lockstep
