#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "framework/gui/control/UIStackController.h"

namespace Quarrow::GUIControl {
namespace {

using namespace Engine;
using enum UIViewController::ViewState;
using States = std::vector<UIViewController::ViewState>;
using Screen = Ref<UIViewController>;

struct TwoFrames final : UIViewAnimation {
  void Load(UIViewController&) override {}
  Routine Appear() override {
    co_yield NextFrame();
    co_yield NextFrame();
  }
  Routine Disappear() override { return Appear(); }
  void Reset() override {}
  std::shared_ptr<UIViewAnimation> Clone() const override { return std::make_shared<TwoFrames>(); }
};

struct Settings : UIViewController {
  BOOST_DESCRIBE_CLASS(Settings, (UIViewController), (), (), ())
};
struct SoundSettings final : Settings {
  BOOST_DESCRIBE_CLASS(SoundSettings, (Settings), (), (), ())
};

class ViewControllerTest : public testing::Test, public Watched {
 protected:
  template <class T = UIViewController>
  Screen MakeScreen(bool isAnimated = false) {
    T* screen = Create("screen")->Add<T>();
    if (isAnimated) screen->SetAnimation(std::make_shared<TwoFrames>());
    screen->ViewEvent.Add({this, [this](UIViewController&, auto state) { states.push_back(state); }});
    return screen;
  }
  void RunFrames(int count = 12) {
    for (int i = 0; i < count; i++) world.RunFrame();
  }
  States TakeStates() { return std::exchange(states, {}); }

  States states;
  ManualClock clock;
  World world{clock};
};

TEST_F(ViewControllerTest, WithoutAnAnimationChangesInsideTheCall) {
  const Screen screen = MakeScreen();
  screen->Hide(true);
  EXPECT_EQ(TakeStates(), States{}) << "there was nothing to hide";
  screen->Show();
  screen->Show();
  EXPECT_EQ(TakeStates(), (States{Appearing, Shown}));
  screen->Hide(true);
  EXPECT_EQ(TakeStates(), (States{Disappearing, Hidden, Destroying, Destroyed}));
  EXPECT_FALSE(screen);
}

TEST_F(ViewControllerTest, ASecondRequestJoinsTheRunningOne) {
  const Screen screen = MakeScreen(true);
  screen->Show();
  screen->Show();
  RunFrames();
  screen->Hide();
  screen->Hide(true);
  EXPECT_EQ(TakeStates(), (States{Appearing, Shown, Disappearing}));
  RunFrames();
  EXPECT_EQ(TakeStates(), (States{Hidden, Destroying, Destroyed}));
}

TEST_F(ViewControllerTest, AShowThatWasCutShortBeginsAgain) {
  const Screen screen = MakeScreen(true);
  screen->Show();
  screen->GetObject()->SetIsActive(false);
  screen->Show();
  RunFrames();
  EXPECT_EQ(screen->GetState(), Shown);
}

TEST_F(ViewControllerTest, ShowsItselfOnlyAtTheTopAndHidesWhenDestroyed) {
  const Screen top = MakeScreen(), child = MakeScreen();
  child->SetParent(top->GetObject());
  child->Load();
  RunFrames(1);
  EXPECT_EQ(child->GetParentController(), top.Get());
  EXPECT_EQ(TakeStates(), (States{Appearing, Shown}));
  Destroy(child->GetObject());
  TakeStates();
  Destroy(top->GetObject());
  EXPECT_EQ(TakeStates(), (States{Disappearing, Hidden}));
}

TEST_F(ViewControllerTest, TheFactoryTriesCreatorsThenTemplatesThenItsParent) {
  UIViewControllerFactory parent, factory(&parent);
  EXPECT_THROW(factory.Create<Settings>(), MissingComponentError);
  EXPECT_THROW(factory.Create<Settings>("GUI/PopupStack"), MissingComponentError);
  EXPECT_EQ(Find<UIStackController>(), nullptr);

  parent.Define<UIStackController>("GUI/PopupStack");
  factory.Define<UIStackController>([]() -> UIViewController* { return nullptr; });
  EXPECT_EQ(factory.Create<UIStackController>()->GetObject()->GetName(), "GUI/PopupStack");
  factory.Define(
      [](const ControllerType&) -> UIViewController* { return Create("own")->Add<UIStackController>(); });
  EXPECT_EQ(factory.Create<UIStackController>()->GetObject()->GetName(), "own");
}

/// With and without animations, one after the other and together.
class StackTest : public ViewControllerTest, public testing::WithParamInterface<std::tuple<bool, bool>> {
 protected:
  StackTest() {
    if (std::get<0>(GetParam())) stack.ChildAnimation = std::make_shared<TwoFrames>();
    stack.SetSimultaneousAnimations(std::get<1>(GetParam()));
  }
  template <class T = UIViewController>
  Screen Push() {
    const Screen screen = stack.Push(MakeScreen<T>().Get());
    RunFrames();
    return screen;
  }
  /// At rest, with exactly these screens, of which only the last is seen.
  void ExpectStack(const std::vector<Screen>& screens) {
    RunFrames();
    ASSERT_EQ(stack.GetCount(), std::ssize(screens));
    for (const Screen& screen : screens) EXPECT_EQ(screen->GetObject()->IsActive(), screen == screens.back());
    EXPECT_TRUE(screens.empty() ||
                (stack.GetTop() == screens.back().Get() && stack.GetTop()->GetState() == Shown));
    EXPECT_EQ(stack.GetObject()->FindChild("background")->IsActive(), !screens.empty());
    EXPECT_FALSE(stack.GetObject()->FindChild("blocker")->IsActive());
    EXPECT_EQ(stack.GetAction(), UIStackController::ActionType::None);
  }

