#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}

namespace Quarrow::Network {

/// Tells a transport when the app leaves for the background, and when it is back.
class BackgroundPause {
 public:
  /// After every other service, since those still send as the app leaves.
  static constexpr int WillGoBackgroundEventPriority = -1000;

  BackgroundPause(Engine::Callback<void()> onLeave, Engine::Callback<void()> onReturn)
      : _onLeave(std::move(onLeave)), _onReturn(std::move(onReturn)) {}

  /// Replaces the events that it followed before; null follows none.
  void Follow(AppEvents::IAppEvents* appEvents);

 private:
  Engine::Callback<void()> _onLeave;
  Engine::Callback<void()> _onReturn;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
};

}  // namespace Quarrow::Network
