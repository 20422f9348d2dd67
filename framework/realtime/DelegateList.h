#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"

namespace Quarrow::Network {

/// The delegates of a transport, called in the order in which they were added. One that is removed during a
/// call hears nothing more, one that is added waits for the next; those that are gone are dropped.
template <class Delegate>
class DelegateList {
 public:
  void Add(Delegate* delegate) { _delegates.emplace_back(delegate); }

  void Remove(Delegate* delegate) {
    const auto found = std::find_if(_delegates.begin(), _delegates.end(), [delegate](const auto& present) {
      return delegate && present.Get() == delegate;
    });
    if (found == _delegates.end()) return;
    *found = nullptr;
    if (_calls == 0) _delegates.erase(found);
  }

  /// `Call(&Delegate::OnMessageReceived, data)`
  template <class... Parameters, class... Arguments>
  void Call(void (Delegate::*method)(Parameters...), const Arguments&... arguments) {
    const Running running(*this);
    const std::size_t count = _delegates.size();
    for (std::size_t i = 0; i < count; ++i) {
      if (Delegate* delegate = _delegates[i].Get()) (delegate->*method)(arguments...);
    }
  }

 private:
  /// Places stay as they are while a call walks them.
  class Running {
   public:
    explicit Running(DelegateList& list) : _list(list) { ++list._calls; }
    ~Running() {
      if (--_list._calls == 0) std::erase_if(_list._delegates, [](const auto& present) { return !present; });
    }

   private:
    DelegateList& _list;
  };

  std::vector<Engine::Ref<Delegate>> _delegates;
  int _calls = 0;
};

}  // namespace Quarrow::Network
