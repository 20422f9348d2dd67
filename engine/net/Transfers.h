#pragma once

#include <chrono>
#include <functional>

namespace Engine {

/// What travels over the network takes real time, however fast the world's clock runs. Whoever drives that
/// clock, as the walks do, waits here before each frame, so that every answer arrives in the frame after its
/// request:
///
///     Transfers::Await();
///     clock.Advance(frameSeconds);
///     world.RunFrame();
namespace Transfers {

/// Whether a request or a download of this thread has yet to end. Open streams don't count.
bool IsAnyUnderWay();

/// Carries the transfers on until all have ended, and says whether they have. No callback runs and no clock
/// moves. Nothing is waited for beyond `patience` after its start, so a server that never answers costs that
/// time once, and is then left to the time-outs. `meanwhile` is called before each short wait: a server that
/// answers only when it is polled gets its turn there.
bool Await(std::chrono::milliseconds patience = std::chrono::seconds(10),
           const std::function<void()>& meanwhile = {});

}  // namespace Transfers

/// Base of whatever `Transfers` waits for. It ends on the thread that made it.
class TransferSource {
 public:
  TransferSource(const TransferSource&) = delete;
  TransferSource& operator=(const TransferSource&) = delete;

 protected:
  TransferSource();
  virtual ~TransferSource();

  /// To be called whenever a transfer starts.
  void NoteStart() { _latestStart = std::chrono::steady_clock::now(); }
  virtual bool IsUnderWay() const = 0;
  /// Waits a few milliseconds at most for the network, and takes what has come.
  virtual void AwaitProgress() = 0;

 private:
  friend bool Transfers::IsAnyUnderWay();
  friend bool Transfers::Await(std::chrono::milliseconds, const std::function<void()>&);

  TransferSource* _next;
  std::chrono::steady_clock::time_point _latestStart;
};

}  // namespace Engine
