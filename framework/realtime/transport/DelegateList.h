#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"

namespace Quarrow::Network {

/// The delegates of a transport, called in the order in which they were added. One that is removed during a
/// call hears nothing more, and one that is added waits for the next.
template <class Delegate>
class DelegateList {
 public:
  void Add(Delegate* delegate) {
    if (_calls == 0) std::erase_if(_delegates, [](const auto& present) { return !present; });
    _delegates.emplace_back(delegate);
  }

  void Remove(Delegate* delegate) {
    // Places stay as they are, since a call may be walking them.
    const auto found = std::find_if(_delegates.begin(), _delegates.end(), [delegate](const auto& present) {
      return delegate && present.Get() == delegate;
    });
    if (found != _delegates.end()) *found = nullptr;
  }

  /// `Call(&Delegate::OnMessageReceived, data)`
  template <class... Parameters, class... Arguments>
  void Call(void (Delegate::*method)(Parameters...), const Arguments&... arguments) {
    const Running running(_calls);
    const std::size_t count = _delegates.size();
    for (std::size_t i = 0; i < count; ++i) {
      if (Delegate* delegate = _delegates[i].Get()) (delegate->*method)(arguments...);
    }
  }

 private:
  class Running {
   public:
    explicit Running(int& calls) : _calls(calls) { ++_calls; }
    ~Running() { --_calls; }

   private:
    int& _calls;
  };

  std::vector<Engine::Ref<Delegate>> _delegates;
  int _calls = 0;
};

}  // namespace Quarrow::Network
