/*
 * Declares the support service that works through the SDK. Its state hangs on one pointer: _sdk is
 * null until Enable, and IsEnabled, the unread count and the screens go by it. The two service
 * pointers have to be set before that, since Enable reads them.
 */
#pragma once

#include "engine/platform/Services.h"
#include "framework/services/support/IHelpshift.h"

namespace Quarrow::Locale {
class ILocalizationManager;
}
namespace Quarrow::Notifications {
class INotificationServices;
}

namespace Quarrow::Helpshift {

/// Customer support through the phone's support SDK.
class EngineHelpshift final : public IHelpshift, public Engine::Watched {
 public:
  explicit EngineHelpshift(const HelpshiftConfiguration& configuration) : _configuration(configuration) {}

  // What the installer sets, before it enables this.
  const Locale::ILocalizationManager* LocalizationManager = nullptr;
  // May stay null: Enable then asks for no device token and does the rest as usual.
  Notifications::INotificationServices* NotificationServices = nullptr;

  const HelpshiftConfiguration& GetConfiguration() const override { return _configuration; }
  const HelpshiftCustomer& GetUserData() const override { return _userData; }
  void SetUserData(HelpshiftCustomer customer) override;
  bool IsEnabled() const override { return _sdk != nullptr; }
  void Enable() override;
  void ShowFAQ(const std::string& sectionId = {}) override;
  void ShowConversation() override;
  void OpenFromPush(const std::string& issueId) override;
  int GetPendingNotificationsCount() const override { return _sdk ? _sdk->CountUnread() : 0; }

 private:
  void UpdateLanguage();
  void OnDeviceToken(bool isValid, const std::string& token);

  HelpshiftConfiguration _configuration;
  HelpshiftCustomer _userData;
  /// Null until it is installed.
  Engine::CustomerSupport* _sdk = nullptr;
  // Kept between calls: Enable writes the contact mode and the two switches, SetUserData the tags
  // and metadata.
  Engine::CustomerSupport::Options _options;
};

}  // namespace Quarrow::Helpshift
