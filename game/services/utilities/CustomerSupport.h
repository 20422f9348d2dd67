#pragma once

/// The screens of customer support, which is told first what kind of player asks.
namespace KT::CustomerSupport {

/// Without it nothing can be asked, and these screens do nothing.
bool IsAvailable();
void ShowFAQ();
void ShowConversation();

}  // namespace KT::CustomerSupport
