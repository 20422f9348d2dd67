/*
 * Answers without contacting any network: operations that take a callback run it before they
 * return, so a caller must have its own state ready beforehand. Login and Logout also switch the
 * connected flag and raise the state event.
 */
#pragma once

#include "framework/social/facebook/BaseFacebook.h"

namespace Quarrow::Social {

/// A network where the player has no name and no friends, and everything succeeds at once.
class EmptyFacebook : public BaseFacebook {
 public:
  void Login(Base::ErrorDelegate cbk = {}, bool = true) override { Connect(true, cbk); }
  void Logout(Base::ErrorDelegate cbk = {}) override { Connect(false, cbk); }
  bool IsConnected() const override { return _isConnected; }
  bool IsConnecting() const override { return false; }
  // Not null even while disconnected.
  const FacebookUser* GetUser() const override { return &_user; }

  const std::vector<FacebookUser>& GetFriends() const override { return _friends; }
  void RefreshFriends(Base::ErrorDelegate cbk = {}) override { cbk({}); }
  // The texture is null although there is no error, so a caller has to test it.
  void LoadPhoto(const std::string&, FacebookPhotoDelegate cbk) override { cbk(nullptr, {}); }

  void SendAppRequest(FacebookAppRequest req, FacebookAppRequestDelegate cbk = {}) override { cbk(req, {}); }
  void PostOnWallWithDialog(FacebookWallPost post, FacebookWallPostDelegate cbk = {}) override {
    cbk(post, {});
  }
  void QueryGraph(FacebookGraphQuery req, FacebookGraphQueryDelegate cbk = {}) override { cbk(req, {}); }

  std::vector<std::string>& GetLoginPermissions() override { return _loginPermissions; }
  // False even for an empty list, and whether connected or not. AskForPermissions likewise grants
  // nothing, yet reports no error.
  bool HasPermissions(const std::vector<std::string>&) const override { return false; }
  void AskForPermissions(const std::vector<std::string>&, FacebookPermissionsDelegate cbk = {}) override {
    cbk({}, {});
  }

  std::string GetAppId() const override { return {}; }
  void SetAppId(const std::string&) override {}
  std::string GetApiVersion() const override { return {}; }
  void SetApiVersion(const std::string&) override {}

 protected:
  std::vector<FacebookUser> _friends;
  FacebookUser _user;

 private:
  // The flag changes first, so the callback and then the listeners see the new state. A second
  // login in a row raises the event again.
  void Connect(bool isConnected, const Base::ErrorDelegate& cbk) {
    _isConnected = isConnected;
    cbk({});
    NotifyStateChanged();
  }

  std::vector<std::string> _loginPermissions;
  bool _isConnected = false;
};

}  // namespace Quarrow::Social
