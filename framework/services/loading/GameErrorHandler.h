#pragma once

#include <memory>
#include <vector>

#include "engine/core/Ref.h"
#include "framework/backend/errors/IGameErrorHandler.h"
#include "framework/services/alert/IAlertView.h"

namespace Quarrow::AppEvents {
class IAppEvents;
class QuarrowAppEvents;
}  // namespace Quarrow::AppEvents
namespace Quarrow::GUIControl {
class UIStackController;
}
namespace Quarrow::Locale {
class Localization;
}

namespace Quarrow::GameLoading {

/// Shows each error in an alert. Maintenance has a popup where the scene has a popup stack, and a lost
/// account is shown only there.
class GameErrorHandler final : public IGameErrorHandler, public virtual IDisposable, public Engine::Watched {
 public:
  using FindPopups = Engine::Callback<GUIControl::UIStackController*()>;

  /// `alert` is cloned for each message, and `findPopups` is asked after each scene load. Whatever is left
  /// out gives way to the framework's default.
  explicit GameErrorHandler(std::shared_ptr<Alert::IAlertView> alert = nullptr,
                            Locale::Localization* locale = nullptr,
                            AppEvents::IAppEvents* appEvents = nullptr, FindPopups findPopups = {});
  ~GameErrorHandler() override;

  const std::string& GetSignature() const { return _signature; }
  void SetSignature(std::string signature) override { _signature = std::move(signature); }
  bool IsDebug() const override { return _debug; }
  void SetDebug(bool value) override { _debug = value; }

  void ShowUpgrade(const Login::UpgradeData& data, Engine::Callback<void(bool)> finished) override;
  void ShowSync(const Base::Error& error) override;
  void ShowMaintenance(const Login::MaintenanceData& data, Action finished) override;
  void ShowConnection(const Base::Error& error, Action finished) override;
  void ShowInvalidSecurityToken(Action restart) override;
  void ShowLogin(const Base::Error& error, Action finished) override;
  void ShowLink(Login::ILink& link, Login::LinkConfirmType type,
                const std::shared_ptr<Attributes::Attr>& data,
                const Login::ConfirmBackLinkDelegate& cbk) override;
  void Dispose() override;

 private:
  struct Message {
    std::string Title;
    std::string Text;
    std::string Signature;
    std::vector<std::string> Buttons;
  };

  void OnLevelWasLoaded(int) { _popups = FindPopupStack(); }
  Engine::Ref<GUIControl::UIStackController> FindPopupStack() const;
  void ShowAlert(Message message, Alert::ResultDelegate onResult) const;
  /// For a message whose buttons all mean the same.
  void ShowNotice(Message message, Action finished);
  std::string GetErrorText(const Base::Error& error, std::string general) const;
  std::string GetSignatureWithCode(const Base::Error& error) const;

  std::shared_ptr<Alert::IAlertView> _alert;
  Engine::Ref<Locale::Localization> _locale;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  /// Only where it was given none.
  std::shared_ptr<AppEvents::QuarrowAppEvents> _ownEvents;
  FindPopups _findPopups;
  Engine::Ref<GUIControl::UIStackController> _popups;
  bool _debug;
  std::string _signature;
};

}  // namespace Quarrow::GameLoading
