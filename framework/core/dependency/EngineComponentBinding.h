/*
 * Lets a container serve scene components as services. The untyped base adds the component by its
 * run-time type, and the template contributes the cast to `T` and the typed setup. The helpers at
 * the end register such a binding under a type and tag.
 */
#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/dependency/DependencyContainer.h"

namespace Quarrow::Dependency {

class EngineComponentBindingBase : public BindingBase {
 public:
  Instance Resolve() override;
  std::string ToString() const override;

 protected:
  EngineComponentBindingBase(DependencyContainer& container, const Engine::TypeInfo& type)
      : BindingBase(container, type.Index), _type(type) {}
  virtual Instance See(Engine::Component& component) const = 0;

 private:
  // Kept by reference, so the type information must outlive the binding.
  const Engine::TypeInfo& _type;
};

/// A component that is added to the services object when it is first asked for, and again once it was
/// destroyed.
template <class T>
class EngineComponentBinding final : public EngineComponentBindingBase {
 public:
  explicit EngineComponentBinding(DependencyContainer& container)
      : EngineComponentBindingBase(container, Engine::TypeOf<T>()) {}

  /// Runs once, with the first component.
  EngineComponentBinding& WithSetup(Engine::Callback<void(T&)> setup) {
    // Reads `_instance` when it runs, not when it is configured, so the component must have been
    // resolved by then. It captures `this`, which holds because the container keeps the binding on
    // the heap.
    _setup = [this, setup] { setup(*_instance.As<T>()); };
    return *this;
  }

 private:
  // The cast is unchecked and relies on `_type` being that of `T`, as the constructor sets it.
  Instance See(Engine::Component& component) const override { return Instance(static_cast<T*>(&component)); }
};

inline namespace DependencyContainerEngineExtensions {

template <class T>
EngineComponentBinding<T>& BindEngineComponent(DependencyContainer& container,
                                               const std::optional<std::string>& tag = {}) {
  return container.AddBinding<EngineComponentBinding<T>>({typeid(T), tag},
                                                         DependencyContainer::Existing::Follow);
}

template <class T>
EngineComponentBinding<T>& RebindEngineComponent(DependencyContainer& container,
                                                 const std::optional<std::string>& tag = {}) {
  return container.AddBinding<EngineComponentBinding<T>>({typeid(T), tag},
                                                         DependencyContainer::Existing::Keep);
}

}  // namespace DependencyContainerEngineExtensions

}  // namespace Quarrow::Dependency
