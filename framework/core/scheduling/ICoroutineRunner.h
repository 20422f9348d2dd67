#pragma once

#include "engine/core/Watched.h"
#include "engine/scene/Routines.h"

namespace Quarrow::Utils {

/// Something that carries routines on, frame by frame.
class ICoroutineRunner {
 public:
  virtual ~ICoroutineRunner() = default;
  /// Runs to the first wait before it returns. What it returns can be awaited and stopped; it is null for no
  /// routine.
  virtual std::shared_ptr<Engine::RunningRoutine> StartCoroutine(Engine::Routine routine) = 0;
  virtual void StopCoroutine(const std::shared_ptr<Engine::RunningRoutine>& running) = 0;
};

/// Runs routines to their end within the call, whatever they wait for.
class ImmediateCoroutineRunner : public ICoroutineRunner, public Engine::Watched {
 public:
  std::shared_ptr<Engine::RunningRoutine> StartCoroutine(Engine::Routine routine) override;
  void StopCoroutine(const std::shared_ptr<Engine::RunningRoutine>&) override {}
};

namespace CoroutineUtils {
/// Ends once so much real time has passed; at once for 0 or less.
Engine::Routine WaitForRealSeconds(float time);
}  // namespace CoroutineUtils

}  // namespace Quarrow::Utils
