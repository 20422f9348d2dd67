#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"
#include "game/battle/view/dragons/DragonMotion.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/services/preload/CardBundles.h"
#include "tests/assets/BundledAssets.h"

namespace KT {
namespace {

using namespace Engine;

/// Holds the cards of the practice configuration against what the views look up in their bundles.
class CardAssets : public BundledAssets {
 protected:
  void ExpectStates(const std::string& dragon, const std::string& machine, std::size_t layer,
                    const Names& names) {
    const auto states = Open(dragon + "_Animators").Load<StateMachine>(dragon + machine);
    ASSERT_TRUE(states) << machine;
    EXPECT_THAT(states->GetParameters(),
                testing::Contains(testing::Field(&StateMachine::Parameter::Name, "speed")));
    for (const std::string& name : names)
      EXPECT_TRUE(states->FindState(layer, name)) << machine << ' ' << name;
  }

  void ExpectBeam(const std::string& name) {
    const std::vector<LineRenderer*> lines = Place(name).FindAllBelow<LineRenderer>();
    EXPECT_FALSE(lines.empty()) << name;
    for (const LineRenderer* line : lines) {
      EXPECT_FALSE(line->IsInWorld()) << name;
      EXPECT_EQ(line->GetPoints().size(), 2u) << name;
    }
  }
};

TEST_F(CardAssets, DragonsHaveTheirJointsStatesAndPictures) {
  const Names shown{"Idle", "Idle2", "Eat",   "LevelUp", "Walk",   "Run",    "Fly",
                    "Swim", "Hurt",  "Death", "Dodge",   "Attack", "Special"};
  for (const auto& dragon : config.GetDragons()) {
    const std::string& name = dragon.PathFile;
    SCOPED_TRACE(name);
    SceneObject& figure = Place(name);
    EXPECT_THAT(Require(figure.Get<ModelRenderer>())->GetObject()->GetName(), testing::HasSubstr("DRG"))
        << "frost would pass it over";
    EXPECT_TRUE(figure.Get<Animator>());
    ExpectChildren(figure, {"BHead", "BHips", "EmitFXDummy", "ImpactFXDummy", "SpecialFXDummy"});
    ExpectChildren(figure, dragon.GetBehaviorSetModel().SpecialMeshes);
    ExpectStates(name, "_map", 0, shown);
    ExpectStates(name, "_ui", 0, shown);
    ExpectStates(name, "_radazezora", 0, {"Idle", "Walk", "Attack", "Die", "DieHigh", "DieLow"});
    if (dragon.BehaviorSet == "Hydra") {
      for (const std::string head : {"0", "1", "2"})
        ExpectStates(name, "_radazezora", 1, {"AttackHead_" + head, "IdleHead_" + head});
    }
    if (dragon.BehaviorSet == "Dracannon" || dragon.BehaviorSet == "Helishark")
      ExpectBeam(dragon.GetBehaviorSetModel().FXAttack);
    if (dragon.BehaviorSet == "Liana") ExpectBeam(dragon.GetBehaviorSetModel().FXSpecials.at(0));
    ExpectPortrait(dragon.GetThumbnailName());
    ExpectPortrait(dragon.GetEggThumbnailName());
    Animator* egg = Require(Place(dragon.GetEggPrefabName()).Get<Animator>());
    for (const char* state : {"idle", "spawn", "ready", "fade_out"}) EXPECT_TRUE(egg->Hold(state)) << state;
  }
}

/// The lowest point of a leg, in the leg's own coordinates.
Vector3 FindSole(const ModelRenderer& figure, const SceneObject& leg) {
  const auto& joints = figure.GetJoints();
  const auto joint = std::ranges::find(joints, &leg, &Ref<SceneObject>::Get) - joints.begin();
  const auto& vertices = BuildMesh(figure.GetModel()->GetSkeleton()).Vertices;
  const auto getHeight = [&](const Mesh::Vertex& vertex) {
    return vertex.Joint == joint ? leg.GetTransform().ToWorld(vertex.Position).Y : 1000;
  };
  return std::ranges::min_element(vertices, {}, getHeight)->Position;
}

TEST_F(CardAssets, DragonsWalkAsFastAsTheirFeet) {
  struct Walker {
    const Model::Game::Dragons::DragonModel* Dragon;
    SceneObject* Leg;
    Vector3 Sole;
    float Speed;
    float Way = 0;
    float GetPlace() const { return Leg->GetTransform().ToWorld(Sole).Z; }
  };
  std::vector<Walker> walkers;
  for (const auto& dragon : config.GetDragons()) {
    SceneObject& figure = Place(dragon.PathFile);
    SceneObject* leg = figure.FindBelow("LegBackRight");
    auto& animator = *Require(figure.Get<Animator>());
    animator.SetMachine(
        Open(dragon.PathFile + "_Animators").Load<StateMachine>(dragon.PathFile + "_radazezora"));
    // Who hops stands still while it touches the ground.
    if (dragon.BattleFlyingHeight > 0 || !leg || animator.FindClip("Walk")->GetName() == "bounce") continue;
    const float speed =
        static_cast<float>(dragon.GetBehaviorSetModel().GetEngineSpeed()) / dragon.BattleScale;
    walkers.push_back({&dragon, leg, FindSole(*figure.Get<ModelRenderer>(), *leg), speed});
    ::Game::DeterministicBattle::View::DragonMotion motion;
    motion.SetAnimator(&animator);
    motion.SetWalkingSpeed(speed);
    animator.Hold("Walk");
  }
  EXPECT_GT(walkers.size(), 40u);
  constexpr float kFrame = 0.02f;
  constexpr int kFrames = 200;
  for (int i = 0; i < kFrames; i++) {
    std::vector<float> before;
    for (const Walker& walker : walkers) before.push_back(walker.GetPlace());
    Play(kFrame);
    for (std::size_t w = 0; w < walkers.size(); w++)
      walkers[w].Way += std::abs(walkers[w].GetPlace() - before[w]);
  }
  for (const Walker& walker : walkers)
    EXPECT_NEAR(walker.Way / (kFrames * kFrame) / walker.Speed, 1, 0.25) << walker.Dragon->PathFile;
}

TEST_F(CardAssets, TowersHaveTheirJointsAndBeams) {
  const std::map<std::string, Names> joints{{"Archer", {"b_control"}},
                                            {"Cannon", {"b_control"}},
                                            {"Catapult", {"b_control"}},
                                            {"Mojito", {"b_control"}},
                                            {"Sniper", {"b_control"}},
                                            {"MachineGun", {"b_control", "b_control_v"}},
                                            {"Mana", {"b_cristal"}},
                                            {"Worker", {"PRP_DefenseWorker"}},
                                            {"TripleArcher", {"Emitter1", "Emitter2", "Emitter3"}}};
  for (const auto& tower : config.GetBattleTowers()) {
    SCOPED_TRACE(tower.AssetTowerName);
    const std::string& kind = tower.BehaviorSet;
    SceneObject& figure = Place(tower.AssetTowerName);
    ExpectChildren(figure, {"Emitter", "Dummy"});
    if (joints.contains(kind)) ExpectChildren(figure, joints.at(kind));
    EXPECT_TRUE(Require(figure.Get<Animator>())->HasParameter("shoot"));
    if (kind == "Inferno" || kind == "Healer" || kind == "Tesla") ExpectBeam(tower.AssetProjectileName);
    if (kind == "MachineGun" || kind == "Sniper") ExpectBeam(tower.GetBehaviorSetModel().FXCharge);
    ExpectPortrait(tower.GetThumbnailName());
  }
}

TEST_F(CardAssets, SpellsHaveAFigureAndAPortrait) {
  for (const auto& spell : config.GetSpells()) {
    SCOPED_TRACE(spell.BehaviorSet);
    EXPECT_TRUE(Place(spell.GetVuzazozuzar3DModel()).FindBelow<ModelRenderer>());
    EXPECT_TRUE(Place(spell.AssetBuildmapName).FindBelow<ModelRenderer>());
    ExpectPortrait(spell.GetThumbnailName());
    if (spell.BehaviorSet == "Stone") {
      ExpectChildren(Place(spell.GetBehaviorSetModel().FXAttack.at(0)),
                     {"PRP_SPL_Wall_01", "PRP_SPL_Wall_02", "PRP_SPL_Wall_03"});
    }
  }
}

TEST_F(CardAssets, EveryEffectOfABattleShowsSomething) {
  Common::Services::PreDownloadList cards(config);
  for (const auto& dragon : config.GetDragons()) cards.Add(dragon);
  for (const auto& spell : config.GetSpells()) cards.Add(spell);
  for (const auto& tower : config.GetBattleTowers()) cards.Add(tower);
  const Names askedForOnTheSpot{
      "PFX_FireBallFire_01",   "PFX_FireBall_01",       "PFX_BuildingDamage_01",
      "PFX_FreezingCastle_01", "PFX_SCN_CharDie_02",    "PFX_FireExplosion_Square_3x4",
      "PRP_CrossHair_01",      "PRP_DeployArea_1x1_01", "PRP_SpellArea_1x1_01",
      "PFX_DragonLevelUp_02",  "PFX_DefenseLevelUp_01", "PFX_SpellLevelUp_01"};
  const Names ofEveryBattle = Common::Services::BattleDownloadList(config).GetNames();
  for (const Names& names : {cards.GetNames(), ofEveryBattle, askedForOnTheSpot}) {
    for (const std::string& name : names) {
      if (name.starts_with("DRG_")) continue;
      EXPECT_TRUE(Place(name).FindBelow<Renderer>()) << name;
    }
  }
}

TEST_F(CardAssets, APooledEffectPlaysAgainAsAtFirst) {
  SceneObject& needles = Place("SPL_StoneNeedles_01");
  const Transform& stone = Require(needles.FindBelow("Rise"))->GetTransform();
  const ParticleSystem& dust = *Require(needles.FindBelow<ParticleSystem>());
  for (int use = 0; use < 2; use++) {
    SCOPED_TRACE(use);
    needles.SetIsActive(true);
    Play(0.3f);
    EXPECT_NEAR(stone.GetLocalScale().Y, 1, 0.3);
    EXPECT_FALSE(dust.GetParticles().empty());
    Play(2.5f);
    EXPECT_NEAR(stone.GetLocalScale().Y, 0, 0.01);
    EXPECT_FALSE(dust.IsAlive());
    needles.SetIsActive(false);
  }
}

}  // namespace
}  // namespace KT
