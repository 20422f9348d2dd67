#include "game/leagues/matchmaking/LeagueUtils.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/NumberText.h"
#include "game/assets/DownloadManager.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/commands/BattleCommands.h"
#include "game/commands/SendNow.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestUtils.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/progress/DonationsModel.h"
#include "game/services/InterruptedBattle.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "game/utils/texts/Localize.h"

namespace KT::Model::Game::Leagues::LeagueUtils {
namespace {

namespace Info = ::Game::DeterministicBattle::Info;
namespace Steps = Events::MatchmakerSteps;
using Model::User::UserData;
using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrDic;

constexpr float kTimeoutSeconds = 5;

constexpr char kTimeout[] = "MatchmakingTimeout";

bool IsTimeoutArmed() {
  return ServiceLocator::GetInstance()->RunsRoutine(kTimeout);
}

Routine WaitForTimeout() {
  co_yield Seconds{kTimeoutSeconds};
  ShowErrorPopup();
}

int GetInitialMana(const UserData& player) {
  return player.GetGameDataRef().GetZIZCombat().ZIZGlobals.GetInt("InitialMana", 0);
}

std::int64_t GetUserId() {
  return static_cast<std::int64_t>(ServiceLocator::GetLoginService()->GetQuarrowLogin().GetUserId());
}

/// A dictionary within a reply; an empty one where it is missing.
std::shared_ptr<AttrDic> GetPart(const AttrDic& reply, std::string_view key) {
  const auto part = reply.Get(key);
  return part && part->IsDic() ? part->AsDic() : Quarrow::Attributes::MakeDic();
}

/// What both kinds of replies say of the opponent.
Info::PlayerInfo ReadOpponent(const AttrDic& reply) {
  const auto towers = reply.Get("towers");
  return {
      .Name = reply.Get<std::string>("name"),
      .Level = reply.Get<int>("level"),
      .Deck = {GetCards(*GetPart(reply, "dragons"))},
      .Defenses = towers && towers->IsList() ? GetDefenses(*towers->AsList()) : std::vector<Info::Defense>(),
      .Trophies = reply.Get<int>("score"),
      .ExtraMana = reply.Get<int>("extra_mana"),
      .AllianceIcon = reply.Get<int>("alliance_icon"),
      .AllianceName = reply.Get<std::string>("alliance_name")};
}

void GoToArena(const std::string& battleId, bool switchesScene, const Action& callbackOK) {
  InterruptedBattle::Remember(battleId);
  DownloadManager::GetInstance().StopAll();
  callbackOK();
  if (switchesScene) SceneTransitionManager::SwitchToScene(ServiceLocator::GetUserData()->BattleSceneBundle);
}

void StartTrainingBattle(UserData& player, const Action& callbackOK) {
  player.SetTrainingBattle();
  callbackOK();
  Raise(Events::BattleButtonClicked());
  SceneTransitionManager::SwitchToScene(player.BattleSceneBundle);
  InterruptedBattle::Remember(std::to_string(player.GetTrainingBattlesPlayed() + 1));
  player.SetBattleInTrainingCamp(false);
}

void StartLeagueBattle(UserData& player, const AttrDic& reply, const Action& callbackOK) {
  Raise(Events::MatckmakerStateChangedEvent(Steps::AIOpponentResponse));
  const GameData& gameData = player.GetGameDataRef();
  const auto getLeagueAfter = [&](std::string_view result) {
    const std::string name = GetPart(reply, "expected_league")->Get<std::string>(result);
    return Engine::Require(gameData.GetLeagues().GetLeagueForName(name, player.GetTrophies()))->LeagueIndex;
  };
  const auto trophies = GetPart(reply, "expected_trophies");
  const OfflineMatch match{.BattleId = reply.Get<std::string>("battle_id"),
                           .WinTrophies = trophies->Get<int>("win"),
                           .LoseTrophies = trophies->Get<int>("lose"),
                           .ExpectedLeagueWin = getLeagueAfter("win"),
                           .ExpectedLeagueLose = getLeagueAfter("lose"),
                           .ExpectedLeagueRankWin = reply.Get<int>("expected_rank_win"),
                           .AIMultiplier = reply.Get<int>("mana_rate"),
                           .StartManaAI = GetInitialMana(player),
                           .StartManaPlayer = GetInitialMana(player),
                           .ExtraMana = reply.Get<int>("extra_mana")};
  player.ExpectedLeagueRankWinRewards =
      Chests::ChestUtils::ParseRewards(gameData, *GetPart(reply, "expected_rank_reward_win"));
  player.WinRatio = reply.Get<float>("win_ratio");
  player.Opponent = ReadOpponent(reply);
  player.Opponent.ID = static_cast<std::uint64_t>(reply.Get<std::int64_t>("user_id"));
  player.Opponent.League = reply.Get<std::string>("league");
  ChooseArena();
  Raise(Events::MatckmakerStateChangedEvent(Steps::AIOpponentParsed));
  StartOfflineMatch(match, false, callbackOK);
}

void StartCampBattle(UserData& player, const AttrDic& reply, const Action& callbackOK) {
  player.SetBattleInTrainingCamp(true);
  player.StartManaAI = player.StartManaPlayer = GetInitialMana(player);
  player.CurrentAIMultiplier = player.CurrentPlayerMultiplier = OfflineMatch().PlayerMultiplier;
  player.Opponent = ReadOpponent(reply);
  player.Opponent.MatchID = reply.Get<std::string>("match_id");
  player.Opponent.Name = Localize(player.Opponent.Name);
  player.BattleSceneBundle = Engine::Require(player.GetCurrentLeague())->BattleSceneBundle;
  GoToArena(player.Opponent.MatchID, true, callbackOK);
  InterruptedBattle::RememberTrainingCamp();
}

void AskForOpponent(const Commands::Command& command, void (*start)(UserData&, const AttrDic&, const Action&),
                    Action callbackOK, Action callbackKO, Engine::Watched* asker) {
  UserData* player = ServiceLocator::GetUserData();
  const auto onReply = [=](const std::shared_ptr<Attr>& reply, const Quarrow::Base::Error& error) {
    if (!error.HasError() && reply) return start(*player, *reply->AsDic(), callbackOK);
    ShowErrorPopup();
    callbackKO();
  };
  Commands::SendNow(command, {asker ? asker : player, onReply});
}

}  // namespace

void OfflineMatchMaking(Action callbackOK, Action callbackKO, Engine::Watched* asker) {
  const auto player = ServiceLocator::GetUserData();
  if (!player) return;
  auto& network = *ServiceLocator::GetNetworkConnectionsController();
  network.SetIsSinglePlayerMode(true);
  if (!player->IsBattleTrainingFinished()) return StartTrainingBattle(*player, callbackOK);

  player->TrainingHQLife = 0;
  if (IsTimeoutArmed()) return;
  Raise(Events::MatckmakerStateChangedEvent(Steps::AIOpponentRequest));
  AskForOpponent(Commands::GetOfflineOpponentCommand(GetUserId(), false, network.GetConnectAttemptUID()),
                 StartLeagueBattle, std::move(callbackOK), std::move(callbackKO), asker);
}

void TrainingCampMatchmaking(Action callbackOK, Action callbackKO, Engine::Watched* asker) {
  if (!ServiceLocator::GetUserData()) return;
  ServiceLocator::GetNetworkConnectionsController()->SetIsSinglePlayerMode(true);
  if (IsTimeoutArmed()) return;
  AskForOpponent(Commands::GetTrainingCampOpponentCommand(GetUserId(), false), StartCampBattle,
                 std::move(callbackOK), std::move(callbackKO), asker);
}

void StartOfflineMatch(const OfflineMatch& match, bool resumingMatch, const Action& callbackOK) {
  UserData& player = *ServiceLocator::GetUserData();
  player.SetBattleInTrainingCamp(false);
  player.ExpectedLeagueWin = match.ExpectedLeagueWin;
  player.ExpectedLeagueLose = match.ExpectedLeagueLose;
  player.ExpectedRankWin = match.ExpectedLeagueRankWin;
  player.ExpectedWinTrophies = match.WinTrophies;
  player.ExpectedLoseTrophies = match.LoseTrophies;
  player.CurrentAIMultiplier = match.AIMultiplier;
  player.CurrentPlayerMultiplier = match.PlayerMultiplier;
  player.StartManaAI = match.StartManaAI + match.ExtraMana;
  player.StartManaPlayer = match.StartManaPlayer;
  if (const Service<Model::User::DonationsModel> donations; donations && donations->HasManaCompleted()) {
    player.StartManaPlayer += donations->GetAmountBonusMana();
  }
  GoToArena(match.BattleId.empty() ? Quarrow::Utils::RandomUtils::GetUuid() : match.BattleId, !resumingMatch,
            callbackOK);
}

std::vector<Info::Card> GetCards(const AttrDic& dragons) {
  std::vector<Info::Card> cards;
  for (const auto& [key, level] : dragons.ToDictionary<int>()) {
    if (const auto id = Quarrow::Utils::NumberText::ParseInteger<int>(key)) cards.push_back({*id, level});
  }
  cards.resize(static_cast<std::size_t>(dragons.GetCount()));
  return cards;
}

std::vector<Info::Defense> GetDefenses(const Quarrow::Attributes::AttrList& towers) {
  std::vector<Info::Defense> defenses;
  for (const auto& element : towers.GetElements()) {
    const auto tower = element->AsDic();
    defenses.push_back({tower->Get<std::string>("ID"), tower->Get<int>("Level")});
  }
  return defenses;
}

void ChooseArena() {
  UserData& player = *ServiceLocator::GetUserData();
  const LeagueModel& own = *Engine::Require(player.GetCurrentLeague());
  const LeagueModel* other = player.GetGameDataRef().GetLeagues().FindByNameID(player.Opponent.League);
  player.BattleSceneBundle = (other && other->LeagueIndex > own.LeagueIndex ? *other : own).BattleSceneBundle;
}

void ShowErrorPopup() {
  CancelTimeout();
  Make<PopupErrorViewController>(LocalizeOr("HUD_MATCHMAKING_ERROR", "Matchmaking error"),
                                 LocalizeOr("HUD_MATCHMAKING_ERROR_DESCRIPTION", "Matchmaking error"),
                                 Localize("HUD_BUTTON_OK_KEY"))
      ->ShowView();
}

void ArmTimeout() {
  CancelTimeout();
  ServiceLocator::GetInstance()->Run(WaitForTimeout(), kTimeout);
}

void CancelTimeout() {
  ServiceLocator::GetInstance()->StopRoutines(kTimeout);
}

}  // namespace KT::Model::Game::Leagues::LeagueUtils
