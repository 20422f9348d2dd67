#pragma once

#include <memory>
#include <string>

#include "framework/core/Error.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace Quarrow::ServerEvents {

using Attributes::AttrDic;
using Base::ErrorDelegate;

/// Sends an analytics event: its name, its data and who hears of the outcome.
using TrackEventDelegate =
    Engine::Callback<void(const std::string&, const std::shared_ptr<AttrDic>&, const ErrorDelegate&)>;

/// Gathers the client's analytics events and delivers them to the backend.
class IEventTracker {
 public:
  virtual ~IEventTracker() = default;
  /// An event of the client itself, not of the player. Goes with the next batch.
  virtual void TrackSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data,
                                const ErrorDelegate& del) = 0;
};

}  // namespace Quarrow::ServerEvents
