/*
 * Works out when a notification fires: its base delay, moved by a random offset that is drawn at
 * construction or with a new limit and then kept, so repeated reads agree.
 */
#include "framework/services/notifications/Notification.h"

#include "framework/core/math/RandomUtils.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Notifications {

static int defaultMaxOffset = 7200;

Notification::Notification(std::int64_t fireDelay, OffsetType offsetType)
    : _fireDelay(fireDelay), _offsetType(offsetType) {
  // Drawn for the type None too, where GetFireDelay leaves it out.
  SetMaxOffset(defaultMaxOffset);
}

void Notification::SetDefaultMaxOffset(int maxOffset) {
  defaultMaxOffset = maxOffset;
}

void Notification::SetMaxOffset(int maxOffset) {
  _randomOffset = Utils::RandomUtils::Range(-1, maxOffset) + 1;
}

std::int64_t Notification::GetFireDelay() const {
  // With a delay of 3600 and an offset of 600, Positive gives 4200, Negative 3000 and None 3600.
  if (_offsetType == OffsetType::Positive) return _fireDelay + _randomOffset;
  if (_offsetType == OffsetType::Negative) return _fireDelay - _randomOffset;
  return _fireDelay;
}

std::string Notification::ToString() const {
  return Utils::Format("Notification: -- Title: {0}-- Message: {1}  -- FireDelay: {2}", _title, _message,
                       GetFireDelay());
}

}  // namespace Quarrow::Notifications
