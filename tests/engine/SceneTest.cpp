#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> log;

/// Writes down every hook, and does more in it when asked to.
class Witness : public Component {
 public:
  std::string Name;
  Ref<Witness> Other;
  std::map<std::string, std::function<void()>> Then;

 private:
  void Note(const char* hook) {
    log.push_back(GetObject()->GetName() + "." + hook);
    if (const auto then = Then.find(hook); then != Then.end()) then->second();
  }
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

class Fixed : public Component {
 public:
  ~Fixed() override { log.push_back("freed"); }
  void OnFixedStep() override { log.push_back("fixed"); }
};

class SceneTest : public testing::Test {
 protected:
  SceneTest() {
    log.clear();
    Console::SetIsPrinting(false);
  }
  ~SceneTest() override { Console::SetIsPrinting(true); }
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
  EXPECT_THAT(Take(), ElementsAre("p.disable", "c.disable", "p.destroy", "c.destroy"));
}

Routine WaitsTwice(Ref<SceneObject> other) {
  co_yield NextFrame{};
  log.push_back("routine");
  Destroy(other);
  co_yield EndOfFrame{};
  log.push_back("end of frame");
}

TEST_F(SceneTest, TheFrameHasItsOrder) {
  const std::pair<Event<>*, std::string> parts[] = {
      {&world.OnDraw, "draw"},         {&world.OnAnimation, "animation"}, {&world.OnTweens, "tweens"},
      {&world.OnSchedule, "schedule"}, {&world.OnTouches, "touches"},     {&world.OnMessages, "messages"}};
  Watched guard;
  for (const auto& [event, name] : parts) event->Add({&guard, [text = name] { log.push_back(text); }});
  SceneObject* fixed = Create("fixed");
  fixed->Add<Fixed>();
  Create("o")->Add<Witness>()->Run(WaitsTwice(fixed));
  world.Post([] { log.push_back("posted"); });
  Take();
  RunFrames(1, 0.03);
  EXPECT_THAT(Take(),
              ElementsAre("posted", "messages", "touches", "schedule", "o.start", "fixed", "o.frame",
                          "tweens", "routine", "animation", "o.late", "draw", "end of frame", "freed"));
}

TEST_F(SceneTest, HooksMayChangeWhatWakes) {
  SceneObject* parent = Create("p");
  parent->SetIsActive(false);
  std::map<std::string, Witness*> on;
  for (const char* name : {"a", "b", "c"}) on[name] = Create(name, parent)->Add<Witness>();
  on["a"]->Then["wake"] = [&] { Destroy(on["b"]->GetObject()); };
  on["c"]->Then["wake"] = [&] { on["c"]->GetObject()->SetIsActive(false); };
  on["a"]->Then["enable"] = [&] { Create("new", parent)->Add<Witness>(); };
  parent->SetIsActive(true);
  EXPECT_THAT(Take(), ElementsAre("a.wake", "c.wake", "a.enable", "new.wake", "new.enable"));
  on["c"]->GetObject()->SetIsActive(true);
  EXPECT_THAT(Take(), ElementsAre("c.enable"));
}

TEST_F(SceneTest, EachHookRunsOnceWhateverTheLastOnesDo) {
  const Ref<SceneObject> parent = Create("p"), child = Create("c", parent.Get()), other = Create("x");
  for (const auto& object : {parent, child, other}) object->Add<Witness>();
  auto* witness = child->Get<Witness>();
  SceneObject* dying = child.Get();
  witness->Then["disable"] = [&] {
    witness->SetIsEnabled(true);
    other->SetParent(dying);
  };
  witness->Then["destroy"] = [&] {
    Destroy(witness);
    Destroy(dying);
    Destroy(parent);
    dying->SetParent(nullptr);
  };
  Take();
  Destroy(child);
  EXPECT_THAT(Take(),
              ElementsAre("c.disable", "x.disable", "c.destroy", "p.disable", "p.destroy", "x.destroy"));
  for (const auto& object : {parent, child, other}) EXPECT_EQ(object, nullptr);
  RunFrames(2);

  SceneObject* gone = Create("gone");
  const Ref<SceneObject> late = Create("late");
  late->Add<Witness>();
  Destroy(gone);
  late->SetParent(gone);
  gone->SetParent(nullptr);
  RunFrames(1);
  EXPECT_THAT(Take(), ElementsAre("late.wake", "late.enable", "late.disable", "late.destroy"));
  EXPECT_EQ(late, nullptr);
}

TEST_F(SceneTest, CopiesComeFromAPoolAndGoBack) {
  const auto original = std::make_unique<SceneObject>("o");
  original->Add<Witness>();
  SceneObject* pool = Create("pool");
  pool->SetIsActive(false);
  Destroy(Copy(*original, pool));
  EXPECT_THAT(Take(), ElementsAre()) << "it never was awake";
  SceneObject* copy = Copy(*original);
  copy->SetParent(pool);
  copy->SetIsActive(false);
  copy->SetParent(nullptr);
  copy->SetIsActive(true);
  Destroy(copy);
  EXPECT_THAT(Take(), ElementsAre("o(Clone).wake", "o(Clone).enable", "o(Clone).disable", "o(Clone).enable",
                                  "o(Clone).disable", "o(Clone).destroy"));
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
  SceneObject* object = Create("o");
  object->Add<Thrower>();
  object->Add<Witness>();
  RunFrames(1);
  EXPECT_THAT(Take(), ElementsAre("o.wake", "o.enable", "o.start", "o.frame", "o.late"));
}

class Curious : public Component {
 public:
  Ref<Witness> Other;
  void OnWake() override { log.push_back("sees " + Other->Name); }
  BOOST_DESCRIBE_CLASS(Curious, (), (Other), (), ())
};

TEST_F(SceneTest, AllFieldsAreFilledBeforeTheFirstHook) {
  SceneObject original("o");
  auto* curious = original.Add<Curious>();
  curious->Other = Create("c", &original)->Add<Witness>();
  curious->Other->Name = "it";
  Copy(original);
  EXPECT_THAT(Take(), ElementsAre("sees it", "c.wake", "c.enable"));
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

Routine EndsAtOnce(std::function<void()> end, std::string* text) {
  end();
  *text += "first ";
  co_yield NextFrame{};
  *text += "never";
}

TEST_F(SceneTest, RoutinesMayBeStoppedByTheirFirstStretch) {
  std::string text;
  Component* host = Create("host")->Add<Early>();
  host->Run(EndsAtOnce([host] { host->StopRoutines(); }, &text));
  host->Run(EndsAtOnce(
      [host] {
        host->GetObject()->SetIsActive(false);
        host->GetObject()->SetIsActive(true);
      },
      &text));
  RunFrames(2);
  EXPECT_EQ(text, "first first ");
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

class Phone : public Component {
 public:
  void OnPause(bool isPaused) override { log.push_back(isPaused ? "pause" : "resume"); }
  void OnFocus(bool hasFocus) override { log.push_back(hasFocus ? "focus" : "no focus"); }
  void OnQuit() override { log.push_back("quit"); }
};

TEST_F(SceneTest, ComponentsHearOfTheBackgroundAndTheEnd) {
  Create("disabled")->Add<Phone>()->SetIsEnabled(false);
  world.SetHasFocus(false);
  for (const bool isPaused : {true, true, false}) world.SetIsPaused(isPaused);
  world.SetHasFocus(true);
  world.End();
  world.End();
  EXPECT_THAT(Take(), ElementsAre("no focus", "pause", "resume", "focus", "quit"));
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
  EXPECT_EQ(world.GetTime().GetSinceSceneLoad(), 0);
  EXPECT_THAT(Take(), ElementsAre("first.wake", "first.enable", "first.start", "first.frame", "first.late"));
  EXPECT_EQ(scenes.GetActive().GetName(), "first");
  EXPECT_TRUE(kept);
  EXPECT_FALSE(other);
  scenes.Load("second", SceneMode::Add);
  RunFrames(1);
  EXPECT_DOUBLE_EQ(world.GetTime().GetSinceSceneLoad(), 0.1) << "more of a scene is no new one";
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
  const auto missing = world.GetScenes().LoadAsync("missing");
  RunFrames(1);
  EXPECT_TRUE(missing->IsDone());
  EXPECT_TRUE(FindObject("second"));
}

}  // namespace
}  // namespace Engine
