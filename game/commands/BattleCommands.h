#pragma once

#include <string_view>

#include "framework/sync/Command.h"

/// The start and the end of battles against the computer, and replays. User ids are signed here; one from the
/// login keeps its bits.
namespace KT::Commands {

using Quarrow::ServerSync::Command;

// The battles of the tutorial, which are numbered from 1.
struct GetTrainingOpponentCommand final : Command {
  explicit GetTrainingOpponentCommand(int battleId);
};
struct FinishTrainingBattleCommand final : Command {
  FinishTrainingBattleCommand(int battleId, std::int64_t duration, int flagsWon, int flagsLost);
};

struct GetTrainingCampOpponentCommand final : Command {
  GetTrainingCampOpponentCommand(std::int64_t opponentId, bool fakeOpponent);
};
struct FinishTrainingCampMatchCommand final : Command {
  FinishTrainingCampMatchCommand(std::string_view battleId, int duration, int flagsWon, int flagsLost,
                                 bool surrender);
};

// A league battle for which no other player was found.
struct GetOfflineOpponentCommand final : Command {
  GetOfflineOpponentCommand(std::int64_t opponentId, bool fakeOpponent, std::string_view connectId);
};
/// `connection` is "normal" or "reconnect".
struct SetFinishBattleCommand final : Command {
  SetFinishBattleCommand(std::int64_t userId, std::string_view battleId, int flagsWon, int duration,
                         bool consumedExtraMana, std::string_view connection, int flagsLost,
                         std::string_view connectId);
};

struct GetReplayTurnsCommand final : Command {
  explicit GetReplayTurnsCommand(std::string_view matchId);
};

}  // namespace KT::Commands
