#pragma once

#include "framework/backend/login/ILogin.h"

namespace Quarrow::Login {

/// Talks to no backend: a login succeeds at once with an empty user, and requests get an address only.
class EmptyLogin : public ILogin, public Engine::Watched {
 public:
  explicit EmptyLogin(const std::string& baseUri = {});

  void Login(Base::ErrorDelegate cbk = {}) override;
  void ClearStoredUser() override {}
  void ClearUser() override {}
  void SetBaseUrl(const std::string& url) override;
  void AddLink(ILink&, LinkMode = LinkMode::Auto) override {}
  void LoginLink(ILink&, Base::ErrorDelegate cbk = {}) override { cbk({}); }
  void Dispose() override {}

  std::shared_ptr<LocalUser> GetUser() const override { return _user; }
  void SetUser(std::shared_ptr<LocalUser> user) { _user = std::move(user); }
  const UserList& GetFriends() const override { return _friends; }
  void SetFriends(UserList friends) { _friends = std::move(friends); }
  std::uint64_t GetUserId() const override { return _userId; }
  void SetUserId(std::uint64_t userId) { _userId = userId; }
  std::shared_ptr<const GenericData> GetData() const override { return _data; }
  void ClearMatchData() override;
  void SetData(std::shared_ptr<GenericData> data) { _data = std::move(data); }
  std::string GetSecurityToken() const override { return {}; }
  std::string GetSessionId() const override { return {}; }
  std::string GetPrivilegeToken() const override { return {}; }
  std::string GetBaseUrl() const override { return _baseUrl; }
  void SetupHttpRequest(Network::HttpRequest& request, std::string_view path) const override;

 private:
  UserList _friends;
  std::shared_ptr<LocalUser> _user = std::make_shared<LocalUser>();
  std::uint64_t _userId = 0;
  std::shared_ptr<GenericData> _data;
  std::string _baseUrl;
};

}  // namespace Quarrow::Login
