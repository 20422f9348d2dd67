#include "framework/core/dependency/Binding.h"

#include "framework/core/dependency/DependencyContainer.h"

namespace Quarrow::Dependency {

void BindingBase::OnResolved() {
  _resolved = true;
  if (!_setup || !_instance) return;
  const auto setup = std::exchange(_setup, nullptr);
  setup();
}

void ConfiguredBinding::Own(std::shared_ptr<void> object) {
  _container.Own(std::move(object));
}

void ConfiguredBinding::Configure(ToType toType, std::type_index type, Production produce) {
  _toType = toType;
  _type = type;
  _produce = std::move(produce);
}

void ConfiguredBinding::ConfigureLookup(const BindingKey& source, Instance::Conversion conversion) {
  _key.Tag = source.Tag;
  Configure(ToType::Lookup, source.Type, [this, source, conversion] {
    Instance found;
    _container.TryResolve(source, found);
    const Instance converted = found.Convert(conversion);
    if (found && !converted) {
      throw Engine::InvalidOperationError(Engine::Readable(found.GetType().name()) + " is no " +
                                          Engine::Readable(_key.Type.name()));
    }
    return converted;
  });
  _container.AddLookup(*this, source, conversion);
}

void ConfiguredBinding::ConfigureGetter(const BindingKey& source, Instance::Conversion conversion,
                                        std::function<Instance(const Instance&)> getter) {
  _key.Tag.reset();
  Configure(ToType::Method, source.Type, [this, source, getter = std::move(getter)] {
    Instance found;
    _container.TryResolve(source, found);
    return getter(found);
  });
  _container.AddLookup(*this, source, conversion);
}

Instance ConfiguredBinding::Resolve() {
  if (!_validInstance) {
    if (_produce) _instance = _produce();
    _validInstance = true;
  }
  return _instance;
}

std::string ConfiguredBinding::ToString() const {
  static constexpr const char* kNames[] = {"Single", "Lookup", "Method"};
  return "[Binding " + Engine::Readable(_key.Type.name()) + " -> " + kNames[static_cast<int>(_toType)] + " " +
         (_type == typeid(void) ? "" : Engine::Readable(_type.name())) + "]";
}

}  // namespace Quarrow::Dependency
