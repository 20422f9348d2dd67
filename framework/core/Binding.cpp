/*
 * Stores how a binding gets its object and makes that object on first demand. The Configure
 * methods keep a closure, `Resolve` runs it and holds on to the result, and `OnResolved` runs the
 * setup once there is an object. Lookups and getters fetch their source from the container, which
 * also learns of them through `AddLookup`.
 */
#include "framework/core/Binding.h"

#include "framework/core/DependencyContainer.h"

namespace Quarrow::Dependency {

void BindingBase::Own(std::shared_ptr<void> object) {
  _container.Own(std::move(object));
}

void BindingBase::Configure(ToType toType, std::type_index type, Production produce) {
  _toType = toType;
  _type = type;
  _produce = std::move(produce);
}

void BindingBase::ConfigureLookup(const BindingKey& source, Instance::Conversion conversion) {
  _tag = source.Tag;
  // The closure holds `this`, so the binding must stay at its address as long as the closure can
  // run.
  Configure(ToType::Lookup, source.Type, [this, source, conversion] {
    Instance found;
    _container.TryResolve(source, found);
    const Instance converted = found.Convert(conversion);
    if (found && !converted) {
      throw Engine::InvalidOperationError(Engine::Readable(found.GetType().name()) + " is no " +
                                          Engine::Readable(_boundType.name()));
    }
    return converted;
  });
  _container.AddLookup(*this, source, conversion);
}

void BindingBase::ConfigureGetter(const BindingKey& source, Instance::Conversion conversion,
                                  std::function<Instance(const Instance&)> getter) {
  _tag.reset();
  Configure(ToType::Method, source.Type, [this, source, getter = std::move(getter)] {
    Instance found;
    _container.TryResolve(source, found);
    return getter(found);
  });
  _container.AddLookup(*this, source, conversion);
}

Instance BindingBase::Resolve() {
  // The flag, not the instance, marks the work as done: an empty result is kept too, while a
  // `_produce` that throws runs again on the next call.
  if (!_validInstance) {
    if (_produce) _instance = _produce();
    _validInstance = true;
  }
  return _instance;
}

void BindingBase::OnResolved() {
  _resolved = true;
  if (!_setup || !_instance) return;
  // Emptied before the call, so that a setup that leads back here doesn't run twice.
  const auto setup = std::exchange(_setup, nullptr);
  setup();
}

std::string BindingBase::ToString() const {
  static constexpr const char* kNames[] = {"Single", "Lookup", "Method"};
  return "[Binding " + Engine::Readable(_boundType.name()) + " -> " + kNames[static_cast<int>(_toType)] +
         " " + (_type == typeid(void) ? "" : Engine::Readable(_type.name())) + "]";
}

}  // namespace Quarrow::Dependency
