#include "game/model/levels/XPModel.h"
#include "game/services/ServiceLocator.h"
#include "server/matches/Referee.h"
#include "tests/game/battle/net/live/LivePlayer.h"
#include "tests/server/BackendTest.h"
#include "tests/server/support/Fighter.h"

namespace Server::Testing {
namespace {

using LiveMatch = BackendTest;

/// Gives the backend the level, deck and towers with which the client will set its battle up.
void Equip(Caller& caller, const Game::DeterministicBattle::Info::PlayerInfo& player) {
  std::string dragons;
  for (const auto& card : player.Deck.Cards)
    dragons += Quarrow::Utils::Format("{0}'{1}': {2}", dragons.empty() ? "" : ",", card.ID, card.Level);
  std::string towers;
  for (const auto& tower : player.Defenses) {
    towers += Quarrow::Utils::Format("{0}{{'ID': '{1}', 'Level': {2}}}", towers.empty() ? "" : ",", tower.ID,
                                     tower.Level);
  }
  // Any level above the last one has its castle.
  const int level = std::min(player.Level, Game::Network::GetPracticeData().GetXPModel().XPLevels.GetCount());
  const Dic answer = caller.Command(
      "sync_battle_player",
      Quarrow::Utils::Format("{{'name': 'Player', 'user_level': {0}, 'dragons': {{{1}}}, 'towers': [{2}]}}",
                             level, dragons, towers));
  EXPECT_EQ(ErrorOf(answer), 0);
}

TEST_F(LiveMatch, TheClientAndTheHostSeeTheSameBattleFromTheSearchToTheReward) {
  Caller& idler = Add(Progress::Trained);
  Caller& account = Add(Progress::Trained);
  const auto battle = Game::Network::MakeBattle();
  Equip(account, battle.Players[0]);
  Equip(idler, battle.Players[1]);
  account.HangUp();
  const std::string router = Text(account.TryLogIn().GetJson(), "generic_data/social/websocket_endpoints/0");

  Game::Network::LivePlayer player(2, router);
  KT::ServiceLocator::GetConnectionManager()->SetForcedUser({{2, account.Token, ""}});
  std::optional<ByTeam<int>> seen;
  KT::Listen<Game::Network::Events::SendBattleResultsEvent>(
      {&player, [&](const auto& event) {
         seen = {event.Player1Points, event.Player2Points};
       }});
  const auto playUntil = [&](const auto& isDone) {
    for (int frame = 0; frame < 3000 && !isDone(); ++frame) {
      player.RunFrame();
      Now += std::chrono::milliseconds(Game::Network::kFrameMillis);
      Server.Poll();
    }
    return isDone();
  };

  idler.Call("matchmaking.match.start");
  player.Search();
  Dic match;
  ASSERT_TRUE(playUntil([&] { return match || (match = idler.Take(502)); }));
  Fighter opponent(Engine::World::Get(), match);
  ASSERT_TRUE(playUntil([&] { return !player.Result.empty(); })) << player.Log;

  EXPECT_EQ(player.Log, "");
  EXPECT_GT(player.CardsPlayed, 0);
  const Node result = ParseJson(player.Result);
  EXPECT_EQ(seen, (ByTeam<int>{At(result, "2/flags"), At(result, "1/flags")}));
  EXPECT_EQ(At(account.LogIn(), "trophies"), At(result, "2/trophies"));
}

}  // namespace
}  // namespace Server::Testing
