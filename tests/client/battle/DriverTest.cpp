#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/scene/World.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/CardDeployment.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/driver/MatchResult.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/view/ProjectileView.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/creatures/CreatureController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/AudioEvents.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "tests/client/battle/RunningBattle.h"
#include "tests/walks/runner/Sight.h"

namespace KT {
namespace {

namespace ViewsManager = BattleViews::DeterministicBattleViewsManager;
using ::Game::Network::Events::DroppedCardReceivedEvent;

class Driver : public RunningBattle {
 protected:
  Driver() {
    Start(Server::Progress::Trained);
    Fight();
    Listen<DroppedCardReceivedEvent>({this, [this](const auto& drop) { Drops.push_back(drop); }});
  }

  static BattleTeamController& GetSide() { return GetBattle().GetPlayerTeam(); }
  static auto& GetTeam() { return *GetSide().GetTeamController().GetModel(); }
  static int GetElapsedTime() { return GetBattle().GetMap()->GetElapsedTime(); }

  /// Takes the dearest dragon of the hand, and gives its cost.
  int HoldDragon() {
    const UnitCards hand = GetSide().GetCardsInHand();
    const auto dearest = std::ranges::max_element(hand, {}, [](const UnitCard& card) {
      return BattleCards::AsDragon(card->BaseModelRef) ? BattleCards::GetCost(card) : 0;
    });
    const IHandCard* card =
        BattleController::GetPlayerHand()->GetDragonCardDeployedFromList((*dearest)->BaseModelRef->Id);
    Hold("slot" + std::to_string(card->GetCurrentDeckPosition() + 1) + "/Card/body");
    return BattleCards::GetCost(*dearest);
  }
  void ExpectNothingReserved() {
    EXPECT_EQ(GetSide().CurrentDeploymentCost, 0);
    EXPECT_EQ(GetSide().PendingManaSpent, 0);
    EXPECT_FALSE(GetBattle().IsAnyController());
  }

