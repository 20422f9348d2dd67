#include "engine/scene/SceneObject.h"

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

int NextId() {
  static int last = 0;
  return ++last;
}

/// The objects of a tree, the top first, children in order.
void Collect(SceneObject* top, std::vector<SceneObject*>& objects) {
  objects.push_back(top);
  for (SceneObject* child = top->GetFirstChild(); child; child = child->GetNextSibling())
    Collect(child, objects);
}

/// The argument in the form that a method takes; no value when there is none.
std::optional<Argument> Convert(const Argument& argument, const Method* method) {
  if (!method) return std::nullopt;
  if (method->Takes(argument)) return argument;
  const auto* given = std::get_if<Ref<Watched>>(&argument);
  if (!given) return std::nullopt;
  const auto* component = dynamic_cast<Component*>(given->Get());
  SceneObject* object = component ? component->GetObject() : dynamic_cast<SceneObject*>(given->Get());
  if (!object) return std::nullopt;
  if (const Argument whole = Ref<Watched>(object); method->Takes(whole)) return whole;
  for (Component* other : object->GetComponents()) {
    if (const Argument part = Ref<Watched>(other); method->Takes(part)) return part;
  }
  return std::nullopt;
}

}  // namespace

SceneObject::SceneObject(std::string name) : _name(std::move(name)), _id(NextId()) {}

SceneObject::~SceneObject() {
  MarkGone();
  // Whoever frees an object has taken it out of the hierarchy.
  while (_firstChild) {
    if (_isEnding && !_firstChild->_isEnding) {
      Destroy(_firstChild);  // put here after this object was destroyed
      continue;
    }
    const std::unique_ptr<SceneObject> child(_firstChild);
    child->Unlink();
  }
}

void SceneObject::SetLayerBelow(int layer) {
  _layer = layer;
  for (SceneObject* child = _firstChild; child; child = child->_next) child->SetLayerBelow(layer);
}

// ---- hierarchy ----

void SceneObject::Link(SceneObject* parent, SceneObject* before) {
  _parent = parent;
  _next = before;
  _previous = before ? before->_previous : parent->_lastChild;
  (_previous ? _previous->_next : parent->_firstChild) = this;
  (_next ? _next->_previous : parent->_lastChild) = this;
  parent->_childCount++;
}

void SceneObject::Unlink() {
  if (!_parent) return;
  (_previous ? _previous->_next : _parent->_firstChild) = _next;
  (_next ? _next->_previous : _parent->_lastChild) = _previous;
  _parent->_childCount--;
  _parent = _previous = _next = nullptr;
}

SceneObject* SceneObject::GetParent() const {
  return _parent && !_parent->_scene ? _parent : nullptr;
}

void SceneObject::SetParent(SceneObject* parent, bool keepsWorldPlace) {
  if (_isEnding) {
    Console::Write(LogKind::Warning, "\"" + _name + "\" is destroyed and stays where it is");
    return;
  }
  for (const SceneObject* above = parent; above; above = above->_parent) {
    if (above == this) throw ArgumentError("\"" + _name + "\" can't stand below itself");
  }
  Vector3 position, scale;
  Quaternion rotation;
  if (keepsWorldPlace) {
    position = _transform.GetPosition();
    rotation = _transform.GetRotation();
    scale = _transform.GetScale();
  }
  Unlink();
  Link(parent ? parent : World::Get().GetScenes().GetActive()._objects.get());
  _transform.MarkMoved();
  if (keepsWorldPlace) {
    _transform.SetPosition(position);
    _transform.SetRotation(rotation);
    _transform.SetScale(scale);
  }
  UpdateActivity();
}

Scene* SceneObject::GetScene() const {
  const SceneObject* object = this;
  while (object->_parent) object = object->_parent;
  return object->_scene;
}

SceneObject* SceneObject::GetTop() {
  SceneObject* object = this;
  while (SceneObject* parent = object->GetParent()) object = parent;
  return object;
}

std::vector<SceneObject*> SceneObject::GetChildren() const {
  std::vector<SceneObject*> children;
  children.reserve(static_cast<std::size_t>(_childCount));
  for (SceneObject* child = _firstChild; child; child = child->_next) children.push_back(child);
  return children;
}

SceneObject* SceneObject::GetChild(int index) const {
  if (index < 0 || index >= _childCount) {
    ThrowIndex(static_cast<std::size_t>(index), static_cast<std::size_t>(_childCount));
  }
  SceneObject* child = _firstChild;
  for (int i = 0; i < index; i++) child = child->_next;
  return child;
}

int SceneObject::GetSiblingIndex() const {
  int index = 0;
  for (const SceneObject* sibling = _previous; sibling; sibling = sibling->_previous) index++;
  return index;
}

void SceneObject::SetSiblingIndex(int index) {
  SceneObject* parent = _parent;
  if (!parent) return;
  Unlink();
  SceneObject* before = parent->_firstChild;
  for (int i = 0; i < index && before; i++) before = before->_next;
  Link(parent, before);
}

