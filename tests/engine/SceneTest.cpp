#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> log;

/// Writes down every hook.
class Witness : public Component {
 public:
  std::string Name;
  Ref<Witness> Other;
  Event<> Woken;

 private:
  void Note(const char* hook) { log.push_back(GetObject()->GetName() + "." + hook); }
  void OnWake() override { Note("wake"); }
  void OnEnable() override { Note("enable"); }
  void OnStart() override { Note("start"); }
  void OnFrame() override { Note("frame"); }
  void OnLateFrame() override { Note("late"); }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override { Note("destroy"); }
  void Hear(const std::string& text) { log.push_back(text); }
  BOOST_DESCRIBE_CLASS(Witness, (), (Name, Other), (), (Hear))
};

class Early : public Component {
 public:
  static constexpr int kFrameOrder = -1;
  void OnFrame() override { log.push_back("early"); }
};

class SceneTest : public testing::Test {
 protected:
  SceneTest() { log.clear(); }
  std::vector<std::string> Take() { return std::exchange(log, {}); }
  void RunFrames(int count, double seconds = 0.1) {
    for (int i = 0; i < count; i++) {
      clock.Advance(seconds);
      world.RunFrame();
    }
  }
  ManualClock clock;
  World world{clock};
};

TEST_F(SceneTest, HooksRunInTheirOrder) {
  SceneObject* parent = Create("p");
  parent->SetIsActive(false);
  SceneObject* child = Create("c", parent);
  child->Add<Witness>();
  parent->Add<Witness>();
  Create("e")->Add<Early>();
  EXPECT_THAT(Take(), ElementsAre());
  parent->SetIsActive(true);
  EXPECT_THAT(Take(), ElementsAre("p.wake", "c.wake", "p.enable", "c.enable"));
  RunFrames(1);
  EXPECT_THAT(Take(), ElementsAre("p.start", "c.start", "early", "p.frame", "c.frame", "p.late", "c.late"));
  parent->Get<Witness>()->SetIsEnabled(false);
  parent->Get<Witness>()->SetIsEnabled(true);  // now behind the child
  Take();
  RunFrames(1);
  EXPECT_THAT(Take(), ElementsAre("early", "c.frame", "p.frame", "c.late", "p.late"));
  Destroy(parent);
  Destroy(parent);
  EXPECT_THAT(Take(), ElementsAre("p.disable", "p.destroy", "c.disable", "c.destroy"));
}

TEST_F(SceneTest, DestroyingTakesEffectAtOnce) {
  SceneObject* parent = Create("p");
  const Ref<SceneObject> child = Create("c", parent);
  const Ref<Witness> witness = child->Add<Witness>();
  const auto children = parent->GetChildren();
  for (SceneObject* one : children) Destroy(one);
  EXPECT_EQ(child, nullptr);
  EXPECT_EQ(witness, nullptr);
  EXPECT_EQ(parent->GetChildCount(), 0);
  EXPECT_EQ(children[0]->GetName(), "c") << "the memory lives until the frame ends";
  Destroy(parent, 0.25);
  RunFrames(2);
  EXPECT_FALSE(parent->IsGone());
  const Ref<SceneObject> later = parent;
  RunFrames(1);
  EXPECT_EQ(later, nullptr);
}

class Thrower : public Component {
 public:
  void OnWake() override { throw FormatError("wake"); }
  void OnFrame() override { throw FormatError("frame"); }
};

TEST_F(SceneTest, WhatAHookThrowsEndsOnlyThatHook) {
  Console::SetIsPrinting(false);
  SceneObject* object = Create("o");
  object->Add<Thrower>();
  object->Add<Witness>();
  RunFrames(1);
  Console::SetIsPrinting(true);
  EXPECT_THAT(Take(), ElementsAre("o.wake", "o.enable", "o.start", "o.frame", "o.late"));
}

