#pragma once

#include <algorithm>

#include "engine/core/Event.h"
#include "framework/backend/login/ILink.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Login {

/// What the links share: a state that follows their service, which outlives them.
class BaseLink : public ILink, public virtual IDisposable, public Engine::Watched {
 public:
  LinkState GetState() const override { return _state; }
  void AddStateChangeDelegate(StateChangeDelegate cbk) override { _eventStateChange.Add(std::move(cbk)); }
  void ClearStateChangeDelegate() override { _eventStateChange.Clear(); }
  /// Stops following the service.
  void Dispose() override { _serviceChanged.Remove({this, &BaseLink::OnStateChanged}); }

  // A service that has no logout and no invitations needs nothing else.
  void Logout() override {}
  void NotifyAppRequestRecipients(const AppRequest&, Base::ErrorDelegate cbk) override { cbk({}); }

 protected:
  BaseLink(Engine::Event<>& serviceChanged, bool isConnected);

  virtual void OnStateChanged() = 0;
  bool HasListeners() const { return _eventStateChange.HasListeners(); }
  void ChangeState(bool isConnected);

  /// The player's account if it is one of the user's, else the first such friend's, else null.
  template <class Account>
  const Account* FindAccount(const User& user, const Account* player,
                             const std::vector<Account>& friends) const {
    const auto isUsers = [&](const Account& account) { return user.HasLink(GetName(), account.UserId); };
    if (player && isUsers(*player)) return player;
    const auto found = std::ranges::find_if(friends, isUsers);
    return found == friends.end() ? nullptr : &*found;
  }
  template <class Account>
  void AppendAccounts(const std::vector<Account>& accounts, std::vector<UserMapping>& mappings) const {
    for (const Account& account : accounts) mappings.push_back({account.UserId, GetName()});
  }
  void AddAccount(LocalUser& user, const std::string& id, const std::string& name) const;
  /// Appends the ids that stand under this provider's name, however deep; or the data itself, where it is an
  /// id or a list of them.
  void GetUserIdsFromLinkData(std::shared_ptr<Attributes::Attr> linkData,
                              std::vector<std::string>& userIds) const;

 private:
  Engine::Event<>& _serviceChanged;
  Engine::Event<LinkState> _eventStateChange;
  LinkState _state;
};

}  // namespace Quarrow::Login
