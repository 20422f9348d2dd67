/*
 * Passes the game's requests for support to the platform's support SDK. Enable translates the
 * configuration into the SDK's options, installs it and stores the pointer that the public methods
 * test before they use it. SetUserData fills the tags and metadata of those same options, which
 * both kinds of screen receive whole.
 */
#include "framework/services/support/EngineHelpshift.h"

#include "framework/attributes/Attr.h"
#include "framework/services/locale/ILocalizationManager.h"
#include "framework/services/notifications/INotificationServices.h"

namespace Quarrow::Helpshift {

void EngineHelpshift::Enable() {
  if (_sdk) throw Engine::InvalidOperationError("Already initialized Helpshift");
  // Indexed by the value of ContactMode, so the order must follow that enum:
  // CONTACT_US_AFTER_VIEWING_FAQS is 2 and picks "after_viewing_faqs".
  static constexpr const char* kContactModes[] = {"always", "never", "after_viewing_faqs"};
  _options.ContactUs = Engine::At(kContactModes, _configuration.Mode);
  _options.SearchOnNewConversation = _configuration.SearchOnNewConversationEnabled ? "yes" : "no";
  _options.ResolutionQuestion = _configuration.ConversationResolutionQuestionEnabled ? "yes" : "no";
  _sdk = &Engine::Supplied<Engine::CustomerSupport>::Get();
  _sdk->Install();
  // Comes after _sdk is set, because OnDeviceToken uses that pointer without a test.
  if (NotificationServices)
    NotificationServices->RegisterForRemoteToken({this, &EngineHelpshift::OnDeviceToken});
  UpdateLanguage();
}

void EngineHelpshift::SetUserData(HelpshiftCustomer customer) {
  _userData = std::move(customer);
  if (!_sdk) return;
  if (!_userData.UserId.empty()) _sdk->SetUser(_userData.UserId);
  _options.Tags = _userData.CustomerTags;
  // The options outlive a customer, so the former one's entries must go first. A null value is
  // passed as empty text.
  _options.MetaData.clear();
  for (const auto& [key, value] : _userData.CustomMetaData)
    _options.MetaData.emplace_back(key, value ? value->ToString() : std::string());
}

void EngineHelpshift::UpdateLanguage() {
  if (LocalizationManager) _sdk->SetLanguage(LocalizationManager->GetSelectedLanguage());
}

void EngineHelpshift::OnDeviceToken(bool isValid, const std::string& token) {
  _sdk->RegisterCallbacks();
  if (isValid) _sdk->SetDeviceToken(token);
}

void EngineHelpshift::ShowFAQ(const std::string& sectionId) {
  if (!_sdk) return;
  // Read again before each screen, since the selection may have changed after Enable.
  UpdateLanguage();
  _sdk->ShowQuestions(sectionId, _options);
}

void EngineHelpshift::ShowConversation() {
  if (!_sdk) return;
  UpdateLanguage();
  _sdk->ShowConversation(_options);
}

void EngineHelpshift::OpenFromPush(const std::string& issueId) {
  if (_sdk) _sdk->OpenMessage(issueId);
}

}  // namespace Quarrow::Helpshift
