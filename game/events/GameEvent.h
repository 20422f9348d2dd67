#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/events/AnyEvent.h"

namespace Quarrow::Attributes {
class AttrDic;
}

/// What the parts of the game tell each other. An event is a record that is made, raised and forgotten.
///
/// The names are data: tutorials wait for events and raise them by name, and the sound of an event has its
/// name without "Event". So they are never corrected. The build registers the name of every event that a
/// header of this directory declares.
namespace KT::Common::Events {

using Quarrow::Attributes::AttrDic;

struct GameEvent : Quarrow::ScriptEvents::EventObject {
  /// Whether the event fulfils the conditions that a tutorial waits for. Unless an event compares its own
  /// fields, it fulfils all of them.
  virtual bool MatchesWithData(const AttrDic* /*data*/) const { return true; }

 protected:
  // A condition that isn't there is fulfilled. Texts are compared without regard to case, and an empty one
  // fulfils nothing.
  static bool IsMatching(const AttrDic* data, std::string_view key, std::int32_t value);
  static bool IsMatching(const AttrDic* data, std::string_view key, bool value);
  static bool IsMatching(const AttrDic* data, std::string_view key, const std::string& value);
};

}  // namespace KT::Common::Events
