/*
 * Compares the arguments of commands, serialized to JSON, with the exact text expected, so the
 * order of keys matters as well as their values.
 */
#include "framework/attributes/JsonAttrSerializer.h"
#include "game/commands/BattleCommands.h"
#include "game/commands/ChestCommands.h"
#include "game/commands/PlayerCommands.h"

namespace KT::Commands {
namespace {

TEST(CommandsTest, TheLessPlainOnesWriteWhatTheBackendReads) {
  // Each command is held as a plain Command, so its arguments have to live there. A favourite
  // dragon of 0 is written, while kInvalidId leaves the key out. The user id is written as signed:
  // all bits set but the lowest gives -2.
  const std::pair<Command, const char*> cases[] = {
      {OpenLeagueRankingChestCommand(), "{}"},
      {SyncBattlePlayerCommand("Ada", {{7, 2}}, {{"cannon", 3}}, 1, 9, 0, 4),
       R"({"name":"Ada","favorite_dragon":0,"cards_found":9,"defenses_unlocked":1,"user_level":4,)"
       R"("dragons":{"7":2},"towers":[{"ID":"cannon","Level":3}]})"},
      {SyncBattlePlayerCommand("Ada", {}, {}, 1, 9, SyncBattlePlayerCommand::kInvalidId, 4),
       R"({"name":"Ada","cards_found":9,"defenses_unlocked":1,"user_level":4,"dragons":{},"towers":[]})"},
      {SetFinishBattleCommand(static_cast<std::int64_t>(~std::uint64_t{1}), "b", 3, 90, true, "normal", 1,
                              "c"),
       R"({"user_id":-2,"battle_id":"b","flags_won":3,"flags_lost":1,"duration":90,"consumed_extra_mana":true,)"
       R"("connection":"normal","connect_id":"c"})"}};
  for (const auto& [command, arguments] : cases) {
    EXPECT_EQ(Quarrow::Attributes::JsonAttrSerializer().SerializeString(command.GetArguments()), arguments);
  }
  // This command has no arguments at all, unlike the first case, which writes an empty object.
  EXPECT_FALSE(StartMaintutorial().GetArguments());
}

}  // namespace
}  // namespace KT::Commands
