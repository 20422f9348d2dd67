/*
 * Keeps one shared record of what is bound, looked up and created, as nodes linked by plain
 * pointers. Events are noted in the history of the node for their type and tag, under the current
 * phase. Creations nest on a stack: one that starts while another is open is linked to the
 * innermost, unless both have the same class and tag. So each `StartCreation` needs its
 * one-argument `Finalize`, in reverse order. Nodes live until `Reset`, which ends every pointer to
 * them.
 */
#include "framework/core/dependency/DependencyGraph.h"

#include "framework/core/Log.h"

namespace Quarrow::Dependency::Graph {
namespace {

struct State {
  DependencyGraph Graph;
  std::vector<Node*> Stack;
  // Owns the nodes of unknown creations. They outlive their time on the stack, because a node
  // created under one keeps it as `Instigator`.
  std::vector<std::unique_ptr<Node>> Placeholders;
};

State& GetState() {
  static State state;
  return state;
}
// Stands outside `State`, so `Reset` leaves the phase as it was.
Phase currentPhase = Phase::GlobalInstall;

void Note(Node& node, Action action, std::string data = {}) {
  node.History.push_back({currentPhase, action, std::move(data)});
}

void AddOnce(Node::List& list, Node& node) {
  if (std::find(list.begin(), list.end(), &node) == list.end()) list.push_back(&node);
}

// Goes through a temporary node so that the name is cut in the same way as those that nodes carry;
// the check in `Finalize` compares the two.
std::string GetClassName(std::type_index type) {
  return Node(type, "").GetClass();
}

/// `type` leads to `target`.
void Connect(Node& type, Node& target) {
  // With `ILogin` bound to `EmptyLogin`, `ILogin` lands in the `Implements` of `EmptyLogin`, and
  // `EmptyLogin` in the `Definitions` of `ILogin`.
  AddOnce(type.IsInterface() ? target.Implements : target.Aliases, type);
  AddOnce(type.Definitions, target);
}

}  // namespace

std::string HistoryAction::ToString() const {
  // Indexed by the enum values, so both tables must keep the order of `Action` and `Phase`.
  static constexpr const char* kActions[] = {"Bind",    "Bound",  "Lookup", "Aliased",
                                             "Resolve", "Create", "Setup",  "Remove"};
  static constexpr const char* kPhases[] = {"GlobalInstall", "Install", "Initialization"};
  return std::string(kActions[static_cast<int>(Action)]) + " " + Data + " on " +
         kPhases[static_cast<int>(Phase)];
}

Node::Node() : _class("UndefinedType") {}

Node::Node(std::type_index type, std::string tag)
    : Valid(true), _class(Engine::Readable(type.name())), _tag(std::move(tag)) {
  // Searches backwards from the first `<`, so that scopes inside template arguments don't count:
  // `A::B<C::D>` gives the namespace `A` and the class `B<C::D>`. Without a `<` the whole name is
  // searched.
  const std::size_t scope = _class.rfind("::", _class.find('<'));
  if (scope == std::string::npos) return;
  _namespace = _class.substr(0, scope);
  _class.erase(0, scope + 2);
}

std::string Node::GetName() const {
  return (IsRoot() ? "· " : "") + _class + (IsSingle() ? "" : " []") +
         (_tag.empty() ? "" : " <" + _tag + ">");
}

bool Node::IsInterface() const {
  // `ILogin` passes and `Installer` doesn't. The cast is needed because `isupper` is undefined for
  // negative characters.
  return _class.size() > 1 && _class[0] == 'I' && std::isupper(static_cast<unsigned char>(_class[1]));
}

std::string Node::ToString() const {
  std::string text;
  const auto line = [&text](const std::string& content) { text += content + "\n"; };
  const auto flag = [](bool value) { return value ? "True" : "False"; };
  const auto classes = [&](const char* title, const List& nodes) {
    line("");
    line(title);
    for (const Node* node : nodes) line(node->_class);
  };
  line("##########");
  line(_class);
  line(_tag);
  line(_namespace);
  line(std::string("Single: ") + flag(IsSingle()));
  line("");
  line("Creation:");
  line(std::string("Root: ") + flag(IsRoot()));
  line(std::string("Instantiated: ") + flag(IsInstantiated()));
  line(std::string("Null Values: ") + flag(HasNullValue));
  line("Instigator: " + (Instigator ? Instigator->_class : "<none>"));
  line(CreationStack);
  line("");
  line("History:");
  for (const HistoryAction& action : History) line(action.ToString());
  classes("Dependencies:", Outcoming);
  classes("Needed for;", Incoming);
  classes("Implements:", Implements);
  classes("Aliases:", Aliases);
  classes("Defines:", Definitions);
  return text + "##########";
}

Node* DependencyGraph::TryGetNode(std::type_index type, const std::string& tag) const {
  for (const Entry& entry : _bindings) {
    if (entry.Type != type) continue;
    for (const auto& node : entry.Nodes) {
      if (node->GetTag() == tag) return node.get();
    }
  }
  return nullptr;
}

void DependencyGraph::AddNode(std::type_index type, std::unique_ptr<Node> node) {
  // A node whose tag is taken is dropped here, and the earlier one stays with its history.
  if (TryGetNode(type, node->GetTag())) return;
  auto entry = std::ranges::find(_bindings, type, &Entry::Type);
  // Inserting may move the entries, so the iterator is taken anew. The nodes themselves are on the
  // heap and keep their addresses.
  if (entry == _bindings.end()) entry = _bindings.insert(entry, Entry{type, {}});
  entry->Nodes.push_back(std::move(node));
}

Node& DependencyGraph::GetNode(std::type_index type, const std::string& tag) {
  if (!TryGetNode(type, tag)) AddNode(type, std::make_unique<Node>(type, tag));
  return *TryGetNode(type, tag);
}

Node::List DependencyGraph::GetNodes() const {
  Node::List all;
  for (const Entry& entry : _bindings) {
    for (const auto& node : entry.Nodes) all.push_back(node.get());
  }
  return all;
}

DependencyGraph& DependencyGraphBuilder::GetGraph() {
  return GetState().Graph;
}

Node* DependencyGraphBuilder::GetCurrent() {
  const auto& stack = GetState().Stack;
  return stack.empty() ? nullptr : stack.back();
}

// A type bound to itself gets both notes on its one node, but no link.
void DependencyGraphBuilder::Bind(std::type_index type, std::type_index bind, const std::string& tag) {
  Node& node = GetGraph().GetNode(type, tag);
  Note(node, Action::Bind, GetClassName(bind));
  Node& target = GetGraph().GetNode(bind, tag);
  Note(target, Action::Bound, GetClassName(type));
  if (type != bind) Connect(node, target);
}

void DependencyGraphBuilder::Alias(std::type_index fromType, const std::string& fromTag,
                                   std::type_index toType, const std::string& toTag) {
  // Compares the types alone: a lookup between two tags of one type leaves no trace.
  if (fromType == toType) return;
  Node& node = GetGraph().GetNode(fromType, fromTag);
  Note(node, Action::Lookup, GetClassName(toType));
  Node& target = GetGraph().GetNode(toType, toTag);
  Note(target, Action::Aliased, node.GetName());
  Connect(node, target);
}

void DependencyGraphBuilder::Remove(std::type_index type, const std::string& tag) {
  // Only a note: the node and its links stay in the graph, and an unknown type gets a node here.
  Note(GetGraph().GetNode(type, tag), Action::Remove);
}

void DependencyGraphBuilder::Resolve(std::type_index type, const std::string& tag) {
  if (Node* node = GetGraph().TryGetNode(type, tag)) Note(*node, Action::Resolve);
}

void DependencyGraphBuilder::StartCreation(std::type_index type, const std::string& tag) {
  State& state = GetState();
  Node* node = GetGraph().TryGetNode(type, tag);
  if (!node) {
    LOG_E("Start creation with undefined type " + GetClassName(type));
    // Pushed like a known node, so that the matching `Finalize` has something to pop.
    node = state.Placeholders.emplace_back(std::make_unique<Node>()).get();
  } else if (Node* top = GetCurrent(); !top) {
    Note(*node, Action::Create, "Root");
    AddOnce(GetGraph().RootNodes, *node);
    // Any text that isn't empty will do: it makes `IsRoot` and `IsInstantiated` true while there
    // is no instigator.
    node->CreationStack = "Unknown stack";
  } else if (top->GetClass() != node->GetClass() || top->GetTag() != tag) {
    Note(*node, Action::Create);
    // Holds the latest creator only, while `Incoming` gathers each of them. If B starts while A is
    // open, A becomes B's instigator, B joins A's `Outcoming` and A joins B's `Incoming`.
    node->Instigator = top;
    AddOnce(top->Outcoming, *node);
    AddOnce(node->Incoming, *top);
  }
  state.Stack.push_back(node);
}

void DependencyGraphBuilder::StartSetup(std::type_index type, const std::string& tag) {
  Node* node = GetGraph().TryGetNode(type, tag);
  // Stricter than `StartCreation`, which logs an unknown type and goes on.
  if (!node) throw Engine::InvalidOperationError("Start setup with undefined type");
  Note(*node, Action::Setup);
}

void DependencyGraphBuilder::Finalize(std::type_index, const void* instance) {
  // Marks the open creation without closing it, so it has to come before the overload that pops.
  if (Node* top = GetCurrent(); top && !instance) top->HasNullValue = true;
}

void DependencyGraphBuilder::Finalize(std::type_index type) {
  const Node* top = GetCurrent();
  if (!top) {
    LOG_E("Invalid stack");
    return;
  }
  // Pops before the check, so the stack has moved on even when this throws. Placeholders aren't
  // checked, as they carry no real class name.
  GetState().Stack.pop_back();
  if (top->Valid && top->GetClass() != GetClassName(type))
    throw Engine::InvalidOperationError("Invalid type");
}

void DependencyGraphBuilder::StartPhase(Phase phase) {
  currentPhase = phase;
}
void DependencyGraphBuilder::Reset() {
  GetState() = {};
}

}  // namespace Quarrow::Dependency::Graph
