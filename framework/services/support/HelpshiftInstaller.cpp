/*
 * Binds IHelpshift either to the empty service or to the one over the SDK, as the settings say.
 * For the latter, CreateHelpshift only passes the configuration on, and SetupHelpshift then
 * supplies the other services, subscribes to the login's data and enables it.
 */
#include "framework/services/support/HelpshiftInstaller.h"

#include "framework/attributes/AttrDic.h"
#include "framework/backend/login/ILogin.h"
#include "framework/services/locale/ILocalizationManager.h"
#include "framework/services/notifications/INotificationServices.h"
#include "framework/services/support/EngineHelpshift.h"

namespace Quarrow::Helpshift {

ENGINE_REGISTER([] { Engine::Register<HelpshiftInstaller>("Quarrow.Helpshift.HelpshiftInstaller"); });

void HelpshiftInstaller::InstallBindings() {
  auto& binding = Rebind<IHelpshift>(GetContainer());
  if (Settings.UseEmpty) {
    binding.ToSingle<EmptyHelpshift>();
  } else {
    binding.ToMethod<EngineHelpshift>({this, &HelpshiftInstaller::CreateHelpshift},
                                      {this, &HelpshiftInstaller::SetupHelpshift});
  }
}

Dependency::Provided<EngineHelpshift> HelpshiftInstaller::CreateHelpshift() {
  return Engine::Make<EngineHelpshift>(
      HelpshiftConfiguration{Settings.Mode, Settings.SearchOnNewConversationEnabled,
                             Settings.ConversationResolutionQuestionEnabled});
}

void HelpshiftInstaller::SetupHelpshift(EngineHelpshift& helpshift) {
  auto& container = GetContainer();
  helpshift.LocalizationManager = Resolve<Locale::ILocalizationManager>(container);
  helpshift.NotificationServices = Resolve<Notifications::INotificationServices>(container);
  // Without a login the service is still enabled, but nothing here introduces the player to it.
  if (auto* login = Resolve<Login::ILogin>(container)) {
    const auto introduce = [&helpshift, login](const std::shared_ptr<Attributes::Attr>& genericData) {
      const std::string importance =
          genericData ? genericData->AsDic()->Get<std::string>("user_importance") : "";
      // Replaces the whole customer: tags that UpdateCustomerData set before are lost, and so is
      // the metadata.
      helpshift.SetUserData({.UserId = std::to_string(login->GetUserId()), .CustomerTags = {importance}});
    };
    login->NewGenericDataEvent.Add({&helpshift, introduce});
  }
  // Must come last, since Enable reads both pointers set above.
  helpshift.Enable();
}

}  // namespace Quarrow::Helpshift
