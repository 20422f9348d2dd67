#include "framework/sync/ICommandQueue.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleDecks.h"
#include "game/battle/driver/IBattleTutorial.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/commands/BattleCommands.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/progress/DonationsModel.h"
#include "game/services/ServiceLocator.h"

// Who fights on which side, and with what.
namespace KT {
namespace {

using namespace ::Game::Network::Events;
using BattleCards::Card;
using BattleCards::Defense;
using Model::Game::Dragons::DragonModelUtils::GetTournamentCardLevel;
using Model::Game::Dragons::DragonTypes::Rarity;
namespace BattleUtils = ::Game::DeterministicBattle::DeterministicBattleUtils;

int GetCastleHealth(int level) {
  return ServiceLocator::GetGameData()->GetXPModel().XPLevels.GetHealthByLevel(std::max(level, 1));
}

/// Nothing until the alliance has given all of it. In a duel it counts as it did when the match was made.
std::optional<int> GetBonusMana(const ::Game::DeterministicBattle::Info::PlayerInfo& enemyInfo) {
  if (const auto mana = enemyInfo.OwnExtraMana) return *mana > 0 ? mana : std::nullopt;
  const Service<Model::User::DonationsModel> donations;
  if (!donations || !donations->HasManaCompleted()) return std::nullopt;
  return donations->GetAmountBonusMana();
}

std::vector<Defense> GetFirstTowers() {
  std::vector<Defense> defenses;
  for (const BattleTowerModel& tower : ServiceLocator::GetGameData()->GetBattleTowers()) {
    if (std::ssize(defenses) < Model::User::UserData::mTowersLimit) defenses.push_back({tower.Type, 1});
  }
  return defenses;
}

}  // namespace

// ---- levels ----

bool BattleController::UsesTournamentLevels() const {
  const auto& player = *ServiceLocator::GetUserData();
  return _autoAdjustLevelsByRarity || (player.IsBattleInTrainingCamp() && player.UseTournamentLevelCards);
}

int BattleController::GetTournamentCardLevel(int id, int level, int startLevel,
                                             const UnitCard& mirrorInstance) const {
  const auto& data = *ServiceLocator::GetGameData();
  const UnitBaseModel* model = BattleCards::FindModel(id);
  const Rarity rarity = model ? model->Rarity : Rarity::Common;
  if (mirrorInstance) {
    // The mirror is an epic card.
    const int mirrorLevel =
        UsesTournamentLevels() ? KT::GetTournamentCardLevel(data, Rarity::Epic) : mirrorInstance->Level;
    return BattleUtils::GetMirrorCardLevel(data, mirrorLevel, rarity);
  }
  return UsesTournamentLevels() ? startLevel + KT::GetTournamentCardLevel(data, rarity) - 1 : level;
}

void BattleController::FillDecks() {
  const BattleDecks::Deck deck = BattleDecks::FillPlayerDecks();
  _playerDragons = deck.Cards;
  _playerTowers = deck.Towers;
  if (_isMainTutorialActive) return;
  BattleDecks::FillEnemyCards(deck.Cards);
  if (IsSinglePlayerMode()) BattleDecks::FillEnemyDefenses(deck.Towers, UsesTournamentLevels());
  if (UsesTournamentLevels()) BattleDecks::BalanceCardsForTournament(deck);
}

// ---- against the computer or a player ----

void BattleController::SendPlayerData() {
  const auto& player = *ServiceLocator::GetUserData();
  PlayerInfo computer = player.Opponent;
  if (computer.Defenses.empty()) computer.Defenses = GetFirstTowers();
  // The larger id stands on the left.
  computer.ID = 0;
  computer.League = player.GetCurrentLeagueName();
  computer.MatchID = GetBattleUID();
  computer.Level = std::max(computer.Level, 1);
  if (player.CurrentAIMultiplier > 0)
    _aiTeam->GetTeamController().GetModel()->SetManaGenerationMultiplier(player.CurrentAIMultiplier);
  PlayerInfoEventReceived(PlayerInfoReceivedEvent(computer));
}

void BattleController::PlayerInfoEventReceived(const PlayerInfoReceivedEvent& e) {
  if (e.playerInfo.ID == GetUserId()) return;
  if (IsMultiplayerMode()) _battleUID = e.playerInfo.MatchID;
  StopListening<PlayerInfoReceivedEvent>({this, &BattleController::PlayerInfoEventReceived});
  ReceiveDeck(e.playerInfo);
}

void BattleController::ReceiveDeck(const PlayerInfo& enemyInfo) {
  auto& player = *ServiceLocator::GetUserData();
  _playerTeamIdx = enemyInfo.ID > GetUserId() ? 1 : 0;
  _enemyTeamIdx = 1 - _playerTeamIdx;
  _map->GetGameEvents().Add("RANDOM - INIT - controller initialised with seed: {0}",
                            _map->GetRandomController().GetMatchSeed());
  const bool hasExtraMana = !IsSinglePlayerMode() || !player.IsBattleInTrainingCamp();
  const std::optional<int> bonusMana = hasExtraMana ? GetBonusMana(enemyInfo) : std::nullopt;
  _hasExtraManaCompleted = bonusMana.has_value();
  player.Player = DescribePlayer(enemyInfo.MatchID);
  player.Player.ExtraMana = bonusMana.value_or(0);
  player.Opponent = enemyInfo;

  // Dealing a hand draws from the battle's generator, so every device deals to the left side first.
  const int initialMana = BattleCards::GetCombatGlobals().GetInt(ZIZCombatConsts::GlobalsInitialMana, 0);
  for (const int team : {0, 1}) {
    const PlayerInfo& side = team == _playerTeamIdx ? player.Player : player.Opponent;
    _map->SetDefenses(side.Defenses, team);
    _map->SetDeck(side.Deck.Cards, team);
    Engine::At(_map->GetTeams(), team)
        ->GetModel()
        ->SetMana(initialMana + (hasExtraMana ? side.ExtraMana : 0));
    BattleUtils::SetPlayerHealth(*_map, team, side.Level);
  }
  InitSides();
  LoadBattleAssets(BattleCards::FromRecords(enemyInfo.Deck.Cards),
                   BattleCards::FromRecords(enemyInfo.Defenses));
  SendPreloadingEvent();
}

BattleController::PlayerInfo BattleController::DescribePlayer(const std::string& matchId) const {
  const auto& player = *ServiceLocator::GetUserData();
  PlayerInfo info;
  info.ID = GetUserId();
  info.Name = player.GetName();
  info.Level = player.GetLevel();
  info.Trophies = player.GetTrophies();
  info.MatchID = matchId;
  for (const auto& card : _playerDragons) info.Deck.Cards.push_back({card->BaseModelRef->Id, card->Level});
  for (const auto& tower : _playerTowers) info.Defenses.push_back({tower->BaseModelRef->Type, tower->Level});
  const Service<Model::User::IAllianceMembership> alliance;
  info.AllianceIcon = alliance ? alliance->GetAllianceAvatar() : -1;
  if (alliance) info.AllianceName = alliance->GetAllianceName();
  return info;
}

void BattleController::InitSides() {
  _playerTeam->Init(*this);
  _aiTeam->Init(*this);
}

// ---- a replay, which its simulator has set up ----

void BattleController::ReceivedPlayersInfo(const PlayersSimulationInfoReceivedEvent& e) {
  _replayUserId = e.Player0Info.ID;
  ServiceLocator::GetUserData()->Player = e.Player0Info;
  ServiceLocator::GetUserData()->Opponent = e.Player1Info;
  _playerDragons = BattleCards::FromRecords(e.Player0Info.Deck.Cards);
  _playerTowers = BattleCards::FromRecords(e.Player0Info.Defenses);
  InitSides();
  LoadBattleAssets(BattleCards::FromRecords(e.Player1Info.Deck.Cards),
                   BattleCards::FromRecords(e.Player1Info.Defenses));
  SendPreloadingEvent();
}

// ---- a training battle ----

void BattleController::SetupTutorial() {
  auto& player = *ServiceLocator::GetUserData();
  const auto& data = *ServiceLocator::GetGameData();
  const int played = player.GetTrainingBattlesPlayed();
  player.SetTrainingBattle();
  const auto& battle =
      *Engine::Require(data.GetLeagues().GetTrainingLeagueModel()->GetBattleModelForId(played + 1));
  player.Deck = battle.PlayerOrderedDeck;

  const std::vector<Defense> firstTower{
      {Engine::At(data.GetTutorialGlobals().GetStringList("TutorialDefenseOrder"), 0), 1}};
  std::vector<Defense> defenses;
  if (played > 0)
    defenses = played == 1 ? firstTower : BattleDecks::GetDefensesForStrings(player.TowerDefensesDeck);
  const std::vector<Card> deck = BattleDecks::GetCardsForStrings(player.Deck, true);
  const std::vector<Card> enemyDeck = BattleDecks::GetCardsForStrings(battle.OpponentDeck, false);

  _map->SetIsEndlessTime(true);
  _playerTeam->GetTeamController().SetTrainingData(deck, defenses, GetCastleHealth(player.GetLevel()),
                                                   player.StartManaPlayer, player.CurrentPlayerMultiplier);
  _aiTeam->GetTeamController().SetTrainingData(enemyDeck, firstTower, static_cast<int>(player.TrainingHQLife),
                                               player.StartManaAI, battle.AIManaMultiplier);
  for (const Card& card : deck) {
    if (!player.FindUnitByModelId(card.ID))
      player.DiscoverUnit(card.ID, 1, {"Discovered", "tutorial"}, false, true);
  }
  _playerDragons = BattleCards::FromRecords(deck);
  _playerTowers = BattleCards::FromRecords(defenses);
  InitSides();

  const Service<IBattleTutorial> tutorial;
  if (tutorial) _tutorialAIBattle = tutorial->CreateOpponent(*this);
  LoadBattleAssets(BattleCards::FromRecords(enemyDeck), BattleCards::FromRecords(firstTower));
  if (tutorial) tutorial->StartMainTutorial();

  auto& queue = *ServiceLocator::GetCommandQueue();
  queue.Add(Commands::GetTrainingOpponentCommand(played + 1));
  queue.Flush();
  queue.Send();
  StartBattle();
}

}  // namespace KT
