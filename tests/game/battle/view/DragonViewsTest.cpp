#include "engine/animation/Animator.h"
#include "engine/ui/text/Label.h"
#include "game/battle/ai/DragonReceivedDamageEvent.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/sim/TeamController.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/bars/BattleLevelIndicator.h"
#include "game/battle/view/bars/BattleProgressBar.h"
#include "game/battle/view/bars/HealthbarView.h"
#include "game/battle/view/effects/LineRendererView.h"
#include "game/battle/view/spells/ObstacleViews.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "tests/game/battle/view/ViewsFixture.h"

namespace Game::DeterministicBattle::View {
namespace {

/// A battle in which the test puts cards where it likes, with a step in each frame.
class Views : public ViewsFixture {
 protected:
  Views() {
    Map.SeedRandom("views");
    for (TeamController* team : Map.GetTeams()) team->SetHealth(100'000);
  }

  static int GetId(const std::string& type) {
    return Engine::Require(GetPractice().FindUnitByNameId(type))->Id;
  }
  BattleDragonController& Deploy(const std::string& type, int team = 0, int column = 2) {
    Preload({type});
    Map.DeployCard(
        {.UnitModelID = GetId(type), .LaneID = 1, .Column = column, .TeamIdx = team, .UnitLevel = 1});
    return *Map.GetLanes()[1]->GetDragons().back();
  }
  void Play(double seconds) {
    for (long steps = std::lround(seconds / kFrame); steps > 0; steps--) {
      Map.Update(33);
      RunFrames(1);
    }
  }
  /// Throws when it hasn't come true within so many seconds.
  void PlayUntil(const std::function<bool()>& isDone, double seconds = 30) {
    for (double left = seconds; !isDone(); left -= kFrame) {
      if (left < 0) throw std::runtime_error("It never happened. In view are:" + List());
      Play(kFrame);
    }
  }
  static void Hurt(BattleEntityController& victim, Fix64 share) {
    victim.Hit({victim.GetModel()->GetMaxHealth() * share, -1, {}});
  }
  static const Engine::Material& GetLook(BattleDragonView& view) {
    return *view.GetSkin().GetFirst()->GetSharedMaterials().at(0);
  }

  MapController Map{{&GetPractice(), GetCreator()}, 600'000, 0, MapController::kDeployCards, nullptr};
};

TEST_F(Views, EachPlayerSeesTheOwnDragonsWalkFromTheLeft) {
  IsLeft = false;
  BattleDragonView& own = *Deploy("fire_01", 1, 8).GetView();
  BattleDragonView& enemy = *Deploy("fire_01", 0, 1).GetView();
  Play(2);
  EXPECT_TRUE(own.IsPlayer());
  EXPECT_LT(own.GetPosition().X, -5);
  EXPECT_GT(own.GetDragonObject()->GetTransform().GetForward().X, 0.99f);
  EXPECT_GT(enemy.GetPosition().X, 5);
  EXPECT_LT(enemy.GetDragonObject()->GetTransform().GetForward().X, -0.99f);
  EXPECT_EQ(own.GetMotion().GetAnimator()->GetState().Name, "Walk");
}

TEST_F(Views, FiguresStandWhereTheirUnitsAreAfterAnAbsenceAndWalkWhereTheyArePushed) {
  BattleDragonController& dragon = Deploy("fire_01", 0, 1);
  const auto getDistance = [&dragon] {
    return (GetPlace(dragon.GetView()->GetSpot()) - ToScene(dragon.GetPosition())).GetLength();
  };
  Play(1);
  for (const int seconds : {2, 6}) {
    for (int i = 0; i < seconds * 30; i++) Map.Update(33);
    RunFrames(1);
    EXPECT_LT(getDistance(), 0.2f) << seconds;
  }
  // As far as a crowd pushes the smallest ones.
  dragon.GetModel()->SetPosition(dragon.GetPosition() + Fix64Vector(0, 100, 0));
  Play(kFrame);
  EXPECT_GT(getDistance(), 4);
  Play(3);
  EXPECT_LT(getDistance(), 1);
}

TEST_F(Views, FiguresOnOneHeapStandApartAndFaceTheirEnemies) {
  const BattleDragonView& first = *Deploy("fire_01", 0, 4).GetView();
  const BattleDragonView& second = *Deploy("fire_01", 0, 4).GetView();
  const BattleDragonView& enemy = *Deploy("Stonejaw", 1, 5).GetView();
  Play(3);
  const auto getWay = [](const BattleDragonView& from, const BattleDragonView& to) {
    return GetPlace(to.GetSpot()) - GetPlace(from.GetSpot());
  };
  EXPECT_LT((first.GetPosition() - second.GetPosition()).GetLength(), 1);
  EXPECT_GT(getWay(first, second).GetLength(), 2.5f);
  EXPECT_GT(getWay(first, enemy).X, 1.5f);
  EXPECT_GT(getWay(second, enemy).X, 1.5f);
}

TEST_F(Views, ABiteMarksTheCastlesWallInTheDragonsRow) {
  const BattleDragonView& biter = *Deploy("fire_01", 0, 9).GetView();
  PlayUntil([] { return Count(kCastleImpactFX) > 0; });
  const Vector3 mark =
      GetPlace(*Engine::Require(Engine::FindObject(std::string(kCastleImpactFX) + "(Clone)")));
  EXPECT_GT(mark.X, 20);
  EXPECT_FLOAT_EQ(mark.Y, 1);
  EXPECT_NEAR(mark.Z, GetPlace(biter.GetSpot()).Z, 0.1f);
}

TEST_F(Views, ASpikeComesUpBelowTheFigureThatItThrows) {
  Preload({"StoneNeedles"});
  const BattleDragonView& first = *Deploy("Stonejaw", 1, 5).GetView();
  const BattleDragonView& second = *Deploy("Stonejaw", 1, 5).GetView();
  Play(2);
  Map.DeploySpellCard({.UnitModelID = GetId("StoneNeedles"), .PosX = 550, .PosY = 200, .UnitLevel = 1});
  PlayUntil([] { return Count("EarthSpikes") > 0; });
  const Vector3 spike = GetPlace(*Engine::Require(Engine::Find<EarthSpikesView>())->GetObject());
  const auto getDistance = [&spike](const Vector3& place) {
    return std::hypot(spike.X - place.X, spike.Z - place.Z);
  };
  ASSERT_GT(getDistance(first.GetPosition()), 0.8f);
  EXPECT_LT(std::min(getDistance(GetPlace(first.GetSpot())), getDistance(GetPlace(second.GetSpot()))), 0.2f);
}

TEST_F(Views, TheOwnDragonHasABarOnlyWhileItIsHurt) {
  BattleDragonController& dragon = Deploy("fire_01");
  Play(1);
  EXPECT_EQ(Count("Health"), 0);
  Hurt(dragon, Fix64(1) / 2);
  Play(1);
  const auto* bar = dragon.GetView()->GetHealthBarView().GetProgressBar();
  ASSERT_NE(bar, nullptr);
  EXPECT_FLOAT_EQ(bar->GetValueIncreaser()->GetValue(), 0.5f);
  EXPECT_EQ(Count("lifeFill"), 1);

  dragon.Heal({dragon.GetModel()->GetMaxHealth(), -1, {}});
  Play(0.2);
  EXPECT_EQ(Count("PFX_EarthHeal_01"), 1);
  Play(1);
  EXPECT_EQ(Count("PFX_EarthHeal_01") + Count("lifeFill"), 0);
  EXPECT_EQ(Count("centeredLevelLabel"), 1);
}

TEST_F(Views, TheLevelCoversNothingOfTheBarBesideIt) {
  for (const std::string side : {"Player", "Enemy", "Neutral"}) {
    for (const std::string size : {"1", "2", "3"}) {
      const std::string path = "RadaZEzora/GUI/" + side + "BattleProgressBar_0" + size;
      SceneObject* object = Engine::Copy(*Engine::Assets::Get().LoadTemplate(path));
      auto* bar = object->Get<KT::BuildMap::UI::BattleProgressBar>();
      bar->SetValues(1);
      bar->SetLifeProgress(0.1f);
      bar->SetArmorProgress(0.1f);
      for (const bool isArmored : {false, true}) {
        bar->SetArmor(isArmored);
        const auto getBounds = [object](const char* name) {
          return Engine::GetBounds(*object->FindBelow(name), object->GetTransform());
        };
        const Engine::Rect level = getBounds(isArmored ? "armorLevelLabel" : "levelLabel");
        EXPECT_LE(level.X + level.Width, getBounds(isArmored ? "armourFill" : "lifeFill").X + 0.01f) << path;
      }
      Engine::Destroy(object);
    }
  }
}

TEST_F(Views, ADeadDragonsFigureServesTheNextOneAsNew) {
  BattleDragonController& dragon = Deploy("fire_01", 1, 8);
  Play(1);
  const Ref<SceneObject> figure = dragon.GetView()->GetDragonObject();
  dragon.Freeze({"ice", 50, 50, 10'000});
  Play(1);
  EXPECT_EQ(GetLook(*dragon.GetView()).GetFloat("_FrozenAmount"), 1);
  EXPECT_EQ(dragon.GetView()->GetMotion().GetAnimator()->GetSpeed(), 0.5f);

  Hurt(dragon, 2);
  Play(3);
  EXPECT_FALSE(dragon.GetView());
  EXPECT_THAT(Sounds, testing::ElementsAre("DragonDeath"));
  EXPECT_EQ(Count("Health") + Count("PFX_"), 0);
  ASSERT_TRUE(figure);
  EXPECT_EQ(figure->GetTransform().GetLocalScale(), Vector3::One());
  EXPECT_FALSE(figure->Get<Engine::Renderer>()->GetSharedMaterials().at(0)->Has("_FrozenAmount"));
  EXPECT_EQ(figure->Get<Engine::Animator>()->GetSpeed(), 1);
}

TEST_F(Views, AGolemThatHasWonHealsNoMore) {
  BattleDragonController& golem = Deploy("OldMountain");
  Play(1);
  Hurt(golem, Fix64(1) / 2);
  PlayUntil([] { return Count("PFX_EarthHeal_01") > 0; });
  golem.Kill(true);
  Play(0.1);
  EXPECT_EQ(Count("PFX_EarthHeal_01"), 0);
}

TEST_F(Views, AShieldLosesAPieceWithEachBlow) {
  BattleDragonController& dragon = Deploy("Shieldwhelp");
  Play(1);
  for (const int pieces : {3, 2, 1, 0, 0}) {
    EXPECT_EQ(Count("PRP_Shield"), pieces);
    EXPECT_EQ(dragon.GetView()->GetHealthBarView().GetProgressBar()->IsArmored(), pieces > 0);
    Hurt(dragon, Fix64(1) / 10);
    Play(1);
  }

  BattleDragonController& unlucky = Deploy("Shieldwhelp");
  Play(1);
  for (int blow = 0; blow < 4; blow++) Hurt(unlucky, Fix64(1) / 10);
  PlayUntil([&] { return !unlucky.GetView()->GetHealthBarView().GetProgressBar()->IsArmored(); });
  EXPECT_EQ(Count("centeredLevelLabel"), 0) << "its health never looks full";
}

TEST_F(Views, WhoLiesInAmbushIsAGhostUntilItStrikes) {
  BattleDragonView& ninja = *Deploy("Nightveil").GetView();
  Play(1);
  EXPECT_EQ(ninja.GetSkin().CountCovers(), 1);
  Deploy("Stonejaw", 1, 3);
  Play(5);
  EXPECT_EQ(ninja.GetSkin().CountCovers(), 0);
}

TEST_F(Views, WhoIsKeptWhereItIsDoesNotWalkOnTheSpot) {
  BattleDragonView& ninja = *Deploy("Nightveil").GetView();
  BattleDragonView& turtle = *Deploy("Shellmound", 0, 1).GetView();
  BattleDragonController& enemy = Deploy("Stonejaw", 1, 9);
  Play(2.5);
  for (BattleDragonView* view : {&ninja, &turtle})
    EXPECT_EQ(view->GetMotion().GetAnimator()->GetState().Name, "Idle") << view->GetDataModel().Type;
  for (int step = 0; step < 15; step++) {
    BattleDragonModel& jostled = *Map.GetLanes()[1]->GetDragons().at(0)->GetModel();
    jostled.SetPosition(jostled.GetPosition() + Fix64Vector(Fix64(step % 2 == 0 ? 1 : -1) / 10, 0, 0));
    Play(kFrame);
  }
  EXPECT_EQ(ninja.GetMotion().GetAnimator()->GetState().Name, "Idle");
  Hurt(enemy, 2);
  Play(1);
  EXPECT_EQ(turtle.GetMotion().GetAnimator()->GetState().Name, "Walk");
}

TEST_F(Views, WhoIsNearlyFrozenWalksOnWithoutAStop) {
  // The slowest of all.
  BattleDragonController& dragon = Deploy("Shellmound", 0, 1);
  Play(2);
  const Engine::Animator& animator = *dragon.GetView()->GetMotion().GetAnimator();
  for (const int slow : {90, 96, 98}) {
    dragon.Freeze({"ice" + std::to_string(slow), slow, slow, 5000});
    Play(1.5);
    for (int step = 0; step < 90; step++) {
      Play(kFrame);
      ASSERT_EQ(animator.GetState().Name, "Walk") << slow << "% at " << step;
      ASSERT_FALSE(animator.IsInTransition()) << slow << "% at " << step;
    }
    Play(1);
  }
}

TEST_F(Views, WhoFliesAlongAVineDoesNotWalk) {
  BattleDragonView& lasher = *Deploy("Vinelasher", 0, 1).GetView();
  Deploy("Stonejaw", 1, 6);
  PlayUntil([] { return Engine::Find<LineRendererView>(); });
  Play(0.3);
  ASSERT_TRUE(Engine::Find<LineRendererView>());
  EXPECT_FALSE(lasher.GetMotion().IsMoving());
}

TEST_F(Views, AFlashThatEndsUnderTheIceIsOverWhenThatMelts) {
  BattleDragonController& dragon = Deploy("fire_01");
  Play(1);
  Hurt(dragon, Fix64(1) / 10);
  dragon.Freeze({"ice", 50, 50, 1000});
  Play(0.1);
  EXPECT_GT(dragon.GetView()->GetSkin().CountCovers(), 0);
  Play(3);
  EXPECT_EQ(dragon.GetView()->GetSkin().CountCovers(), 0);
  EXPECT_EQ(GetLook(*dragon.GetView()).GetFloat("_Overbright"), 1);
}

TEST_F(Views, AFlamethrowerWalksHomeToo) {
  Preload({"HomewardSong"});
  BattleDragonController& dragon = Deploy("FurnaceNewt", 0, 4);
  Play(2);
  Map.DeploySpellCard({.UnitModelID = GetId("HomewardSong"), .PosX = 450, .PosY = 200, .UnitLevel = 1});
  PlayUntil([&] { return dragon.GetState() == DragonState::MovingBackwards; });
  Play(0.5);
  EXPECT_EQ(dragon.GetView()->GetMotion().GetAnimator()->GetState().Name, "Walk");
}

TEST_F(Views, AReaperIsAGhostWhileItLeaps) {
  BattleDragonView& reaper = *Deploy("Soulreaper").GetView();
  BattleDragonController& first = Deploy("Stonejaw", 1, 3);
  Deploy("Stonejaw", 1, 9);
  Play(1);
  first.GetModel()->SetCurrentHealth(1);
  PlayUntil([&] { return !first.IsAlive(); });
  Play(0.3);
  EXPECT_EQ(reaper.GetSkin().CountCovers(), 1);
  Play(1);
  EXPECT_EQ(reaper.GetSkin().CountCovers(), 0);
}

TEST_F(Views, ATurtleDucksWhileAnEnemyIsAhead) {
  BattleDragonView& turtle = *Deploy("Shellmound").GetView();
  BattleDragonController& enemy = Deploy("Stonejaw", 1, 8);
  Play(1);
  const auto getHeight = [&] {
    const Vector3 scale = turtle.GetDragonObject()->GetTransform().GetLocalScale();
    return scale.Y / scale.X;
  };
  EXPECT_LT(getHeight(), 0.9f);
  Hurt(enemy, 2);
  Play(1);
  EXPECT_FLOAT_EQ(getHeight(), 1);
}

TEST_F(Views, ALynxGlowsUntilItsFirstBlow) {
  Deploy("Shadowlynx");
  Play(1);
  EXPECT_EQ(Count("PFX_MoonGlow_01"), 1);
  Deploy("Stonejaw", 1, 3);
  Play(3);
  EXPECT_EQ(Count("PFX_MoonGlow_01"), 0);
}

TEST_F(Views, GroundIsSeenToBurnAsLongAsItDoes) {
  Deploy("Lavaspout");
  BattleDragonController& enemy = Deploy("Stonejaw", 1, 4);
  PlayUntil([] { return Count("PFX_FireArea_01") > 0; });
  BattleLaneController& lane = *enemy.GetLane();
  const auto isBurning = [&lane] {
    return std::ranges::any_of(lane.GetObstacles(), [](ObstacleController* obstacle) {
      return dynamic_cast<MagmaObstacleController*>(obstacle) && obstacle->IsAlive();
    });
  };
  Hurt(*Map.GetLanes()[1]->GetDragons().front(), 2);
  Play(3);
  EXPECT_TRUE(isBurning());
  EXPECT_GT(Count("PFX_FireArea_01"), 0);
  PlayUntil([&] { return !isBurning(); });
  Play(2.5);
  EXPECT_EQ(Count("PFX_FireArea_01"), 0);
}

TEST_F(Views, AGrownDragonHasOnlyItsNewFigure) {
  Deploy("Emberkit", 0, 0);
  Play(10);
  EXPECT_EQ(Count("DRG_"), 1);
  EXPECT_EQ(Count("DRG_Emberdrake"), 1);
}

TEST_F(Views, ADragonWhoseFigureCantBeHadIsABoxUntilItHasAnotherOne) {
  AllowsErrors = true;
  BattleDragonView& view = *Deploy("Emberkit").GetView();
  BattleDragonView::DragonModel lost = view.GetDataModel();
  lost.PathFile = "DRG_Lost";
  for (int i = 0; i < 2; i++) {
    view.ReplaceAsset(lost);
    Play(0.5);
    EXPECT_EQ(Count("placeholder"), 1);
  }
  view.ReplaceAsset(view.GetDataModel());
  Play(0.5);
  EXPECT_EQ(Count("placeholder"), 0);
  EXPECT_EQ(Count("DRG_"), 1);
}

TEST_F(Views, SummonedDragonsHaveTheirFiguresAtOnce) {
  Deploy("Hivemother");
  PlayUntil([] { return Count("Dragon") > 1; });
  Play(2 * kFrame);
  EXPECT_EQ(Count("DRG_Stinger"), Count("Dragon") - 1);
}

TEST_F(Views, LightningShowsEachJumpOfItsChain) {
  Deploy("Stormeel");
  Deploy("Stonejaw", 1, 5);
  Deploy("Stonejaw", 1, 5);
  for (int step = 0; step < 200 && Count("PFX_StormBeam") == 0; step++) Play(kFrame);
  EXPECT_EQ(Count("PFX_StormBeam"), 2);
  Play(0.4);
  EXPECT_EQ(Count("PFX_StormBeam"), 0);
}

TEST_F(Views, EachBlowThatNoProjectileCarriesIsHeardOnce) {
  using KT::Common::Services::AudioDragonAttackEvent;
  std::vector<std::string> sounds;
  KT::Listen<AudioDragonAttackEvent>(
      {this, [&](const AudioDragonAttackEvent& sound) { sounds.push_back(sound.AudioDragonGroup); }});
  struct Case {
    const char* Type;
    const char* Sound;
  };
  for (const Case& card : {Case{"Cannonback", "FireAttack"},
                           {"Stormeel", "StormAttack"},
                           {"Spearsnout", "EarthAttack"},
                           {"ThreefoldHydra", "WaterAttack"},
                           {"Chain", "StormAttack"},
                           {"Bowler", "EarthAttack"}}) {
    SCOPED_TRACE(card.Type);
    Deploy("Stonejaw", 1, 4);
    if (GetPractice().GetDragons().FindByCreatureType(card.Type)) {
      Deploy(card.Type);
    } else {
      Preload({card.Type});
      TeamController* side = Map.GetTeams()[0];
      side->ActivateDefense(DeterministicBattleDataHelper::GetControllerForDefense(card.Type, 1, 0, side), 0);
    }
    const auto count = [&] { return std::ranges::count(sounds, card.Sound); };
    PlayUntil([&] { return count() > 0; });
    Play(0.5);
    EXPECT_EQ(count(), 1);
    sounds.clear();
    for (BattleDragonController* dragon : Map.GetLanes()[1]->GetDragons()) dragon->Kill(false);
  }
}

TEST_F(Views, ARayWidensOnItsTargetAndEndsWithIt) {
  Deploy("Sunpiercer");
  BattleDragonController& victim = Deploy("Stonejaw", 1, 5);
  std::set<float> widths;
  for (int step = 0; step < 240; step++) {
    Play(kFrame);
    if (const auto* beam = Engine::Find<LineRendererView>())
      widths.insert(beam->GetObject()->FindBelow<Engine::LineRenderer>()->GetStartWidth());
  }
  EXPECT_THAT(widths, testing::ElementsAre(1, 2, 3));
  Hurt(victim, 2);
  Play(3);
  EXPECT_EQ(Count("PFX_"), 0);
}

TEST_F(Views, ARayTurnsFromADeadDragonToTheCastleBehindIt) {
  Deploy("Sunpiercer", 0, 8);
  BattleDragonController& victim = Deploy("Stonejaw", 1, 9);
  Play(4);
  EXPECT_EQ(Count(kCastleLoopFX), 0);
  Hurt(victim, 2);
  Play(1);
  EXPECT_EQ(Count(kCastleLoopFX), 1);
}

TEST_F(Views, AnAttackThatBeganInTheBackgroundIsSeenAfterwards) {
  DeterministicBattleViewsManager::SetDisableViewCreation(true);
  const BattleDragonController& ray = Deploy("Sunpiercer");
  const BattleDragonController& flame = Deploy("FurnaceNewt");
  Deploy("Stonejaw", 1, 4);
  PlayUntil(
      [&] { return ray.GetState() == DragonState::Attacking && flame.GetState() == DragonState::Attacking; });
  Play(1);
  DeterministicBattleViewsManager::SetDisableViewCreation(false);
  BattleViewsHelper::CreateNotSpawnedViews(Map);
  Play(0.2);
  EXPECT_TRUE(Engine::Find<LineRendererView>());
  EXPECT_EQ(Count("PFX_Flame_01"), 1);
}

TEST_F(Views, DragonsStandToAttackAndThenWalkOn) {
  const BattleDragonController* const dragons[] = {&Deploy("ThreefoldHydra"), &Deploy("Ramhorn"),
                                                   &Deploy("Sunpiercer")};
  BattleDragonController& victim = Deploy("Stonejaw", 1, 6);
  for (int step = 0; step < 240; step++) {
    Play(kFrame);
    for (const BattleDragonController* dragon : dragons) {
      ASSERT_FALSE(dragon->GetState() == DragonState::Attacking && dragon->GetView()->GetMotion().IsMoving())
          << dragon->GetView()->GetDataModel().Type;
    }
  }
  Hurt(victim, 2);
  Play(1);
  for (const BattleDragonController* dragon : dragons)
    EXPECT_TRUE(dragon->GetView()->GetMotion().IsMoving()) << dragon->GetView()->GetDataModel().Type;
}

TEST_F(Views, ABullWalksOnWhenASlowEndsItsCharge) {
  BattleDragonController& bull = Deploy("Ramhorn", 0, 0);
  Play(1);
  const Engine::Animator& animator = *bull.GetView()->GetMotion().GetAnimator();
  PlayUntil([&] { return animator.GetState().Name == "Run"; });
  EXPECT_EQ(Count("PFX_EarthTrail"), 1);
  bull.Freeze({"ice", 30, 30, 100});
  Play(1);
  EXPECT_EQ(animator.GetState().Name, "Walk");
  EXPECT_EQ(Count("PFX_EarthTrail"), 0);
}

TEST_F(Views, ABullThatIsThrownOffItsRunDoesNotWalkInTheAir) {
  BattleDragonController& bull = Deploy("Ramhorn", 0, 0);
  Play(1);
  const Engine::Animator& animator = *bull.GetView()->GetMotion().GetAnimator();
  PlayUntil([&] { return animator.GetState().Name == "Run"; });
  bull.SetState(DragonState::PushBack);
  Play(0.5);
  EXPECT_EQ(animator.GetState().Name, "Idle");
}

TEST_F(Views, WhoWalksOnDoesNotEndItsBlowFirst) {
  BattleDragonController& dragon = Deploy("fire_01");
  BattleDragonController& victim = Deploy("Stonejaw", 1, 4);
  victim.GetModel()->SetCurrentHealth(1);
  Play(1);
  const Engine::Animator& animator = *dragon.GetView()->GetMotion().GetAnimator();
  PlayUntil([&] { return animator.GetState().Name == "Attack"; });
  PlayUntil([&] { return dragon.GetState() == DragonState::Moving; });
  Play(0.2);
  EXPECT_EQ(animator.GetState().Name, "Walk");
}

TEST_F(Views, ACannonThatAStoneOfItsOwnSideKeepsFromFightingDoesNotAim) {
  Preload({"FallingMenhir"});
  struct Case {
    int Stone;
    DragonState State;
    std::string Clip;
  };
  for (const auto& [x, state, clip] : {Case{550, DragonState::WalkingRangeShootThroughtStone, "Walk"},
                                       Case{350, DragonState::IdleRangeShootThroughtStone, "Idle"}}) {
    BattleDragonController& cannon = Deploy("Cannonback");
    Deploy("Stonejaw", 1, 6).GetModel()->SetCurrentHealth(1);
    PlayUntil([&] { return cannon.GetState() == DragonState::Attacking; });
    Map.DeploySpellCard({.UnitModelID = GetId("FallingMenhir"), .PosX = x, .PosY = 150, .UnitLevel = 1});
    PlayUntil([&] { return cannon.GetState() == state; });
    Play(2);
    EXPECT_EQ(cannon.GetView()->GetMotion().GetAnimator()->GetState().Name, clip);
    cannon.Kill(false);
  }
}

TEST_F(Views, ADragonThatChangesItsMindInEveryStepOnlyWalksOrStands) {
  BattleDragonController& dragon = Deploy("fire_01");
  Play(2);
  BattleDragonView& view = *dragon.GetView();
  for (const int way : {0, 2}) {
    for (int step = 0; step < 30; step++) {
      // One that grows goes on like this.
      if (step == 5) view.ReplaceAsset(view.GetDataModel());
      Map.SetElapsedTime(Map.GetElapsedTime() + 33);
      dragon.GetModel()->SetPosition(dragon.GetPosition() + Fix64Vector(way, 0, 0));
      view.UpdateState(step % 2 == 0 ? DragonState::Attacking : DragonState::Moving);
      if (step % 2 == 0) dragon.AttackCicleStartEvent();
      RunFrames(1);
      const Engine::Animator& animator = *view.GetMotion().GetAnimator();
      ASSERT_TRUE(step < 15 || animator.GetState().Name == (way == 0 ? "Idle" : "Walk")) << step;
      ASSERT_TRUE(step < 15 || !animator.IsInTransition()) << step;
    }
  }
  Play(0.5);
  EXPECT_EQ(view.GetMotion().GetAnimator()->GetState().Name, "Walk");
}

TEST_F(Views, AFlamethrowerThatHasMadeUpItsMindAttacksWithItsWholeBody) {
  BattleDragonController& dragon = Deploy("FurnaceNewt");
  Play(2);
  const auto pass = [this](int frames) {
    for (; frames > 0; frames--) {
      Map.SetElapsedTime(Map.GetElapsedTime() + 33);
      RunFrames(1);
    }
  };
  const Engine::Animator& animator = *dragon.GetView()->GetMotion().GetAnimator();
  for (const DragonState last : {DragonState::Attacking, DragonState::Moving}) {
    for (int step = 0; step < 10; step++) {
      dragon.SetState(step % 2 == 0 ? DragonState::Attacking : DragonState::Moving);
      pass(1);
    }
    dragon.SetState(last);
    pass(40);
    EXPECT_EQ(animator.GetState().Name, last == DragonState::Attacking ? "Attack" : "Idle");
  }
}

TEST_F(Views, AFailingViewDoesNotCutTheStepShort) {
  BattleDragonController& dragon = Deploy("fire_01");
  Play(1);
  KT::Listen<ZIZ::AI::DragonReceivedDamageEvent>(
      [](const ZIZ::AI::DragonReceivedDamageEvent&) { throw std::runtime_error("expected"); });
  AllowsErrors = true;
  EXPECT_NO_THROW(Hurt(dragon, 2));
  Play(0.1);
  EXPECT_EQ(dragon.GetState(), DragonState::Dying);
}

TEST_F(Views, AStoneThatFallsPastBothCracksShowsItsLastWall) {
  Preload({"FallingMenhir"});
  Map.DeploySpellCard({.UnitModelID = GetId("FallingMenhir"), .PosX = 450, .PosY = 200, .UnitLevel = 1});
  PlayUntil([] { return Count("Stone") > 0; });
  Play(1.1);
  EXPECT_EQ(Count("PRP_SPL_Wall"), 1);
  auto& stone = *Map.GetLanes()[1]->GetObstacles().back();
  Hurt(stone, Fix64(7) / 10);
  Play(0.1);
  EXPECT_EQ(Count("PRP_SPL_Wall"), 1);
  EXPECT_EQ(Count("PRP_SPL_Wall_03"), 1);
  Hurt(stone, 1);
  Play(3);
  EXPECT_EQ(Count("Stone") + Count("SPL_") + Count("Health"), 0);
}

TEST_F(Views, AnEffectThatWentBackNeverReachesItsNextUser) {
  Preload({"Cannonback"});
  const std::string name = "PFX_FireBeam_01";
  SceneObject& origin = *Engine::Create("origin");
  const Beam beam = BattleViewsHelper::CreateBeam(origin, name, false, false, 1);
  const Engine::Vector4 speed = beam->GetVector();
  beam->ScaleVector(2);
  SceneObject* copy = beam->GetObject();
  beam->Release();
  EXPECT_FALSE(beam);

  // The pool hands its copies out in turn.
  Beam next;
  while (!next || next->GetObject() != copy) next = BattleViewsHelper::CreateBeam(origin, name, false, false);
  RunSeconds(2);
  ASSERT_TRUE(next);
  EXPECT_EQ(next->GetVector(), speed);
}

TEST_F(Views, ACostShowsUntilTheManaFirstSuffices) {
  SceneObject& object =
      *Engine::Copy(*Engine::Assets::Get().LoadTemplate("RadaZEzora/GUI/DragonBattleLevelIndicator"));
  auto& indicator = *object.Get<KT::BattleLevelIndicator>();
  const auto& label = *object.FindBelow("manaCostLabel")->Get<Engine::Label>();
  indicator.ManaCost = 5;
  indicator.UpdateManaLabel(3);
  EXPECT_EQ(label.GetText(), "3/5");
  EXPECT_EQ(label.GetAlpha(), 1);
  indicator.UpdateManaLabel(5);
  RunSeconds(0.6);
  indicator.UpdateManaLabel(2);
  EXPECT_EQ(label.GetAlpha(), 0);
}

TEST(BoardEffects, SnapToTheTileOnTheLeftOfABorderAtOrLeftOfTheMiddle) {
  const std::pair<float, float> cases[] = {{3.9f, 2}, {4, 6}, {0, -2}, {-0.1f, -2}, {-4, -6}};
  for (const auto& [x, snapped] : cases)
    EXPECT_EQ(BattleViewsHelper::GetParticlePosition({x, 3, 9}, 1, true), Vector3(snapped, 0, -2.5f)) << x;
}

}  // namespace
}  // namespace Game::DeterministicBattle::View
