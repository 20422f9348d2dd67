#include "framework/core/dependency/DependencyContainer.h"

#include "framework/core/Log.h"
#include "framework/core/dependency/DependencyGraph.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Dependency {
namespace {

using Recorder = Graph::DependencyGraphBuilder;

std::string TagOf(const BindingKey& key) {
  return key.Tag.value_or(std::string());
}

/// While it lives, the binding is making its object: for builds that record who makes whom.
class Creation {
 public:
  Creation(const DependencyContainer& container, const IBinding& binding, const Instance& made)
      : _made(made) {
    if (!Recorder::IsAvailable || binding.IsResolved()) return;
    _key = container.FindBindingKey(binding);
    Recorder::Resolve(_key->Type, TagOf(*_key));
    Recorder::StartCreation(_key->Type, TagOf(*_key));
  }
  // The graph refuses only an end of what it never saw begin.
  ~Creation() {  // NOLINT(bugprone-exception-escape)
    if (!_key) return;
    Recorder::Finalize(_key->Type, _made.GetIdentity());
    Recorder::Finalize(_key->Type);
  }

 private:
  const Instance& _made;
  std::optional<BindingKey> _key;
};

}  // namespace

std::size_t BindingKeyHash::operator()(const BindingKey& key) const {
  const std::size_t tag = key.Tag ? std::hash<std::string>()(*key.Tag) + 1 : 0;
  return key.Type.hash_code() ^ tag;
}

DependencyContainer::~DependencyContainer() {
  Free();
}

void DependencyContainer::Install(std::shared_ptr<IInstaller> installer) {
  if (!installer) return;
  Own(installer);  // its factories are called later
  installer->SetContainer(this);
  installer->InstallBindings();
  _installed.push_back(installer.get());
}

void DependencyContainerExtensions::Install(DependencyContainer& container,
                                            const std::vector<std::shared_ptr<IInstaller>>& installers) {
  for (const auto& installer : installers) container.Install(installer);
}

bool DependencyContainer::HasInstalled(const std::type_info& type) const {
  return std::any_of(_installed.begin(), _installed.end(),
                     [&](const IInstaller* installer) { return typeid(*installer) == type; });
}

// ---- registering ----

void DependencyContainer::AddBinding(std::unique_ptr<IBinding> binding, const BindingKey& key,
                                     Existing existing) {
  auto& bindings = _registrations[key].Bindings;
  if (bindings.empty() || existing == Existing::Follow) {
    if (bindings.empty()) _boundKeys.push_back(key);
    bindings.push_back(binding.get());
    if constexpr (Recorder::IsAvailable) Recorder::Bind(key.Type, key.Type, TagOf(key));
  }
  _bindings.push_back(std::move(binding));
}

void DependencyContainer::AddListener(std::unique_ptr<IListener> listener, const BindingKey& key) {
  _registrations[key].Listeners.push_back(std::move(listener));
}

void DependencyContainer::AddLookup(IBinding& binding, const BindingKey& source,
                                    Instance::Conversion conversion) {
  _registrations[source].Lookups.push_back({&binding, conversion});
  if constexpr (Recorder::IsAvailable) {
    const BindingKey key = FindBindingKey(binding);
    if (key != BindingKey()) Recorder::Alias(key.Type, TagOf(key), source.Type, TagOf(source));
  }
}

void DependencyContainer::AddInstance(IBinding& binding, const Instance& instance) {
  auto& instances = _instances[&binding];
  const auto isSame = [&](const Instance& other) { return other.GetIdentity() == instance.GetIdentity(); };
  if (instance && std::none_of(instances.begin(), instances.end(), isSame)) instances.push_back(instance);
}

bool DependencyContainer::HasBinding(const BindingKey& key) const {
  const auto found = _registrations.find(key);
  return found != _registrations.end() && !found->second.Bindings.empty();
}

bool DependencyContainer::Remove(const BindingKey& key) {
  if (!HasBinding(key)) return false;
  DisposeInstances(&key);
  _registrations[key].Bindings.clear();
  std::erase(_boundKeys, key);
  if constexpr (Recorder::IsAvailable) Recorder::Remove(key.Type, TagOf(key));
  return true;
}

// ---- resolving ----

bool DependencyContainer::TryResolve(const BindingKey& key, Instance& result) {
  const auto found = _registrations.find(key);
  if (found == _registrations.end()) return false;
  // Making an object may add further bindings of the type.
  const std::vector<IBinding*>& bindings = found->second.Bindings;
  for (std::size_t i = 0; i < bindings.size(); i++) {
    if (TryResolve(*bindings[i], result)) return true;
  }
  return false;
}

std::vector<Instance> DependencyContainer::ResolveAll(const BindingKey& key) {
  std::vector<Instance> all;
  const auto found = _registrations.find(key);
  if (found == _registrations.end()) return all;
  const std::vector<IBinding*>& bindings = found->second.Bindings;
  for (std::size_t i = 0; i < bindings.size(); i++) {
    Instance instance;
    if (TryResolve(*bindings[i], instance)) all.push_back(instance);
  }
  return all;
}