  UIStackController& stack = *UIViewController::GetFactory().Create<UIStackController>("GUI/PopupStack");
};

INSTANTIATE_TEST_SUITE_P(All, StackTest, testing::Combine(testing::Bool(), testing::Bool()));

TEST_P(StackTest, PushesReplacesAndPops) {
  const Screen a = Push(), b = Push();
  ExpectStack({a, b});
  const Screen c = stack.Replace(MakeScreen()->GetObject());
  ExpectStack({a, c});
  EXPECT_EQ(b->GetState(), Hidden);
  c->Hide();
  ExpectStack({a});
  stack.Pop();
  ExpectStack({});
  EXPECT_FALSE(a || c);

  stack.PushBehind(b.Get());
  RunFrames();
  const Screen below = stack.PushBehind(MakeScreen().Get()), above = stack.PushImmediate(MakeScreen().Get());
  ExpectStack({below, b, above});
  stack.PopImmediate();
  ExpectStack({below, b});
  EXPECT_TRUE(above);
}

TEST_P(StackTest, PopsDownToAClassAPositionOrACheckpoint) {
  const Screen a = Push(), b = Push<Settings>();
  stack.SetCheckPoint("b");
  const Screen c = Push<SoundSettings>();
  Push();
  stack.PopUntil<Settings>();
  ExpectStack({a, b});
  stack.PopUntilCheckPoint("b");
  EXPECT_THROW(stack.PopUntilCheckPoint("other"), KeyNotFoundError);
  ExpectStack({a, b});
  Push();
  stack.PopUntilCheckPoint("b");
  ExpectStack({a});
  Push();
  stack.Clear();
  ExpectStack({});
  EXPECT_FALSE(a || b || c);
}

TEST_P(StackTest, ComesToRestWhicheverFrameInterruptsIt) {
  const Screen bottom = Push();
  for (int frames = 0; frames < 8; frames++) {
    SCOPED_TRACE(frames);
    const Screen popped = Push();
    stack.Pop();
    RunFrames(frames);
    const Screen pushed = stack.Push(MakeScreen().Get());
    RunFrames(frames);
    stack.Pop();
    ExpectStack({bottom});
    EXPECT_FALSE(popped || pushed);
  }
  Destroy(Push()->GetObject());
  ExpectStack({bottom});
}

TEST_P(StackTest, EndsAnActionOnceTheStackItselfIsAtRest) {
  stack.SetAnimation(std::make_shared<TwoFrames>());
  const auto finish = [this] {
    for (int frame = 0; stack.GetAction() != UIStackController::ActionType::None; frame++) {
      ASSERT_LT(frame, 20);
      RunFrames(1);
    }
  };
  stack.Push(MakeScreen().Get());
  finish();
  EXPECT_EQ(stack.GetState(), Shown);
  stack.Pop();
  finish();
  EXPECT_EQ(stack.GetState(), Hidden);
}

TEST_P(StackTest, StartsNothingWhileInactiveAndStillPopsAfterwards) {
  const Screen screen = Push();
  stack.GetObject()->SetIsActive(false);
  stack.Pop();
  stack.GetObject()->SetIsActive(true);
  ExpectStack({screen});
  screen->Hide();
  ExpectStack({});
}

}  // namespace
}  // namespace Quarrow::GUIControl
