#include "game/battle/tools/ReplayTestUtils.h"

#include "engine/core/Base64.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/AttrValue.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/text/Format.h"
#include "framework/core/text/StringUtils.h"
#include "game/assets/DownloadManager.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/IBattleTutorial.h"
#include "game/battle/net/BattleSimulator.h"
#include "game/battle/net/live/BattleLogger.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/model/GlobalsModel.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/services/ServiceLocator.h"

namespace Game::DeterministicBattle {
namespace {

using KT::ServiceLocator;
using Quarrow::Attributes::AttrDic;
using Quarrow::Utils::Format;
using View::DeterministicBattleViewsManager::SetDisableViewCreation;

constexpr char kUrl[] = "query/match_replays.tv.list.full";
constexpr std::array kLeaguesIDs{"league_01", "league_02", "league_03", "league_04",
                                 "league_05", "league_06", "league_07", "league_legendary"};

template <class List>
std::string Join(const List& values) {
  std::string text;
  for (const auto& value : values) text += Format(text.empty() ? "{0}" : ", {0}", value);
  return text;
}

}  // namespace

// ---- downloading ----

void ReplayTestUtils::Init(int league, bool enableView) {
  _battlesList.clear();
  _currentBattle = 0;
  _errorsAmount = 0;
  _leagueIndex = -1;
  _enableView = enableView;
  _playAllLeagues = league < 0;
  _leaguesCount = _playAllLeagues ? 1 : league;
  RequestNextLeagueBattles();
}

void ReplayTestUtils::RequestNextLeagueBattles() {
  if (_leaguesCount >= std::ssize(kLeaguesIDs)) return PlayAutomatedBattles();
  Quarrow::Network::HttpRequest request(Quarrow::Utils::StringUtils::CombineUri(_baseUrl, kUrl));
  request.AddQueryParam("channel", Engine::At(kLeaguesIDs, _leaguesCount));
  _httpClient.Send(std::move(request), {this, &ReplayTestUtils::OnResponse});
}

void ReplayTestUtils::OnResponse(const Quarrow::Network::HttpResponse& response) {
  _leaguesCount++;
  if (response.HasError()) return;
  const auto reply = Quarrow::Attributes::JsonAttrParser().ParseString(response.GetBody())->AsDic();
  const auto battles = reply->Get("list")->AsList();
  if (battles->GetCount() > 0) _leagueIndex++;
  for (int i = 0; i < battles->GetCount(); i++) AddBattle(*battles->Get(i)->AsDic());
  if (_playAllLeagues) return RequestNextLeagueBattles();
  PlayAutomatedBattles();
}

void ReplayTestUtils::AddBattle(const AttrDic& battle) {
  const std::string turns = Engine::FromBase64(battle.Get<std::string>("turns_data"));
  if (turns.empty()) return;
  RecordedBattle recorded{.League = _leagueIndex};
  recorded.Data.Init(battle, nullptr, false, Model::ReadConfirmedTurns({turns.begin(), turns.end()}));
  Outcome& expected = recorded.Expected;
  expected.Duration = battle.Get<int>("duration");
  for (const int side : {0, 1}) {
    const auto player = battle.Get(side == 0 ? "left_player" : "right_player")->AsDic();
    Engine::At(expected.Flags, side) = player->Get<int>("flags_won");
    Engine::At(expected.CastlesHealth, side) =
        battle.Get("castles_health")->AsDic()->Get<std::string>(player->Get<std::string>("id"));
    const auto times = battle.Get("obtained_banners_time")->AsList()->Get(side)->AsList();
    for (int banner = 0; banner < std::min(times->GetCount(), 3); banner++)
      Engine::At(Engine::At(expected.BannerTimes, side), banner) =
          std::max(times->Get(banner)->AsValue()->ToInt(), 0);
  }
  _battlesList.push_back(std::move(recorded));
}

// ---- playing ----

void ReplayTestUtils::PrepareToPlayBattles() {
  KT::DownloadManager::GetInstance().StopAll();
  if (const KT::Service<KT::IBattleTutorial> tutorial; tutorial) tutorial->Abort();
  const int options =
      KT::BattleCards::GetCombatGlobals().GetInt(KT::ZIZCombatConsts::BattleLoggingAutoTest, 0);
  if (options <= 0 || _battleLogger) return;
  // The log goes to the game's own backend, wherever the battles came from.
  const auto* backend =
      Quarrow::Dependency::Resolve<Quarrow::Base::IBackendEnvironment>(*ServiceLocator::GetContainer());
  _battleLogger = Engine::Make<Utils::BattleLogger>(Engine::Require(backend)->GetUrl());
  _battleLogger->TestSessionStart(options, Utils::BattleLogger::SenderType::None, 0);
  ServiceLocator::GetBattleSimulator()->SetBattleLogger(_battleLogger.get());
}

void ReplayTestUtils::PlayAutomatedBattles() {
  PrepareToPlayBattles();
  const bool hasBattle = _currentBattle < _battlesList.size();
  KT::BattleController::SetIsReplayMatch(hasBattle);
  if (hasBattle && _enableView) return PlayBattle();
  SetDisableViewCreation(true);
  while (_currentBattle < _battlesList.size()) PlayBattle();
  SetDisableViewCreation(false);
  KT::BattleController::SetIsReplayMatch(false);
}

void ReplayTestUtils::PlayBattle() {
  auto& simulator = *ServiceLocator::GetBattleSimulator();
  const Model::BattleDataModel& battle = _battlesList[_currentBattle].Data;
  const Battle::BattleSimulator::BattleEndCallback onEnd(this, &ReplayTestUtils::OnBattleEnded);
  if (_enableView) {
    simulator.PlayBattle(battle, onEnd);
  } else {
    simulator.SetupBattle(battle, battle.TurnsData, false, false);
  }
  _simulated = {};
  for (Controller::TeamController* team : simulator.GetMap()->GetTeams()) {
    team->OnBannerEarned.Add({this, [this, team](const Fix64Vector&) {
                                auto& times = Engine::At(_simulated.BannerTimes, team->GetModel()->GetIdx());
                                Engine::At(times, team->GetObtainedBanners() - 1) =
                                    team->GetMap().GetElapsedTime() / 1000;
                              }});
  }
  if (!_enableView) simulator.PlayBattle(onEnd);
}

void ReplayTestUtils::OnBattleEnded(int player1Flags, int player2Flags) {
  const RecordedBattle& battle = _battlesList[_currentBattle];
  const auto& map = *ServiceLocator::GetBattleSimulator()->GetMap();
  _simulated.Flags = {player1Flags, player2Flags};
  _simulated.Duration = map.GetElapsedTime() / 1000;
  for (const std::size_t side : {0, 1})
    _simulated.CastlesHealth[side] = map.GetTeams()[side]->GetModel()->GetCurrentHealth().ToString("F10");
  if (_battleLogger) {
    _battleLogger->Log(Format("{0} - {1}: {2}", battle.Data.Players[0].Name, battle.Data.Players[1].Name,
                              Join(_simulated.Flags)));
  }
  if (_simulated != battle.Expected) {
    _errorsAmount++;
    if (_battleLogger) {
      _battleLogger->Error(DescribeDifference());
    } else {
      Engine::Console::Write(Engine::LogKind::Error, DescribeDifference());
    }
  }
  if (++_currentBattle == _battlesList.size()) EndSession();
}

std::string ReplayTestUtils::DescribeDifference() const {
  const RecordedBattle& battle = _battlesList[_currentBattle];
  std::string text = Format("League {0}Battle {1} had errors:", battle.League, _currentBattle);
  const auto compare = [&text](const char* what, const auto& expected, const auto& simulated) {
    text += Format("\n{0}: Expected {1}, Simulated {2}", what, expected, simulated);
  };
  const auto& teams = ServiceLocator::GetBattleSimulator()->GetMap()->GetTeams();
  const auto wholeHealth = [&teams](std::size_t side) {
    return int(teams[side]->GetModel()->GetCurrentHealth());
  };
  compare("Flags", Join(battle.Expected.Flags), Join(_simulated.Flags));
  compare("Castles Health", Join(battle.Expected.CastlesHealth),
          Join(std::array{wholeHealth(0), wholeHealth(1)}));
  compare("Duration", battle.Expected.Duration, _simulated.Duration);
  compare("Banners Player 1 Time", Join(battle.Expected.BannerTimes[0]), Join(_simulated.BannerTimes[0]));
  compare("Banners Player 2 Time", Join(battle.Expected.BannerTimes[1]), Join(_simulated.BannerTimes[1]));
  return text;
}

void ReplayTestUtils::EndSession() {
  if (!_battleLogger) return;
  _battleLogger->Log(_errorsAmount == 0 ? "All simulations finished without issues"
                                        : "Simulation finished with errors!");
  _battleLogger->TestSessionEnd("Play battles simulation",
                                "Review the results of the simulated matches on the attached file",
                                "AutomatedSessionResults.txt");
}

}  // namespace Game::DeterministicBattle
