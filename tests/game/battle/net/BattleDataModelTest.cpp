#include "game/battle/net/BattleDataModel.h"

#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/net/NetworkUtils.h"

namespace Game::DeterministicBattle::Model {
namespace {

std::shared_ptr<AttrDic> Parse(const char* json) {
  return Quarrow::Attributes::JsonAttrParser().ParseString(json)->AsDic();
}

TEST(BattleDataModel, PutsTheLargerIdOnTheLeft) {
  // The second id has only its highest bit.
  const auto match = Parse(R"({"match_id": "m", "player1_token": "a", "player2_token": "b",
      "player_1": {"id": 1, "name": "One"}, "left_player": {"id": 5}, "player_2": null,
      "right_player": {"id": -9223372036854775808, "name": "Two", "castle_level": 4,
        "deck": {"cards": [{"id": 7, "level": 2}, {"id": 8, "level": 3}, {}, {"id": 9, "level": 1}]},
        "towers": [{"id": "T", "level": 2}, {"id": "U", "level": 1}], "extra_mana": 3}})");
  BattleDataModel battle(BattleDataModel::BattleType::Replay);
  battle.Init(*match, nullptr, false, {});
  EXPECT_EQ(battle.MatchId, "m");
  EXPECT_EQ(battle.Players[1].Name, "One");
  const Info::PlayerInfo& left = battle.Players[0];
  EXPECT_EQ(left.ID, std::uint64_t{1} << 63);
  EXPECT_EQ(left.Deck.Cards, (std::vector<Info::Card>{{7, 2}, {8, 3}}));
  EXPECT_EQ(left.Defenses.size(), 3u);
  EXPECT_EQ(left.Defenses[1], (Info::Defense{"U", 1}));
  EXPECT_EQ(left.ExtraMana, 3);

  auto players = BattleDataModel::CreatePlayers(*match);
  EXPECT_EQ(players[0].PlayerId, "a");
  battle.Init(*match, &players, false, {});
  EXPECT_EQ(players[0].PlayerId, "b");
}

TEST(BattleDataModel, MakesTurnsOfRecordedDeploys) {
  BattleDataModel battle(BattleDataModel::BattleType::AutomatedTest);
  battle.Init("m", {}, {},
              {{.DeployTurn = 4, .CardID = 1, .Lane = 258, .Team = 1},
               {.DeployTurn = 2, .CardID = 5, .Lane = -999, .Column = 30, .IsSpell = true}},
              BattleDataModel::Defenses{{.DeployTurn = 4, .DefenseIdx = 2}}, false);
  EXPECT_EQ(battle.TotalValidCommands, 3);
  ASSERT_EQ(battle.TurnsData.size(), 2u);
  const auto& commands = battle.TurnsData[4].GetCommands();
  ASSERT_EQ(commands.size(), 2u);
  EXPECT_EQ(commands[0]->GetPlayerNum(), 1);
  EXPECT_EQ(dynamic_cast<const Network::Commands::AddCardToMapCommand&>(*commands[0]->GetCommand()).Lane, 2);
  EXPECT_TRUE(
      dynamic_cast<const Network::Commands::ActivateDefenseCommand*>(commands[1]->GetCommand().get()));
  const auto& spell = dynamic_cast<const Network::Commands::AddSpellCardToMapCommand&>(
      *battle.TurnsData[2].GetCommands()[0]->GetCommand());
  EXPECT_EQ(std::pair(spell.PosX, spell.PosY), std::pair(30, -999));
}

TEST(BattleDataModel, RefusesRecordingsThatAreDamaged) {
  const std::vector<std::uint8_t> turn{3, 0, 0, 0, 1, 1, 0, 0, 0, 0, 3, 0, 0, 0, 4, 0, 1};
  EXPECT_EQ(ReadConfirmedTurns(turn)[3].GetCommandCount(), 1);
  std::vector<std::uint8_t> twice = turn;
  twice.insert(twice.end(), turn.begin(), turn.end());
  std::vector<std::uint8_t> negative = turn, unknown = turn;
  negative[3] = 0xFF;
  unknown[14] = 5;
  for (const auto& data : {twice, negative, unknown, {turn.begin(), turn.end() - 1}})
    EXPECT_ANY_THROW(ReadConfirmedTurns(data));
}

TEST(PlayerInfo, TravelsWhole) {
  const Info::PlayerInfo player{.ID = 5,
                                .Name = "N",
                                .Level = 6,
                                .Deck = {{{7, 8}}},
                                .Defenses = {{"T", 9}},
                                .League = "L",
                                .Trophies = 10,
                                .ExtraMana = 11,
                                .MatchID = "M",
                                .AllianceIcon = 12,
                                .AllianceName = "A"};
  Quarrow::IO::SystemBinaryWriter writer;
  player.Serialize(writer);
  EXPECT_EQ(writer.GetBytes(),
            (std::vector<std::uint8_t>{5,  0, 0, 0, 0, 0,   0,  0, 1, 'N', 6,  0, 0, 0, 1, 7,
                                       0,  0, 0, 8, 0, 0,   0,  1, 1, 'T', 9,  0, 0, 0, 1, 'L',
                                       10, 0, 0, 0, 1, 'M', 11, 0, 0, 0,   12, 0, 0, 0, 1, 'A'}));
  Quarrow::IO::SystemBinaryReader reader(writer.GetBytes());
  Info::PlayerInfo read;
  read.Deserialize(reader);
  EXPECT_TRUE(reader.IsEof());
  EXPECT_EQ(read.ToString(), player.ToString());
  EXPECT_EQ(player.ToString(),
            "id: 5,\nname: N,\nlevel: 6,\nDeck: [{ id: 7, level: 8}],\nDefenses: [{ id: T, level: 9}],\n"
            "league: L,\ntrophies: 10,\nmatch_id: M,\nextra_mana: 11,\nalliance_icon: 12,\nalliance_name: A");
}

}  // namespace
}  // namespace Game::DeterministicBattle::Model
