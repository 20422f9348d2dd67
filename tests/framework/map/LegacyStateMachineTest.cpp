#include "framework/map/LegacyStateMachine.h"

#include <gmock/gmock.h>

namespace KT::Utils {
namespace {

class LegacyStateMachineTest : public testing::Test {
 protected:
  struct State final : ILegacyState {
    State(char name, std::string& log) : Name(name), Log(log) {}
    void OnStateLoad() override { Note("load"); }
    void OnStateUnload() override { Note("unload"); }
    void OnStateEnter() override { Note("enter"); }
    void OnStateExit() override { Note("exit"); }
    void Update() override { Note("update"); }
    void Note(const char* hook) { Log += std::string(hook) + ' ' + Name + "; "; }
    char Name;
    std::string& Log;
  };

  LegacyStateMachineTest() {
    for (const char name : {'a', 'b', 'c'}) Machine.AddState(name, std::make_shared<State>(name, Log));
    Machine.ChangeToState('a');
    Step();
  }

  /// What the hooks have noted since the last step.
  std::string Step() {
    Clock.Advance(0.2);
    World.RunFrame();
    Machine.Update();
    return std::exchange(Log, {});
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  std::string Log;
  LegacyStateMachine<char, int> Machine;
};

TEST_F(LegacyStateMachineTest, TheLastRequestTakesEffectAfterItsDelay) {
  Machine.ChangeToState('b');
  Machine.ChangeToState('c', 0.5f);
  EXPECT_EQ(Step(), "unload a; load b; unload a; load c; update a; ");
  EXPECT_EQ(Step(), "update a; ");
  EXPECT_EQ(Step(), "exit a; enter c; update c; ");
  Machine.Dispose();
  EXPECT_FALSE(Machine.ChangeToState('a'));
  EXPECT_EQ(Step(), "unload c; exit c; ");
}

TEST_F(LegacyStateMachineTest, AnUnknownStateDropsThePendingChangeAndAnUnknownTransitionKeepsIt) {
  Machine.SetTransition(1, 'c');
  Machine.SetTransition(1, 'a', 'b');
  EXPECT_TRUE(Machine.ChangeToStateWithTransition(1));
  EXPECT_FALSE(Machine.ChangeToStateWithTransition(2));
  Step();
  EXPECT_EQ(Machine.GetCurrentStateId(), 'b');
  EXPECT_TRUE(Machine.ChangeToStateWithTransition(1));
  EXPECT_FALSE(Machine.ChangeToState('x'));
  Step();
  EXPECT_EQ(Machine.GetCurrentStateId(), 'b');
}

}  // namespace
}  // namespace KT::Utils