void SceneObject::SetAsLastSibling() {
  SetSiblingIndex(std::numeric_limits<int>::max());
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
  const std::size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (SceneObject* child = _firstChild; child; child = child->_next) {
    if (child->_name != name) continue;
    if (slash == std::string_view::npos) return child;
    if (SceneObject* found = child->FindChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view name) {
  if (_name == name) return this;
  for (SceneObject* child = _firstChild; child; child = child->_next) {
    if (SceneObject* found = child->FindBelow(name)) return found;
  }
  return nullptr;
}

// ---- components ----

Component* SceneObject::Attach(const TypeInfo& type) {
  if (!type.Make) throw InvalidOperationError(type.FullName + " can't be made without arguments");
  std::unique_ptr<Described> made = type.Make();
  auto* component = dynamic_cast<Component*>(made.get());
  if (!component) throw ArgumentError(type.FullName + " is no component");
  static_cast<void>(made.release());
  component->_object = this;
  component->_type = &type;
  _components.emplace_back(component);
  return component;
}

std::vector<Component*> SceneObject::GetComponents() const {
  return GetAll<Component>();
}

Component* SceneObject::Add(const TypeInfo& type) {
  if (IsGone()) throw InvalidOperationError("\"" + _name + "\" is gone; it can't get a " + type.ShortName);
  Component* component = Attach(type);
  component->Wake();
  component->UpdateRunning();
  return component;
}

bool SceneObject::Send(std::string_view name, const Argument& argument) {
  bool isTaken = false;
  for (Component* component : GetComponents()) {
    if (component->IsGone()) continue;
    const Method* method = component->_type->FindMethod(name);
    const std::optional<Argument> converted = Convert(argument, method);
    if (!converted) continue;
    isTaken = true;
    Guarded(name, [&] { method->Call(*component, *converted); });
  }
  return isTaken;
}

bool SceneObject::Takes(std::string_view name, const Argument& argument) const {
  return std::ranges::any_of(GetComponents(), [&](const Component* component) {
    return Convert(argument, component->_type->FindMethod(name)).has_value();
  });
}

void SceneObject::SendUpwards(std::string_view method, const Argument& argument) {
  std::vector<Ref<SceneObject>> objects;
  for (SceneObject* object = this; object; object = object->GetParent()) objects.emplace_back(object);
  for (const auto& object : objects) {
    if (object) object->Send(method, argument);
  }
}

// ---- activity ----

void SceneObject::SetIsActive(bool isActive) {
  _isActive = isActive;
  UpdateActivity();
}

void SceneObject::SetActivityBelow(bool isActive) {
  _isActiveInHierarchy = isActive;
  for (SceneObject* child = _firstChild; child; child = child->_next) {
    if (child->_isActive && !child->_isEnding) child->SetActivityBelow(isActive);
  }
}

void SceneObject::UpdateActivity() {
  const bool isActive = _isActive && !_isEnding && (_scene || (_parent && _parent->_isActiveInHierarchy));
  if (isActive == _isActiveInHierarchy) return;
  SetActivityBelow(isActive);
  if (_components.empty() && !_firstChild) return;

  // Hooks may change the tree while it is walked; what is destroyed meanwhile stays readable until the
  // frame ends.
  std::vector<SceneObject*> objects;
  Collect(this, objects);
  std::vector<Component*> components;
  for (const SceneObject* object : objects) {
    for (const auto& component : object->_components) components.push_back(component.get());
  }
  if (isActive) {
    for (Component* component : components) component->Wake();
  } else {
    for (Component* component : components) {
      if (!component->_object->_isActiveInHierarchy) component->StopRoutines();
    }
  }
  for (Component* component : components) component->UpdateRunning();
}

// ---- the end ----

void SceneObject::End() {
  // Nothing wakes any more below a dying object.
  SetActivityBelow(false);
  std::vector<SceneObject*> objects;
  Collect(this, objects);
  for (SceneObject* object : objects) object->_isEnding = true;
  // All is still there while any last hook runs. A hook may add components, which then never wake.
  for (const auto step : {&Component::Halt, &Component::Finish}) {
    for (SceneObject* object : objects) {
      for (Component* component : object->GetComponents()) (component->*step)();
    }
  }
  // What the hooks have put below it dies with it.
  for (SceneObject* object : objects) {
    for (SceneObject* child : object->GetChildren()) {
      if (!child->_isEnding) child->End();
    }
  }
  MarkTreeGone();
}

void SceneObject::MarkTreeGone() {
  MarkGone();
  for (const auto& component : _components) component->MarkGone();
  for (SceneObject* child = _firstChild; child; child = child->_next) child->MarkTreeGone();
}

SceneObject* Create(std::string name, SceneObject* parent) {
  // The parent, or the scene, is the owner from here on.
  auto* object = std::make_unique<SceneObject>(std::move(name)).release();
  object->SetParent(parent, false);
  return object;
}

void Destroy(SceneObject* object) {
  if (!object || object->IsGone() || object->_isEnding) return;
  object->End();
  object->Unlink();
  World::Get().Bury(std::unique_ptr<SceneObject>(object));
}

void Destroy(Component* component) {
  if (!component || component->IsGone() || component->_isEnding) return;
  component->Finish();
  component->MarkGone();
  auto& siblings = component->_object->_components;
  const auto place = std::find_if(siblings.begin(), siblings.end(),
                                  [component](const auto& other) { return other.get() == component; });
  if (place == siblings.end()) return;
  std::unique_ptr<Component> ended = std::move(*place);
  siblings.erase(place);
  World::Get().Bury(std::move(ended));
}

namespace {
Routine DestroyLater(Ref<SceneObject> object, double seconds) {
  co_yield Seconds{seconds};
  Destroy(object);
}
}  // namespace

void Destroy(SceneObject* object, double seconds) {
  World::Get().GetRoutines().Start(DestroyLater(object, seconds));
}

}  // namespace Engine
