/*
 * Checks how a quadtree of rectangles grows, splits, answers queries and folds back. The tree
 * holds pointers to houses that the test owns, and a house that moves reports it through
 * BoundsChanged, on which the tree files it anew. The constructor takes the smallest node size and
 * the number of objects a leaf may hold.
 */
#include "framework/core/toolkit/QuadTree.h"

#include <gmock/gmock.h>

namespace Quarrow::Utils {
namespace {

using testing::ElementsAre;

struct House : IQuadObject {
  House(double x, double y, double width = 1, double height = 1) : Bounds(x, y, width, height) {}
  QuadTreeRect GetBounds() const override { return Bounds; }
  void MoveTo(double x, double y) {
    // The new bounds have to be in place before the notice, because the tree reads them back from
    // the object.
    Bounds = {x, y, Bounds.GetWidth(), Bounds.GetHeight()};
    BoundsChanged(this);
  }
  QuadTreeRect Bounds;
};

TEST(QuadTree, GrowsTowardsWhatIsPutIn) {
  QuadTree<House> tree({10, 10}, 4);
  House first(10, 20, 35, 12), east(60, 70), west(5, 15);
  tree.Insert(&first);
  EXPECT_EQ(tree.GetRoot()->GetBounds(), QuadTreeRect(10, 20, 40, 40));
  tree.Insert(&east);
  EXPECT_EQ(tree.GetRoot()->GetBounds(), QuadTreeRect(10, 20, 80, 80));
  // West lies left of and above the root, so the root becomes the lower right quarter of one twice
  // its size: 10 - 80 = -70 and 20 - 80 = -60.
  tree.Insert(&west);
  EXPECT_EQ(tree.GetRoot()->GetBounds(), QuadTreeRect(-70, -60, 160, 160));
  EXPECT_THAT(tree.Query({0, 0, 100, 100}), testing::UnorderedElementsAre(&first, &east, &west));
}

TEST(QuadTree, SplitsMovesAndFoldsBack) {
  QuadTree<House> tree({10, 10}, 4, true);
  House middle(15, 15, 10, 10);
  std::vector<std::unique_ptr<House>> corners;
  House frame(0, 0, 40, 40);
  tree.Insert(&frame);
  tree.Insert(&middle);
  // The fifth object is one more than a leaf holds, so the root splits into quarters of 20. frame
  // and middle (15 to 25) cross the lines between them and stay in the root.
  for (const double x : {1, 30, 31}) tree.Insert(corners.emplace_back(std::make_unique<House>(x, 1)).get());
  EXPECT_EQ(tree.GetNodeCount(), 5);
  EXPECT_THAT(tree.GetRoot()->GetObjects(), ElementsAre(&frame, &middle));
  EXPECT_THAT(tree.Query({29, 0, 5, 5}), ElementsAre(&frame, corners[1].get(), corners[2].get()));
  EXPECT_THAT(tree.Query({0, 2, 2, 1}), ElementsAre(&frame)) << "touching is no overlap";

  corners[1]->MoveTo(1, 38);
  EXPECT_THAT(tree.Query({0, 37, 5, 3}), ElementsAre(&frame, corners[1].get()));
  // The order counts insertions from 0 and survives the move.
  EXPECT_EQ(tree.GetSortOrder(corners[1].get()), 3);

  tree.Remove(corners[2].get());
  EXPECT_EQ(tree.GetNodeCount(), 1);
  EXPECT_EQ(tree.GetObjectCount(), 4);
  EXPECT_THROW(tree.Remove(corners[2].get()), Engine::KeyNotFoundError);
}

TEST(QuadTree, FoldsBackARootThatGrewForAMove) {
  QuadTree<House> tree({10, 10}, 4);
  House house(0, 0);
  tree.Insert(&house);
  house.MoveTo(100, 100);
  EXPECT_EQ(tree.GetNodeCount(), 1);
  EXPECT_THROW(house.MoveTo(std::nan(""), 0), Engine::ArgumentError);
}

TEST(QuadTree, SizesAreNeverNegative) {
  EXPECT_THROW(QuadTreeRect(0, 0, -1, 0), Engine::ArgumentError);
  QuadTreeRect rect(-5, 2, 10, 3);
  EXPECT_THROW(rect.SetWidth(-1), Engine::ArgumentError);
  EXPECT_EQ(rect.GetBottomRight(), (QuadTreePoint{5, 5}));
  QuadTreeRect empty = QuadTreeRect::Empty();
  // Emptiness is tested before the value, hence the other error type.
  EXPECT_THROW(empty.SetHeight(-1), Engine::InvalidOperationError);
}

}  // namespace
}  // namespace Quarrow::Utils
