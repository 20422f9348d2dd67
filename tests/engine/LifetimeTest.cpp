#include <gmock/gmock.h>

#include "engine/core/math/Plane.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> calls;

Routine Note(std::string text) {
  calls.push_back(std::move(text));
  co_return;
}

Routine End(Ref<SceneObject> object) {
  Destroy(object);
  co_return;
}

class Worker : public Component {
 public:
  Routine Work(std::string text) {
    co_yield Seconds{1};
    calls.push_back(std::move(text));
  }
  void OnDisable() override { calls.push_back(Other ? "disable" : "disable alone"); }
  void OnDestroy() override { calls.push_back(Other ? "destroy" : "destroy alone"); }

  Ref<Worker> Other;
};

class LifetimeTest : public testing::Test {
 protected:
  LifetimeTest() { calls.clear(); }
  void RunFrame(double seconds) {
    clock.Advance(seconds);
    world.RunFrame();
  }

  ManualClock clock;
  World world{clock};
  Worker* host = Create("host")->Add<Worker>();
  Worker* view = Create("view")->Add<Worker>();
};

TEST_F(LifetimeTest, AMemberRoutineEndsWithItsObjectWhoeverRunsIt) {
  const auto direct = host->Run(view->Work("direct"));
  host->Run([](Routine nested) -> Routine {
    co_yield nested;
    calls.emplace_back("outer goes on");
  }(view->Work("nested")));
  Destroy(view->GetObject());
  calls.clear();
  RunFrame(0.1);
  EXPECT_TRUE(direct->IsDone());
  RunFrame(1);
  EXPECT_THAT(calls, ElementsAre("outer goes on"));
}

TEST_F(LifetimeTest, AStoppedRoutineNeitherResumesAfterANestedOneNorStartsAnother) {
  host->Run([](Ref<SceneObject> owner) -> Routine {
    co_yield End(owner);
    calls.emplace_back("resumed");
  }(host->GetObject()));
  view->Run([](Ref<SceneObject> owner) -> Routine {
    Destroy(owner);
    co_yield Note("started");
  }(view->GetObject()));
  EXPECT_THAT(calls, testing::Each(testing::EndsWith("alone")));
}

TEST_F(LifetimeTest, RoutinesAreStoppedByName) {
  host->Run(host->Work("download"), "download");
  host->Run(host->Work("other"), "other");
  host->StopRoutines("download");
  RunFrame(1);
  EXPECT_THAT(calls, ElementsAre("other"));
}

TEST_F(LifetimeTest, LastHooksFindTheWholeTreeInPlace) {
  view->GetObject()->SetParent(host->GetObject());
  view->Other = host;
  host->Other = view;
  Destroy(host->GetObject());
  EXPECT_THAT(calls, ElementsAre("disable", "disable", "destroy", "destroy"));
}

TEST_F(LifetimeTest, NeitherALongFrameNorTheBackgroundSkipsGameTime) {
  const Time& time = world.GetTime();
  RunFrame(600);
  EXPECT_EQ(time.GetNow(), Time::kLongestFrame);
  world.SetIsPaused(true);
  clock.Advance(600);
  world.SetIsPaused(false);
  RunFrame(0.25);
  EXPECT_EQ(time.GetDelta(), 0.25f);
  EXPECT_EQ(time.GetUnscaledNow(), 1200.25);
}

TEST(Plane, IsMetByRaysThatApproachIt) {
  const Plane floor{.Point = {0, 1, 0}};
  EXPECT_EQ(floor.Cast({{5, 4, 0}, {0, -1, 0}}), 3);
  EXPECT_FALSE(floor.Cast({{5, 4, 0}, {0, 1, 0}}));
  EXPECT_FALSE(floor.Cast({{5, 4, 0}, {1, 0, 0}}));
}

struct Control : Component {
  BOOST_DESCRIBE_CLASS(Control, (), (), (), ())
};
struct Undescribed : Control {};
struct WithoutBase : Control {
  BOOST_DESCRIBE_CLASS(WithoutBase, (), (), (), ())
};
struct Whole : Control {
  BOOST_DESCRIBE_CLASS(Whole, (Control), (), (), ())
};
struct TwoBelow : Whole {};
static_assert(Detail::KeepsInherited<Worker>() && Detail::KeepsInherited<Whole>());
static_assert(!Detail::KeepsInherited<Undescribed>() && !Detail::KeepsInherited<WithoutBase>() &&
              !Detail::KeepsInherited<TwoBelow>());

}  // namespace
}  // namespace Engine
