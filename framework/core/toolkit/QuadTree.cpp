/*
 * Keeps objects in a tree of rectangles so that a query can pass over whole areas that it doesn't
 * touch. An insertion first grows the root until it covers the object, then descends to the
 * smallest node that contains it, splitting full leaves on the way; removals and moves fold sparse
 * quadrants back into their parent. The nodes' lists, the map from object to node and the
 * subscription to `BoundsChanged` must agree, so they change only together, in `AddToNode` and
 * `RemoveFromNode`. The private steps expect their caller to hold the lock.
 */
#include "framework/core/toolkit/QuadTree.h"

#include <cmath>

#include "engine/ui/DebugScreen.h"

namespace Quarrow::Utils {
namespace {

using Lock = std::lock_guard<std::recursive_mutex>;

/// Calls something for a node and all below it, each before its quadrants.
template <class Node, class F>
void ForEachNode(Node* node, const F& call) {
  if (!node) return;
  call(*node);
  for (const Direction direction : {Direction::NW, Direction::NE, Direction::SW, Direction::SE}) {
    ForEachNode(node->GetNode(direction), call);
  }
}

// Returns a copy, so `FoldBack` can change the nodes' lists while it goes through the result.
std::vector<IQuadObject*> CollectObjects(const QuadTreeNode& top) {
  std::vector<IQuadObject*> objects;
  ForEachNode(&top, [&objects](const QuadTreeNode& node) {
    objects.insert(objects.end(), node.GetObjects().begin(), node.GetObjects().end());
  });
  return objects;
}

// One infinite or NaN edge makes the whole sum non-finite. `Place` doubles the root until it
// covers the object, so bounds without a finite end must be stopped before that.
void RequireFinite(const QuadTreeRect& bounds) {
  if (!std::isfinite(bounds.GetLeft() + bounds.GetRight() + bounds.GetTop() + bounds.GetBottom())) {
    throw Engine::ArgumentError("An object in a quadtree needs finite bounds");
  }
}

}  // namespace

QuadTreeBase::QuadTreeBase(QuadTreeSize minLeafSize, int maxObjectsPerLeaf, bool sort,
                           std::atomic<int>& nextNodeId)
    : _nextNodeId(nextNodeId),
      _sort(sort),
      _minLeafSize(minLeafSize),
      _maxObjectsPerLeaf(static_cast<std::size_t>(std::max(0, maxObjectsPerLeaf))) {
  // Written as a negation so that NaN fails too. `CreateRoot` divides by this size, and it is what
  // ends the splitting.
  if (!(minLeafSize.GetWidth() > 0 && minLeafSize.GetHeight() > 0)) {
    throw Engine::ArgumentError("A leaf of a quadtree needs a size");
  }
}

void QuadTreeBase::Insert(IQuadObject* object) {
  const Lock lock(_lock);
  if (_objectToNode.contains(object)) return;
  RequireFinite(object->GetBounds());
  // Only an object without a number gets one, and moving keeps it. `Remove` drops it: if a and b
  // have 0 and 1, taking a out and putting it back gives it 2.
  if (_sort && _sortOrder.emplace(object, _nextSortId).second) _nextSortId++;
  Place(object);
}

void QuadTreeBase::Place(IQuadObject* object) {
  const QuadTreeRect bounds = object->GetBounds();
  if (!_root) CreateRoot(bounds);
  while (!_root->_bounds.Contains(bounds)) ExpandRoot(bounds);
  InsertInto(*_root, object);
}

void QuadTreeBase::CreateRoot(const QuadTreeRect& bounds) {
  // The smallest multiple of a leaf that covers the object; a point needs one leaf.
  const double leaves = std::max({1.0, std::ceil(bounds.GetWidth() / _minLeafSize.GetWidth()),
                                  std::ceil(bounds.GetHeight() / _minLeafSize.GetHeight())});
  // With leaves of 10 by 10, an object of 25 by 8 needs max(1, 3, 1) = 3 of them, so the root is
  // 30 by 30 and starts at the object's top left corner.
  _root = std::make_unique<Node>(_nextNodeId++,
                                 QuadTreeRect(bounds.GetX(), bounds.GetY(), _minLeafSize.GetWidth() * leaves,
                                              _minLeafSize.GetHeight() * leaves));
}

void QuadTreeBase::ExpandRoot(const QuadTreeRect& newBounds) {
  // The old root becomes the quadrant from which the new one reaches towards the new bounds.
  const QuadTreeRect old = _root->_bounds;
  // On a tie the root grows west or north; if the object still sticks out in the east or south,
  // the next round reaches that way. For example, a root of 30 by 30 at (0, 0) and an object at
  // (-5, 40) give a root of 60 by 60 at (-30, 0), with the old one as its NE quadrant.
  const bool growsEast = old.GetX() < newBounds.GetX();
  const bool growsSouth = old.GetY() < newBounds.GetY();
  auto root = std::make_unique<Node>(
      _nextNodeId++, QuadTreeRect(growsEast ? old.GetX() : old.GetX() - old.GetWidth(),
                                  growsSouth ? old.GetY() : old.GetY() - old.GetHeight(), old.GetWidth() * 2,
                                  old.GetHeight() * 2));
  SetUpChildren(*root);
  _root->_parent = root.get();
  // The index matches `Direction`: 1 stands for east, 2 for south. The old root replaces one of
  // the four fresh children, so the node still has all four.
  root->_nodes[(growsSouth ? 0u : 2u) + (growsEast ? 0u : 1u)] = std::move(_root);
  _root = std::move(root);
}

void QuadTreeBase::InsertInto(Node& node, IQuadObject* object) {
  const QuadTreeRect bounds = object->GetBounds();
  const auto findChild = [&node](const QuadTreeRect& area) -> Node* {
    for (const auto& child : node._nodes) {
      if (child && child->_bounds.Contains(area)) return child.get();
    }
    return nullptr;
  };
  // With a capacity of 4, the fifth object splits the leaf. A leaf too small to split gets no
  // children and simply takes more than its capacity.
  if (!node.HasChildNodes() && node._quadObjects.size() >= _maxObjectsPerLeaf) {
    SetUpChildren(node);
    // Goes through a copy, because `RemoveFromNode` erases from the list itself. Objects that
    // straddle a border between quadrants stay here.
    for (IQuadObject* present : std::vector<IQuadObject*>(node._quadObjects)) {
      if (Node* child = findChild(present->GetBounds())) {
        RemoveFromNode(present);
        InsertInto(*child, present);
      }
    }
  }
  if (Node* child = findChild(bounds)) {
    InsertInto(*child, object);
  } else {
    AddToNode(node, object);
  }
}

void QuadTreeBase::SetUpChildren(Node& node) const {
  const QuadTreeRect& bounds = node._bounds;
  const double width = bounds.GetWidth() / 2, height = bounds.GetHeight() / 2;
  // Does nothing when a half would be below the smallest leaf: with a minimum of 10, a node of 30
  // splits into 15s, but a 15 stays whole.
  if (_minLeafSize.GetWidth() > width || _minLeafSize.GetHeight() > height) return;
  for (std::size_t i = 0; i < node._nodes.size(); i++) {
    node._nodes[i] = std::make_unique<Node>(
        _nextNodeId++, QuadTreeRect(bounds.GetX() + (i % 2 ? width : 0), bounds.GetY() + (i / 2 ? height : 0),
                                    width, height));
    node._nodes[i]->_parent = &node;
  }
}

void QuadTreeBase::AddToNode(Node& node, IQuadObject* object) {
  node._quadObjects.push_back(object);
  _objectToNode[object] = &node;
  object->BoundsChanged.Add({this, &QuadTreeBase::OnObjectBoundsChanged});
}

// The node stays in the tree even when this empties it, so callers can still ask it for its
// parent. Throws for an object that isn't held, and so does `Remove`.
QuadTreeBase::Node& QuadTreeBase::RemoveFromNode(IQuadObject* object) {
  const auto held = _objectToNode.find(object);
  if (held == _objectToNode.end()) {
    throw Engine::KeyNotFoundError("QuadObject not found in dictionary for removal");
  }
  Node& node = *held->second;
  std::erase(node._quadObjects, object);
  _objectToNode.erase(held);
  object->BoundsChanged.Remove({this, &QuadTreeBase::OnObjectBoundsChanged});
  return node;
}

void QuadTreeBase::Remove(IQuadObject* object) {
  const Lock lock(_lock);
  _sortOrder.erase(object);
  FoldBack(RemoveFromNode(object)._parent);
}

void QuadTreeBase::FoldBack(Node* node) {
  for (; node; node = node->_parent) {
    const std::vector<IQuadObject*> objects = CollectObjects(*node);
    // Nodes further up hold at least as many objects, so none of them could fold either.
    if (objects.size() > _maxObjectsPerLeaf) return;
    for (IQuadObject* object : objects) {
      if (_objectToNode[object] == node) continue;
      RemoveFromNode(object);
      AddToNode(*node, object);
    }
    // The children may go only now that their objects are mapped to this node; earlier, the map
    // would point to destroyed nodes.
    for (auto& child : node->_nodes) child.reset();
  }
}

void QuadTreeBase::OnObjectBoundsChanged(IQuadObject* object) {
  const Lock lock(_lock);
  const Node& node = *_objectToNode.at(object);
  // In a node with quadrants the object is placed again even if it still fits, since it may now
  // fit into one of them.
  if (node._bounds.Contains(object->GetBounds()) && !node.HasChildNodes()) return;
  RequireFinite(object->GetBounds());
  // `Place` only adds nodes or hangs the root under a new one, so `node` remains valid until the
  // folding.
  RemoveFromNode(object);
  Place(object);
  // Only now is the parent known: the node may have been a root that had to grow.
  FoldBack(node._parent);
}

std::vector<IQuadObject*> QuadTreeBase::Query(const QuadTreeRect& bounds) const {
  const Lock lock(_lock);
  std::vector<IQuadObject*> found;
  const std::function<void(const Node*)> search = [&](const Node* node) {
    // Objects lie within their node's bounds, so a node outside the area rules out everything
    // below it.
    if (!node || !node->_bounds.IntersectsWith(bounds)) return;
    for (IQuadObject* object : node->_quadObjects) {
      if (object->GetBounds().IntersectsWith(bounds)) found.push_back(object);
    }
    for (const auto& child : node->_nodes) search(child.get());
  };
  search(_root.get());
  if (_sort) {
    std::sort(found.begin(), found.end(),
              [this](IQuadObject* a, IQuadObject* b) { return _sortOrder.at(a) < _sortOrder.at(b); });
  }
  return found;
}

int QuadTreeBase::GetSortOrder(IQuadObject* object) const {
  const Lock lock(_lock);
  const auto found = _sortOrder.find(object);
  return found == _sortOrder.end() ? -1 : found->second;
}

int QuadTreeBase::GetObjectCount() const {
  const Lock lock(_lock);
  return static_cast<int>(_objectToNode.size());
}

// The lock covers only the walk. The pointers hold until a later removal or move folds their nodes
// away.
std::vector<const QuadTreeNode*> QuadTreeBase::GetAllNodes() const {
  const Lock lock(_lock);
  std::vector<const QuadTreeNode*> nodes;
  ForEachNode(static_cast<const Node*>(_root.get()), [&nodes](const Node& node) { nodes.push_back(&node); });
  return nodes;
}

void QuadTreeBase::Draw() const {
  const auto line = [](QuadTreePoint from, QuadTreePoint to) {
    // The map's Y becomes the world's Z, at height 0.
    const auto place = [](QuadTreePoint point) {
      return Engine::Vector3(static_cast<float>(point.X), 0, static_cast<float>(point.Y));
    };
    Engine::DebugScreen::Get().DrawLine(place(from), place(to), {1, 0, 0, 1});
  };
  for (const QuadTreeNode* node : GetAllNodes()) {
    const QuadTreeRect& bounds = node->GetBounds();
    line(bounds.GetTopLeft(), bounds.GetTopRight());
    line(bounds.GetTopLeft(), bounds.GetBottomLeft());
    line(bounds.GetBottomLeft(), bounds.GetBottomRight());
    line(bounds.GetBottomRight(), bounds.GetTopRight());
  }
}

}  // namespace Quarrow::Utils
