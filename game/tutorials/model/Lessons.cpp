#include "game/tutorials/model/Lessons.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/leagues/TrainingLeagueModel.h"
#include "game/tutorials/model/LessonBuilder.h"
#include "game/tutorials/model/StartConditions.h"
#include "game/tutorials/model/TutorialObjectives.h"

namespace KT::Model::Game::Tutorials {
namespace {

using Lesson = std::shared_ptr<Tutorial>;
using Look = LessonBuilder::Look;
using Target = UIElementType;
using Quarrow::Attributes::MakeDic;

void ReportMissing(const std::string& what) {
  Quarrow::Base::Log::e("The tutorial's configuration lacks " + what);
}

// ---- what the battles have in common ----

/// The slots of the hand that are pointed at, in their order.
std::vector<int> GetDeployOrder(const GameData& gameData, const char* key) {
  std::vector<int> order = gameData.GetTutorialGlobals().GetIntList(key);
  if (order.empty()) ReportMissing(key);
  return order;
}

TutorialStep& PointAtCard(LessonBuilder& lesson, int slot, bool dragsLeft) {
  return lesson.Raise("ActivateAnimDeployCards", MakeDic({{"Index", slot}, {"Left", dragsLeft}}));
}

void WaitForAnyCard(LessonBuilder& lesson) {
  lesson.Wait("", "CardDeployed", MakeDic({{"amountDeploys", 0}}));
  lesson.Raise("DeactivateAnim");
}

void GuideDeploys(LessonBuilder& lesson, const std::vector<int>& order) {
  for (const int slot : order) {
    PointAtCard(lesson, slot, true);
    WaitForAnyCard(lesson);
  }
}

void GoToBattle(LessonBuilder& lesson, std::string leaguesId, std::string battleId) {
  lesson.Arrow(std::move(leaguesId), Target::ZIZButton, -45, {56, 61}, "OnLeagueViewShown");
  lesson.Arrow(std::move(battleId), Target::BattleButton, 90, {-120, 0}, "BattleButtonClicked");
}

void DropOpponentCards(LessonBuilder& lesson, const GameData& gameData, std::size_t battleIndex) {
  const auto* league = gameData.GetLeagues().GetTrainingLeagueModel();
  if (!league || battleIndex >= league->Battles.size())
    return ReportMissing("training battle " + std::to_string(battleIndex + 1));
  for (const auto& drop : league->Battles[battleIndex].AIDrops) {
    lesson.Raise("DropAICardEvent", MakeDic({{"ID", drop.Type},
                                             {"Level", drop.Level},
                                             {"Lane", drop.Lane},
                                             {"Column", drop.Column},
                                             {"Delay", drop.Delay}}));
  }
}

void WakeOpponent(LessonBuilder& lesson, const GameData& gameData, const char* delayKey) {
  lesson.Raise("ActivateAIDefenseEvent",
               MakeDic({{"Delay", gameData.GetTutorialGlobals().GetFloat(delayKey, 10)}}));
}

Lesson EndBattle(LessonBuilder& lesson, std::string endId, std::string okId) {
  lesson.Wait(std::move(endId), "EndBattleShown");
  lesson.Complete();
  // A veil would take the shine off the first victories.
  lesson.Arrow(std::move(okId), Target::EndScreenOKButton, 90, {-100, 0}, "OkButtonClicked").Dims = false;
  return lesson.Build();
}

// ---- what the chests have in common ----

void WaitForChest(LessonBuilder& lesson, std::string id) {
  lesson.Wait("", "OnLeagueViewShown");
  lesson.Block(std::move(id), "OnLeagueViewChestShown");
}

void PointAtChest(LessonBuilder& lesson, std::string id, std::string until) {
  lesson.Arrow(std::move(id), Target::BattleChest, -45, {36, 46}, std::move(until));
}

void UnlockChest(LessonBuilder& lesson, std::string chestId, std::string unlockId) {
  PointAtChest(lesson, std::move(chestId), "OpenPopupChest");
  lesson.Arrow(std::move(unlockId), Target::OpenChest, -45, {125, 51}, "UnlockChest");
  lesson.Raise("UpdateChestForTutorialEvent");
}

void TurnCard(LessonBuilder& lesson, int id, int number) {
  lesson.Block(std::to_string(id), "UnclaimedCardClickedEvent", MakeDic({{"Number", number}}));
}

/// The ids go up by five from the tap on the chest. Gives the number of cards.
int TurnCards(LessonBuilder& lesson, const GameData& gameData, int battleId, int firstId) {
  const auto* league = gameData.GetLeagues().GetTrainingLeagueModel();
  const auto* battle = league ? league->GetBattleModelForId(battleId) : nullptr;
  if (!battle) ReportMissing("training battle " + std::to_string(battleId));

  const int cards = battle ? battle->GetForceRewardsAmount() : 0;
  lesson.Block(std::to_string(firstId), "ClaimedChestClickedEvent");
  for (int i = 0; i < cards; i++) TurnCard(lesson, firstId + 5 * (i + 1), i);
  return cards;
}

/// From below, since the purse stands beside it.
void PointAtBack(LessonBuilder& lesson, std::string id, float rotation = 180, Vector2 offset = {0, -34}) {
  lesson.Arrow(std::move(id), Target::BackButton, rotation, offset, "BackButtonClicked");
}

// ---- what the level-ups have in common ----

// Their arrows leave the habitat's name and the dragon's rarity to be read.

void OpenDragon(LessonBuilder& lesson, int habitatId, std::string selectId, std::string openId) {
  lesson.Visit(std::move(selectId), habitatId);
  auto& arrow =
      lesson.Arrow(std::move(openId), Target::BottomButton, 45, {-46, 14}, "OpenVuzazozuzarDragonViewEvent");
  arrow.Data = MakeDic({{"Type", "Dragon"}});
  arrow.IsStablePositionNeeded = true;
  lesson.Block("", "OpenVuzazozuzarDragonViewEvent");
}

void LevelUp(LessonBuilder& lesson, std::string buttonId, std::string endId) {
  lesson.Arrow(std::move(buttonId), Target::LevelUpDragonButton, 45, {-90, 40}, "LevelUpCardEvent");
  lesson.Wait("", "LevelUPAnimationEnded");
  lesson.Wait(std::move(endId), "LevelUPEnded");
  lesson.Complete();
}

void LeaveDragon(LessonBuilder& lesson, std::string id) {
  PointAtBack(lesson, std::move(id), 100, {-34, -10});
}

// ---- the main tutorial ----

Lesson CreateBattle1Steps(const GameData& gameData) {
  const std::vector<int> order = GetDeployOrder(gameData, "deploy_cards_deck_order_1");
  const Look welcome{.OffsetX = -50, .Dims = false, .Keep = true};
  const Look besideTheMana{.OffsetX = 150, .Width = 240, .IsLeft = false, .Dims = false};

  LessonBuilder lesson(Tutorial::kMainBattle1Id);
  lesson.Wait("", "SceneLoadedEvent");
  lesson.Text("1100", "TUT_MAIN_WELCOME", welcome);
  lesson.Text("1105", "TUT_BATTLE_1_1", welcome);
  lesson.Raise("ActivateAnimFocusCastle");
  lesson.Text("1110", "TUT_BATTLE_1_2", {.OffsetX = -50, .Width = 240, .Dims = false, .Keep = true});
  lesson.Raise("DeactivateAnim");
  lesson.Text("1115", "TUT_BATTLE_1_3", {.OffsetX = -50, .Width = 240, .Dims = false});
  lesson.Raise("ResumeGame");
  lesson.Raise("ShowBattleHUD");
  lesson.Wait("", "BattleHUDIShown");
  if (!order.empty()) PointAtCard(lesson, order.front(), true).Id = "1120";
  WaitForAnyCard(lesson);
  lesson.Raise("ActivateAnimFocusBarMana");
  lesson.Raise("PauseGame");
  lesson.Text("1125", "TUT_BATTLE_2_1", besideTheMana);
  lesson.Text("1130", "TUT_BATTLE_2_2", besideTheMana);
  lesson.Raise("ResumeGame");
  lesson.Raise("DeactivateAnim");
  GuideDeploys(lesson, order);
  return EndBattle(lesson, "1135", "1140");
}

Lesson CreateChest1Steps() {
  LessonBuilder lesson(Tutorial::kMainChest1Id);
  WaitForChest(lesson, "1200");
  lesson.Text("1205", "TUT_CHEST_1");
  UnlockChest(lesson, "1210", "1215");
  lesson.Complete();
  return lesson.Build();
}

Lesson CreateChest1BSteps(const GameData& gameData) {
  LessonBuilder lesson(Tutorial::kMainChest1BId);
  PointAtChest(lesson, "1220", "OpenChest");
  lesson.Complete();
  TurnCards(lesson, gameData, 1, 1225);
  lesson.Wait("", "CloseCardRewardsEvent");
  PointAtBack(lesson, "1245");
  return lesson.Build();
}

Lesson CreateLevelup1Steps(const GameData& gameData) {
  LessonBuilder lesson(Tutorial::kMainLevelup1Id);
  lesson.Text("1300", "TUT_MAIN_USE_CARDS_FIRE");
  OpenDragon(lesson, gameData.GetTutorialGlobals().GetInt("habitat_dragon_upgrade_uid_1", 0), "1305", "1310");
  lesson.Text("1315", "TUT_MAIN_DRAGONS_STRONGER");
  LevelUp(lesson, "1320", "1325");
  LeaveDragon(lesson, "1330");
  return lesson.Build();
}

Lesson CreateBattle2Steps(const GameData& gameData) {
  LessonBuilder lesson(Tutorial::kMainBattle2Id);
  GoToBattle(lesson, "1400", "1405");
  lesson.Wait("1410", "ZIZLoaded");
  lesson.Raise("DisableBattleDeploy");
  lesson.Wait("", "BattleHUDIShown");
  lesson.Text("1415", "TUT_BATTLE_DEFENSE", {.Dims = false});
  lesson.Raise("EnableBattleDeploy");
  lesson.Arrow("", Target::DefenseButton, -135, {35, -30}, "DefenseDeployed");
  lesson.Wait("1420", "DefenseDeployedDelayed");
  DropOpponentCards(lesson, gameData, 1);
  WakeOpponent(lesson, gameData, "battle_2_ai_defense_delay");
  GuideDeploys(lesson, GetDeployOrder(gameData, "deploy_cards_deck_order_1"));
  return EndBattle(lesson, "1425", "1430");
}

Lesson CreateChest2Steps() {
  LessonBuilder lesson(Tutorial::kMainChest2Id);
  WaitForChest(lesson, "1500");
  UnlockChest(lesson, "1505", "1510");
  lesson.Complete();
  return lesson.Build();
}

Lesson CreateChest2BSteps(const GameData& gameData) {
  LessonBuilder lesson(Tutorial::kMainChest2BId);
  PointAtChest(lesson, "1515", "OpenChest");
  lesson.Complete();
  TurnCards(lesson, gameData, 2, 1520);
  lesson.Wait("", "CloseCardRewardsEvent");
  return lesson.Build();
}

Lesson CreateBattle3Steps(const GameData& gameData) {
  const std::vector<int> order = GetDeployOrder(gameData, "deploy_cards_deck_order_2");

  LessonBuilder lesson(Tutorial::kMainBattle3Id);
  GoToBattle(lesson, "1600", "1605");
  lesson.Wait("1610", "LoadingScreenEndEvent");
  DropOpponentCards(lesson, gameData, 2);
  lesson.Raise("PauseGame");
  lesson.Text("1615", "TUT_BATTLE_SPELL", {.Dims = false});
  if (!order.empty()) PointAtCard(lesson, order.front(), false);
  lesson.Raise("ForceBattleDeploy", MakeDic({{"ID", "spell_02"}}));
  lesson.Raise("ShowTutorialSpellArea");
  // The wait ends when one of the two values fits. No count is ever -1, so only the spell ends it.
  lesson.Wait("1620", "CardDeployed", MakeDic({{"id", 2002}, {"amountDeploys", -1}}));
  lesson.Raise("HideTutorialSpellArea");
  lesson.Raise("ForceBattleDeploy", MakeDic({{"ID", ""}}));
  lesson.Raise("ResumeGame");
  WakeOpponent(lesson, gameData, "battle_3_ai_defense_delay");
  lesson.Raise("DeactivateAnim");
  return EndBattle(lesson, "1625", "1630");
}

Lesson CreateNameSteps() {
  LessonBuilder lesson(Tutorial::kMainNameId);
  lesson.Arrow("1700", Target::ZIZButton, -45, {56, 61}, "OnLeagueViewShown");
  lesson.Raise("StartNameTutorialEvent");
  lesson.Text("1705", "TUT_MASTER_BASICS_1");
  lesson.Text("1710", "TUT_MASTER_BASICS_2");
  lesson.Text("1715", "TUT_NAME_WRITE").Data = MakeDic({{"ShowTextEdit", true}});
  lesson.Text("1720", "TUT_NAME_2");
  lesson.Text("1725", "TUT_NAME_NEXT_BATTLE");
  lesson.Raise("NextLeagueButtonEvent");
  lesson.Block("", "LeagueUnlockedEvent");
  lesson.Arrow("1730", Target::VuzazozuzarButton, -90, {140, 0}, "OnLeagueUnlockedViewShown");
  lesson.Complete().Id = "1735";
  return lesson.Build();
}

Lesson CreateChest3Steps(const GameData& gameData) {
  LessonBuilder lesson(Tutorial::kMainTutorialId);
  UnlockChest(lesson, "1800", "1805");
  PointAtChest(lesson, "1810", "OpenChest");
  // This chest holds one card more than its battle lists: the one that is discovered.
  TurnCard(lesson, 1830, TurnCards(lesson, gameData, 3, 1815));
  lesson.Wait("", "OnCardDisoveredShown");
  lesson.Text("1900", "TUT_DECK_EQUIP");
  lesson.Arrow("1905", Target::DeckDragon0, -135, {40, -40}, "DeckCardSelectedEvent");
  lesson.Arrow("1910", Target::DeckSlotEmpty, 135, {}, "DeckSlotSelectedEvent");
  PointAtBack(lesson, "1915");
  // Where the configuration hides the starter missions, nobody could press their button.
  if (gameData.GetTutorialGlobals().GetBool("ShowBeginnerCard", false))
    lesson.Arrow("1920", Target::HookButton, 135, {-26, -17}, "StarterMissionsButtonClicked");
  lesson.Complete().Id = "1925";
  return lesson.Build();
}

// ---- alliances ----

Lesson CreateJoinAllianceTutorial() {
  LessonBuilder lesson(Tutorial::kTutorialJoinAllianceId);
  // On the left, the mentor would stand half behind the button that comes next.
  lesson.Text("", "TUT_ALLIANCES_JOIN_1", {.IsLeft = false});
  lesson.Text("", "TUT_ALLIANCES_JOIN_2", {.IsLeft = false});
  lesson.Arrow("", Target::Alliances, 0, {0, 58}, "OnAlliancesShown");
  lesson.Wait("", "OnAllianceJoined");
  lesson.Complete();
  return lesson.Build();
}

Lesson CreateAllianceRewardTutorial() {
  const Look right{.OffsetX = 80, .IsLeft = false};

  LessonBuilder lesson(Tutorial::kTutorialAllianceRewardId);
  lesson.Text("", "TUT_ALLIANCES_REWARD_1", right).Data = MakeDic({{"FormatWithAllianceName", true}});
  lesson.Text("", "HUD_ALLIANCE_TUTORIAL_DEFENSE_KEY", right).Data = MakeDic({{"IsUpgradeTutorial", true}});
  lesson.Text("", "TUT_ALLIANCES_REWARD_2", right).Data = MakeDic({{"IsChestTutorial", true}});
  lesson.Text("", "TUT_ALLIANCES_REWARD_4", right);
  lesson.Raise("GetAllianceTutorialReward");
  lesson.Complete();
  return lesson.Build();
}

Lesson CreateAllianceChatTutorial() {
  LessonBuilder lesson(Tutorial::kTutorialAllianceChatId);
  // The chat closes when the game goes to the background.
  lesson.Arrow("", Target::Chat, -45, {40, 40}, "OnChatShown").CanBeRepeated = true;
  lesson.Text("", "TUT_ALLIANCES_CHAT_1", {.IsLeft = false});
  lesson.Arrow("", Target::ManaDonationButton, -45, {68, 27}, "OnManaRequested");
  lesson.Complete();
  return lesson.Build();
}

}  // namespace

TutorialList CreateTutorials(const GameData& gameData) {
  return {CreateBattle1Steps(gameData),  CreateChest1Steps(),          CreateChest1BSteps(gameData),
          CreateLevelup1Steps(gameData), CreateBattle2Steps(gameData), CreateChest2Steps(),
          CreateChest2BSteps(gameData),  CreateBattle3Steps(gameData), CreateNameSteps(),
          CreateChest3Steps(gameData),   CreateJoinAllianceTutorial(), CreateAllianceRewardTutorial(),
          CreateAllianceChatTutorial()};
}

Lesson CreateLevelup2Steps(const GameData& gameData) {
  LessonBuilder lesson(Tutorial::kMainLevelup2Id);
  OpenDragon(lesson, gameData.GetTutorialGlobals().GetInt("habitat_dragon_upgrade_uid_2", 0), "600", "605");
  LevelUp(lesson, "610", "615");
  LeaveDragon(lesson, "620");
  return lesson.Build();
}

Lesson CreateActivePushNotificationsTutorial() {
  LessonBuilder lesson(Tutorial::kShowPushNotificationTutorialId);
  lesson.Text("1", "text1Default");
  lesson.Text("2", "text2Default");

  const Lesson tutorial = lesson.Build();
  const auto objective = std::make_shared<UncompletableTutorialObjective>();
  objective->Id = Tutorial::kShowPushNotificationObjectiveId;
  objective->Steps = std::move(tutorial->TutorialObjective->Steps);
  tutorial->TutorialObjective = objective;
  tutorial->StartCondition = std::make_shared<NeverTutorialStartCondition>();
  return tutorial;
}

}  // namespace KT::Model::Game::Tutorials