  std::vector<DroppedCardReceivedEvent> Drops;
};

const Vector2 kOwnSide{340, 360};

TEST_F(Driver, ADragonLandsUnderTheFingerButNotBeyondTheOpenColumns) {
  struct Case {
    Vector2 Finger;
    int Lane;
    int Column;
  };
  const auto& lanes = GetBattle().GetMap()->GetLanes();
  for (const Case& expected : {Case{{270, 450}, 0, 0}, Case{{515, 205}, 3, 3}, Case{{900, 280}, 2, 4}}) {
    GetTeam().SetMana(10);
    const int cost = HoldDragon();
    Move(expected.Finger);
    Release();
    int emptyFrames = 0;
    const auto watch = Make<Watched>();
    Engine::World::Get().OnDraw.Add({watch.get(), [&] {
                                       const auto& dragons = lanes[expected.Lane]->GetDragons();
                                       const bool isThere =
                                           !dragons.empty() && dragons.back()->GetView()->IsLoaded();
                                       if (!isThere && !Engine::Find<CreatureController>()) emptyFrames++;
                                     }});
    EXPECT_EQ(GetSide().CurrentDeploymentCost, cost);
    PlayUntil([this, before = Drops.size()] { return Drops.size() > before; });
    EXPECT_EQ(Drops.back().droppedCard.LaneID, expected.Lane);
    EXPECT_EQ(Drops.back().droppedCard.Column, expected.Column);
    ExpectNothingReserved();
    Play(1.5);
    EXPECT_EQ(emptyFrames, 0) << "the ghost stands there until the figure does";
    EXPECT_FALSE(Engine::Find<CreatureController>());
  }
}

TEST_F(Driver, ACardThatIsDraggedWithinOneLongFrameLandsUnderTheFinger) {
  // Beside the board, that is on the nearest cell.
  for (const Vector2 place : {Vector2{300, 300}, Vector2{150, 300}}) {
    GetTeam().SetMana(10);
    HoldDragon();
    for (const auto phase : {Engine::TouchPhase::Moved, Engine::TouchPhase::Ended})
      Engine::Input::Get().ReportTouch(0, phase, Walks::Sight::FromWalkPoint(place));
    PlayUntil([this, before = Drops.size()] { return Drops.size() > before; });
    EXPECT_EQ(Drops.back().droppedCard.LaneID, 2);
    EXPECT_EQ(Drops.back().droppedCard.Column, 0);
    Play(1.5);
  }
}

TEST_F(Driver, ACardForTwoLanesIsSeenInBothBeforeItLands) {
  for (const int lanes : {1, 2}) {
    for (auto& behavior : ServiceLocator::GetGameData()->GetZIZCombat().ZIZBehaviorSet)
      behavior.VerticalGroup = lanes;
    GetTeam().SetMana(10);
    HoldDragon();
    Move(kOwnSide);
    const int card = CardPreviews::GetPlayedModel(BattleController::GetActiveDragonCard())->Id;
    EXPECT_EQ(GetBattle().GetPreviews().GetLaneToDeploy(card), lanes > 1);
    Release();
    PlayUntil([this, before = Drops.size()] { return Drops.size() > before; });
    Play(1.5);
  }
}

TEST_F(Driver, ACardsDragonsStandInTheirFormationBeforeTheyLand) {
  for (auto& behavior : ServiceLocator::GetGameData()->GetZIZCombat().ZIZBehaviorSet) behavior.Group = 3;
  GetTeam().SetMana(10);
  HoldDragon();
  Move(kOwnSide);
  std::set<std::pair<float, float>> places;
  for (const CardPreviews::Ghost& ghost : GetBattle().GetPreviews().FindActiveSlot()->Ghosts) {
    const Vector3 place = ghost->GetTransform().GetPosition();
    places.emplace(place.X, place.Z);
  }
  EXPECT_EQ(places.size(), 3u);
}

TEST_F(Driver, ASpellsCardStandsOverItsTargetUntilItStrikes) {
  GetBattle().GetMap()->DeploySpellCard({.UnitModelID = BattleCards::FindModel("EmberRain")->Id,
                                         .PosX = 500,
                                         .PosY = 150,
                                         .TeamIdx = GetBattle().GetPlayerTeamIdx(),
                                         .UnitLevel = 1});
  Play(0.4);
  EXPECT_TRUE(Sees("Cooldown/clock"));
  Play(0.5);
  EXPECT_FALSE(Sees("Cooldown/clock"));
}

TEST_F(Driver, WhatWalksAndFliesMovesEvenlyAtAnyFrameRate) {
  const auto& dragons = GetBattle().GetMap()->GetLanes()[1]->GetDragons();
  for (const double frame : {1. / 120, 1. / 60, 1. / 30}) {
    const auto deploy = [&](const char* card) {
      for (const int column : {0, 9}) {
        GetBattle().GetMap()->DeployCard({.UnitModelID = BattleCards::FindModel(card)->Id,
                                          .LaneID = 1,
                                          .Column = column,
                                          .TeamIdx = column == 0 ? 0 : 1,
                                          .UnitLevel = 1});
      }
    };
    deploy("Quillers");
    const auto measure = [&](const SceneObject& object, double seconds) {
      std::vector<float> ways;
      for (double left = seconds; left > 0; left -= frame) {
        const Vector3 before = object.GetTransform().GetPosition();
        RunFrame(frame);
        ways.push_back((object.GetTransform().GetPosition() - before).GetLength());
      }
      const auto [least, most] = std::ranges::minmax(ways);
      return least / most;
    };
    PlayUntil([&] {
      return dragons.front()->GetState() == ::Game::DeterministicBattle::Controller::DragonState::Moving;
    });
    const SceneObject& walker = *dragons.front()->GetView()->GetObject();
    measure(walker, 0.5);
    EXPECT_GT(measure(walker, 0.5), 0.7f) << frame;
    const auto expectEvenShot = [&] {
      PlayUntil([] { return Engine::Find<BattleViews::ProjectileView>() != nullptr; });
      const SceneObject& shot = *Engine::Find<BattleViews::ProjectileView>()->GetObject();
      RunFrame(frame);
      EXPECT_GT(measure(shot, 0.15), 0.7f) << frame;
      for (auto* dragon : dragons) dragon->Hit({dragon->GetModel()->GetMaxHealth(), -1, {}});
      Play(2);
    };
    expectEvenShot();
    deploy("Hillthrower");
    expectEvenShot();
  }
}

TEST_F(Driver, ACardWaitsForALittleManaAndIsRefusedForMore) {
  const int cost = HoldDragon();
  Move(kOwnSide);
  GetTeam().SetMana(0);
  Release();
  Play(1);
  ExpectNothingReserved();

  HoldDragon();
  Move(kOwnSide);
  GetTeam().SetMana(cost - 1);
  Release();
  EXPECT_EQ(GetBattle().GetManaCostUnitWaitingToBeDeployed(), cost);
  PlayUntil([this] { return !Drops.empty(); }, 5);
  EXPECT_EQ(Drops.size(), 1u);
  EXPECT_EQ(GetTeam().GetMana(), 0);
  ExpectNothingReserved();
}

TEST_F(Driver, ADropThatArrivesAfterItWasTakenBackIsNotReleasedTwice) {
  GetTeam().SetMana(10);
  HoldDragon();
  Move(kOwnSide);
  Release();
  GetBattle().GetDeployment().CancelUnitsDeployment();
  PlayUntil([this] { return !Drops.empty(); });
  ExpectNothingReserved();
}

TEST_F(Driver, ACardThatWasHeldWhenTheConnectionBrokeIsBackInTheHand) {
  Hold("slot2/Card/body");
  Move(kOwnSide);
  ASSERT_TRUE(GetBattle().IsAnyController());
  GetBattle().GetDeployment().CancelUnitsDeployment();
  Play(0.2);
  Release();
  ExpectNothingReserved();
  Press("slot2/Card/body");
}

TEST_F(Driver, ACardThatIsHeldAgainWhenItsFirstDropArrivesLeavesTheBoard) {
  GetTeam().SetMana(10);
  HoldDragon();
  Move(kOwnSide);
  Release();
  GetBattle().GetDeployment().CancelUnitsDeployment();
  HoldDragon();
  Move(kOwnSide);
  ASSERT_TRUE(GetBattle().IsAnyController());
  PlayUntil([this] { return !Drops.empty(); });
  Release();
  Play(0.2);
  ExpectNothingReserved();
}

TEST_F(Driver, ACardThatIsHeldStaysOnTheBoardWhenTheOneBeforeItArrives) {
  GetTeam().SetMana(10);
  HoldDragon();
  Move(kOwnSide);
  const int first = BattleController::GetActiveDragonCard()->GetCurrentDeckPosition();
  Release();
  Hold("slot" + std::to_string(first == 0 ? 2 : 1) + "/Card/body");
  Move(kOwnSide);
  ASSERT_TRUE(Drops.empty() && GetBattle().IsAnyController());
  PlayUntil([this] { return !Drops.empty(); });
  EXPECT_TRUE(GetBattle().IsAnyController());
  Release();
  EXPECT_GT(GetSide().CurrentDeploymentCost, 0);
}

TEST_F(Driver, ATowerWhoseOrderGotLostCostsNothingAndIsOfferedAgain) {
  GetTeam().SetMana(10);
  // From here on no command reaches the battle.
  ServiceLocator::GetNetworkConnectionsController()->SinglePlayerBattleEnded();
  Press("tower1/Tower");
  Play(2);
  ASSERT_FALSE(Sees("tower1/Tower"));
  EXPECT_GT(GetSide().CurrentDeploymentCost, 0);
  GetBattle().GetDeployment().CancelUnitsDeployment();
  ExpectNothingReserved();
  // The next order gets lost while the connection stands.
  Press("tower1/Tower");
  Play(10);
  EXPECT_GT(GetSide().CurrentDeploymentCost, 0) << "a line that has held it back may still bring it";
  PlayUntil([] { return GetSide().CurrentDeploymentCost == 0; }, 3);
  ExpectNothingReserved();
  See("tower1/Tower");
}

TEST_F(Driver, ATowerThatWasTakenBackAndStandsAllTheSameIsOfferedNoMoreInOvertime) {
  MapController& map = *GetBattle().GetMap();
  for (TeamController* side : map.GetTeams()) side->ForceHealth(3);
  map.SetElapsedTime(map.GetBattleDuration());
  See("Overtime");
  GetTeam().SetMana(10);
  Press("tower1/Tower");
  GetBattle().GetDeployment().CancelUnitsDeployment();
  See("tower1/Tower");
  PlayUntil([] { return GetSide().GetTeamController().GetActiveDefensesCount() == 1; });
  Play(0.1);
  EXPECT_FALSE(Sees("tower1/Tower"));
  EXPECT_TRUE(Sees("tower2/Tower"));
}

TEST_F(Driver, ATowerThatStandsIsNotOfferedWhenTheOrderForAnotherGetsLost) {
  GetTeam().SetMana(10);
  Press("tower1/Tower");
  GetBattle().GetDeployment().CancelUnitsDeployment();
  PlayUntil([] { return GetSide().GetTeamController().GetActiveDefensesCount() == 1; });
  GetBattle().GetMap()->GetTeams()[static_cast<std::size_t>(GetBattle().GetPlayerTeamIdx())]->ForceHealth(3);
  Press("tower2/Tower");
  GetBattle().GetDeployment().CancelUnitsDeployment();
  See("tower2/Tower");
  EXPECT_FALSE(Sees("tower1/Tower"));
}

TEST_F(Driver, ATowerThatIsOrderedInPlaceOfALateOneReservesNothingForLong) {
  const int team = GetBattle().GetPlayerTeamIdx();
  GetTeam().SetMana(10);
  ServiceLocator::GetNetworkConnectionsController()->SinglePlayerBattleEnded();
  Press("tower1/Tower");
  GetBattle().GetDeployment().CancelUnitsDeployment();
  Press("tower2/Tower");
  // The first arrives after all, and the host turns the second down.
  GetBattle().GetMap()->ActivateDefense(team, 0);
  Raise(::Game::Network::Events::ActivateDefenseReceivedEvent({team, 0, 0}));
  Play(13);
  ExpectNothingReserved();
  for (const char* button : {"tower1/Tower", "tower2/Tower", "tower3/Tower"}) EXPECT_FALSE(Sees(button));
}

TEST_F(Driver, TheReachOfATowerThatIsNotBuiltAnyMoreGoesOut) {
  GetTeam().SetMana(10);
  Press("tower1/Tower");
  ASSERT_TRUE(Get("defensesAreaPreview").IsActive());
  GetBattle().ForceVictory();
  PlayUntil([] { return GetBattle().IsBattleEnded(); });
  EXPECT_THROW(Get("defensesAreaPreview"), std::runtime_error);
  EXPECT_FALSE(Sees("tower1/Tower") || Sees("tower2/Tower"));
}

TEST_F(Driver, TheBattleGoesOnInTheBackgroundButNeverBackwards) {
  Findings.Allow("Game State sync error");
  for (const int away : {20, -10}) {
    const int before = GetElapsedTime();
    StayAway(away);
    Play(1);
    EXPECT_NEAR(GetElapsedTime() - before, std::max(away, 0) * 1000 + 1000, 300);
  }
}

TEST_F(Driver, TheComputerPlaysOnWhileThePlayerIsAway) {
  Findings.Allow("Game State sync error");
  int played = 0;
  Listen<DroppedCardReceivedEvent>(
      {this, [&](const auto& e) { played += e.droppedCard.TeamIdx == GetBattle().GetEnemyTeamIdx(); }});
  StayAway(100);
  EXPECT_GT(played, 1);
}

TEST_F(Driver, OvertimeThatBeganInTheBackgroundIsShown) {
  Findings.Allow("Game State sync error");
  MapController& map = *GetBattle().GetMap();
  map.SetElapsedTime(map.GetBattleDuration() - 12000);
  StayAway(15);
  Play(1);
  EXPECT_TRUE(Sees("Overtime"));
  EXPECT_FALSE(Sees("countDownLabel"));
}

TEST_F(Driver, ABannerThatWasLostInTheBackgroundMakesRoomForAnotherTower) {
  Findings.Allow("Game State sync error");
  TeamController& side = GetSide().GetTeamController();
  side.GetModel()->SetMana(10);
  Press("tower1/Tower");
  PlayUntil([&side] { return side.GetActiveDefensesCount() == 1; });
  Play(1);
  ASSERT_FALSE(Sees("tower2/Tower"));
  EXPECT_TRUE(Get("PlayerSlot2").Get<::Game::ZIZ::ZIZDefenseSlotView>()->IsActivated())
      << "a free platform stays open";
  ViewsManager::SetDisableViewCreation(true);
  side.ForceHealth(3);
  ASSERT_EQ(side.GetLostBanners(), 1);
  StayAway(1);
  See("tower2/Tower", 3);
}

TEST_F(Driver, ACardThatWasHeldWhenThePlayerLeftIsBackInTheHand) {
  Findings.Allow("Game State sync error");
  HoldDragon();
  Move(kOwnSide);
  ASSERT_TRUE(GetBattle().IsAnyController());
  StayAway(5);
  Release();
  Play(0.5);
  ExpectNothingReserved();
}

TEST_F(Driver, ACardThatWaitsForManaIsNotDealtAgain) {
  Findings.Allow("Game State sync error");
  const int cost = HoldDragon();
  const int card = CardPreviews::GetPlayedModel(BattleController::GetActiveDragonCard())->Id;
  const std::string slot =
      "slot" + std::to_string(BattleController::GetActiveDragonCard()->GetCurrentDeckPosition() + 1);
  Move(kOwnSide);
  GetTeam().SetMana(cost - 1);
  Release();
  GetTeam().SetMana(0);
  StayAway(0.1);
  Play(2);
  EXPECT_FALSE(Sees(slot + "/Card"));
  EXPECT_TRUE(Drops.empty());
  PlayUntil([this] { return !Drops.empty(); }, 30);
  EXPECT_EQ(Drops.front().droppedCard.UnitModelID, card);
}

TEST_F(Driver, TheLastSecondsThatPassedMeanwhileAreSilent) {
  Findings.Allow("Game State sync error");
  MapController& map = *GetBattle().GetMap();
  map.SetElapsedTime(map.GetBattleDuration() - 9000);
  Play(1);
  const auto& sounds = Record<Common::Services::AudioSoundEvent>();
  StayAway(5);
  EXPECT_LE(std::ranges::count(sounds, "BattleLast10", [](const auto& sound) { return sound.SoundName; }), 1);
}

TEST_F(Driver, WhatHappenedMeanwhileDoesNotSoundAllAtOnce) {
  Findings.Allow("Game State sync error");
  MapController& map = *GetBattle().GetMap();
  const int card = BattleCards::FindModel("Stonejaw")->Id;
  for (int lane = 0; lane < 4; lane++)
    map.DeployCard({.UnitModelID = card, .LaneID = lane, .Column = 8, .UnitLevel = 5});
  GetTeam().SetMana(0);
  Play(1);
  std::set<std::string> sounds;
  Listen<Common::Services::AudioSoundEvent>(
      {this, [&](const auto& sound) { sounds.insert(sound.SoundName); }});
  StayAway(60);
  EXPECT_GT(GetBattle().GetEnemyTeam().GetBannerLostNumber(), 0);
  for (const char* sound : {Sounds::BattleFlagParticles, Sounds::CrowdApplause, Sounds::FullManaSound})
    EXPECT_FALSE(sounds.contains(sound)) << sound;
}

TEST_F(Driver, SteadyWeaponsAreHeardForAsLongAsTheyFire) {
  namespace Helper = ::Game::DeterministicBattle::DeterministicBattleDataHelper;
  MapController& map = *GetBattle().GetMap();
  TeamController& side = GetSide().GetTeamController();
  const auto find = [](const char* name) {
    std::vector<std::shared_ptr<Engine::Sound>> found = Engine::AudioPlayer::Get()->GetSounds();
    std::erase_if(found, [name](const auto& sound) { return sound->IsDone() || sound->GetName() != name; });
    return found;
  };
  struct Case {
    const char* Weapon;
    const char* Sound;
  };
  for (int slot = 0; const auto& [weapon, sound] : {Case{"FurnaceNewt", "SteadyFlame"},
                                                    {"Sunpiercer", "SteadyRay"},
                                                    {"MachineGun", "SteadyShots"},
                                                    {"Inferno", "SteadyRay"}}) {
    if (const auto* dragon = map.GetGameData().GetDragons().FindByCreatureType(weapon)) {
      map.DeployCard({.UnitModelID = dragon->Id, .LaneID = 1, .Column = 2, .UnitLevel = 1});
    } else {
      side.ActivateDefense(Helper::GetControllerForDefense(weapon, 1, slot, &side), slot);
      slot++;
    }
    map.DeployCard({.UnitModelID = BattleCards::FindModel("Stonejaw")->Id,
                    .LaneID = 1,
                    .Column = 3,
                    .TeamIdx = 1,
                    .UnitLevel = 1});
    PlayUntil([&] { return !find(sound).empty(); }, 20);
    const auto first = find(sound);
    Play(1.5);
    EXPECT_EQ(first.size(), 1u) << weapon;
    EXPECT_TRUE(find(sound) == first) << weapon;
    for (auto* enemy : map.GetLanes()[1]->GetDragons()) enemy->Kill(false);
    PlayUntil([&] { return find(sound).empty(); }, 1);
  }
}

TEST_F(Driver, APausedBattleWaitsAlsoInTheBackground) {
  GetBattle().PauseGame();
  const int before = GetElapsedTime();
  StayAway(20);
  Play(1);
  EXPECT_TRUE(GetBattle().IsPaused());
  EXPECT_EQ(GetElapsedTime(), before);
}

TEST_F(Driver, TheNextBattleIsSeenWhenTheReturnToALostOneFailed) {
  ViewsManager::SetDisableViewCreation(true);
  SceneTransitionManager::ReturnToBuildmapScene(Common::Services::SceneNames::kBuildmap, false);
  // A battle's scene does this as well when it leaves, but that of the lost one never came.
  EXPECT_FALSE(ViewsManager::IsViewCreationDisabled());
}

TEST_F(Driver, ABattleThatCannotBeShownLetsTheScreenSleepAndLeavesItsRoom) {
  const int inBattle = Engine::Device::Get().SleepSeconds;
  const auto connection = ServiceLocator::GetNetworkConnectionsController();
  connection->StartClient({});
  SceneTransitionManager::ReturnToBuildmapScene(Common::Services::SceneNames::kBuildmap, true);
  PlayUntil([] { return !BattleController::GetInstance(); });
  EXPECT_NE(Engine::Device::Get().SleepSeconds, inBattle);
  EXPECT_FALSE(connection->IsConnecting());
}

TEST_F(Driver, TheHostsVerdictIsReadByUserId) {
  const auto verdict = Quarrow::Attributes::JsonAttrParser().ParseString(R"({
    "match_id": "m", "7": {"flags": 3, "trophies": 30},
    "18446744073709551615": {"flags": 1, "trophies": -12, "league": "unheard of"}})");
  const MatchResult result = MatchResult::Book(*verdict->AsDic(), 18446744073709551615u, GetPlayer());
  EXPECT_EQ(result.PlayerFlags, 1);
  EXPECT_EQ(result.OpponentFlags, 3);
  EXPECT_EQ(GetPlayer().ExpectedWinTrophies, 0);
  EXPECT_EQ(GetPlayer().ExpectedLoseTrophies, -12);
  EXPECT_EQ(GetPlayer().ExpectedLeagueLose, GetPlayer().GetCurrentLeagueId());
  EXPECT_EQ(GetPlayer().ExpectedRankWin, std::numeric_limits<int>::max());
}

}  // namespace
}  // namespace KT
