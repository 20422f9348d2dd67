#pragma once

#include <array>
#include <map>
#include <optional>

#include "engine/core/Callback.h"
#include "framework/realtime/lockstep/ClientTurnData.h"
#include "game/battle/sim/BattleContext.h"
#include "game/model/battle/Actions.h"
#include "game/model/battle/PlayerInfo.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace Game::DeterministicBattle::Model {

using Quarrow::Attributes::AttrDic;
using Quarrow::Lockstep::ClientTurnData;

/// Recorded turns by their number, which counts from 0. Those that are missing are empty.
using TurnsData = std::map<int, ClientTurnData>;

/// Reads the form in which matches are stored. Throws for anything else.
TurnsData ReadConfirmedTurns(std::vector<std::uint8_t> data);

/// A player as the match's set-up knows one.
class PlayerData {
 public:
  PlayerData(Info::PlayerInfo info, std::string playerId, std::uint8_t clientId)
      : Info(std::move(info)), PlayerId(std::move(playerId)), ClientId(clientId) {}
  std::uint64_t GetUserId() const { return Info.ID; }

  Info::PlayerInfo Info;
  /// The player's token in the match.
  std::string PlayerId;
  std::uint8_t ClientId;
  bool Disconnected = false;
  bool Reconnected = false;
};

/// Recorded deploys with a name.
struct InstantiatedCard {
  std::string Id;
  Test::DropInfo CardInfo;
};
struct ActivatedDefense {
  std::string Id;
  int Level = 0;
  Test::ActivatedDefenseInfo DefenseInfo;
};

/// Everything that determines a battle: the id of the match, which is the seed of its chances, the players
/// and, for a recorded one, what they did.
class BattleDataModel {
 public:
  enum class BattleType : int { SinglePlayer = 0, TrainingCamp = 1, AutomatedTest = 2, Replay = 3, RTMP = 4 };
  using PlayersData = std::array<PlayerData, 2>;
  using Drops = std::vector<Test::DropInfo>;
  using Defenses = std::vector<Test::ActivatedDefenseInfo>;

  static constexpr char kPlayer1Token[] = "player1_token";
  static constexpr char kPlayer2Token[] = "player2_token";
  static constexpr char kLeftPlayer[] = "left_player";
  static constexpr char kRightPlayer[] = "right_player";
  static constexpr char kPlayer1Info[] = "player_1";
  static constexpr char kPlayer2Info[] = "player_2";
  static constexpr char kLogMessageMatchIDKey[] = "match_id";

  explicit BattleDataModel(BattleType battleType) : TypeOfBattle(battleType) {}

  void Init(std::string matchID, Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer,
            TurnsData turnsData, bool enableView);
  /// From the description of a match. The player with the larger id stands on the left; `playersData` is put
  /// into that order. Null reads the players from the description.
  void Init(const AttrDic& data, PlayersData* playersData, bool enableView, TurnsData turnsData);
  void Init(std::string matchID, Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer,
            const Drops& drops, const Defenses& activatedDefenses, bool enableView);
  void Init(std::string matchID, Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer,
            const std::vector<InstantiatedCard>& drops,
            const std::vector<ActivatedDefense>& activatedDefenses, bool enableView);

  static PlayersData CreatePlayers(const AttrDic& data);
  static Drops GetDropInfo(const std::vector<InstantiatedCard>& drops);
  static Defenses GetActivatedDefenseInfo(const std::vector<ActivatedDefense>& defenses);
  /// Within a turn, cards come before towers. Counts the commands in `TotalValidCommands`.
  Model::TurnsData GetTurnsData(const Drops& cardsDrops, const Defenses& activatedDefenses);
  static std::shared_ptr<const Quarrow::Lockstep::ILockstepCommand> CreateCardDropCommand(
      const Test::DropInfo& drop);
  static std::shared_ptr<const Quarrow::Lockstep::ILockstepCommand> CreateActivateDefenseCommand(
      const Test::ActivatedDefenseInfo& drop);

  bool EnableView = false;
  // For those who carry the model; a battle takes its durations from the configuration.
  int BattleDuration = 0;
  int Overtime = 0;
  std::string MatchId;
  /// The left one first.
  std::array<Info::PlayerInfo, 2> Players;
  Model::TurnsData TurnsData;
  int TotalValidCommands = 0;
  BattleType TypeOfBattle;
};

}  // namespace Game::DeterministicBattle::Model

namespace Game::DeterministicBattle::DeterministicBattleUtils {

/// A battle whose hands are dealt, ready to run.
std::unique_ptr<Controller::MapController> CreateBattleForData(const BattleContext& context,
                                                               const Model::BattleDataModel& battleData,
                                                               int flags,
                                                               Engine::Callback<void()> onBattleEnded);

}  // namespace Game::DeterministicBattle::DeterministicBattleUtils
