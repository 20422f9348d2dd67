#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/attributes/AttrDic.h"
#include "framework/backend/login/User.h"

namespace Quarrow::Login {

enum class LinkState : int { Connected = 0, Disconnected = 1, Unknown = 2 };

/// When the login signs a link in: after each login, on `LoginLinks`, or only when asked for by itself.
enum class LinkMode : int { Auto = 0, Normal = 1, Manual = 2 };

/// A conflict between the device's user and the account's. A loose one has no link yet.
enum class LinkConfirmType : int { None = 0, LinkedToLoose = 1, LinkedToLinked = 2, LooseToLinked = 3 };

/// The player's answer to a conflict: leave the account unlinked, go on as this user, or as the account's.
enum class LinkConfirmDecision : int { Cancel = 0, Keep = 1, Change = 2 };

/// An invitation or a gift, from one player to others.
struct AppRequest {
  AppRequest() = default;
  explicit AppRequest(std::string type, std::shared_ptr<Attributes::AttrDic> data = nullptr)
      : Type(std::move(type)) {
    if (data) Data = std::move(data);
  }
  void AddRecipient(std::shared_ptr<User> user) { Recipients.push_back(std::move(user)); }

  UserList Recipients;
  std::shared_ptr<Attributes::AttrDic> Data = Engine::Make<Attributes::AttrDic>();
  std::string Type;
  std::string Title;
  /// What the recipients read.
  std::string Description;
};

class ILink;
using StateChangeDelegate = Engine::Callback<void(LinkState)>;
using ConfirmBackLinkDelegate = Engine::Callback<void(LinkConfirmDecision)>;
using ConfirmLinkDelegate = Engine::Callback<void(
    ILink&, LinkConfirmType, const std::shared_ptr<Attributes::Attr>&, const ConfirmBackLinkDelegate&)>;
using AppRequestDelegate = Engine::Callback<void(const std::vector<AppRequest>&, const Base::Error&)>;

/// The player's account at a social network or a game service, as the login sees it. Linked to the backend's
/// user, it lets the player go on from another device and find friends.
class ILink {
 public:
  virtual ~ILink() = default;

  /// The provider's name at the backend.
  virtual std::string GetName() const = 0;
  virtual LinkState GetState() const = 0;
  virtual void AddStateChangeDelegate(StateChangeDelegate cbk) = 0;
  virtual void ClearStateChangeDelegate() = 0;

  virtual void Login(Base::ErrorDelegate cbk) = 0;
  virtual void Logout() = 0;
  /// Delivers the request to those recipients who are at this provider.
  virtual void NotifyAppRequestRecipients(const AppRequest& request, Base::ErrorDelegate cbk) = 0;
  /// Gives the user the name by which the provider knows them.
  virtual void UpdateUser(User& user) = 0;
  /// Adds the connected account and its name.
  virtual void UpdateLocalUser(LocalUser& user) = 0;
  /// What proves the connected account to the backend. It holds secrets.
  virtual std::shared_ptr<Attributes::AttrDic> GetLinkData() = 0;
  /// Appends the account of each friend.
  virtual void GetFriendsData(std::vector<UserMapping>& mappings) = 0;
  /// Fetches the user's photo into a file, and gives the user its path.
  virtual void UpdateUserPhoto(const std::shared_ptr<User>& user, std::uint32_t photoSize,
                               Base::ErrorDelegate cbk) = 0;
  /// True for the player too.
  virtual bool IsFriend(const User& user) = 0;
};

namespace LinkExtensions {

inline void OnNewLocalUser(ILink& link, LocalUser& user) {
  link.UpdateLocalUser(user);
}

}  // namespace LinkExtensions
}  // namespace Quarrow::Login
