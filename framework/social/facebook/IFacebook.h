#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/social/facebook/FacebookRequests.h"

namespace Engine {
class Texture;
}

namespace Quarrow::Social {

/// The only failures with a code; all others carry the network's text.
namespace FacebookErrors {
/// A login without dialogs was asked for, and the network needs one.
inline constexpr int LoginNeedsUI = 100;
inline constexpr int DialogCancelled = 101;
}  // namespace FacebookErrors

struct FacebookUser {
  explicit FacebookUser(std::string id = {}, std::string name = {}, bool usesApp = false)
      : UserId(std::move(id)), Name(std::move(name)), UsesApp(usesApp) {}

  friend bool operator==(const FacebookUser& a, const FacebookUser& b) { return a.UserId == b.UserId; }
  /// Without the access token.
  std::string ToString() const {
    return Utils::Format("[FacebookUser: UserId={0}, Name={1}, UsesApp={2}]", UserId, Name, UsesApp);
  }

  std::string UserId;
  std::string Name;
  /// Of the player only.
  std::string AccessToken;
  std::string PhotoUrl;
  /// Whether they play this game.
  bool UsesApp;
};

using FacebookStateChangeDelegate = Engine::Callback<void()>;
using FacebookWallPostDelegate = Engine::Callback<void(const FacebookWallPost&, const Base::Error&)>;
using FacebookGraphQueryDelegate = Engine::Callback<void(const FacebookGraphQuery&, const Base::Error&)>;
using FacebookPhotoDelegate =
    Engine::Callback<void(const std::shared_ptr<Engine::Texture>&, const Base::Error&)>;
using FacebookPermissionsDelegate =
    Engine::Callback<void(const std::vector<std::string>&, const Base::Error&)>;
using FacebookFriendFilterDelegate = Engine::Callback<bool(const FacebookUser&)>;
using FacebookAppRequestDelegate = Engine::Callback<void(const FacebookAppRequest&, const Base::Error&)>;

/// The social network. Each request calls back at most once.
class IFacebook {
 public:
  virtual ~IFacebook() = default;

  /// `withUi` allows the network's own screens.
  virtual void Login(Base::ErrorDelegate cbk = {}, bool withUi = true) = 0;
  virtual void Logout(Base::ErrorDelegate cbk = {}) = 0;
  virtual bool IsConnected() const = 0;
  virtual bool IsConnecting() const = 0;
  /// May be null.
  virtual const FacebookUser* GetUser() const = 0;

  virtual const std::vector<FacebookUser>& GetFriends() const = 0;
  /// Joined by commas; all of them without a filter.
  virtual std::string GetFriendsIds(const FacebookFriendFilterDelegate& includeFriend = {}) const = 0;
  virtual void RefreshFriends(Base::ErrorDelegate cbk = {}) = 0;
  /// Whether the friends have been loaded at least once.
  virtual bool HasInitializedFriends() const = 0;
  virtual void SetInitializedFriends(bool value) = 0;
  virtual void LoadPhoto(const std::string& userId, FacebookPhotoDelegate cbk) = 0;

  virtual void SendAppRequest(FacebookAppRequest req, FacebookAppRequestDelegate cbk = {}) = 0;
  /// Without showing anything.
  virtual void PostOnWall(FacebookWallPost post, FacebookWallPostDelegate cbk = {}) = 0;
  virtual void PostOnWallWithDialog(FacebookWallPost post, FacebookWallPostDelegate cbk = {}) = 0;
  virtual void QueryGraph(FacebookGraphQuery req, FacebookGraphQueryDelegate cbk = {}) = 0;

  /// Those that a login asks for.
  virtual std::vector<std::string>& GetLoginPermissions() = 0;
  virtual bool HasPermissions(const std::vector<std::string>& permissions) const = 0;
  virtual void AskForPermission(const std::string& permission, FacebookPermissionsDelegate cbk = {}) = 0;
  /// The callback hears those that are granted, with an error unless they are all.
  virtual void AskForPermissions(const std::vector<std::string>& permissions,
                                 FacebookPermissionsDelegate cbk = {}) = 0;

  virtual std::string GetAppId() const = 0;
  virtual void SetAppId(const std::string& appId) = 0;
  virtual std::string GetApiVersion() const = 0;
  virtual void SetApiVersion(const std::string& version) = 0;

  /// A login or a logout has ended.
  Engine::Event<> StateChangeEvent;
};

}  // namespace Quarrow::Social
