#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/core/IDisposable.h"
#include "framework/tracking/Operations.h"

namespace Quarrow::ServerEvents {

using Base::ErrorDelegate;

/// Sends an analytics event: its name, its data and who hears of the outcome.
using TrackEventDelegate =
    Engine::Callback<void(const std::string&, const std::shared_ptr<AttrDic>&, const ErrorDelegate&)>;

enum class EventTrackerErrorType : int { OutOfSync = 0, HttpResponse = 1, SessionLost = 2, Exception = 3 };
BOOST_DESCRIBE_ENUM(EventTrackerErrorType, OutOfSync, HttpResponse, SessionLost, Exception)

/// Gathers the client's analytics events and delivers them to the backend.
///
/// An event is a dotted name, such as "game.level_up", and a dictionary, which may be null. The tracker takes
/// the dictionary over and changes it, so the caller stops using it. `del` hears the outcome once.
class IEventTracker : public virtual IDisposable {
 public:
  /// Listeners add to the data of every event before it is queued.
  Engine::Event<AttrDic&> DataSetup;
  Engine::Event<EventTrackerErrorType, const Base::Error&> GeneralError;

  /// Start and stop the periodic send. Events wait while it is stopped.
  virtual void Start() = 0;
  virtual void Stop() = 0;
  /// Numbers the events from 1 again, for a new session.
  virtual void Reset() = 0;
  /// False where a send is under way; another one then follows it.
  virtual bool Send() = 0;

  /// An event of the client itself, not of the player. Goes with the next batch.
  virtual void TrackSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                                const ErrorDelegate& del = {}) = 0;
  /// Goes at once, and is not tried again.
  virtual void TrackUrgentSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                                      const ErrorDelegate& del = {}) = 0;
  /// An event of the player's, which travels with the player's commands.
  virtual void TrackEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                          const ErrorDelegate& del = {}) = 0;

  virtual void TrackFunnel(const FunnelOperation& op) = 0;
  virtual void TrackLevelUp(int lvl, const std::shared_ptr<AttrDic>& data = {}) = 0;
  virtual void TrackResource(const ResourceOperation& op) = 0;
};

}  // namespace Quarrow::ServerEvents
