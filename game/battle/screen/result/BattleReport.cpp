#include "game/battle/screen/result/BattleReport.h"

#include "engine/scene/Routines.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/ICommandQueue.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/commands/BattleCommands.h"
#include "game/commands/SendNow.h"
#include "game/events/ChestEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/HammerModel.h"
#include "game/player/progress/DonationsModel.h"
#include "game/services/InterruptedBattle.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"
#include "game/services/backend/SeasonWatcher.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/ui/loading/SceneTransitionManager.h"

namespace KT::BuildMap::UI::ZIZ::BattleReport {
namespace {

using Commands::SendNow;
using Model::User::UserData;
using Model::User::Chests::ChestInstance;
using Quarrow::Attributes::Attr;

constexpr float kTimeoutSeconds = 10;
constexpr int kTrainingChestSlot = 1;

ChestInstance& AddChest(const ChestModel& model, int slot, const std::string& leagueId,
                        std::int64_t openTime) {
  const auto chest = Make<ChestInstance>(&model, slot, leagueId);
  chest->SetOpenTime(openTime);
  ServiceLocator::GetUserData()->GetChests().push_back(chest);
  ServiceLocator::GetUserData()->PendingBattleChestToSee = slot;
  return *chest;
}

void CheckChestStatus() {
  if (const Service<Model::User::IChestOpenings> openings; openings) openings->CheckChestStatus();
}

/// Null where the reply has none, or one that the configuration lacks.
const ChestModel* TakeChest(const std::shared_ptr<Attr>& reply) {
  const auto chest = Engine::Require(reply)->AsDic()->Get("chest")->AsDic();
  const std::string name = chest->Get<std::string>("name_id");
  const ChestModel* model =
      name.empty() ? nullptr : ServiceLocator::GetUserData()->GetGameDataRef().GetChests().FindByNameId(name);
  if (!model) return nullptr;
  AddChest(*model, chest->Get<int>("slot"),
           Engine::Require(ServiceLocator::GetUserData()->GetCurrentLeague())->LeagueID,
           chest->Get<int>("open_time"));
  CheckChestStatus();
  UserData& user = *ServiceLocator::GetUserData();
  if (user.ComingFromBattle == UserData::ComingFromScene::None) {
    // The leagues' screen has been opened since, and brings in no more chests.
    user.PendingBattleChestToSee = 0;
    Raise(Events::LateChestEvent());
  }
  return model;
}

void Restart() {
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
}

void ShowErrorPopup() {
  Make<PopupSyncErrorViewController>(&Restart)->ShowView();
}

/// A restart takes the player's state away, and with it the interest in the reply. Whatever else fails in the
/// queue meanwhile asks for one by itself.
Routine TimeOut(Ref<UserData> user) {
  const Watched waiting;
  bool hasFailed = false;
  ServiceLocator::GetCommandQueue()->GeneralError.Add(
      {&waiting, [&](auto, const auto&) { hasFailed = true; }});
  co_yield Commands::WaitForAnswer(user, kTimeoutSeconds);
  while (SceneTransitionManager::IsSwitching()) co_yield NextFrame{};
  if (user && !hasFailed) MakeNoAnswerPopup("BATTLE_NO_ANSWER_TEXT_KEY", &Restart)->ShowView();
}

}  // namespace

bool ConsumeExtraMana() {
  const auto battle = ServiceLocator::GetBattleController();
  if (!battle || !battle->HasExtraManaCompleted()) return false;
  if (const Service<Model::User::DonationsModel> donations; donations) donations->ConsumeBonusMana();
  return true;
}

void Book(const BattleOutcome& outcome) {
  // A season that has ended meanwhile takes its share before the new trophies come.
  if (const auto season = ServiceLocator::GetSeasonWatcher()) season->CheckSeasonEnd();
  UserData& user = *ServiceLocator::GetUserData();
  user.SetDragonPoints(user.GetDragonPoints() + outcome.PlayerDragonPoints);
  if (outcome.State == FinishState::DRAW) return;
  user.SetTrophies(user.GetTrophies() +
                   (outcome.IsWon() ? user.ExpectedWinTrophies : user.ExpectedLoseTrophies));
  if (outcome.IsWon()) user.CurrentAllianceChestContributions += outcome.PlayerDragonPoints;
  user.PromoteOrDemoteRanks(outcome.IsWon());
}

Hammers PayHammers(const std::string& battleUID, const BattleOutcome& outcome) {
  UserData& user = *ServiceLocator::GetUserData();
  const auto* league = user.GetCurrentLeague();
  if (!outcome.IsWon() || !league || league->HammersPerWin < 1) {
    user.GetHammers().ResetHammerForAnimation();
    return Hammers::None;
  }
  const int window = user.GetGameDataRef().GetGlobals().GetInt("ResetTimeWinHammer",
                                                               Quarrow::Utils::TimeUtils::kSecondsPerDay);
  const bool isPaid =
      user.GetHammers().AddHammers(league->HammersPerWin, league->MaxWinsHammersPerDay, window, battleUID);
  return isPaid ? Hammers::Paid : Hammers::DailyLimitReached;
}

Hammers CloseDuel(const std::string& matchId, const BattleOutcome& outcome) {
  UserData& user = *ServiceLocator::GetUserData();
  Hammers hammers = Hammers::None;
  user.ChangeAtOnce([&] {
    user.SeenDuels.push_back(matchId);
    hammers = PayHammers(matchId, outcome);
    // A defeat brings nothing that would be saved at once.
    user.SaveState();
  });
  ServiceLocator::GetCommandQueue()->KeepUnanswered();
  return hammers;
}

void ReportOffline(const std::string& battleUID, const BattleOutcome& outcome, bool extraManaConsumed,
                   Callback<void(const ChestModel*)> onChest) {
  UserData& user = *ServiceLocator::GetUserData();
  std::shared_ptr<RunningRoutine> timeout;
  if (outcome.IsWon() && user.GetChests().HasFreeSlot())
    timeout = ServiceLocator::GetInstance()->Run(TimeOut(&user));

  const auto onReply = [timeout, onChest, isWon = outcome.IsWon()](const std::shared_ptr<Attr>& reply,
                                                                   const Quarrow::Base::Error& error) {
    if (error.HasError()) return ShowErrorPopup();
    if (timeout) timeout->Stop();
    try {
      const ChestModel* chest = TakeChest(reply);
      if (isWon) onChest(chest);
      InterruptedBattle::Forget();
    } catch (const std::exception&) {
      ShowErrorPopup();
    }
  };
  const auto battle = ServiceLocator::GetBattleController();
  const auto userId = Engine::Require(ServiceLocator::GetLoginService()->GetLoggedUser())->UserId;
  SendNow(Commands::SetFinishBattleCommand(
              static_cast<std::int64_t>(userId), battleUID, outcome.PlayerDragonPoints, outcome.Duration,
              extraManaConsumed, battle && battle->HasUserReconnectedToBattle() ? "reconnect" : "normal",
              outcome.EnemyDragonPoints,
              ServiceLocator::GetNetworkConnectionsController()->GetConnectAttemptUID()),
          {&user, onReply});
  // A victory counts, also when the line is dead and the player closes the game.
  ServiceLocator::GetCommandQueue()->KeepUnanswered();
}

const ChestModel* ReportTraining(const BattleOutcome& outcome) {
  UserData& user = *ServiceLocator::GetUserData();
  const int battleId = user.GetTrainingBattlesPlayed() + 1;
  user.PendingTrainingBattleWon = outcome.IsWon();
  SendNow(Commands::FinishTrainingBattleCommand(battleId, outcome.Duration, outcome.PlayerDragonPoints,
                                                outcome.EnemyDragonPoints));

  if (const auto mystery = user.GetChests().GetMysteryChest())
    mystery->OpensAtTS = Quarrow::Utils::TimeUtils::GetTimestamp() + mystery->GetChestModelRef()->CoolDown;
  const auto& gameData = user.GetGameDataRef();
  const auto& league = *Engine::Require(gameData.GetLeagues().GetTrainingLeagueModel());
  const auto& battle = *Engine::Require(league.GetBattleModelForId(battleId));
  const ChestModel* model = gameData.GetChests().FindByNameId(battle.ChestType);
  if (model) {
    user.PendingBattleWon = outcome.IsWon();
    // If the game was closed on this screen before, the login has brought the chest already.
    user.GetChests().ClearTreasureChests();
    AddChest(*model, kTrainingChestSlot, league.LeagueID, battle.ChestOpeningTime).TutorialChestId = battleId;
    CheckChestStatus();
  }

  if (outcome.IsWon()) {
    user.SetTrainingBattlesPlayed(battleId);
    if (user.IsBattleTrainingFinished()) user.PredownloadArenas(gameData.GetLeagues().GetFirstLeague(), true);
  }
  InterruptedBattle::Forget();
  return model;
}

void ReportTrainingCamp(const std::string& battleUID, const BattleOutcome& outcome, bool surrender) {
  ServiceLocator::GetCommandQueue()->Add(Commands::FinishTrainingCampMatchCommand(
      battleUID, outcome.Duration, outcome.PlayerDragonPoints, outcome.EnemyDragonPoints, surrender));
  // Otherwise the next login would give the battle up once more.
  InterruptedBattle::ForgetTrainingCamp();
}

}  // namespace KT::BuildMap::UI::ZIZ::BattleReport
