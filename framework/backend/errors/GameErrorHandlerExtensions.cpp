#include "framework/backend/errors/GameErrorHandlerExtensions.h"

#include "engine/core/Ref.h"
#include "framework/backend/errors/IGameErrorHandler.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::GameLoading::GameErrorHandlerExtensions {

using Base::Error;

namespace {

using Handler = Engine::Ref<IGameErrorHandler>;

void Show(const Handler& handler, std::string signature, const Error& error) {
  if (!handler) return;
  handler->SetSignature(std::move(signature));
  handler->ShowSync(error);
}

}  // namespace

void Setup(IGameErrorHandler* handler, ServerSync::ICommandQueue& queue) {
  const auto onError = [&queue, handler = Handler(handler)](ServerSync::CommandQueueErrorType type,
                                                            const Error& error) {
    queue.Stop();
    Show(handler, GetSignature("queue", static_cast<int>(type)), error);
  };
  const auto onCommandError = [&queue, handler = Handler(handler)](const ServerSync::Command& command,
                                                                   const Error& error, const auto&) {
    queue.Stop();
    Show(handler, GetSignature("cmd", command.GetId()), error);
  };
  queue.GeneralError.Add({&queue, onError});
  queue.CommandError.Add({&queue, onCommandError});
}

void Setup(IGameErrorHandler* handler, ServerEvents::IEventTracker& tracker) {
  using ServerEvents::EventTrackerErrorType;
  const auto onError = [&tracker, handler = Handler(handler)](EventTrackerErrorType type,
                                                              const Error& error) {
    if (type != EventTrackerErrorType::SessionLost) return;
    tracker.Stop();
    Show(handler, GetSignature("track", static_cast<int>(type)), error);
  };
  tracker.GeneralError.Add({&tracker, onError});
}

}  // namespace Quarrow::GameLoading::GameErrorHandlerExtensions
