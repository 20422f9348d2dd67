#pragma once

#include <string>
#include <string_view>

#include "framework/core/text/Format.h"

namespace Quarrow::ServerEvents {
class IEventTracker;
}
namespace Quarrow::ServerSync {
class ICommandQueue;
}

namespace Quarrow::GameLoading {

class IGameErrorHandler;

/// Ties a service's errors to a handler. The service is stopped even where there is no handler to show them.
namespace GameErrorHandlerExtensions {

template <class T>
std::string GetSignature(std::string_view prefix, const T& obj) {
  return Utils::Format("{0}-{1}", prefix, obj);
}

/// For every error of the queue and of a command.
void Setup(IGameErrorHandler* handler, ServerSync::ICommandQueue& queue);
/// For a lost session only.
void Setup(IGameErrorHandler* handler, ServerEvents::IEventTracker& tracker);

}  // namespace GameErrorHandlerExtensions
}  // namespace Quarrow::GameLoading