TEST_F(SceneTest, CopiesLeadIntoThemselves) {
  SceneObject* original = Create("o");
  SceneObject* child = Create("c", original);
  SceneObject* outside = Create("x");
  Witness* top = original->Add<Witness>();
  Witness* below = child->Add<Witness>();
  top->Name = "kept";
  top->Other = below;
  below->Other = outside->Add<Witness>();
  child->GetTransform().SetLocalPosition({1, 2, 3});
  child->SetLayer(7);
  Take();

  SceneObject* copy = Copy(*original, outside);
  EXPECT_THAT(Take(), ElementsAre("o(Clone).wake", "c.wake", "o(Clone).enable", "c.enable"));
  Witness* copied = copy->Get<Witness>();
  EXPECT_EQ(copied->Name, "kept");
  EXPECT_EQ(copied->Other->GetObject(), copy->GetChild(0));
  EXPECT_EQ(copied->Other->Other, below->Other);
  EXPECT_EQ(copy->GetChild(0)->GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(copy->GetChild(0)->GetLayer(), 7);
}

TEST_F(SceneTest, SearchesGoDepthFirst) {
  SceneObject* root = Create("root");
  SceneObject* a = Create("a", root);
  SceneObject* inner = Create("x", a);
  SceneObject* direct = Create("x", root);
  inner->SetIsActive(false);
  inner->Add<Witness>();
  Witness* active = direct->Add<Witness>();
  EXPECT_EQ(root->FindBelow("x"), inner);
  EXPECT_EQ(root->FindChild("x"), direct);
  EXPECT_EQ(root->FindChild("a/x"), inner);
  EXPECT_EQ(root->FindBelow<Witness>(), active);
  EXPECT_EQ(root->FindAllBelow<Component>(Search::Everything).size(), 2u);
  EXPECT_EQ(inner->FindAbove<Witness>(), inner->Get<Witness>());
  EXPECT_EQ(FindObject("x"), direct);
  EXPECT_EQ(FindObject("root/a"), a);
  EXPECT_EQ(Find<Witness>(), active);
  Take();
  SendTo("root/x", "Hear", std::string("hello"));
  SendTo("nobody", "Hear");
  EXPECT_THAT(Take(), ElementsAre("hello"));
}

TEST_F(SceneTest, TurnsAndParents) {
  SceneObject* parent = Create("p");
  SceneObject* child = Create("c", parent);
  Transform& outer = parent->GetTransform();
  Transform& inner = child->GetTransform();
  const auto near = [](const Vector3& a, const Vector3& b) { return (a - b).GetLength() < 1e-4f; };

  outer.SetLocalEuler({0, 90, 0});
  EXPECT_TRUE(near(outer.GetForward(), Vector3::Right())) << "a positive turn goes towards the right";
  inner.SetLocalPosition({0, 0, 2});
  EXPECT_TRUE(near(inner.GetPosition(), {2, 0, 0}));
  outer.SetLocalPosition({0, 1, 0});
  EXPECT_TRUE(near(inner.GetPosition(), {2, 1, 0}));

  child->SetParent(nullptr);
  EXPECT_TRUE(near(inner.GetLocalPosition(), {2, 1, 0}));
  child->SetParent(parent, false);
  EXPECT_TRUE(near(inner.GetPosition(), {0, 2, -2}));

  for (const Vector3& angles : {Vector3(10, 20, 30), Vector3(300, 200, 100), Vector3(90, 40, 0)}) {
    inner.SetLocalEuler(angles);
    EXPECT_TRUE(near(Quaternion::FromEuler(inner.GetLocalEuler()) * Vector3(1, 2, 3),
                     Quaternion::FromEuler(angles) * Vector3(1, 2, 3)));
  }
  inner.SetLocalEuler({10, 350, 30});
  EXPECT_TRUE(near(inner.GetLocalEuler(), {10, 350, 30}));
  EXPECT_THROW(parent->SetParent(child), ArgumentError);
}

Routine Waits(std::string& text) {
  text += "a";
  co_yield NextFrame{};
  text += "b";
  co_yield Seconds{0};
  text += "c";
  co_yield EndOfFrame{};
  text += "d";
  co_yield Seconds{0.25};
  text += "e";
}

TEST_F(SceneTest, RoutinesFollowTheFrames) {
  std::string text;
  Component* host = Create("host")->Add<Early>();
  host->Run(Waits(text));
  const char* expected[] = {"ab", "abcd", "abcd", "abcd", "abcde"};
  for (const char* part : expected) {
    RunFrames(1);
    EXPECT_EQ(text, part);
  }
  text.clear();
  host->Run(Waits(text));
  host->SetIsEnabled(false);  // no matter
  RunFrames(1);
  host->GetObject()->SetIsActive(false);
  host->GetObject()->SetIsActive(true);
  RunFrames(5);
  EXPECT_EQ(text, "ab");
}

Routine StopsItself(std::shared_ptr<RunningRoutine>* handle, std::string* text) {
  co_yield NextFrame{};
  (*handle)->Stop();
  *text += "still ";
  co_yield NextFrame{};
  *text += "never";
}
Routine DestroysItsHost(Ref<SceneObject> host, std::string* text) {
  co_yield NextFrame{};
  Destroy(host);
  *text += "here";
  co_yield NextFrame{};
  *text += "never";
}
Routine Follows(std::shared_ptr<RunningRoutine> other, std::string* text) {
  co_yield other;
  *text += "!";
}

TEST_F(SceneTest, RoutinesMayEndThemselvesAndTheirHosts) {
  std::string text;
  Component* host = Create("host")->Add<Early>();
  Component* stays = Create("stays")->Add<Early>();
  std::shared_ptr<RunningRoutine> handle;
  handle = host->Run(StopsItself(&handle, &text));
  stays->Run(Follows(handle, &text));
  host->Run(DestroysItsHost(host->GetObject(), &text));
  RunFrames(3);
  EXPECT_EQ(text, "still !here");
}

TEST_F(SceneTest, GameTimeStandsStillAtScaleZero) {
  std::string text;
  Component* host = Create("host")->Add<Early>();
  host->Run(Waits(text));
  RunFrames(2);
  world.GetTime().SetScale(0);
  RunFrames(50);
  EXPECT_EQ(text, "abcd");
  EXPECT_EQ(world.GetTime().GetDelta(), 0);
  EXPECT_GT(world.GetTime().GetUnscaledDelta(), 0);
  world.GetTime().SetScale(3);
  RunFrames(1);
  EXPECT_EQ(text, "abcde");
}

class LoadsScenes : public SceneTest {
 protected:
  LoadsScenes() {
    world.GetScenes().SetNames({"first", "second"});
    world.GetScenes().SetSource([](const std::string& name) -> std::unique_ptr<SceneObject> {
      if (name == "missing") return nullptr;
      auto holder = std::make_unique<SceneObject>("");
      Create(name, holder.get())->Add<Witness>();
      return holder;
    });
  }
};

TEST_F(LoadsScenes, ReplaceAllButWhatIsKept) {
  Scenes& scenes = world.GetScenes();
  const Ref<SceneObject> kept = Create("kept");
  const Ref<SceneObject> other = Create("other");
  scenes.Keep(*kept);
  scenes.Load(0);
  RunFrames(1);
  EXPECT_THAT(Take(), ElementsAre("first.wake", "first.enable", "first.start", "first.frame", "first.late"));
  EXPECT_EQ(scenes.GetActive().GetName(), "first");
  EXPECT_TRUE(kept);
  EXPECT_FALSE(other);
  scenes.Load("second", SceneMode::Add);
  RunFrames(1);
  EXPECT_EQ(scenes.GetActive().GetName(), "first");
  EXPECT_TRUE(FindObject("second"));
  scenes.Unload("second");
  EXPECT_FALSE(FindObject("second"));
}

TEST_F(LoadsScenes, HoldBackTheActivation) {
  const auto load = world.GetScenes().LoadAsync("second");
  load->SetIsActivationAllowed(false);
  RunFrames(5);
  EXPECT_EQ(load->GetProgress(), 0.9f);
  EXPECT_THAT(Take(), ElementsAre());
  load->SetIsActivationAllowed(true);
  RunFrames(1);
  EXPECT_TRUE(load->IsDone());
  Console::SetIsPrinting(false);
  const auto missing = world.GetScenes().LoadAsync("missing");
  RunFrames(1);
  Console::SetIsPrinting(true);
  EXPECT_TRUE(missing->IsDone());
  EXPECT_TRUE(FindObject("second"));
}

}  // namespace
}  // namespace Engine
