#include "game/commands/BattleCommands.h"

#include "framework/attributes/MakeDic.h"

namespace KT::Commands {

using Quarrow::Attributes::MakeDic;

GetTrainingOpponentCommand::GetTrainingOpponentCommand(int battleId)
    : Command("tutorial.start_match", MakeDic({{"battle_id", battleId}})) {}

FinishTrainingBattleCommand::FinishTrainingBattleCommand(int battleId, std::int64_t duration, int flagsWon,
                                                         int flagsLost)
    : Command("tutorial.finish_match", MakeDic({{"battle_id", battleId},
                                                {"duration", duration},
                                                {"flags_won", flagsWon},
                                                {"flags_lost", flagsLost}})) {}

GetTrainingCampOpponentCommand::GetTrainingCampOpponentCommand(std::int64_t opponentId, bool fakeOpponent)
    : Command("start_training_camp_match",
              MakeDic({{"opponent_id", opponentId}, {"fake_opponent", fakeOpponent}})) {}

FinishTrainingCampMatchCommand::FinishTrainingCampMatchCommand(std::string_view battleId, int duration,
                                                               int flagsWon, int flagsLost, bool surrender)
    : Command("finish_training_camp_match", MakeDic({{"match_id", battleId},
                                                     {"duration", duration},
                                                     {"flags_won", flagsWon},
                                                     {"flags_lost", flagsLost},
                                                     {"abandoned", surrender}})) {}

GetOfflineOpponentCommand::GetOfflineOpponentCommand(std::int64_t opponentId, bool fakeOpponent,
                                                     std::string_view connectId)
    : Command("start_offline_match", MakeDic({{"opponent_id", opponentId},
                                              {"fake_opponent", fakeOpponent},
                                              {"connect_id", connectId}})) {}

SetFinishBattleCommand::SetFinishBattleCommand(std::int64_t userId, std::string_view battleId, int flagsWon,
                                               int duration, bool consumedExtraMana,
                                               std::string_view connection, int flagsLost,
                                               std::string_view connectId)
    : Command("finish_offline_match", MakeDic({{"user_id", userId},
                                               {"battle_id", battleId},
                                               {"flags_won", flagsWon},
                                               {"flags_lost", flagsLost},
                                               {"duration", duration},
                                               {"consumed_extra_mana", consumedExtraMana},
                                               {"connection", connection},
                                               {"connect_id", connectId}})) {}

GetReplayTurnsCommand::GetReplayTurnsCommand(std::string_view matchId)
    : Command("match_replays.tv.view_replay", MakeDic({{"match_id", matchId}})) {}

}  // namespace KT::Commands
