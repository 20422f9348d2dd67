#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "engine/scene/World.h"
#include "framework/core/scheduling/ActionDelayer.h"
#include "framework/core/scheduling/EngineCoroutineRunnerExtensions.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/core/scheduling/ISimulateable.h"
#include "framework/core/scheduling/PriorityCoroutineAction.h"
#include "framework/core/scheduling/StepCallback.h"
#include "framework/core/scheduling/Timer.h"

namespace Quarrow::Utils {
namespace {

struct RoutineTools : testing::Test, Engine::Watched {
  ~RoutineTools() override { SingletonState::ResetAll(); }
  void RunFrame(double seconds = 0.1) {
    Clock.Advance(seconds);
    World.RunFrame();
  }
  std::string Take() { return std::exchange(Log, {}); }
  void Note() { Log += "!"; }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  std::string Log;
};

Engine::Routine Work(std::string& log, std::string name, int frames) {
  log += name + "(";
  for (int i = 0; i < frames; i++) co_yield Engine::NextFrame{};
  if (name == "x") throw std::runtime_error("logged");
  log += name + ")";
}

TEST_F(RoutineTools, LevelsOfRoutinesWaitForEachOther) {
  auto* runner = Engine::Create("runner")->Add<EngineUpdateRunner>();
  PriorityCoroutineAction action(runner);
  const auto add = [&](int priority, const char* name, int frames) {
    action.Add(priority, {this, [this, name, frames] { return Work(Log, name, frames); }});
  };
  add(1, "a", 0);
  add(2, "b", 2);
  add(2, "x", 1);
  PriorityCoroutineAction copy = action;
  action.Add({this, [this](int priority) { return Work(Log, std::to_string(priority), 1); }});
  Engine::Console::SetIsPrinting(false);
  action.Run();
  EXPECT_EQ(Take(), "2(b(x(");
  RunFrame();
  EXPECT_EQ(Take(), "2)");
  RunFrame();
  EXPECT_EQ(Take(), "b)1(a(a)");
  RunFrame();
  EXPECT_EQ(Take(), "1)");
  copy.Run();
  for (int i = 0; i < 3; i++) RunFrame();
  EXPECT_EQ(Take(), "b(x(b)a(a)");
  Engine::Console::SetIsPrinting(true);
}

TEST_F(RoutineTools, TheImmediateRunnerEndsEverythingInTheCall) {
  ImmediateCoroutineRunner runner;
  EXPECT_TRUE(runner.StartCoroutine(Work(Log, "a", 3))->IsDone());
  EXPECT_EQ(Log, "a(a)");
}

TEST_F(RoutineTools, AWaitForRealSecondsLastsHoweverOftenItIsStepped) {
  World.GetTime().SetScale(0);
  EXPECT_FALSE(CoroutineUtils::WaitForRealSeconds(0).Step());
  Engine::Routine wait = CoroutineUtils::WaitForRealSeconds(1);
  for (int i = 0; i < 3; i++) EXPECT_TRUE(wait.Step());
  RunFrame(0.75);
  EXPECT_TRUE(wait.Step());
  RunFrame(0.5);
  EXPECT_FALSE(wait.Step());
}

TEST_F(RoutineTools, TheRunnerTicksItsSchedulerWithTheTimeOfTheFrame) {
  struct Ticker : IDeltaUpdateable, Watched {
    void Update(float elapsed) override { Elapsed = elapsed; }
    float Elapsed = -1;
  } scaled, unscaled;
  auto* runner = Engine::Create("runner")->Add<EngineUpdateRunner>();
  runner->Add(&scaled, UpdateableTimeMode::GameTimeScaled, -1);
  runner->Add(&unscaled, UpdateableTimeMode::GameTimeUnscaled, -1);
  for (const float scale : {1.0f, 2.0f, 0.0f}) {
    World.GetTime().SetScale(scale);
    RunFrame(0.25);
    EXPECT_EQ(scaled.Elapsed, 0.25f * scale);
    EXPECT_EQ(unscaled.Elapsed, scale == 0 ? 0 : 0.25f);
  }
  scaled.Elapsed = -1;
  runner->SetIsEnabled(false);
  RunFrame();
  EXPECT_EQ(scaled.Elapsed, -1);
}

TEST_F(RoutineTools, ActionsAreDelayedInGameTimeOrRealTime) {
  const auto fire = [this](float seconds, bool isGameTime) {
    ActionDelayer::GetInstance()->FireActionWithDelay({this, &RoutineTools::Note}, seconds, isGameTime);
  };
  fire(0, false);
  EXPECT_EQ(Take(), "!");
  World.GetTime().SetScale(0);
  fire(1, true);
  fire(1, false);
  RunFrame(0.9);
  EXPECT_EQ(Take(), "");
  RunFrame(0.2);
  EXPECT_EQ(Take(), "!");
  World.GetTime().SetScale(1);
  RunFrame(1.1);
  EXPECT_EQ(Take(), "!");
}

TEST_F(RoutineTools, ATimerMeasuresGameTime) {
  Timer timer;
  EXPECT_TRUE(timer.IsFinished());
  timer.Wait(1);
  RunFrame(0.5);
  EXPECT_TRUE(timer.IsWaiting());
  EXPECT_FLOAT_EQ(timer.GetDeltaNormalized(), 0.5f);
  RunFrame(0.75);
  EXPECT_TRUE(timer.IsFinished());
  EXPECT_EQ(timer.GetDeltaNormalized(), 1);
  timer.Cancel();
  EXPECT_FALSE(timer.IsFinished() || timer.IsWaiting());
  EXPECT_FLOAT_EQ(timer.GetDelta(), 1.25f);
}

TEST_F(RoutineTools, ScenesAreLoadedWithOrWithoutProgress) {
  using namespace EngineCoroutineRunnerExtensions;
  World.GetScenes().SetSource([](const std::string& name) {
    return name == "map" ? std::make_unique<Engine::SceneObject>("") : nullptr;
  });
  World.GetScenes().SetNames({"map"});
  auto* runner = Engine::Create("runner")->Add<EngineUpdateRunner>();
  World.GetScenes().Keep(*runner->GetObject());
  const SceneCallback finished(this, [this](Engine::SceneLoad& load) { Log += load.IsDone() ? "!" : "."; });
  LoadSceneAsync(*runner, "map", finished);
  LoadSceneAsyncProgress(*runner, 0, finished);
  for (int i = 0; i < 3; i++) RunFrame();
  EXPECT_EQ(Take(), "!!");
  LoadSceneAsyncProgress(*runner, 0, Engine::SceneMode::Add, finished);
  for (int i = 0; i < 3; i++) RunFrame();
  EXPECT_EQ(Take(), "..!");
}

class Recipe : public Engine::Resource {
 public:
  int Eggs = 0;
  BOOST_DESCRIBE_CLASS(Recipe, (), (Eggs), (), ())
};
ENGINE_REGISTER([] { Engine::Register<Recipe>("Tests.Recipe"); });

/// Files to download, in a folder that goes with the test.
struct Downloads : RoutineTools {
  Downloads() { Engine::Folders::SetBelow(folder); }
  ~Downloads() override {
    Engine::Folders::Set(before);
    std::filesystem::remove_all(folder);
  }
  /// Runs frames until something was written down.
  std::string Await() {
    for (int i = 0; i < 1000 && Log.empty(); i++) RunFrame();
    return Take();
  }
  std::string name = "/tmp/downloads-XXXXXX";
  const std::filesystem::path folder = mkdtemp(name.data());
  const Engine::Folders before = Engine::Folders::Get();
  EngineUpdateRunner* runner = Engine::Create("runner")->Add<EngineUpdateRunner>();
};

TEST_F(Downloads, GivePicturesOrSayWhatWentWrong) {
  // Two pixels.
  constexpr std::string_view kPicture =
      "89504e470d0a1a0a0000000d49484452000000020000000108020000007b40e8dd0000000d49444154789c63f8cfc000440008"
      "fe01ff"
      "c69e79f70000000049454e44ae426082";
  std::string png;
  for (std::size_t i = 0; i < kPicture.size(); i += 2) {
    png += static_cast<char>(std::stoi(std::string(kPicture.substr(i, 2)), nullptr, 16));
  }
  Engine::WriteFile(folder / "picture", png);
  Engine::WriteFile(folder / "text", "no picture");
  const auto load = [&](const char* file) {
    EngineCoroutineRunnerExtensions::DownloadTexture(
        *runner, "file://" + (folder / file).string(),
        {this, [this](const std::shared_ptr<Engine::Texture>& texture, const Base::Error& error) {
           Log += texture ? std::to_string(texture->GetWidth()) : error.Msg;
         }});
    return Await();
  };
  EXPECT_EQ(load("picture"), "2");
  EXPECT_EQ(load("text"), "Could not load texture.");
  EXPECT_NE(load("missing"), "");
}

TEST_F(Downloads, BringBundlesOfAssets) {
  Engine::WriteFile(folder / "content/cake.json", R"({"type": "Tests.Recipe", "Eggs": 3})");
  Engine::WriteFile(folder / "content/notes.txt", "none");
  const std::string url = "file://" + (folder / "food").string();
  Engine::WriteFile(folder / "food", Engine::PackArchive(*Engine::OpenFolder(folder / "content")));

  const auto load = [&](const AssetBundleDef& def) {
    EngineCoroutineRunnerExtensions::DownloadBundle<Recipe>(
        *runner, def,
        {this, [this](const std::vector<std::shared_ptr<Recipe>>& recipes, const Base::Error& error) {
           for (const auto& recipe : recipes) Log += recipe ? std::to_string(recipe->Eggs) : "-";
           if (error.HasError()) Log += "error";
         }});
    return Await();
  };
  EXPECT_EQ(load({url, 1, "cake", false}), "3");
  std::filesystem::remove(folder / "food");
  EXPECT_EQ(load({url, 1, "", true}), "3-");
  EXPECT_EQ(load({url, 1, "pie", false}), "-");
  EXPECT_EQ(load({url, 2, "", true}), "error");
}

TEST_F(RoutineTools, StepsJoinInOneCallback) {
  // r: ready, s: the next step
  for (const auto& [order, added] :
       std::map<std::string, int>{{"ssr", 2}, {"srs", 2}, {"rss", 2}, {"r", 0}}) {
    auto builder = std::make_unique<StepCallbackBuilder>(Engine::Callback<void()>(this, &RoutineTools::Note));
    std::vector<Engine::Callback<void()>> steps;
    for (int i = 0; i < added; i++) steps.push_back(builder->Add());
    for (const char call : order) {
      EXPECT_EQ(Take(), "") << order;
      if (call == 'r') {
        builder->Ready();
        EXPECT_THROW(builder->Add(), Engine::InvalidOperationError);
        builder.reset();
      } else {
        steps.back()();
        steps.pop_back();
      }
    }
    EXPECT_EQ(Take(), "!") << order;
  }
}

TEST(SimulateableUtils, FindsTheEarliestTimeThatIsOne) {
  struct Sim : ISimulateable {
    explicit Sim(std::int64_t key) : Key(key) {}
    void Simulate(std::int64_t) override {}
    std::int64_t GetKeyTimestamp() const override { return Key; }
    std::int64_t Key;
  };
  Sim never(0), late(50), early(20);
  EXPECT_EQ(SimulateableUtils::KeyTimestamp<Sim>({&never, &late, &early, &never}), 20);
  EXPECT_EQ(SimulateableUtils::KeyTimestamp<Sim>({&never}), 0);
  EXPECT_EQ(SimulateableUtils::KeyTimestamp<Sim>({}), 0);
}

// ---- the singleton ----

std::string singletonHooks;

class Lone : public SceneBehaviourSingleton<Lone> {
  void SingletonAwakened() override {
    singletonHooks += "a";
    EXPECT_EQ(GetInstance(), this);
  }
  void SingletonStarted() override { singletonHooks += "s"; }
  void SingletonDestroyed() override { singletonHooks += "d"; }

