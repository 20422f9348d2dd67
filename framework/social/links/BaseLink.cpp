/*
 * Keeps a link's state in step with its service's event and translates between accounts and the
 * ids stored under the provider's name.
 */
#include "framework/social/links/BaseLink.h"

#include "framework/attributes/AttrList.h"

namespace Quarrow::Login {
namespace {

LinkState ToState(bool isConnected) {
  return isConnected ? LinkState::Connected : LinkState::Disconnected;
}

}  // namespace

BaseLink::BaseLink(Engine::Event<>& serviceChanged, bool isConnected)
    : _serviceChanged(serviceChanged), _state(ToState(isConnected)) {
  // The first state is set without telling anyone. The subscription lasts until Dispose, which
  // removes the same method.
  serviceChanged.Add({this, &BaseLink::OnStateChanged});
}

void BaseLink::ChangeState(bool isConnected) {
  _state = ToState(isConnected);
  // Fires after the state is stored, even if it hasn't changed.
  _eventStateChange(_state);
}

void BaseLink::AddAccount(LocalUser& user, const std::string& id, const std::string& name) const {
  user.AddLink(id, GetName());
  user.AddName(name, GetName());
}

void BaseLink::GetUserIdsFromLinkData(std::shared_ptr<Attributes::Attr> linkData,
                                      std::vector<std::string>& userIds) const {
  while (linkData && linkData->IsDic()) linkData = linkData->AsDic()->Get(GetName());
  if (Attributes::Attr::IsNullOrEmpty(linkData)) return;
  if (linkData->IsValue()) return userIds.push_back(linkData->ToString());
  for (std::string& id : linkData->AsList()->ToList<std::string>()) userIds.push_back(std::move(id));
}

}  // namespace Quarrow::Login
