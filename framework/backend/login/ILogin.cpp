#include "framework/backend/login/ILogin.h"

#include <algorithm>

#include "framework/attributes/IStreamReader.h"

namespace Quarrow::Login {

void NewUserStreamListeners::Remove(const NewUserStreamDelegate& listener) {
  const auto found = std::find(_listeners.rbegin(), _listeners.rend(), listener);
  if (found != _listeners.rend()) _listeners.erase(std::next(found).base());
}

bool NewUserStreamListeners::HasListeners() const {
  return std::ranges::any_of(_listeners, [](const auto& listener) { return static_cast<bool>(listener); });
}

bool NewUserStreamListeners::operator()(Attributes::IStreamReader& reader) const {
  bool result = false;
  const std::vector<NewUserStreamDelegate> raised = _listeners;
  for (const NewUserStreamDelegate& listener : raised) {
    if (listener) result = listener(reader);
  }
  return result;
}

void ILogin::RaiseEmptyUser() {
  if (NewUserStreamEvent.HasListeners()) {
    Attributes::EmptyStreamReader reader;
    NewUserStreamEvent(reader);
  } else {
    NewUserEvent(nullptr, false);
  }
}

}  // namespace Quarrow::Login
