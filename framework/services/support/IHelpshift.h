#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Watched.h"
#include "framework/core/collections/OrderedMap.h"

namespace Quarrow::Attributes {
class Attr;
}

namespace Quarrow::Helpshift {

struct HelpshiftConfiguration {
  enum class ContactMode : int {
    CONTACT_US_ALWAYS = 0,
    CONTACT_US_NEVER = 1,
    CONTACT_US_AFTER_VIEWING_FAQS = 2
  };
  BOOST_DESCRIBE_NESTED_ENUM(ContactMode, CONTACT_US_ALWAYS, CONTACT_US_NEVER, CONTACT_US_AFTER_VIEWING_FAQS)

  ContactMode Mode = ContactMode::CONTACT_US_ALWAYS;
  /// A new conversation begins with a search of the questions.
  bool SearchOnNewConversationEnabled = false;
  /// A conversation ends by asking whether it has solved the problem.
  bool ConversationResolutionQuestionEnabled = false;
};

/// What support is told about the player.
struct HelpshiftCustomer {
  std::string UserId;
  std::vector<std::string> CustomerTags;
  Utils::OrderedMap<std::string, std::shared_ptr<Attributes::Attr>> CustomMetaData;
};

/// Customer support: its questions and answers, and the conversation with it.
class IHelpshift {
 public:
  virtual ~IHelpshift() = default;
  virtual const HelpshiftConfiguration& GetConfiguration() const = 0;
  /// Empty until it is set, which each login does.
  virtual const HelpshiftCustomer& GetUserData() const = 0;
  virtual void SetUserData(HelpshiftCustomer customer) = 0;
  virtual bool IsEnabled() const = 0;
  /// Until then the operations below do nothing. A second call throws.
  virtual void Enable() = 0;
  /// All questions, or those of one section.
  virtual void ShowFAQ(const std::string& sectionId = {}) = 0;
  virtual void ShowConversation() = 0;
  virtual void OpenFromPush(const std::string& issueId) = 0;
  /// Messages that the player hasn't read.
  virtual int GetPendingNotificationsCount() const = 0;
};

/// For builds without support. All instances share one customer.
class EmptyHelpshift : public IHelpshift, public Engine::Watched {
 public:
  const HelpshiftConfiguration& GetConfiguration() const override;
  const HelpshiftCustomer& GetUserData() const override;
  void SetUserData(HelpshiftCustomer customer) override;
  bool IsEnabled() const override { return false; }
  void Enable() override {}
  void ShowFAQ(const std::string& = {}) override {}
  void ShowConversation() override {}
  void OpenFromPush(const std::string&) override {}
  int GetPendingNotificationsCount() const override { return 0; }
};

namespace HelpshiftCustomerUtils {

/// Replaces the customer's tags; the game does so before it opens a screen of support.
void UpdateCustomerData(IHelpshift& helpshift, const std::string& payerType, bool cheater);
std::vector<std::string> GetTagsForPayUserType(const std::string& payUserType);
std::vector<std::string> GetTagsForHackerUser(bool cheat);

}  // namespace HelpshiftCustomerUtils
}  // namespace Quarrow::Helpshift
