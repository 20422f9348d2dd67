#include "engine/scene/SceneObject.h"

namespace Engine {

/// Copies a tree in two passes: first all objects and components, then their fields, since references may
/// lead anywhere within it.
class Copier : public References {
 public:
  SceneObject* CopyTree(const SceneObject& original, SceneObject* parent) {
    auto* copy = std::make_unique<SceneObject>(original._name).release();
    copy->_tag = original._tag;
    copy->_layer = original._layer;
    copy->_isActive = original._isActive;
    copy->_transform.SetLocalPosition(original._transform.GetLocalPosition());
    copy->_transform.SetLocalRotation(original._transform.GetLocalRotation());
    copy->_transform.SetLocalScale(original._transform.GetLocalScale());
    if (parent) copy->Link(parent);
    _copies.emplace(&original, copy);
    for (const auto& component : original._components) {
      if (component->IsGone()) continue;
      Component* made = copy->Attach(*component->_type);
      made->_isEnabled = component->_isEnabled;
      _copies.emplace(component.get(), made);
      _components.emplace_back(component.get(), made);
    }
    for (const SceneObject* child = original._firstChild; child; child = child->_next) CopyTree(*child, copy);
    return copy;
  }

  void CopyAllFields() {
    for (const auto& [from, to] : _components) {
      const TypeInfo& type = *to->_type;
      CopyFields(type.Fields, type.Whole(*to), type.Whole(*from), *this);
    }
  }

  Watched* Follow(Watched* original) const override {
    const auto copy = _copies.find(original);
    return copy == _copies.end() ? original : copy->second;
  }

 private:
  std::unordered_map<const Watched*, Watched*> _copies;
  std::vector<std::pair<Component*, Component*>> _components;
};

std::unique_ptr<SceneObject> CopyDetached(const SceneObject& original) {
  Copier copier;
  std::unique_ptr<SceneObject> copy(copier.CopyTree(original, nullptr));
  copier.CopyAllFields();
  return copy;
}

namespace {
/// The scene or the parent owns what is placed in it.
SceneObject* MakeClone(const SceneObject& original) {
  SceneObject* copy = CopyDetached(original).release();
  copy->SetName(original.GetName() + "(Clone)");
  return copy;
}
}  // namespace

SceneObject* Copy(const SceneObject& original, SceneObject* parent) {
  SceneObject* copy = MakeClone(original);
  copy->SetParent(parent, false);
  return copy;
}

SceneObject* Copy(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                  SceneObject* parent) {
  SceneObject* copy = MakeClone(original);
  Transform& transform = copy->GetTransform();
  const Transform* above = parent ? &parent->GetTransform() : nullptr;
  transform.SetLocalPosition(above ? above->ToLocal(position) : position);
  transform.SetLocalRotation(above ? above->GetRotation().Inverse() * rotation : rotation);
  copy->SetParent(parent, false);
  return copy;
}

}  // namespace Engine
