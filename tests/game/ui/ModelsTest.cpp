#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Project.h"
#include "engine/resources/TemplateReader.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/ui/development/PerformanceMatrix.h"
#include "game/ui/development/TechnicalCheckingTools.h"
#include "game/ui/models/DragonUIUtils.h"
#include "game/ui/models/Egg3DView.h"
#include "game/ui/models/UnitController.h"
#include "tests/game/assets/BundlesFixture.h"

namespace KT {
namespace {

class Models : public BundlesFixture {
 protected:
  Models() { Engine::SetUpProject(world, Engine::Assets::Get()); }

  SceneObject& Build(const std::string& json) {
    return *Engine::Copy(
        *Engine::TemplateReader(Engine::Assets::Get()).Read(Engine::Data::Parse(json, "test")));
  }
};

TEST_F(Models, AChestArrivesWithoutEffectsUnlessItsPlaceHasGone) {
  Ship("box", Pack("box", "box.json", R"({"name": "box", "BoxCollider": {},
    "children": [{"name": "PFX_glow"}, {"name": "FX"}, {"name": "PF"}]})"));
  Start();
  SceneObject& dummy = *Engine::Create("dummy");
  EXPECT_FALSE(DragonUIUtils::GetChestPrefab(*root, "", false, dummy));
  Engine::Destroy(DragonUIUtils::GetChestPrefab(*root, "box", false, dummy));
  const SceneObject& chest = *DragonUIUtils::GetChestPrefab(*root, "box", false, dummy, true);
  RunFrames(5);
  ASSERT_EQ(chest.GetChildCount(), 1);
  for (const SceneObject* part : chest.GetChild(0)->GetChildren())
    EXPECT_EQ(part->IsActive(), part->GetName() == "FX");
  EXPECT_FALSE(chest.FindBelow<Engine::Collider>());
}

TEST_F(Models, AUnitReplacesItsPlaceholderEvenWhileSwitchedOff) {
  Ship("tower");
  Start();
  Model::User::UnitBaseModel model;
  model.AssetBuildmapName = "tower";
  model.ScaleBuildmapAsset = 2;
  auto* gone = Engine::Create("gone")->Add<UnitController>();
  auto* unit = Engine::Create("unit")->Add<UnitController>();
  gone->LoadUnitAsset(model);
  unit->LoadUnitAsset(model);
  Engine::Destroy(gone->GetObject());
  unit->GetObject()->SetIsActive(false);
  RunFrames(5);
  ASSERT_EQ(unit->GetObject()->GetChildCount(), 1);
  EXPECT_EQ(unit->GetUnitGameObject()->GetName(), "tower(Clone)");
  EXPECT_EQ(unit->GetUnitGameObject()->GetTransform().GetLocalScale().X, 2);
}

TEST_F(Models, AUnitThatArrivesLateLeavesItsSuccessorAlone) {
  Ship("early");
  Ship("late");
  Start();
  Model::User::UnitBaseModel early, late;
  early.AssetBuildmapName = "early";
  late.AssetBuildmapName = "late";
  auto* unit = Engine::Create("unit")->Add<UnitController>();
  for (const auto* shown : {&early, &late, &early}) {
    unit->LoadUnitAsset(*shown);
    if (shown == &early) RunFrames(5);
  }
  EXPECT_EQ(unit->GetUnitGameObject()->GetName(), "early(Clone)");
}

TEST_F(Models, AnEggGetsItsModelAndGoesWhenItFades) {
  Model::User::DragonModel dragon;
  dragon.PathFile = "DRG_Emberling_01";
  Ship(dragon.GetEggPrefabName());
  Start();
  const auto egg = Make<Model::User::Dragons::EggInstance>();
  egg->DragonInstanceRef = Make<Model::User::Dragons::DragonInstance>(&dragon);
  const Ref<Egg3DView> view = Egg3DView::CreateFromEggInstance(
      egg, true, Egg3DView::EggState::idle, {this, [this] { journal.emplace_back("there"); }});
  // One that loads at the same time keeps its arrival to itself.
  Egg3DView::CreateFromEggInstance(egg, false);
  EXPECT_TRUE(view->IsLoading() && view->GetEggGameObject());
  RunFrames(5);
  EXPECT_FALSE(view->IsLoading());
  EXPECT_THAT(journal, testing::ElementsAre("there"));
  view->SetState(Egg3DView::EggState::fade_out);
  EXPECT_FALSE(view);
}

TEST_F(Models, ScriptsOfTemplatesPlayAndEndTheirObjects) {
  const auto withModel = [this](const std::string& script) -> Engine::Renderer& {
    return *Build(R"({"template": "models/placeholder", )" + script + "}").Get<Engine::Renderer>();
  };
  auto& once = withModel(R"("SpriteSheetAnimation": {})");
  auto& fadedOut =
      withModel(R"("VisualTransitionRenderer": {"visible": true, "materialTransition": "models/ground"})");
  auto& scaled =
      withModel(R"("ShaderParticleScaler": {"particleScale": 3, "shadersParticles": [["Figure", "scale"]]})");
  scaled.GetMaterial().SetFloat("scale", 2);
  const Ref<SceneObject> noParticles = &Build(R"({"ParticlesDestroy": {}})");
  const Ref<SceneObject> tooFine = &Build(
      R"({"QualityManagerGameObject": {"hideOnQualityLevels": ["Fastest", "Fast", "Simple", "Good", "Beautiful", "Fantastic"]}})");
  const Ref<SceneObject> kept = &Build(R"({"QualityManagerGameObject": {}})");
  RunFrames(20);
  EXPECT_EQ(once.GetMaterial().GetTextureOffset(), (Vector2{0.75f, 0}));
  EXPECT_FALSE(fadedOut.IsEnabled());
  EXPECT_EQ(scaled.GetMaterial().GetFloat("scale"), 6);
  EXPECT_TRUE(kept && !noParticles && !tooFine);
}

TEST_F(Models, ASpiralStartsEachCopyLater) {
  Build(
      R"({"name": "fire", "ParticleSystem": {"startDelay": 1}, "ParticleSpiralScript": {"instanceAmount": 2},
    "children": [{"name": "transformPivots", "children": [{"name": "a"}, {"name": "b", "position": [5, 0]}]}]})")
      .Send("buildSpiral");
  const SceneObject* second = Engine::FindObject("fire(Clone)_spiral/fire(Clone)_spiral_1");
  ASSERT_TRUE(second);
  EXPECT_EQ(second->GetTransform().GetPosition().X, 5);
  EXPECT_FALSE(second->Takes("buildSpiral"));
}

TEST_F(Models, TheToolsMeasureAndCompareFigures) {
  const SceneObject& crate = Build(R"({"template": "models/placeholder", "children": [{"name": "lid"}]})");
  const auto cost = Common::UI::PerformanceMatrix::GetMeshData(crate);
  EXPECT_EQ(cost.PolyCount, 12);
  EXPECT_EQ(cost.DrawCalls, 1);
  EXPECT_EQ(SkeletonChecker::Check(crate, crate), "");
  EXPECT_EQ(SkeletonChecker::Check(crate, *root->GetObject()),
            "ERROR: The bone lid was not found in the skeleton.\n");

  TechnicalCheckingTools::HideGUI();
  TechnicalCheckingTools::ShowGUI();
  EXPECT_TRUE(root->GetObject()->IsActive());
}

}  // namespace
}  // namespace KT