  BOOST_DESCRIBE_CLASS(Lone, (SingletonBehaviour), (), (), ())
};

TEST_F(RoutineTools, ThereIsOneSingletonAndItIsMadeOnDemand) {
  singletonHooks.clear();
  Lone* lone = Lone::GetInstance();
  EXPECT_EQ(singletonHooks, "a");
  EXPECT_EQ(lone->GetObject()->GetName(), "__Lone (Singleton)");
  const Engine::Ref<Lone> second = Engine::Create("second")->Add<Lone>();
  EXPECT_FALSE(second);
  EXPECT_NE(Engine::FindObject("second"), nullptr);
  World.GetScenes().SetSource([](const std::string&) { return std::make_unique<Engine::SceneObject>(""); });
  World.GetScenes().Load("next");
  RunFrame();
  EXPECT_EQ(Lone::GetInstance(), lone);
  Engine::Destroy(lone->GetObject());
  EXPECT_EQ(singletonHooks, "asd");
  EXPECT_EQ(Lone::GetInstance(), nullptr);
  Lone* other = Engine::Create("other")->Add<Lone>();
  RunFrame();
  EXPECT_EQ(Lone::GetInstance(), other);
  EXPECT_EQ(singletonHooks, "asd");
}

TEST_F(RoutineTools, ASingletonOfASceneOutlivesIt) {
  World.GetScenes().SetSource([](const std::string& name) {
    auto scene = std::make_unique<Engine::SceneObject>("");
    for (const char* child : {"before", "lone", "after"}) {
      auto* object = std::make_unique<Engine::SceneObject>(child).release();
      object->SetParent(scene.get());
      if (name == "first" && object->GetName() == "lone") object->Add<Lone>();
    }
    return scene;
  });
  World.GetScenes().Load("first");
  RunFrame();
  const Engine::Ref<Lone> lone = Lone::GetInstance();
  EXPECT_TRUE(Engine::FindObject("after")->IsActiveInHierarchy());
  World.GetScenes().Load("second");
  RunFrame();
  EXPECT_TRUE(lone);
  EXPECT_EQ(Lone::GetInstance(), lone.Get());
}

}  // namespace
}  // namespace Quarrow::Utils
