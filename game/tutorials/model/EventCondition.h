#pragma once

#include "game/tutorials/Forward.h"

namespace KT::Model::Game {

/// Waits for a game event by the name of its class. It remembers nothing: every event that fits completes it
/// again. A name that tutorials can't wait for is never met.
class EventCondition final : public Watched {
 public:
  using EventDispatcher = Quarrow::ScriptEvents::EventDispatcher;

  explicit EventCondition(std::string eventName = {},
                          std::shared_ptr<Quarrow::Attributes::AttrDic> data = nullptr)
      : EventName(std::move(eventName)), Data(std::move(data)) {}

  std::string EventName;
  /// What the event compares its fields with. Without it, every event of the class fits.
  std::shared_ptr<Quarrow::Attributes::AttrDic> Data;
  Event<> EventConditionComplete;

  void RegisterEventCondition(EventDispatcher& dispatcher) { ApplyEventCondition(dispatcher, true); }
  void UnregisterEventCondition(EventDispatcher& dispatcher) { ApplyEventCondition(dispatcher, false); }

  /// With data of its own, and without listeners.
  std::shared_ptr<EventCondition> Clone() const;

 private:
  void ApplyEventCondition(EventDispatcher& dispatcher, bool registers);
  template <class T>
  void DoApplyEventCondition(EventDispatcher& dispatcher, bool registers);
  template <class T>
  void OnEventReceived(const T& event);
};

using EventConditions = std::vector<std::shared_ptr<EventCondition>>;

}  // namespace KT::Model::Game
