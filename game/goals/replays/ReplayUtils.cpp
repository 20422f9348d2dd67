#include "game/goals/replays/ReplayUtils.h"

#include "engine/core/Base64.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/Log.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "game/assets/DownloadManager.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/IBattleTutorial.h"
#include "game/battle/net/BattleSimulator.h"
#include "game/battle/net/live/BattleLogger.h"
#include "game/commands/BattleCommands.h"
#include "game/commands/SendNow.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::UI::DovuzoVA {
namespace {

using ::Game::DeterministicBattle::Model::BattleDataModel;
using ::Game::DeterministicBattle::Utils::BattleLogger;
using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrDic;

constexpr char kParamMatchReplaysTurnsData[] = "blob";
constexpr char kMatchIDKey[] = "match_id";

/// Throws for a reply without turns, and for turns that can't be read.
BattleDataModel ReadBattle(const AttrDic& matchData, const AttrDic& reply) {
  const std::string turns = Engine::FromBase64(reply.Get<std::string>(kParamMatchReplaysTurnsData));
  if (turns.empty()) throw Engine::FormatError("The replay has no turns");
  BattleDataModel battle(BattleDataModel::BattleType::Replay);
  battle.Init(matchData, nullptr, false,
              ::Game::DeterministicBattle::Model::ReadConfirmedTurns({turns.begin(), turns.end()}));
  return battle;
}

/// Null unless the configuration asks for a log.
std::shared_ptr<BattleLogger> StartLog() {
  const int options = ServiceLocator::GetGameData()->GetZIZCombat().ZIZGlobals.GetInt(
      ZIZCombatConsts::BattleLoggingDovuzoVA, 0);
  if (options < 1) return nullptr;
  const auto* backend =
      Quarrow::Dependency::Resolve<Quarrow::Base::IBackendEnvironment>(*ServiceLocator::GetContainer());
  const auto logger = Make<BattleLogger>(Engine::Require(backend)->GetUrl());
  logger->TestSessionStart(options, BattleLogger::SenderType::None, 0);
  return logger;
}

void PlayBattle(BattleDataModel battle) {
  DownloadManager::GetInstance().StopAll();
  if (const Service<IBattleTutorial> tutorials; tutorials) tutorials->Abort();

  auto& simulator = *ServiceLocator::GetBattleSimulator();
  const auto logger = StartLog();
  simulator.SetBattleLogger(logger.get());
  const auto onBattleEnded = [logger, id = battle.MatchId](int player0Banners, int player1Banners) {
    if (logger) {
      logger->TestSessionEnd(id + " - Dovuzo VA results", "Review the replay events on the attached file",
                             "DovuzoVa" + id + ".txt");
    }
    Raise(Events::SimulationEndedEvent(player0Banners, player1Banners));
  };
  // The battle's scene asks for this as it loads.
  BattleController::SetIsReplayMatch(true);
  simulator.PlayBattle(std::move(battle), {&simulator, onBattleEnded});
}

/// Whether the way to the battle has begun.
bool TryToPlay(const AttrDic& matchData, const Attr& reply) {
  if (!ServiceLocator::GetGameData()) return false;
  try {
    PlayBattle(ReadBattle(matchData, *reply.AsDic()));
    return true;
  } catch (const std::exception& error) {
    LOG_W(std::string("A replay can't be played: ") + error.what());
    BattleController::SetIsReplayMatch(false);
    return false;
  }
}

}  // namespace

void ReplayUtils::GetMatchTurns(Engine::Watched& viewer, std::shared_ptr<AttrDic> matchData,
                                Engine::Callback<void()> callBackOK, Engine::Callback<void()> callBackKO) {
  const Commands::GetReplayTurnsCommand command(matchData->Get<std::string>(kMatchIDKey));
  const auto onReply = [matchData, callBackOK, callBackKO](const std::shared_ptr<Attr>& reply,
                                                           const Quarrow::Base::Error& error) {
    const bool isPlaying = !error.HasError() && reply && TryToPlay(*matchData, *reply);
    (isPlaying ? callBackOK : callBackKO)();
  };
  Commands::SendNow(command, {&viewer, onReply});
}

}  // namespace KT::BuildMap::UI::DovuzoVA
