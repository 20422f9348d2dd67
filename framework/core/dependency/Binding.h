#pragma once

#include <functional>
#include <optional>
#include <string>
#include <typeindex>

#include "engine/core/Callback.h"
#include "framework/core/Log.h"
#include "framework/core/dependency/Instance.h"

namespace Quarrow::Dependency {

class DependencyContainer;

/// What a binding is registered and asked for under. No tag and an empty one are different.
struct BindingKey {
  std::type_index Type = typeid(void);
  std::optional<std::string> Tag;

  friend bool operator==(const BindingKey&, const BindingKey&) = default;
};

/// Tells the container how an object comes about, and keeps to that object.
class IBinding {
 public:
  virtual ~IBinding() = default;
  /// The bound type, with the tag that it looks up; not the key under which it was registered.
  virtual BindingKey GetKey() const = 0;
  /// Whether its set-up and listeners have been called.
  virtual bool IsResolved() const = 0;
  virtual Instance Resolve() = 0;
  virtual void OnResolved() = 0;
  virtual std::string ToString() const = 0;
};

/// What all bindings keep.
class BindingBase : public IBinding {
 public:
  BindingKey GetKey() const override { return _key; }
  bool IsResolved() const override { return _resolved; }
  void OnResolved() override;

 protected:
  BindingBase(DependencyContainer& container, std::type_index boundType)
      : _container(container), _key{boundType, {}} {}

  DependencyContainer& _container;
  BindingKey _key;
  Instance _instance;
  /// Runs once, when there is an instance.
  std::function<void()> _setup;

 private:
  bool _resolved = false;
};

/// Everything about a `Binding` that doesn't depend on its type.
class ConfiguredBinding : public BindingBase {
 public:
  enum class ToType : int { Single = 0, Lookup = 1, Method = 2 };

  Instance Resolve() override;
  std::string ToString() const override;

 protected:
  using BindingBase::BindingBase;

  template <class T>
  Instance Take(T* object, std::shared_ptr<void> owner) {
    if (owner) Own(std::move(owner));
    return Instance(object);
  }
  void Own(std::shared_ptr<void> object);

  using Production = std::function<Instance()>;
  void Configure(ToType toType, std::type_index type, Production produce);
  void ConfigureLookup(const BindingKey& source, Instance::Conversion conversion);
  void ConfigureGetter(const BindingKey& source, Instance::Conversion conversion,
                       std::function<Instance(const Instance&)> getter);

  bool _validInstance = false;

 private:
  ToType _toType = ToType::Single;
  std::type_index _type = typeid(void);
  Production _produce;
};

/// Says what a `T` is. The object is made when it is first asked for, and then kept, also when it is none.
template <class T>
class Binding final : public ConfiguredBinding {
 public:
  explicit Binding(DependencyContainer& container) : ConfiguredBinding(container, typeid(T)) {}

  /// One `F`, made without arguments.
  template <class F = T>
  Binding& ToSingle() {
    Configure(ToType::Single, typeid(F), [this] {
      const std::shared_ptr<F> made = Engine::Make<F>();
      return Take<T>(made.get(), made);
    });
    return *this;
  }

  Binding& ToInstance(Provided<T> instance) {
    _instance = Take(instance.Object, std::move(instance.Owner));
    _validInstance = true;
    return *this;
  }

  /// Whatever `F` resolves to.
  template <class F>
  Binding& ToLookup(std::optional<std::string> tag = {}) {
    ConfigureLookup({typeid(F), std::move(tag)}, &ConvertInstance<F, T>);
    return *this;
  }

  /// What `method` makes. `setup` runs once, when everything that was made along with the object exists.
  template <class F = T>
  Binding& ToMethod(Engine::Callback<Provided<F>()> method, Engine::Callback<void(F&)> setup = {}) {
    Configure(ToType::Method, typeid(F), [this, method, setup] {
      const Provided<F> made = method();
      if (setup) _setup = [setup, object = made.Object] { setup(*object); };
      return Take<T>(made.Object, made.Owner);
    });
    return *this;
  }

  /// What `getter` gives of an `F`: a method of it, or a function that takes one.
  template <class F>
  Binding& ToGetter(std::function<Provided<T>(F&)> getter) {
    ConfigureGetter({typeid(F), {}}, &ConvertInstance<F, T>, [this, getter](const Instance& source) {
      const Provided<T> made = getter(*Engine::Require(source.As<F>()));
      return Take(made.Object, made.Owner);
    });
    return *this;
  }
};

/// Hears of the objects that a type resolves to.
class IListener {
 public:
  virtual ~IListener() = default;
  /// The instance is seen through the type listened to.
  virtual void OnResolved(const Instance& instance) = 0;
};

template <class T>
class Listener final : public IListener {
 public:
  /// Callbacks run in the order in which they were added; what one throws is logged.
  Listener& WhenResolved(Engine::Callback<void(T*)> callback) {
    _onResolved.push_back(std::move(callback));
    return *this;
  }
  void OnResolved(const Instance& instance) override {
    const auto callbacks = _onResolved;
    for (const auto& callback : callbacks) {
      try {
        callback(instance.As<T>());
      } catch (const std::exception& exception) {
        LOG_X(exception);
      }
    }
  }

 private:
  std::vector<Engine::Callback<void(T*)>> _onResolved;
};

}  // namespace Quarrow::Dependency
