#include "framework/social/chat/ChatMessageList.h"

#include <algorithm>
#include <boost/core/demangle.hpp>

#include "framework/core/Log.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Social {

bool IMessageList::CheckIndex(int index, const char* purpose) const {
  if (index >= 0 && index < GetCount()) return true;
  LOG_E(Utils::Format("Invalid index {0} of {1} while {2} a {3}", index, GetCount(), purpose,
                      boost::core::demangle(GetEntryType().name())));
  return false;
}

IMessageList::Entry IMessageList::GetMessage(int index) const {
  return CheckIndex(index, "accessing") ? _messages[static_cast<std::size_t>(index)] : nullptr;
}

void IMessageList::ProcessMessages(const Engine::Callback<void(int, const Entry&)>& processCallback) const {
  for (int index = 0; index < GetCount(); index++) processCallback(index, GetMessage(index));
}

int IMessageList::Add(Entry message) {
  if (!IsCompatible(message.get())) throw Engine::InvalidOperationError("Incompatible message type");
  _messages.push_back(std::move(message));
  const int index = GetCount() - 1;
  OnMessageAdded(index);
  return index;
}

void IMessageList::Edit(int index, const Engine::Callback<void(BaseChatMessage&)>& editCallback) {
  if (!CheckIndex(index, "editing")) return;
  const Entry message = GetMessage(index);
  editCallback(*message);
  OnMessageEdited(index);
}

void IMessageList::SetHistory(std::vector<Entry> historic) {
  const auto isCompatible = [this](const Entry& message) { return IsCompatible(message.get()); };
  if (!std::all_of(historic.begin(), historic.end(), isCompatible)) return LOG_E("Incompatible message type");
  Clear();
  _messages = std::move(historic);
  OnHistoryAdded();
}

void IMessageList::Clear() {
  _messages.clear();
  OnMessagesCleared();
}

}  // namespace Quarrow::Social
