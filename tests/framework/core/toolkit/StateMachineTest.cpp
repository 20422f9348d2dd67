/*
 * Checks the order of the state hooks in StateMachine and the dispatch of actions in
 * ActionHandler. A state writes its letter and a sign for the hook to one shared string: + load, -
 * unload, ( enter, ) exit, . update. Step moves the clock, runs a world frame, then updates the
 * machine, and hands back what was written since the last step.
 */
#include "framework/core/toolkit/StateMachine.h"

#include <gtest/gtest.h>

#include "framework/core/toolkit/ActionHandler.h"

namespace Quarrow::Utils {
namespace {

std::string hooks;

template <char Name>
struct Letter : IState {
  std::shared_ptr<IState> Clone() const override { return std::make_shared<Letter>(); }
  void Note(const char* hook) {
    hooks += Name;
    hooks += hook;
  }
  void OnStateLoad() override { Note("+"); }
  void OnStateUnload() override { Note("-"); }
  void OnStateEnter() override { Note("("); }
  void OnStateExit() override { Note(")"); }
  void Update() override { Note("."); }
};
using A = Letter<'a'>;
using B = Letter<'b'>;
using C = Letter<'c'>;

class StateMachineTest : public testing::Test {
 protected:
  StateMachineTest() {
    hooks.clear();
    Machine.DefineState(std::make_shared<A>());
    Machine.DefineState<B>(std::make_shared<B>());
    Machine.DefineState(std::make_shared<C>());
  }
  std::string Step(double seconds = 0.2) {
    Clock.Advance(seconds);
    World.RunFrame();
    Machine.Update();
    return std::exchange(hooks, {});
  }
  Engine::ManualClock Clock;
  Engine::World World{Clock};
  StateMachine<std::string> Machine;
};

TEST_F(StateMachineTest, SwitchesInsideItsUpdateOnceTheDelayIsOver) {
  struct Undefined {};
  EXPECT_FALSE(Machine.ChangeToState<Undefined>());
  Machine.ChangeToState<A>();
  EXPECT_EQ(Step(), "a+a(a.");
  EXPECT_EQ(Machine.GetLastStateType(), StateClass());
  Machine.ChangeToState<B>(0.5f);
  EXPECT_TRUE(Machine.IsInTransition());
  // The request itself unloads a and loads b, while a goes on updating. At 0.2 s a step the 0.5 s
  // are over in the third, at 0.6, and only then come exit and enter.
  EXPECT_EQ(Step(), "a-b+a.");
  EXPECT_EQ(Step(), "a.");
  EXPECT_EQ(Step(), "a)b(b.");
  EXPECT_EQ(Machine.GetLastStateType(), StateClass(typeid(A)));
  Machine.ChangeToState<A>();
  Machine.ChangeToState<C>();  // the first request is forgotten
  // Each request runs unload and load, so b is unloaded twice, and the replaced a is loaded but
  // not entered.
  EXPECT_EQ(Step(), "b-a+b-c+b)c(c.");
  Machine.ChangeToState<A>();
  Machine.Dispose();
  // There is no Step here: the request and Dispose write at once. Dispose unloads and exits the
  // current c, while the waiting a gets no further hook.
  EXPECT_EQ(hooks, "c-a+c-c)");
  EXPECT_EQ(Machine.GetCurrentState(), nullptr);
}

TEST_F(StateMachineTest, TheTransitionOfAStateGoesBeforeTheCommonOne) {
  Machine.DefineTransition<A, B>("next");
  Machine.DefineTransition<C>("next");
  Machine.ChangeToState<A>();
  // A has its own transition to B; B has none for this name and takes the common one to C.
  for (const StateClass expected : {StateClass(typeid(A)), StateClass(typeid(B)), StateClass(typeid(C))}) {
    Step();
    EXPECT_EQ(Machine.GetCurrentStateType(), expected);
    EXPECT_TRUE(Machine.ChangeToStateWithTransition("next"));
  }
  EXPECT_FALSE(Machine.ChangeToStateWithTransition("other"));
}

struct Plain : Engine::Described {};
struct Adding : Engine::Described, IAppliable<int> {
  void Apply(int& state) override { state += 1; }
};
struct AddingMore : Adding {};

TEST(ActionHandler, HandsAnActionToEveryTypeThatItIs) {
  struct Guard : Engine::Watched {
  } guard;
  struct Doubling : IActionHandler<int, Adding> {
    void HandleAction(int& state, Adding&) override { state *= 2; }
  };
  ActionHandler<int> handler;
  const auto doubling = std::make_shared<Doubling>();
  const ActionHandler<int>::Action<Adding> minusOne(&guard, [](int& state, Adding&) { state -= 1; });
  handler.Register<Adding>(minusOne);
  handler.Register<Adding>(doubling);

  AddingMore action;
  Plain plain;
  int state = 4;
  EXPECT_TRUE(handler.HandleAction(state, &action));
  // The action applies itself first, then doubling runs before minusOne although it was registered
  // later; in order of registration the result would be 8.
  EXPECT_EQ(state, (4 + 1) * 2 - 1);
  EXPECT_FALSE(handler.HandleAction(state, &plain));
  EXPECT_FALSE(handler.HandleAction(state, nullptr));
  handler.Unregister<Adding>(doubling);
  handler.Unregister<Adding>(minusOne);
  // Actions that apply themselves are handled without a Register here, so this entry has to go too
  // before nothing handles them.
  handler.Unregister<IAppliable<int>>();
  EXPECT_FALSE(handler.HandleAction(state, &action));
}

}  // namespace
}  // namespace Quarrow::Utils
