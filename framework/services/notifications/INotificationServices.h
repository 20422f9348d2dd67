#pragma once

#include "engine/core/Callback.h"
#include "framework/services/notifications/Notification.h"

namespace Quarrow::Notifications {

/// The phone's side of notifications: it schedules local ones, and obtains the token for pushed ones.
class INotificationServices {
 public:
  using TokenDelegate = Engine::Callback<void(bool valid, const std::string& token)>;

  virtual ~INotificationServices() = default;
  virtual void Schedule(const Notification& notification) = 0;
  /// Removes those that have been shown.
  virtual void ClearReceived() = 0;
  /// Removes those that have not.
  virtual void CancelPending() = 0;
  /// Registers for pushed notifications, and waits for the token.
  virtual void RequestPermissions() = 0;
  /// Calls back once: when the wait is over, or now if one has ended before. A failed wait gives an empty
  /// token.
  virtual void RegisterForRemoteToken(TokenDelegate callback) = 0;
  virtual bool UserAllowsNofitication() const = 0;
};

class EmptyNotificationServices : public INotificationServices, public Engine::Watched {
 public:
  void Schedule(const Notification&) override {}
  void ClearReceived() override {}
  void CancelPending() override {}
  void RequestPermissions() override {}
  void RegisterForRemoteToken(TokenDelegate callback) override { callback(false, {}); }
  bool UserAllowsNofitication() const override { return false; }
};

class IosNotificationServices final : public EmptyNotificationServices {};

}  // namespace Quarrow::Notifications
