#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <vector>

/// Records who registers, creates and uses whom in a container: a drawing of the services for whoever has to
/// untangle them. Only builds with `VANTOR_COLLECT_DEPENDENCIES` fill it.
namespace Quarrow::Dependency::Graph {

enum class Phase : int { GlobalInstall = 0, Install = 1, Initialization = 2 };
enum class Action : int { Bind, Bound, Lookup, Aliased, Resolve, Create, Setup, Remove };

struct HistoryAction {
  Graph::Phase Phase;
  Graph::Action Action;
  std::string Data;
  std::string ToString() const;
};

/// A type under a tag, and what has happened to it. The lists hold each node once.
class Node {
 public:
  using List = std::vector<Node*>;

  /// Stands for a creation of which nothing is known.
  Node();
  Node(std::type_index type, std::string tag);

  List Incoming;    // created this one on their way
  List Outcoming;   // created on the way to this one
  List Implements;  // interfaces bound to this one
  List Aliases;     // classes bound to this one
  List Definitions;
  std::vector<HistoryAction> History;
  bool Valid = false;
  Node* Instigator = nullptr;
  /// Set for what nobody else's creation called for.
  std::string CreationStack;
  bool HasNullValue = false;

  const std::string& GetTag() const { return _tag; }
  const std::string& GetNamespace() const { return _namespace; }
  const std::string& GetClass() const { return _class; }
  /// The class, marked where it is a root, has several definitions or a tag.
  std::string GetName() const;
  bool IsSingle() const { return Definitions.size() < 2; }
  bool IsRoot() const { return !Instigator && !CreationStack.empty(); }
  bool IsInstantiated() const { return Instigator || !CreationStack.empty(); }
  /// Interfaces are known by their names.
  bool IsInterface() const;
  /// A report of everything above.
  std::string ToString() const;

 private:
  std::string _namespace;
  std::string _class;
  std::string _tag;
};

class DependencyGraph {
 public:
  Node::List RootNodes;

  /// Does nothing where the type has a node with that tag.
  void AddNode(std::type_index type, std::unique_ptr<Node> node);
  /// Null when it isn't there.
  Node* TryGetNode(std::type_index type, const std::string& tag) const;
  Node& GetNode(std::type_index type, const std::string& tag);
  /// Type by type, in the order in which each was first seen.
  Node::List GetNodes() const;

 private:
  struct Entry {
    std::type_index Type;
    std::vector<std::unique_ptr<Node>> Nodes;  // by tag
  };
  std::vector<Entry> _bindings;
};

class DependencyGraphBuilder {
 public:
#ifdef VANTOR_COLLECT_DEPENDENCIES
  static constexpr bool IsAvailable = true;
#else
  static constexpr bool IsAvailable = false;
#endif

  static DependencyGraph& GetGraph();
  /// What is being created; null for nothing.
  static Node* GetCurrent();

  static void Bind(std::type_index type, std::type_index bind, const std::string& tag);
  static void Alias(std::type_index fromType, const std::string& fromTag, std::type_index toType,
                    const std::string& toTag);
  static void Remove(std::type_index type, const std::string& tag);
  static void Resolve(std::type_index type, const std::string& tag);
  static void StartCreation(std::type_index type, const std::string& tag);
  static void StartSetup(std::type_index type, const std::string& tag);
  /// The creation has given this, or nothing.
  static void Finalize(std::type_index type, const void* instance);
  static void Finalize(std::type_index type);

  static void StartPhase(Phase phase);
  static void Reset();
};

}  // namespace Quarrow::Dependency::Graph
