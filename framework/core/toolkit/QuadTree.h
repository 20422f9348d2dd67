#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "framework/core/toolkit/QuadTreeGeometry.h"

namespace Quarrow::Utils {

enum class Direction : int { NW = 0, NE = 1, SW = 2, SE = 3 };

/// Something that stands on a map and may move.
struct IQuadObject {
  virtual ~IQuadObject() = default;
  virtual QuadTreeRect GetBounds() const = 0;
  /// Raised by the object, with itself, after its bounds have changed.
  Engine::Event<IQuadObject*> BoundsChanged;
};

/// A part of the map, with the objects that fit into none of its quadrants.
class QuadTreeNode {
 public:
  QuadTreeNode(int id, const QuadTreeRect& bounds) : _id(id), _bounds(bounds) {}

  /// Counts the nodes of all trees with this type of element.
  int GetID() const { return _id; }
  const QuadTreeRect& GetBounds() const { return _bounds; }
  const QuadTreeNode* GetParent() const { return _parent; }
  /// Null where there is none: a node has all four or no children.
  const QuadTreeNode* GetNode(Direction direction) const {
    return _nodes[static_cast<std::size_t>(direction)].get();
  }
  bool HasChildNodes() const { return _nodes[0] != nullptr; }
  const std::vector<IQuadObject*>& GetObjects() const { return _quadObjects; }

 private:
  friend class QuadTreeBase;

  int _id;
  QuadTreeRect _bounds;
  QuadTreeNode* _parent = nullptr;
  std::array<std::unique_ptr<QuadTreeNode>, 4> _nodes;
  std::vector<IQuadObject*> _quadObjects;
};

/// Everything about a `QuadTree` that doesn't depend on its type.
class QuadTreeBase : public Engine::Watched {
 public:
  QuadTreeBase(QuadTreeSize minLeafSize, int maxObjectsPerLeaf, bool sort, std::atomic<int>& nextNodeId);

  const QuadTreeNode* GetRoot() const { return _root.get(); }
  int GetObjectCount() const;
  int GetNodeCount() const { return static_cast<int>(GetAllNodes().size()); }
  /// The root, then each node before its quadrants, in the order of `Direction`.
  std::vector<const QuadTreeNode*> GetAllNodes() const;
  /// Shows developers the outline of every node, flat on the ground.
  void Draw() const;

 protected:
  void Insert(IQuadObject* object);
  void Remove(IQuadObject* object);
  std::vector<IQuadObject*> Query(const QuadTreeRect& bounds) const;
  int GetSortOrder(IQuadObject* object) const;

 private:
  using Node = QuadTreeNode;

  void CreateRoot(const QuadTreeRect& bounds);
  void ExpandRoot(const QuadTreeRect& newBounds);
  void Place(IQuadObject* object);
  void InsertInto(Node& node, IQuadObject* object);
  void SetUpChildren(Node& node) const;
  void FoldBack(Node* node);
  void AddToNode(Node& node, IQuadObject* object);
  Node& RemoveFromNode(IQuadObject* object);
  void OnObjectBoundsChanged(IQuadObject* object);

  std::atomic<int>& _nextNodeId;
  const bool _sort;
  const QuadTreeSize _minLeafSize;
  const std::size_t _maxObjectsPerLeaf;
  std::unique_ptr<Node> _root;
  std::unordered_map<IQuadObject*, Node*> _objectToNode;
  std::unordered_map<IQuadObject*, int> _sortOrder;
  int _nextSortId = 0;
  mutable std::recursive_mutex _lock;
};

/// Finds the objects in an area of a map, from any thread. It grows with what is put into it: its objects
/// belong to others, who take them out before they end.
///
/// A leaf with more objects than its capacity splits into four, but never below the smallest size; quadrants
/// whose objects fit one node again are folded back. With sorting, results come in the order of first
/// insertion.
template <class T>
class QuadTree final : public QuadTreeBase {
 public:
  QuadTree(QuadTreeSize minLeafSize, int maxObjectsPerLeaf, bool sort = false)
      : QuadTreeBase(minLeafSize, maxObjectsPerLeaf, sort, nextNodeId) {}

  /// Putting in what is there already changes nothing.
  void Insert(T* quadObject) { QuadTreeBase::Insert(quadObject); }
  void Remove(T* quadObject) { QuadTreeBase::Remove(quadObject); }
  std::vector<T*> Query(const QuadTreeRect& bounds) const {
    std::vector<T*> found;
    for (IQuadObject* object : QuadTreeBase::Query(bounds)) found.push_back(static_cast<T*>(object));
    return found;
  }
  /// -1 without one.
  int GetSortOrder(T* quadObject) const { return QuadTreeBase::GetSortOrder(quadObject); }

 private:
  static inline std::atomic<int> nextNodeId = 0;
};

}  // namespace Quarrow::Utils
