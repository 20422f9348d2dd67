#include "game/services/utilities/CustomerSupport.h"

#include "framework/services/support/IHelpshift.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/city/Stats.h"
#include "game/services/ServiceLocator.h"

namespace KT::CustomerSupport {
namespace {

using Quarrow::Helpshift::IHelpshift;

/// Null where there is none.
IHelpshift* FindInformed() {
  const auto support = ServiceLocator::GetHelpshift();
  if (!support) return nullptr;
  const auto& stats = ServiceLocator::GetUserData()->GetCity().GetStats();
  Quarrow::Helpshift::HelpshiftCustomerUtils::UpdateCustomerData(*support, stats.PayCategory, stats.Cheat);
  return support;
}

}  // namespace

bool IsAvailable() {
  using Quarrow::Helpshift::HelpshiftConfiguration;
  const auto support = ServiceLocator::GetHelpshift();
  return support && support->IsEnabled() &&
         support->GetConfiguration().Mode != HelpshiftConfiguration::ContactMode::CONTACT_US_NEVER;
}

void ShowFAQ() {
  if (IHelpshift* support = FindInformed()) support->ShowFAQ();
}

void ShowConversation() {
  if (IHelpshift* support = FindInformed()) support->ShowConversation();
}

}  // namespace KT::CustomerSupport
