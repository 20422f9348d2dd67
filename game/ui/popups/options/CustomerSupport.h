#pragma once

/// The screens of customer support, which is told first what kind of player asks. Without support, they do
/// nothing.
namespace KT::CustomerSupport {

void ShowFAQ();
void ShowConversation();

}  // namespace KT::CustomerSupport
