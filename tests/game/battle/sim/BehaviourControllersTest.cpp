#include "game/battle/sim/BehaviourControllers.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using BehaviourControllers = BattleFixture;

/// Writes down what it hears.
class Witness : public DragonBehaviourController {
 public:
  Witness(BattleDragonController* dragon, std::string_view name, std::string& log)
      : DragonBehaviourController(dragon, name), Log(log) {}
  using DragonBehaviourController::AddProperty;
  using DragonBehaviourController::QueueRemoval;
  using DragonBehaviourController::RemoveProperty;
  using DragonBehaviourController::UnRegisterStateChanges;

  void OnAttach() override {
    Log += GetModel()->GetBehavioursToAdd().back() == this ? "attach " : "too early ";
  }
  void Update(int) override { Log += std::string(GetBehaviourName()) + " "; }
  void OnHit(const HitInfo& info) override { Log += "hit" + std::to_string(int(info.Damage)) + " "; }
  void DragonStateWillChangeTo(DragonState newState) override {
    Log += "state" + std::to_string(static_cast<int>(newState)) + " ";
  }
  std::string& Log;
};

TEST_F(BehaviourControllers, JoinInTheNextStepAndAreHeardInTheirOrder) {
  std::string log;
  BattleDragonController* dragon = Place(0, 0, 500);
  auto* first = Attach<Witness>(dragon, "a", log);
  auto* second = Attach<Witness>(dragon, "b", log);
  first->AddProperty(BehaviourProperty::GetDamage);
  EXPECT_FALSE(dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::GetDamage));
  Step();
  EXPECT_EQ(log, "attach attach state2 state2 a b ");
  EXPECT_EQ(dragon->GetModel()->FindBehaviour<Witness>(), first);

  log.clear();
  dragon->Hit(HitOf(7));
  EXPECT_EQ(log, "hit7 hit7 ");
  EXPECT_EQ(Health(dragon), 1000);

  // What leaves is still consulted until the next step, and hears of state changes for good.
  first->QueueRemoval();
  EXPECT_TRUE(dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::GetDamage));
  Step();
  dragon->Hit(HitOf(7));
  EXPECT_EQ(Health(dragon), 993);
  log.clear();
  dragon->SetState(DragonState::Idle);
  EXPECT_EQ(log, "state5 state5 ");
  second->UnRegisterStateChanges();
  log.clear();
  dragon->SetState(DragonState::Moving);
  EXPECT_EQ(log, "state2 ");
}

TEST_F(BehaviourControllers, AddedAndRemovedInOneStepIsAbsent) {
  std::string log;
  BattleDragonController* dragon = Place(0, 0, 500);
  Attach<Witness>(dragon, "a", log)->QueueRemoval();
  Step();
  EXPECT_TRUE(dragon->GetModel()->GetBehaviours().empty());
}

TEST_F(BehaviourControllers, PropertiesCountLikeEntriesOfAList) {
  std::string log;
  BattleDragonController* dragon = Place(0, 0, 500);
  auto* witness = Attach<Witness>(dragon, "a", log);
  Step();
  witness->AddProperty(BehaviourProperty::Movement);
  witness->AddProperty(BehaviourProperty::Movement);
  witness->RemoveProperty(BehaviourProperty::Movement);
  EXPECT_TRUE(dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::Movement));
  witness->RemoveProperty(BehaviourProperty::Movement);
  EXPECT_FALSE(dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::Movement));
  witness->RemoveProperty(BehaviourProperty::Movement);
  EXPECT_FALSE(witness->Overrides(BehaviourProperty::Movement));
}

struct Listener : Engine::Watched {
  Listener(Notification<int>& event, std::string& log, char name) : Event(event), Log(log), Name(name) {}
  void Hear(int value) {
    Log += Name + std::to_string(value) + " ";
    if (Leaves) Event.Remove(Leaves, &Listener::Hear);
    if (Joins) Event.Add(std::exchange(Joins, nullptr), &Listener::Hear);
    if (Raises) std::exchange(Raises, false), Event(value + 1);
  }
  Notification<int>& Event;
  std::string& Log;
  char Name;
  Listener* Leaves = nullptr;
  Listener* Joins = nullptr;
  bool Raises = false;
};

TEST(Notification, CallsTheListenersOfTheMomentWhenTheRaiseBegan) {
  BattleStorage storage;
  Notification<int> event(storage);
  std::string log;
  Listener a(event, log, 'a'), b(event, log, 'b'), c(event, log, 'c');
  auto view = Engine::Make<Listener>(event, log, 'v');
  event.Add(&a, &Listener::Hear);
  event.Add({view.get(), &Listener::Hear});
  event.Add(&b, &Listener::Hear);
  a.Leaves = &b;
  a.Joins = &c;
  event(1);
  EXPECT_EQ(log, "a1 v1 b1 ");
  log.clear();
  a.Leaves = nullptr;
  a.Raises = true;
  event(2);
  EXPECT_EQ(log, "a2 a3 v3 c3 v2 c2 ");
  // A view that is gone hears nothing.
  log.clear();
  view.reset();
  event(4);
  EXPECT_EQ(log, "a4 c4 ");
  event.Remove(&a, &Listener::Hear);
  event.Remove(&c, &Listener::Hear);
  EXPECT_FALSE(event.HasListeners());
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
