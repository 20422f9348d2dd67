#include "framework/core/dependency/DependencyGraph.h"

#include <gtest/gtest.h>

#include "engine/core/Console.h"

namespace Quarrow::Dependency::Graph {
namespace {

struct IStore;
struct Store;
struct Shop;
using Builder = DependencyGraphBuilder;

TEST(DependencyGraph, TellsWhoCreatesWhom) {
  Builder::Reset();
  Builder::StartPhase(Phase::Install);
  Builder::Bind(typeid(IStore*), typeid(Store*), "");
  Builder::Bind(typeid(Shop*), typeid(Shop*), "");
  Builder::StartCreation(typeid(Shop*), "");
  Builder::StartCreation(typeid(Store*), "");
  Builder::Finalize(typeid(Store*), nullptr);
  Builder::Finalize(typeid(Store*));
  Builder::Finalize(typeid(Shop*));
  const Node& shop = *Builder::GetGraph().TryGetNode(typeid(Shop*), "");
  const Node& store = *Builder::GetGraph().TryGetNode(typeid(Store*), "");
  EXPECT_EQ(Builder::GetGraph().RootNodes, Node::List{const_cast<Node*>(&shop)});
  EXPECT_EQ(store.Instigator, &shop);
  EXPECT_EQ(store.ToString(), R"(##########
Store*

Quarrow::Dependency::Graph::(anonymous namespace)
Single: True

Creation:
Root: False
Instantiated: True
Null Values: True
Instigator: Shop*


History:
Bound IStore* on Install
Create  on Install

Dependencies:

Needed for;
Shop*

Implements:
IStore*

Aliases:

Defines:
##########)");
}

TEST(DependencyGraph, ReportsWhatItDoesNotKnow) {
  Builder::Reset();
  Engine::Console::SetIsPrinting(false);
  Builder::StartCreation(typeid(Shop*), "tag");
  EXPECT_EQ(Builder::GetCurrent()->GetClass(), "UndefinedType");
  Builder::Finalize(typeid(Shop*));
  Builder::Finalize(typeid(Shop*));
  Engine::Console::SetIsPrinting(true);
  EXPECT_THROW(Builder::StartSetup(typeid(Shop*), "tag"), Engine::InvalidOperationError);
}

}  // namespace
}  // namespace Quarrow::Dependency::Graph
