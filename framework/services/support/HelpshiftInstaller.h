/*
 * Holds the settings for customer support and declares the two steps, creation and setup, by which
 * the service is made. Reflection sees just the settings named in the list at the end, so a new
 * field belongs there too.
 */
#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/services/support/IHelpshift.h"

namespace Quarrow::Helpshift {

class EngineHelpshift;

/// Binds customer support, and tells it after each login who the player is.
class HelpshiftInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    // When true, the other three settings have no effect, since EmptyHelpshift has a configuration
    // of its own.
    bool UseEmpty = false;
    HelpshiftConfiguration::ContactMode Mode = HelpshiftConfiguration::ContactMode::CONTACT_US_ALWAYS;
    bool SearchOnNewConversationEnabled = false;
    bool ConversationResolutionQuestionEnabled = false;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<EngineHelpshift> CreateHelpshift();
  void SetupHelpshift(EngineHelpshift& helpshift);

  BOOST_DESCRIBE_CLASS(HelpshiftInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(HelpshiftInstaller::SettingsData, (),
                      (UseEmpty, Mode, SearchOnNewConversationEnabled, ConversationResolutionQuestionEnabled))

}  // namespace Quarrow::Helpshift
