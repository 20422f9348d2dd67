#pragma once

#include <optional>

#include "framework/social/facebook/BaseFacebook.h"

namespace Engine {
class SocialNetwork;
}
namespace Quarrow::Utils {
class ICoroutineRunner;
}

namespace Quarrow::Social {

/// The social network through the engine's. A login goes on to the player's name and permissions and to the
/// friends, and ends at the first of them that fails; one with a stored token shows no dialog.
class EngineFacebook final : public BaseFacebook {
 public:
  /// For the whole run.
  static constexpr int kMaxLoginRetries = 3;
  static constexpr const char* AppUsersValue = "app_users";
  static constexpr const char* AppNonUsersValue = "app_non_users";

  /// The runner carries on the downloads of photos.
  explicit EngineFacebook(Utils::ICoroutineRunner& runner);

  void Login(Base::ErrorDelegate cbk = {}, bool withUi = true) override;
  void Logout(Base::ErrorDelegate cbk = {}) override;
  bool IsConnected() const override;
  bool IsConnecting() const override { return _connecting; }
  const FacebookUser* GetUser() const override { return _user ? &*_user : nullptr; }

  const std::vector<FacebookUser>& GetFriends() const override { return _friends; }
  /// Friends who have gone stay until the logout.
  void RefreshFriends(Base::ErrorDelegate cbk = {}) override;
  void LoadPhoto(const std::string& userId, FacebookPhotoDelegate cbk) override;
  void LoadPhotoFromUrl(const std::string& url, FacebookPhotoDelegate cbk);

  void SendAppRequest(FacebookAppRequest req, FacebookAppRequestDelegate cbk = {}) override;
  void PostOnWallWithDialog(FacebookWallPost post, FacebookWallPostDelegate cbk = {}) override;
  void QueryGraph(FacebookGraphQuery req, FacebookGraphQueryDelegate cbk = {}) override;

  std::vector<std::string>& GetLoginPermissions() override { return _loginPermissions; }
  bool HasPermissions(const std::vector<std::string>& permissions) const override;
  /// Asks nobody: it compares with what the login has brought.
  void AskForPermissions(const std::vector<std::string>& permissions,
                         FacebookPermissionsDelegate cbk = {}) override;

  std::string GetAppId() const override;
  /// Always throws: the id comes with the network's settings.
  void SetAppId(const std::string& appId) override;
  std::string GetApiVersion() const override;
  void SetApiVersion(const std::string& version) override;

  /// The width and height of pictures that are asked for.
  int UserPhotoSize = 100;

 private:
  void ContinueLogin(const Base::ErrorDelegate& cbk, bool withUi);
  void DoLogin(const Base::ErrorDelegate& cbk, bool withUi);
  void DidLogin(const Base::Error& error, const Base::ErrorDelegate& cbk);
  void GetLoginSessionInfo(const Base::ErrorDelegate& cbk);
  void GetLoginFriendsInfo(const std::string& path, const Base::ErrorDelegate& cbk);
  void OnLoginEnd(const Base::Error& error, const Base::ErrorDelegate& cbk);
  /// Asks for people with all that `ParseUser` reads. The callback's document is empty after an error.
  void QueryPeople(const std::string& path,
                   Engine::Callback<void(const Attributes::AttrDic&, const Base::Error&)> cbk);

  Engine::SocialNetwork& _network;
  Utils::ICoroutineRunner& _runner;
  bool _connecting = false;
  std::optional<FacebookUser> _user;
  int _loginRetries = 0;
  std::vector<FacebookUser> _friends;
  std::vector<std::string> _loginPermissions;
  std::vector<std::string> _userPermissions;
};

}  // namespace Quarrow::Social
