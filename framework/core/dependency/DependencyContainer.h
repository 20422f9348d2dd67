#pragma once

#include <unordered_map>
#include <vector>

#include "framework/core/dependency/Binding.h"
#include "framework/core/dependency/IInstaller.h"

namespace Quarrow::Dependency {

struct BindingKeyHash {
  std::size_t operator()(const BindingKey& key) const;
};

/// Makes, wires and finds the services of the client. Installers register bindings; anybody asks for an
/// object by type and optional tag.
///
/// The container owns what its bindings make, until it is cleared or destroyed; then the objects made last go
/// first, so that a service outlives those that were made with its help. Others hold plain pointers or
/// `Ref`s.
///
/// An object that is asked for while it is being made reads as absent there, unless another binding of the
/// same type can answer. When the outermost request has been served, the set-ups and listeners of everything
/// that was made on the way are called, the innermost first.
///
/// The templates that register and ask stand below, in `DependencyContainerExtensions`.
class DependencyContainer : public Engine::Watched {
 public:
  enum class InstallationPhase : int { Global = 0, Install = 1, Initialization = 2 };

  DependencyContainer() = default;
  ~DependencyContainer() override;
  DependencyContainer(const DependencyContainer&) = delete;
  DependencyContainer& operator=(const DependencyContainer&) = delete;

  void Install(std::shared_ptr<IInstaller> installer);
  template <class T>
  bool HasInstalled() const {
    return HasInstalled(typeid(T));
  }

  /// Every binding of the type and tag that resolves, in the order of registration.
  template <class T>
  std::vector<T*> ResolveList(const std::optional<std::string>& tag = {}) {
    std::vector<T*> list;
    for (const Instance& instance : ResolveAll({typeid(T), tag})) list.push_back(instance.As<T>());
    return list;
  }
  template <class T>
  bool HasBinding(const std::optional<std::string>& tag = {}) const {
    return HasBinding(BindingKey{typeid(T), tag});
  }
  /// Disposes what is registered under the type and tag, and forgets its bindings. Whether there were any.
  template <class T>
  bool Remove(const std::optional<std::string>& tag = {}) {
    return Remove(BindingKey{typeid(T), tag});
  }

  /// Disposes every object to which `IDisposable` was bound, directly or through lookups. The bindings stay.
  void Dispose();
  /// Disposes, then forgets and frees everything.
  void Clear();

  void OnPhaseStart(InstallationPhase phase);
  void OnPhaseEnd();

  // What the templates below are made of.

  enum class Existing : int { Follow, Keep };

  /// False when there is no binding, or all of them are being resolved.
  bool TryResolve(const BindingKey& key, Instance& result);
  std::vector<Instance> ResolveAll(const BindingKey& key);
  bool HasBinding(const BindingKey& key) const;
  bool HasInstalled(const std::type_info& type) const;
  /// Where the binding is registered; the key of `void` for one that isn't.
  BindingKey FindBindingKey(const IBinding& binding) const;
  bool Remove(const BindingKey& key);
  /// Makes a binding and registers it behind those that the key has; with `Existing::Keep` only where it has
  /// none. The container owns it in either case.
  template <class B>
  B& AddBinding(const BindingKey& key, Existing existing) {
    auto binding = std::make_unique<B>(*this);
    B& added = *binding;
    AddBinding(std::move(binding), key, existing);
    return added;
  }
  void AddInstance(IBinding& binding, const Instance& instance);
  void AddListener(std::unique_ptr<IListener> listener, const BindingKey& key);
  /// Notes that a binding looks `source` up, and how an instance of `source` becomes one of the binding's.
  void AddLookup(IBinding& binding, const BindingKey& source, Instance::Conversion conversion);
  void Own(std::shared_ptr<void> object) { _owned.push_back(std::move(object)); }

 private:
  struct Lookup {
    IBinding* Binding;
    Instance::Conversion Conversion;
  };
  struct Registration {
    std::vector<IBinding*> Bindings;
    std::vector<Lookup> Lookups;
    std::vector<std::unique_ptr<IListener>> Listeners;
  };

  void AddBinding(std::unique_ptr<IBinding> binding, const BindingKey& key, Existing existing);
  bool TryResolve(IBinding& binding, Instance& result);
  void NotifyResolutionFinished(IBinding& binding);
  bool IsRegistered(const IBinding& binding, const BindingKey& key) const;
  std::vector<BindingKey> FindDisposables() const;
  void DisposeInstances(const BindingKey* only);
  void Free();

  std::vector<IInstaller*> _installed;
  std::unordered_map<BindingKey, Registration, BindingKeyHash> _registrations;
  std::vector<BindingKey> _boundKeys;  // in the order of their first binding
  std::vector<std::unique_ptr<IBinding>> _bindings;
  std::vector<IBinding*> _resolving;
  std::vector<IBinding*> _resolved;
  std::unordered_map<const IBinding*, std::vector<Instance>> _instances;
  std::vector<std::shared_ptr<void>> _owned;
};

/// `Bind<ILogin>(container).ToSingle<EmptyLogin>()`, `Resolve<ILogin>(container)`.
inline namespace DependencyContainerExtensions {

/// Adds a binding behind those that the type and tag have; the first one answers.
template <class T>
Binding<T>& Bind(DependencyContainer& container, const std::optional<std::string>& tag = {}) {
  return container.AddBinding<Binding<T>>({typeid(T), tag}, DependencyContainer::Existing::Follow);
}

/// Binds only what has no binding yet; otherwise configuring the result has no effect.
template <class T>
Binding<T>& Rebind(DependencyContainer& container, const std::optional<std::string>& tag = {}) {
  return container.AddBinding<Binding<T>>({typeid(T), tag}, DependencyContainer::Existing::Keep);
}

template <class T>
Listener<T>& Listen(DependencyContainer& container, const std::optional<std::string>& tag = {}) {
  auto listener = std::make_unique<Listener<T>>();
  Listener<T>& added = *listener;
  container.AddListener(std::move(listener), {typeid(T), tag});
  return added;
}

/// Binds an object that exists. As an `IDisposable` it is disposed even if nobody asks for it.
template <class T>
void Add(DependencyContainer& container, Provided<T> instance, const std::optional<std::string>& tag = {}) {
  Binding<T>& binding = Bind<T>(container, tag).ToInstance(std::move(instance));
  container.AddInstance(binding, binding.Resolve());
}

/// The object of the type and tag, or `def` when there is none.
template <class T>
T* Resolve(DependencyContainer& container, const std::optional<std::string>& tag = {}, T* def = nullptr) {
  Instance instance;
  return container.TryResolve({typeid(T), tag}, instance) ? instance.As<T>() : def;
}

template <class T>
void Install(DependencyContainer& container) {
  container.Install(Engine::Make<T>());
}
void Install(DependencyContainer& container, const std::vector<std::shared_ptr<IInstaller>>& installers);

}  // namespace DependencyContainerExtensions

}  // namespace Quarrow::Dependency
