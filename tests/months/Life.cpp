#include "tests/months/Life.h"

#include "framework/core/TimeUtils.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/leagues/matchmaking/LeagueUtils.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/services/InterruptedBattle.h"
#include "game/services/ServiceLocator.h"
#include "game/social/service/SocialService.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "tests/client/Fighter.h"
#include "tests/months/ComputerWatcher.h"
#include "tests/months/QuickBattle.h"

namespace Months {
namespace {

using namespace KT;
using Quarrow::Utils::TimeUtils::GetTimestamp;
using Quarrow::Utils::TimeUtils::kSecondsPerDay;

constexpr int kSecondsPerHour = 3600;
/// From the second island on.
constexpr int kEarlyBattles = 10;
/// No life has as many.
constexpr unsigned kMostBattles = 10'000;
/// The lessons about alliances, which wait for presses.
constexpr int kLessons[] = {1100, 1200, 1300};

bool IsTower(const Model::User::UnitBaseInstance& card) {
  return dynamic_cast<const Model::User::Towers::BattleTowerInstance*>(&card) != nullptr;
}

float GetMeanLevel(bool ofTowers) {
  int cards = 0, levels = 0;
  for (const auto* card : ListCards()) {
    if (IsTower(*card) != ofTowers ||
        card->BaseModelRef->Rarity != Model::Game::Dragons::DragonTypes::Rarity::Common)
      continue;
    cards++;
    levels += card->Level;
  }
  return static_cast<float>(levels) / static_cast<float>(std::max(cards, 1));
}

}  // namespace

Diary Life::Live(int days, const std::function<void(const Day&)>& tell) {
  Start(Server::Progress::Trained);
  for (const int lesson : kLessons) GetPlayer().SkipTutorial(lesson);
  _goldBefore = GetPlayer().GetCity().GetGold();
  const std::int64_t firstMorning = GetTimestamp();
  Diary diary;
  for (int day = 0; day < days; day++) {
    for (const int& hour : _habits.Visits) {
      const std::int64_t wait = firstMorning + day * kSecondsPerDay + hour * kSecondsPerHour - GetTimestamp();
      if (wait > 0) StayAway(static_cast<double>(wait));
      Visit(&hour == &_habits.Visits.back());
    }
    diary.push_back(CloseDay());
    if (tell) tell(diary.back());
  }
  return diary;
}

void Life::Visit(bool isLast) {
  AwaitMap();
  _household.TendHomes();
  _household.JoinAlliance();
  _household.TakeGifts();
  _household.TendChests(false);
  _household.LevelUp();
  for (int i = 0; i < _habits.BattlesPerVisit; i++) {
    Fight();
    _household.TendChests(false);
  }
  ReturnToMap();
  _household.TendHomes();
  _household.TendChests(isLast);
  _household.LevelUp();
  if (isLast) _household.Shop();
}

void Life::AwaitMap() {
  PlayUntil(
      [] {
        const auto map = ServiceLocator::GetBuildMapController();
        const auto social = ServiceLocator::GetSocialService();
        return map && map->IsMapStable() && social && social->WebsocketIsConnected() &&
               (!social->HaveAlliance() ||
                (social->HaveAllianceLoaded() && social->HaveAllianceChestLoaded()));
      },
      120);
}

void Life::Fight() {
  const auto countChests = [] { return GetPlayer().GetChests().GetTreasureChests().size(); };
  const std::size_t chestsBefore = countChests();
  const bool isEarly = GetPlayer().GetCurrentLeagueId() > 1 && ++_laterBattles <= kEarlyBattles;
  LeagueUtils::OfflineMatchMaking();
  // The last battle's end takes the mode away again.
  PlayUntil([] { return !BattleController::GetInstance(); });
  ServiceLocator::GetNetworkConnectionsController()->SetIsSinglePlayerMode(true);
  PlayUntil(Testing::Fighter::CanFight, 30);
  Lead();
  const BattleController& battle = *BattleController::GetInstance();
  const bool isWon = battle.GetPlayerTeam().GetBannersEarned() > battle.GetEnemyTeam().GetBannersEarned();
  (isWon ? _today.Won : _today.Lost)++;
  _today.EarlyWon += isWon && isEarly;
  PlayUntil([] { return InterruptedBattle::FindId().empty(); });
  _today.WonWithoutChest += isWon && countChests() == chestsBefore;
}

void Life::Lead() {
  BattleController& battle = *BattleController::GetInstance();
  _battles++;
  if (_habits.Play == Habits::Skill::Even) {
    _battles % 2 == 0 ? battle.ForceDefeat() : battle.ForceVictory();
    return PlayUntil([&battle] { return battle.IsBattleEnded(); });
  }
  Testing::Tactics tactics(_seed * kMostBattles + _battles);
  if (_habits.Play == Habits::Skill::Planned) tactics.MakePlan();
  ComputerWatcher watcher(battle);
  QuickBattle(battle, tactics).Fight([this](double seconds) { RunFrame(seconds); }, [&] { watcher.Look(); });
  _today.IdleBars += static_cast<int>(watcher.GetIdleBars().size());
  _today.Spells += watcher.GetSpells();
  _today.VainSpells += static_cast<int>(watcher.GetVainSpells().size());
}

void Life::ReturnToMap() {
  // Straight to the map, without the leagues' screen and its celebrations.
  GetPlayer().ComingFromBattle = Model::User::UserData::ComingFromScene::None;
  SceneTransitionManager::SwitchToScene(Common::Services::SceneNames::kBuildmap);
  AwaitMap();
}

Day Life::CloseDay() {
  const Model::User::UserData& player = GetPlayer();
  Day day = std::exchange(_today, {});
  day.Trophies = player.GetTrophies();
  day.League = player.GetCurrentLeagueId();
  day.Chests = std::exchange(_household.ChestsOpened, 0);
  day.CastleLevel = player.GetLevel();
  day.CardLevel = GetMeanLevel(false);
  day.TowerLevel = GetMeanLevel(true);
  for (const auto* card : ListCards()) {
    day.Cards++;
    day.Levels += card->Level;
  }
  for (const auto* home : ListHomes()) day.Levels += home->GetModel().Level;
  day.Gold = player.GetCity().GetGold();
  day.Income = day.Gold - std::exchange(_goldBefore, day.Gold) + std::exchange(_household.GoldSpent, 0);
  day.IsShortOfGold = _household.IsShortOfGold();
  return day;
}

}  // namespace Months
