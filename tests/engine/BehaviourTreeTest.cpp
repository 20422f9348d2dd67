#include "engine/behaviour/BehaviourTree.h"

#include <gtest/gtest.h>

#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

class Cat final : public Component {
 public:
  std::string Deeds;
  bool HasHunger = false;

 private:
  bool IsHungry() { return HasHunger; }
  void Purr() { Deeds += "purr "; }
  void Eat() { Deeds += "eat "; }
  void Sleep() { Deeds += "sleep "; }
  BOOST_DESCRIBE_CLASS(Cat, (), (), (), (IsHungry, Purr, Eat, Sleep))
};

ENGINE_REGISTER([] { Register<Cat>("Test.Cat"); });

constexpr char kTree[] = R"({"Test.Cat": {}, "BehaviourTree": {"root": "day", "interval": 1}, "children": [
  {"name": "day", "Sequence": {}, "children": [
    {"Sequence": {"isOptional": true}, "children": [
      {"ConditionalPredicate": {"predicateName": "IsHungry", "negate": true}},
      {"InvokeMethod": {"methodName": "Purr"}}]},
    {"Selector": {}, "children": [
      {"Sequence": {}, "children": [
        {"ConditionalPredicate": {"predicateName": "IsHungry"}},
        {"InvokeMethod": {"methodName": "Eat"}}]},
      {"InvokeMethod": {"methodName": "Sleep"}}]}]}]})";

class BehaviourTreeTest : public testing::Test {
 protected:
  /// What the cat does in so many frames of a quarter of a second.
  std::string Watch(int frames) {
    for (int i = 0; i < frames; i++) {
      clock.Advance(0.25);
      world.RunFrame();
    }
    return std::exchange(cat.Deeds, {});
  }

  ManualClock clock;
  World world{clock};
  Assets assets{OpenFolder("tests/engine")};
  Cat& cat = *Copy(*TemplateReader(assets).Read(Data::Parse(kTree, "cat")))->Get<Cat>();
  BehaviourTree& tree = *cat.Get<BehaviourTree>();
};

TEST_F(BehaviourTreeTest, TakesTheFirstBranchThatHoldsOnceInEachInterval) {
  EXPECT_EQ(Watch(1), "purr sleep ");
  cat.HasHunger = true;
  EXPECT_EQ(Watch(2), "");
  EXPECT_EQ(Watch(6), "eat eat ");
}

TEST_F(BehaviourTreeTest, AManualOnePassesWhenTickedUnlessItIsDisabled) {
  tree.SetIsManual(true);
  EXPECT_EQ(Watch(8), "");
  tree.Tick();
  tree.SetIsEnabled(false);
  tree.Tick();
  EXPECT_EQ(cat.Deeds, "purr sleep ");
}

}  // namespace
}  // namespace Engine
