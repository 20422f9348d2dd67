#pragma once

#include <cstdint>
#include <string>

namespace Quarrow::Notifications {

/// A message that the phone shows later, while the app is away. A random offset keeps all players from coming
/// back at the same moment.
class Notification {
 public:
  enum class OffsetType : int { None = 0, Negative = 1, Positive = 2 };

  /// All times are in seconds.
  Notification(std::int64_t fireDelay, OffsetType offsetType);

  /// For notifications that are made from now on; two hours at first.
  static void SetDefaultMaxOffset(int maxOffset);
  /// Draws the offset anew, from 0 to this.
  void SetMaxOffset(int maxOffset);

  /// From the moment of scheduling, with the offset.
  std::int64_t GetFireDelay() const;
  void SetFireDelay(std::int64_t fireDelay) { _fireDelay = fireDelay; }
  const std::string& GetTitle() const { return _title; }
  void SetTitle(std::string title) { _title = std::move(title); }
  const std::string& GetMessage() const { return _message; }
  void SetMessage(std::string message) { _message = std::move(message); }

  std::string ToString() const;

 private:
  std::int64_t _fireDelay;
  std::int64_t _randomOffset = 0;
  OffsetType _offsetType;
  std::string _title;
  std::string _message;
};

}  // namespace Quarrow::Notifications
