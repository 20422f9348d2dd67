#include "tests/battles/ComputerBattles.h"

#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomSeed.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/leagues/matchmaking/LeagueUtils.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "tests/battles/RandomBattle.h"
#include "tests/client/Fighter.h"
#include "tests/months/ComputerWatcher.h"
#include "tests/months/QuickBattle.h"
#include "tests/walks/runner/Act.h"

namespace Game::DeterministicBattle::Scripted {

using KT::BattleController;
using KT::ServiceLocator;

namespace {

/// With as many the computer makes the fewest mistakes on purpose.
constexpr int kTrophies = 3600;
/// Of the computer's deck, so that it often has one in its hand.
constexpr int kSpells = 3;
/// Of an ordinary castle's health, so that the battle lasts.
constexpr int kCastles = 3;

std::array<Side, 2> DrawSides(const GameData& data, int seed) {
  // Those of even seeds have full decks.
  std::array<Side, 2> sides = RandomBattle(data, seed - seed % 2).GetSides();
  std::vector<std::string> spells;
  for (const auto& spell : data.GetSpells()) spells.push_back(spell.Type);
  std::ranges::shuffle(spells, std::mt19937(static_cast<unsigned>(seed)));
  std::copy_n(spells.begin(), kSpells, sides[1].Cards.begin());
  return sides;
}

}  // namespace

ComputerBattles::ComputerBattles() {
  Start(Server::Progress::Trained);
}

void ComputerBattles::Enter(int seed) {
  KT::LeagueUtils::TrainingCampMatchmaking();
  // The last battle's end takes the mode away again.
  PlayUntil([] { return !BattleController::GetInstance(); });
  auto& network = *ServiceLocator::GetNetworkConnectionsController();
  network.SetIsSinglePlayerMode(true);
  PlayUntil([] { return BattleController::GetInstance() != nullptr; }, 30);
  BattleController& battle = *BattleController::GetInstance();
  battle.GetAITeam().SetActiveAI(false);
  battle.PauseGame();
  PlayUntil(Testing::Fighter::CanFight, 30);

  // The computer goes by full seconds of the date, and commands by turns: each battle begins with both alike,
  // and a little past the second, so that no frame falls onto one.
  const double date = Quarrow::Utils::TimeUtils::GetTimestampDouble(Quarrow::Utils::TimeUtils::GetNow());
  RunFrame(std::ceil(date) + 0.002 - date);
  network.SinglePlayerBattleStarted();
  Quarrow::Utils::RandomUtils::SetSeed(static_cast<unsigned>(seed));

  const auto& data = *ServiceLocator::GetGameData();
  MapController& map = *battle.GetMap();
  map.SeedRandom(std::to_string(seed));
  SetUpSides(
      map, DrawSides(data, seed),
      {1, kCastles * data.GetXPModel().XPLevels.GetHealthByLevel(1), map.GetTeams()[0]->GetMillisToMana()});
  battle.GetPlayerTeam().RefreshHand();
  battle.GetAITeam().RefreshHand();
  ServiceLocator::GetUserData()->SetTrophies(kTrophies);
  battle.GetAITeam().ActivateAI();
}

void ComputerBattles::Play(int seed, Scripted::Findings& findings,
                           const std::function<void(int step)>& look) {
  Testing::Tactics tactics(static_cast<unsigned>(seed));
  if (seed % 2 == 0) tactics.MakePlan();
  int step = 0;
  const auto runFrame = [&](double seconds) {
    try {
      RunFrame(seconds);
    } catch (const Walks::Failure& failure) {
      findings.Add("The log says:", failure.what(), seed, step);
    }
  };
  Months::QuickBattle(*BattleController::GetInstance(), tactics).Fight(runFrame, [&] { look(++step); });
}

void ComputerBattles::Watch(int seed, Scripted::Findings& findings) {
  Enter(seed);
  Months::ComputerWatcher watcher(*BattleController::GetInstance());
  Play(seed, findings, [&watcher](int /*step*/) { watcher.Look(); });
  for (const int step : watcher.GetIdleBars()) findings.Add("The computer", "sits on a full bar", seed, step);
  for (const auto& spell : watcher.GetVainSpells())
    findings.Add(spell.Type, "is thrown at nobody", seed, spell.Step);
}

std::string ComputerBattles::Describe(int seed, int steps) {
  Enter(seed);
  MapController& map = *BattleController::GetInstance()->GetMap();
  std::string text = map.ToString();
  Scripted::Findings ignored;
  Play(seed, ignored, [&](int step) {
    // Asking for the text clears the events.
    if (step == steps - 7) map.ToString();
    if (step == steps || (step < steps && map.IsBattleEnded())) text = map.ToString();
  });
  return text;
}

}  // namespace Game::DeterministicBattle::Scripted
