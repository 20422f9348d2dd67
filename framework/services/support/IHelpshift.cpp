/*
 * Keeps the customer for builds without support and works out the tags that describe a player.
 * UpdateCustomerData works with any IHelpshift, as it reads the customer, changes a copy and hands
 * that back through SetUserData.
 */
#include "framework/services/support/IHelpshift.h"

namespace Quarrow::Helpshift {

// Lives from the first call to the end of the program, so the references that GetUserData gives
// out stay valid.
static HelpshiftCustomer& GetSharedCustomer() {
  static HelpshiftCustomer customer{"0", {}, {}};
  return customer;
}

const HelpshiftConfiguration& EmptyHelpshift::GetConfiguration() const {
  static constexpr HelpshiftConfiguration configuration;
  return configuration;
}

const HelpshiftCustomer& EmptyHelpshift::GetUserData() const {
  return GetSharedCustomer();
}

void EmptyHelpshift::SetUserData(HelpshiftCustomer customer) {
  GetSharedCustomer() = std::move(customer);
}

void HelpshiftCustomerUtils::UpdateCustomerData(IHelpshift& helpshift, const std::string& payerType,
                                                bool cheater) {
  // A copy, so that user id and metadata stay as they are while the tags are replaced. Payer type
  // "none" with a cheater leaves just "hacker".
  HelpshiftCustomer customer = helpshift.GetUserData();
  customer.CustomerTags = GetTagsForPayUserType(payerType);
  for (std::string& tag : GetTagsForHackerUser(cheater)) customer.CustomerTags.push_back(std::move(tag));
  helpshift.SetUserData(std::move(customer));
}

std::vector<std::string> HelpshiftCustomerUtils::GetTagsForPayUserType(const std::string& payUserType) {
  if (payUserType == "none") return {};
  return {payUserType};
}

std::vector<std::string> HelpshiftCustomerUtils::GetTagsForHackerUser(bool cheat) {
  if (!cheat) return {};
  return {"hacker"};
}

}  // namespace Quarrow::Helpshift
