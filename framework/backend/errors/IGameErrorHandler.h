#pragma once

#include <memory>
#include <string>

#include "framework/backend/login/GenericData.h"
#include "framework/backend/login/ILink.h"

namespace Quarrow::GameLoading {

/// Tells the player of the errors that stop a session.
class IGameErrorHandler {
 public:
  using Action = Engine::Callback<void()>;

  virtual ~IGameErrorHandler() = default;

  /// A short code on each message, by which support knows the error.
  virtual void SetSignature(std::string signature) = 0;
  /// Whether messages are those for engineers.
  virtual bool IsDebug() const = 0;
  virtual void SetDebug(bool value) = 0;

  /// `finished` hears whether the player wants to upgrade.
  virtual void ShowUpgrade(const Login::UpgradeData& data, Engine::Callback<void(bool)> finished) = 0;
  /// The game restarts afterwards.
  virtual void ShowSync(const Base::Error& error) = 0;
  virtual void ShowMaintenance(const Login::MaintenanceData& data, Action finished) = 0;
  virtual void ShowConnection(const Base::Error& error, Action finished) = 0;
  virtual void ShowInvalidSecurityToken(Action restart) = 0;
  virtual void ShowLogin(const Base::Error& error, Action finished) = 0;
  /// Fits the login's `ConfirmLinkEvent`.
  virtual void ShowLink(Login::ILink& link, Login::LinkConfirmType type,
                        const std::shared_ptr<Attributes::Attr>& data,
                        const Login::ConfirmBackLinkDelegate& cbk) = 0;
};

}  // namespace Quarrow::GameLoading