bool DependencyContainer::TryResolve(IBinding& binding, Instance& result) {
  if (std::find(_resolving.begin(), _resolving.end(), &binding) != _resolving.end()) return false;
  {
    struct Leaving {
      std::vector<IBinding*>& Stack;
      ~Leaving() { Stack.pop_back(); }
    };
    _resolving.push_back(&binding);
    const Leaving leaving{_resolving};
    const Creation creation(*this, binding, result);
    result = binding.Resolve();
    AddInstance(binding, result);
  }
  if (!binding.IsResolved()) _resolved.push_back(&binding);
  if (!_resolving.empty()) return true;
  const std::vector<IBinding*> resolved = std::exchange(_resolved, {});
  for (IBinding* each : resolved) {
    if (!each->IsResolved()) NotifyResolutionFinished(*each);
  }
  return true;
}

void DependencyContainer::NotifyResolutionFinished(IBinding& binding) {
  if constexpr (Recorder::IsAvailable) {
    const BindingKey key = FindBindingKey(binding);
    Recorder::StartSetup(key.Type, TagOf(key));
  }
  binding.OnResolved();
  const Instance instance = binding.Resolve();
  std::vector<std::pair<IListener*, Instance>> calls;
  const auto collect = [&](const BindingKey& key, const Instance& seen) {
    const auto found = _registrations.find(key);
    if (found == _registrations.end()) return;
    for (const auto& listener : found->second.Listeners) calls.emplace_back(listener.get(), seen);
  };
  const BindingKey key = binding.GetKey();
  collect(key, instance);
  if (const auto found = _registrations.find(key); found != _registrations.end()) {
    for (const Lookup& lookup : found->second.Lookups) {
      // What a getter takes from the object is another one, of which its own binding tells.
      const Instance seen = instance.Convert(lookup.Conversion);
      if (seen || !instance) collect(lookup.Binding->GetKey(), seen);
    }
  }
  for (const auto& [listener, seen] : calls) listener->OnResolved(seen);
}

// ---- disposing ----

bool DependencyContainer::IsRegistered(const IBinding& binding, const BindingKey& key) const {
  const auto found = _registrations.find(key);
  if (found == _registrations.end()) return false;
  const auto& bindings = found->second.Bindings;
  return std::find(bindings.begin(), bindings.end(), &binding) != bindings.end();
}

BindingKey DependencyContainer::FindBindingKey(const IBinding& binding) const {
  const auto found = std::find_if(_boundKeys.begin(), _boundKeys.end(),
                                  [&](const BindingKey& key) { return IsRegistered(binding, key); });
  return found == _boundKeys.end() ? BindingKey() : *found;
}

/// The keys that asking for an `IDisposable` can lead to through lookups.
std::vector<BindingKey> DependencyContainer::FindDisposables() const {
  std::vector<BindingKey> reached{{typeid(IDisposable), {}}};
  for (std::size_t i = 0; i < reached.size(); i++) {
    for (const auto& [source, registration] : _registrations) {
      if (std::find(reached.begin(), reached.end(), source) != reached.end()) continue;
      const bool leadsHere =
          std::any_of(registration.Lookups.begin(), registration.Lookups.end(),
                      [&](const Lookup& lookup) { return IsRegistered(*lookup.Binding, reached[i]); });
      if (leadsHere) reached.push_back(source);
    }
  }
  return reached;
}

void DependencyContainer::DisposeInstances(const BindingKey* only) {
  const std::vector<BindingKey> disposables = FindDisposables();
  std::vector<Instance> instances;
  for (const BindingKey& key : _boundKeys) {
    if (only && key != *only) continue;
    const bool isDisposable = std::find(disposables.begin(), disposables.end(), key) != disposables.end();
    for (const IBinding* binding : _registrations[key].Bindings) {
      if (!isDisposable && binding->GetKey() != disposables.front()) continue;
      const auto produced = _instances.find(binding);
      if (produced == _instances.end()) continue;
      for (const Instance& instance : produced->second) {
        const auto isSame = [&](const Instance& other) {
          return other.GetIdentity() == instance.GetIdentity();
        };
        if (std::none_of(instances.begin(), instances.end(), isSame)) instances.push_back(instance);
      }
      _instances.erase(produced);
    }
  }
  for (const Instance& instance : instances) {
    if (!instance) continue;
    if (IDisposable* disposable = instance.GetDisposable()) {
      Engine::Guarded("Disposing a service", [&] { disposable->Dispose(); });
    } else {
      LOG_E(Utils::Format("Type {0} does not implement IDisposable",
                          Engine::Readable(instance.GetType().name())));
    }
  }
}

void DependencyContainer::Dispose() {
  DisposeInstances(nullptr);
  _instances.clear();
}

void DependencyContainer::Clear() {
  Dispose();
  Free();
}

void DependencyContainer::Free() {
  _registrations.clear();
  _boundKeys.clear();
  _installed.clear();
  _resolving.clear();
  _resolved.clear();
  _instances.clear();
  _bindings.clear();
  while (!_owned.empty()) {
    const std::shared_ptr<void> last = std::move(_owned.back());
    _owned.pop_back();
  }
}

void DependencyContainer::OnPhaseStart([[maybe_unused]] InstallationPhase phase) {
  if constexpr (Recorder::IsAvailable) Recorder::StartPhase(static_cast<Graph::Phase>(phase));
}
void DependencyContainer::OnPhaseEnd() {}

}  // namespace Quarrow::Dependency
