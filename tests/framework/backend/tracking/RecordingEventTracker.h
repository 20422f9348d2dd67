#pragma once

#include <vector>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/tracking/EmptyEventTracker.h"

namespace Quarrow::ServerEvents {

/// Keeps the events that it is given by name, for a test to look at.
class RecordingEventTracker final : public EmptyEventTracker {
 public:
  struct Entry {
    std::string Name;
    /// Never null.
    std::shared_ptr<AttrDic> Data;
    ErrorDelegate Callback;
  };
  std::vector<Entry> Events;

  /// Each event as its name, a blank and its data in JSON.
  std::vector<std::string> Describe() const {
    std::vector<std::string> texts;
    for (const Entry& event : Events) {
      texts.push_back(event.Name + ' ' + Attributes::JsonAttrSerializer().SerializeString(*event.Data));
    }
    return texts;
  }

  void TrackEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                  const ErrorDelegate& del = {}) override {
    Events.push_back({eventName, data ? data : Engine::Make<AttrDic>(), del});
  }
  void TrackSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                        const ErrorDelegate& del = {}) override {
    TrackEvent(eventName, data, del);
  }
  void TrackUrgentSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                              const ErrorDelegate& del = {}) override {
    TrackEvent(eventName, data, del);
  }
};

}  // namespace Quarrow::ServerEvents
