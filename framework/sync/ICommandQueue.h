#pragma once

#include <boost/describe.hpp>

#include "engine/core/Event.h"
#include "framework/core/IDisposable.h"
#include "framework/sync/Packet.h"

namespace Quarrow::ServerSync {

enum class CommandQueueErrorType : int {
  HttpResponse = 0,
  InvalidJson = 1,
  ResponseJson = 2,
  SessionLost = 3,
  OutOfSync = 4,
  Exception = 5,
  ClockChange = 6
};
BOOST_DESCRIBE_ENUM(CommandQueueErrorType, HttpResponse, InvalidJson, ResponseJson, SessionLost, OutOfSync,
                    Exception, ClockChange)

/// Gives the data of the automatic sync, or null while there is none.
using SyncDelegate = Engine::Callback<std::shared_ptr<Attr>()>;

/// The one channel for requests that change the player's state on the backend.
///
/// Commands gather in a packet, which leaves with the next periodic send. Whoever waits for a reply sends at
/// once:
///
///     queue.Add(OpenTreasureChestCommand(slot, withGems), {this, &ChestOpener::OnReply});
///     queue.Flush();
///     queue.Send();
///
/// A packet whose request fails in a way that may pass is sent again with the same ids, so that the backend
/// can apply each command once. Any other failure raises `GeneralError`, and then no callback may follow.
class ICommandQueue : public virtual IDisposable {
 public:
  using Action = Engine::Callback<void()>;

  Engine::Event<CommandQueueErrorType, const Error&> GeneralError;
  /// For an answered command `CommandResponse` comes first, then its callback, then `CommandError`.
  Engine::Event<const Command&, const std::shared_ptr<Attr>&> CommandResponse;
  Engine::Event<const Command&, const Error&, const std::shared_ptr<Attr>&> CommandError;
  /// `IsSynced` has changed.
  Engine::Event<> SyncChange;

  /// In seconds. A change counts from the next `Start` on.
  virtual int GetSendInterval() const = 0;
  virtual void SetSendInterval(int seconds) = 0;
  /// Whether the periodic send sends an empty packet when nothing else is due.
  virtual bool IsPingEnabled() const = 0;
  virtual void SetPingEnabled(bool enabled) = 0;
  /// Before each send the queue asks for this data, and sends it along when it has changed.
  virtual void SetAutoSync(SyncDelegate autoSync) = 0;
  virtual void SetAutoSyncEnabled(bool enabled) = 0;
  /// False while the backend can't be reached.
  virtual bool IsSynced() const = 0;
  /// When that last changed, or the queue started; in Unix seconds.
  virtual std::int64_t GetSyncTimestamp() const = 0;

  /// Start and stop the periodic send.
  virtual void Start() = 0;
  virtual void Stop() = 0;
  /// Forgets every packet, and the reply that is on its way.
  virtual void Reset() = 0;

  virtual void Add(const Command& cmd, CommandCallback callback = {}) = 0;
  /// Takes back commands that have not left yet, and tells how many.
  virtual int Remove(const Packet::FilterDelegate& filter) = 0;
  /// Lets the present packet leave with the next send. The callback runs when all of it has been answered, or
  /// all of it refused.
  virtual void Flush(Packet::FinishDelegate callback) = 0;
  virtual void Flush(Action callback) = 0;
  void Flush() { Flush(Packet::FinishDelegate()); }
  /// Sends now, or as soon as the running request has ended. `finish` runs after that, whatever came of it.
  virtual void Send(Action finish = {}) = 0;
  /// Keeps what the backend hasn't answered yet on the device as well, in case the game ends before it does.
  virtual void KeepUnanswered() = 0;
  /// Sends what the last restart couldn't, or what the last run has kept, if anything. `then` hears an error,
  /// with the HTTP status as its code, where the backend may still answer it: a login would end the session
  /// that it belongs to.
  virtual void SendLeftovers(Base::ErrorDelegate then) = 0;
};

}  // namespace Quarrow::ServerSync
