#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class Listener : public Component {
 public:
  void OnAnimationEvent(const std::string& text) { Heard.push_back(text); }
  std::vector<std::string> Heard;
  BOOST_DESCRIBE_CLASS(Listener, (), (OnAnimationEvent), (), ())
};

std::shared_ptr<Clip> MakeClip(float length, bool loops, float from, float to, std::string event = {}) {
  std::vector<ClipEvent> events;
  if (!event.empty()) events.push_back({length / 2, "OnAnimationEvent", event});
  const Track track{"Neck/Head", TrackKind::Position, "", Ease::Linear, {{0, from}, {length, to}}};
  return Make<Clip>(length, loops, std::vector{track}, std::move(events));
}

class AnimationTest : public testing::Test {
 protected:
  void Run(int frames, double seconds = 0.25) {
    for (int i = 0; i < frames; i++) {
      clock.Advance(seconds);
      world.RunFrame();
    }
  }
  float GetX() const { return head->GetTransform().GetLocalPosition().X; }

  static std::shared_ptr<StateMachine> MakeMachine() {
    using Machine = StateMachine;
    Machine::State idle{"Idle", MakeClip(1, true, 0, 0)};
    idle.Transitions = {{"Hit", 0.5f, -1, {{"hit"}}}};
    Machine::State hit{"Hit", MakeClip(1, false, 8, 8, "DoDamage")};
    hit.Transitions = {{"Idle", 0, 1, {}}};
    Machine::State walk{"Walk", MakeClip(2, true, 0, 4, "step"), 1, "speed"};
    return Make<Machine>(std::vector<Machine::Parameter>{{"hit"}, {"speed", ParameterKind::Float, 1}},
                         std::vector<Machine::Layer>{{{idle, hit, walk}}});
  }

  ManualClock clock;
  World world{clock};
  SceneObject* dragon = Create("dragon");
  SceneObject* head = Create("Head", Create("Neck", dragon));
  Listener* listener = dragon->Add<Listener>();
};

TEST_F(AnimationTest, ClipsMoveFromTheRestPoseAndMirrorTheirTracks) {
  Transform& right = Create("WingRight", dragon)->GetTransform();
  Transform& left = Create("WingLeft", dragon)->GetTransform();
  right.SetLocalPosition({1, 0, 0});
  right.SetLocalEuler({0, 40, 0});
  right.SetLocalScale({2, 2, 2});
  const Transform& jaw = Create("Jaw", head)->GetTransform();
  const Data clip = Data::Parse(R"({"type": "Clip", "length": 2, "loops": true, "tracks": [
    {"path": "WingRight", "moves": "Position", "ease": "Linear", "mirror": true, "mirrorDelay": 1, "keys": [[0, 0], [2, 8]]},
    {"path": "WingRight", "mirror": true, "keys": [[0, 0, 10]]},
    {"path": "WingRight", "moves": "Scale", "keys": [[0, 1.5]]},
    {"path": "Head/Jaw", "moves": "Position", "keys": [[0, 3]]}]})",
                                "flap");
  auto* player = dragon->Add<ClipPlayer>();
  player->AddClip("flap", std::dynamic_pointer_cast<Clip>(ReadRecord(Assets::Get(), clip)));
  player->Play();
  Run(1);
  EXPECT_FLOAT_EQ(right.GetLocalPosition().X, 2);
  EXPECT_FLOAT_EQ(left.GetLocalPosition().X, -5);
  EXPECT_NEAR(right.GetLocalEuler().Y, 50, 0.01f);
  EXPECT_NEAR(left.GetLocalEuler().Y, 350, 0.01f);
  EXPECT_EQ(right.GetLocalScale(), Vector3(3, 3, 3));
  EXPECT_EQ(jaw.GetLocalPosition().X, 3) << "a path may begin below the object";
}

TEST_F(AnimationTest, AFigureKeepsItsOwnClipsInEveryMachine) {
  Assets& assets = Assets::Get();
  auto* animator = Copy(*assets.LoadTemplate("gallery/dragon_walk"))->Get<Animator>();
  animator->SetMachine(assets.Load<StateMachine>("models/dragons/machines/battle"));
  EXPECT_EQ(animator->GetState().Name, "Idle");
  EXPECT_EQ(animator->GetClips().at(0)->GetName(), "walk");
}

TEST_F(AnimationTest, MovesFromStateToStateByTriggers) {
  auto* animator = dragon->Add<Animator>();
  animator->SetTrigger("nonsense");
  animator->SetMachine(MakeMachine());
  EXPECT_EQ(animator->GetState().Name, "Idle");
  animator->SetTrigger("hit");
  Run(1);
  EXPECT_TRUE(animator->IsInTransition());
  EXPECT_EQ(animator->GetNextState().Id, AnimationName("Hit").GetId());
  Run(1);
  EXPECT_FLOAT_EQ(GetX(), 4) << "half of each state shows";
  Run(1);
  EXPECT_EQ(animator->GetState().Name, "Hit");
  EXPECT_EQ(GetX(), 8);
  EXPECT_THAT(listener->Heard, ElementsAre("DoDamage"));
  Run(2);
  EXPECT_EQ(animator->GetState().Name, "Idle") << "a hit leads back by itself";
  EXPECT_FALSE(animator->GetBool("hit")) << "the trigger was used up";
}

