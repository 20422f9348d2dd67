// How the lessons of the main tutorial follow each other, and what each needs to find in place.

#include "framework/sync/ICommandQueue.h"
#include "game/commands/PlayerCommands.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/leagues/TrainingLeagueModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/chests/ChestInstance.h"
#include "game/services/InterruptedBattle.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/manager/TutorialManager.h"
#include "game/tutorials/model/TutorialObjectives.h"

namespace KT::BuildMap::Services {
namespace {

struct MainLesson {
  int Id;
  /// The training battle whose chest it is about; 0 for none.
  int ChestOfBattle = 0;
  bool IsChestLocked = false;
};

/// The last lesson, which stands for the whole, follows these.
constexpr MainLesson kMainLessons[] = {
    {Tutorial::kMainBattle1Id},    {Tutorial::kMainChest1Id, 1, true}, {Tutorial::kMainChest1BId, 1},
    {Tutorial::kMainLevelup1Id},   {Tutorial::kMainBattle2Id},         {Tutorial::kMainChest2Id, 2, true},
    {Tutorial::kMainChest2BId, 2}, {Tutorial::kMainBattle3Id},         {Tutorial::kMainNameId}};

constexpr int kTrainingChestSlot = 1;
constexpr Service<Model::User::IChestOpenings> kChestOpenings{};

}  // namespace

void TutorialManager::StartMainTutorial() {
  if (_userData->IsMainTutorialCompleted() || IsBattleTutorial()) return;
  InterruptedBattle::Forget();
  _userData->GetChests().ClearTreasureChests();
  _userData->SetTrainingBattlesPlayed(0);

  auto& queue = *ServiceLocator::GetCommandQueue();
  queue.Add(Commands::StartMaintutorial());
  queue.SetAutoSyncEnabled(false);
  queue.SetPingEnabled(false);
  CheckAndStartWaitingTutorials();
}

bool TutorialManager::TryToStartMainMiniTutorial() {
  if (!_listening) return false;
  if (_userData->IsMainTutorialCompleted()) {
    for (const MainLesson& lesson : kMainLessons) Model::Game::Tutorials::Record(*_userData, lesson.Id);
    return false;
  }
  for (const MainLesson& lesson : kMainLessons) {
    if (IsFinished(lesson.Id)) continue;
    // The game may have been closed between two lessons, with their gifts half given.
    if (lesson.ChestOfBattle != 0) FillTrainingChestIfNeeded(lesson.ChestOfBattle, lesson.IsChestLocked);
    if (lesson.Id == Tutorial::kMainLevelup1Id) GrantFirstCardsIfNeeded();
    StartTutorialWithId(lesson.Id);
    return lesson.ChestOfBattle != 0;
  }
  StartTutorialWithId(Tutorial::kMainTutorialId);
  return false;
}

void TutorialManager::FillTrainingChestIfNeeded(int battleId, bool pendingBattleChestToSee) {
  auto& chests = _userData->GetChests();
  // A chest that the login has brought doesn't name its battle, and the lesson would wait for ever. A new one
  // takes its place.
  const auto isForLesson = [battleId](const auto& chest) { return chest->TutorialChestId == battleId; };
  if (std::ranges::any_of(chests.GetTreasureChests(), isForLesson)) return;
  const auto* league = _gameData->GetLeagues().GetTrainingLeagueModel();
  const auto* battle = league ? league->GetBattleModelForId(battleId) : nullptr;
  const auto* model = battle ? _gameData->GetChests().FindByNameId(battle->ChestType) : nullptr;
  if (!model) return;

  const auto chest = Make<Model::User::Chests::ChestInstance>(model, kTrainingChestSlot, league->LeagueID);
  chest->TutorialChestId = battleId;
  if (pendingBattleChestToSee) {
    chest->SetOpenTime(battle->ChestOpeningTime);
    _userData->PendingBattleChestToSee = chest->SlotId;
  } else {
    chest->OpensAtTS = 0;
  }
  chests.ClearTreasureChests();
  chests.push_back(chest);
  if (kChestOpenings) kChestOpenings->CheckChestStatus();
}

void TutorialManager::GrantFirstCardsIfNeeded() {
  const auto* dragon = _userData->GetDragonDictionary().FindFirstByType("fire_01");
  const auto* league = _gameData->GetLeagues().GetTrainingLeagueModel();
  const auto* battle = league ? league->GetBattleModelForId(1) : nullptr;
  if (!dragon || dragon->NumCards >= 1 || !battle || !kChestOpenings) return;
  auto rewards = battle->ForceRewards;
  kChestOpenings->SaveRewards(rewards, nullptr, true);
}

}  // namespace KT::BuildMap::Services
