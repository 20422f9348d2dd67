/*
 * Tests a creature whose model arrives some frames after it is asked for. Load returns a
 * controller at once, with a placeholder in place of the model, and Arrive runs the frames in
 * which the real one takes over. The tests differ mainly in what they do between these two calls:
 * give orders, disable the creature, destroy it, or ask for a model that can't be found.
 */
#include "game/creatures/CreatureController.h"

#include "engine/animation/Animator.h"
#include "framework/core/scene/ObjectPool.h"
#include "game/creatures/CreatureShadow.h"
#include "game/creatures/stage/Effect.h"
#include "game/player/cards/DragonInstance.h"
#include "tests/game/creatures/FiguresFixture.h"

namespace KT {
namespace {

using Animation = CreatureController::Animation;
using Battle::Creatures::CreatureShadow;
using Model::Game::Dragons::DragonModel;

class Creature : public FiguresFixture {
 protected:
  // The creature is asked for at a scale of 2, which the tests later read back from its model. The
  // callback counts in Loads, so a missing or repeated call shows.
  CreatureController* Load(CreatureAnimatorType type) {
    return CreatureController::LoadCreatureController(Make<CreatureController::DragonInstance>(&Dragon), type,
                                                      "", 2,
                                                      {this, [this](CreatureController*) { Loads++; }});
  }
  void Arrive() { RunFrames(6); }
  static const Engine::Material& GetLook(const CreatureController& creature) {
    return *creature.GetSkinMesh()->GetSharedMaterials().at(0);
  }

  // A copy, so that a test can change the path without altering the practice data that all tests
  // share.
  DragonModel Dragon = *GetPractice().GetDragons().FindByCreatureType("fire_01");
  int Loads = 0;
};

TEST_F(Creature, DoesWhatWasAskedOfItWhileItLoaded) {
  CreatureController* creature = Load(CreatureAnimatorType::UI);
  // Held by a Ref to see that the placeholder is destroyed when the model replaces it.
  const Ref<SceneObject> placeholder = creature->GetDragonGameObject();
  creature->Play(Animation::Eat);
  creature->SetIsFlying();
  creature->SetSpeed(3);
  creature->HideShadow();
  // While loading, the call returns false, yet the request is kept: the model turns out grey.
  EXPECT_FALSE(creature->SetDarkMode(true));
  // Until there is a model with a head bone, the creature's own object stands in for the head.
  EXPECT_EQ(creature->GetTransHead(), creature->GetObject());

  Arrive();
  ASSERT_FALSE(creature->IsLoading());
  EXPECT_EQ(Loads, 1);
  EXPECT_FALSE(placeholder);
  EXPECT_TRUE(creature->IsPlayingAnimation(Animation::Eat));
  EXPECT_EQ(creature->GetSpeed(), 0);
  EXPECT_TRUE(GetLook(*creature).GetShading().Grey);
  EXPECT_EQ(creature->Get<CreatureShadow>(), nullptr);
  EXPECT_EQ(creature->GetTransHead()->GetName(), "BHead");
  EXPECT_EQ(creature->GetDragonGameObject()->GetTransform().GetLocalScale().Y, 2);

  bool hasChanged = false;
  // Registering doesn't call back by itself; the call comes when the current animation has run
  // out, hence the wait of its length and a second more.
  creature->NotifyOnAnimationChanged({this, [&] { hasChanged = true; }});
  EXPECT_FALSE(hasChanged);
  RunSeconds(creature->GetCurrentAnimationLength() + 1);
  EXPECT_TRUE(hasChanged);
}

TEST_F(Creature, WalksOnTheMapWithItsShadowAndItsSounds) {
  CreatureController* creature = Load(CreatureAnimatorType::Map);
  Arrive();
  EXPECT_EQ(creature->GetSpeed(), 1);
  EXPECT_TRUE(creature->GetMyAnimator()->RestsUnseen());
  EXPECT_TRUE(creature->Get<CreatureShadow>()->GetShadow()->IsActive());
  // The part of the event after "PlaySound_" is the name of the sound that gets raised.
  creature->GetMyAnimator()->GetObject()->Send("OnAnimationEvent", std::string("PlaySound_Step"));
  EXPECT_THAT(Sounds, testing::Contains("Step"));
}

TEST_F(Creature, StaysHiddenOnlyUntilItIsEnabled) {
  CreatureController* hidden = Load(CreatureAnimatorType::Map);
  CreatureController* revealed = Load(CreatureAnimatorType::Map);
  hidden->DisableCreature();
  revealed->DisableCreature();
  // Enabling before the model arrives undoes the earlier disabling. The hidden creature's model
  // comes in at scale 0, this one at the 2 given to Load.
  revealed->EnableCreature(Vector3::One());
  Arrive();
  EXPECT_EQ(hidden->GetDragonGameObject()->GetTransform().GetLocalScale().Y, 0);
  EXPECT_EQ(revealed->GetDragonGameObject()->GetTransform().GetLocalScale().Y, 2);
}

TEST_F(Creature, CallsBackWithoutItsBundlesButNotOnceItIsGone) {
  Load(CreatureAnimatorType::Map)->ForceDestroyCreature();
  Arrive();
  EXPECT_EQ(Loads, 0);

  // Without this, an error logged for the unknown path would fail the test.
  AllowsErrors = true;
  Dragon.PathFile = "DRG_Unknown";
  CreatureController* creature = Load(CreatureAnimatorType::Map);
  Arrive();
  EXPECT_EQ(Loads, 1);
  // The callback also comes after a failure, so it is no proof of a model: the creature still
  // counts as loading and keeps an object to show.
  EXPECT_TRUE(creature->IsLoading());
  EXPECT_EQ(creature->GetDownloadState(), Battle::Creatures::EDownloadState::Error);
  EXPECT_NE(creature->GetDragonGameObject(), nullptr);
}

TEST_F(Creature, GivesAGhostsModelBackAsItCame) {
  Load(CreatureAnimatorType::UI);
  Arrive();
  SceneObject* original = ::Game::DeterministicBattle::View::FindTemplate(Dragon.PathFile);
  // With a pool for this template, the ghost's model outlives its creature and can be inspected
  // after the destruction.
  Quarrow::Pooling::ObjectPool::CreatePool(original, 1);

  CreatureController* ghost = Load(CreatureAnimatorType::RadaZEzora);
  Arrive();
  EXPECT_EQ(GetLook(*ghost).GetColor("_Color").A, 0.5f);
  const Ref<SceneObject> model = ghost->GetDragonGameObject();
  const Ref<Engine::Renderer> renderer = ghost->GetSkinMesh();
  ghost->ShowRenderer(false);
  ghost->ForceDestroyCreature();

  ASSERT_TRUE(model);
  // The next user of the pooled model must not inherit the ghost's half-transparent material, its
  // switched-off renderer or its scale of 2.
  EXPECT_EQ(renderer->GetSharedMaterials(),
            original->FindBelow<Engine::Renderer>(Engine::Search::Everything)->GetSharedMaterials());
  EXPECT_TRUE(renderer->IsEnabled());
  EXPECT_EQ(model->GetTransform().GetLocalScale(), Vector3::One());
}

}  // namespace
}  // namespace KT