TEST_F(AnimationTest, ASlowFigureIsInItsNextStateAsSoonAndOneThatStopsKeepsItsPose) {
  auto* animator = dragon->Add<Animator>();
  animator->SetMachine(MakeMachine());
  animator->SetSpeed(0.1f);
  animator->SetTrigger("hit");
  Run(2);
  EXPECT_FLOAT_EQ(GetX(), 4);
  animator->SetSpeed(0);
  Run(9);
  EXPECT_FLOAT_EQ(GetX(), 4);
  animator->SetSpeed(0.1f);
  Run(1);
  EXPECT_EQ(animator->GetState().Name, "Hit");
  EXPECT_FLOAT_EQ(animator->GetState().Share, 0.05f);
}

TEST_F(AnimationTest, PlaysStatesByNameAtTheSpeedOfAParameter) {
  auto* animator = dragon->Add<Animator>();
  animator->SetMachine(MakeMachine());
  animator->SetFloat("speed", 2);
  animator->Play("Walk", 0, 0.25f);
  animator->Play("Fly");
  EXPECT_EQ(animator->GetState().Length, 2);
  Run(1);
  EXPECT_FLOAT_EQ(GetX(), 2);
  Run(8);
  EXPECT_THAT(listener->Heard, ElementsAre("step", "step", "step"));
  EXPECT_FLOAT_EQ(animator->GetState().Share, 2.5f);
  animator->SetIsEnabled(false);
  Run(1);
  EXPECT_FLOAT_EQ(animator->GetState().Share, 2.5f);
  animator->SetIsEnabled(true);
  EXPECT_EQ(animator->GetState().Name, "Idle");

  head->GetTransform().SetLocalPosition({3, 0, 0});
  animator->SetMachine(Make<StateMachine>(std::vector<StateMachine::Parameter>(),
                                          std::vector<StateMachine::Layer>{{{{"Still"}}}}));
  Run(1);
  EXPECT_EQ(GetX(), 0) << "it stands as before it was ever moved";
}

TEST_F(AnimationTest, PlaysOneClipOfSeveral) {
  auto* player = dragon->Add<ClipPlayer>();
  player->AddClip("In", MakeClip(1, false, 0, 4, "in"));
  player->AddClip("Out", MakeClip(1, false, 4, 0));
  EXPECT_FALSE(player->Play("Nothing"));
  EXPECT_EQ(player->GetLength("Nothing"), 0);
  player->Show("Out");
  EXPECT_EQ(GetX(), 4);
  player->Play("In");
  Run(2);
  EXPECT_FLOAT_EQ(GetX(), 2);
  player->SetSpeed(2, "In");
  Run(1);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(GetX(), 4);
  EXPECT_THAT(listener->Heard, ElementsAre("in"));
}

TEST_F(AnimationTest, AClipBeginsAnewWhenItsObjectComesFromAPool) {
  dragon->Add<ClipPlayer>()->AddClip("In", MakeClip(1, false, 0, 4));
  for (int use = 0; use < 2; use++) {
    dragon->SetIsActive(false);
    dragon->SetIsActive(true);
    Run(3);
    EXPECT_FLOAT_EQ(GetX(), 3) << use;
  }
}

TEST_F(AnimationTest, ReadsStateMachinesFromFiles) {
  const auto read = [](const std::string& goal) {
    const std::string clip = R"({"type": "Clip", "length": 2, "events": [[0.4, "DoDamage"]],
      "tracks": [{"path": "Neck/Head", "moves": "Position", "keys": [[0, 0], [0.4, 30]]}]})";
    const std::string machine = R"({"type": "StateMachine", "parameters": [{"name": "hit"}],
      "layers": [{"states": [{"name": "Walk"}, {"name": "Hit", "plays": )" +
                                clip + R"(, "transitions": [{"to": "Walk", "after": 1}]}],
                  "fromAny": [{"to": ")" +
                                goal + R"(", "fade": 0, "when": [["hit"]]}]}]})";
    return std::dynamic_pointer_cast<StateMachine>(
        ReadRecord(Assets::Get(), Data::Parse(machine, "dragon.json")));
  };
  EXPECT_THROW(read("Fly"), FormatError);
  auto* animator = dragon->Add<Animator>();
  animator->SetMachine(read("Hit"));
  animator->SetTrigger("hit");
  Run(3);
  EXPECT_EQ(animator->GetState().Length, 2);
  EXPECT_EQ(GetX(), 30);
}

}  // namespace
}  // namespace Engine
