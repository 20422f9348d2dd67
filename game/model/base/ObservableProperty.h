#pragma once

#include <utility>

#include "engine/core/Event.h"

namespace KT::Model::Base {

template <class T>
struct ObservablePropertyValueChangedEventArgs {
  T PreviousValue;
  T CurrentValue;
};

/// A value that tells when it changes. Listeners find the new value already stored.
template <class T>
class ObservableProperty {
 public:
  using EventArgs = ObservablePropertyValueChangedEventArgs<T>;

  ObservableProperty() = default;
  explicit ObservableProperty(T initialValue) : _value(std::move(initialValue)) {}

  const T& GetValue() const { return _value; }
  void SetValue(T value) {
    const T previous = std::exchange(_value, std::move(value));
    if (!(previous == _value)) ValueChanged(*this, EventArgs{previous, _value});
  }

  Engine::Event<ObservableProperty&, const EventArgs&> ValueChanged;

 private:
  T _value{};
};

}  // namespace KT::Model::Base
