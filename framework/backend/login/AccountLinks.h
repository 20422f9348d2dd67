#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/backend/login/ILink.h"

namespace Quarrow::Network {
class HttpResponse;
}

namespace Quarrow::Login {

class QuarrowLogin;

/// What the login keeps about one link.
struct LinkInfo {
  /// Which links a round of logins takes. `Manual` ones go by `All` only.
  enum class Filter : int { Auto = 0, Normal = 1, All = 2, None = 3 };

  LinkInfo(ILink& link, LinkMode mode) : Link(&link), Mode(mode) {}
  /// The copy has link data of its own, no kind of conflict, and isn't pending.
  LinkInfo(const LinkInfo& other);
  LinkInfo& operator=(const LinkInfo&) = delete;

  bool MatchesFilter(Filter filter) const;

  ILink* Link;
  LinkMode Mode;
  /// Of the conflict that waits for the player's answer.
  std::string Token;
  LinkConfirmType ConfirmType = LinkConfirmType::None;
  /// As it was last sent.
  std::shared_ptr<Attributes::AttrDic> LinkData;
  /// The game restarts as this account's user.
  bool Pending = false;
};

/// Ties the player's accounts elsewhere to the backend's user. An account that connects is sent to the
/// backend. Where it belongs to another user the player decides, one conflict at a time, and may go on as
/// that user.
class AccountLinks final : public Engine::Watched {
 public:
  explicit AccountLinks(QuarrowLogin& login) : _login(login) {}

  void AddLink(ILink& link, LinkMode mode) { AddLinkInfo(std::make_shared<LinkInfo>(link, mode)); }
  /// Does nothing for an entry that is there.
  void AddLinkInfo(const std::shared_ptr<LinkInfo>& info);
  /// Whether it was there. Its changes of state are still followed.
  bool RemoveLink(const ILink& link);
  /// In the order in which they were added.
  std::vector<ILink*> GetAll() const;
  void Clear();

  // A link whose login fails is reported as `LinkLogin`; the others go on, and the callback hears no error.
  void LoginLink(const ILink& link, Base::ErrorDelegate cbk = {});
  /// Those of the mode `Normal`, one after the other.
  void LoginLinks(const Base::ErrorDelegate& cbk = {}) {
    NextLinkLogin(nullptr, cbk, LinkInfo::Filter::Normal);
  }
  void LoginAutomaticLinks() { NextLinkLogin(nullptr, {}, LinkInfo::Filter::Auto); }

  /// Sends the player's answer to a conflict.
  void ConfirmLink(const std::string& linkToken, LinkConfirmDecision decision, Base::ErrorDelegate cbk = {});
  void ClearConflicts() { _pendingLinkConfirms.clear(); }

 private:
  using Entry = std::shared_ptr<LinkInfo>;
  struct Conflict {
    Entry Info;
    LinkConfirmType Type;
    std::string Token;
    std::shared_ptr<Attributes::Attr> Data;
  };

  void DoLinkLogin(const Entry& info, const Base::ErrorDelegate& cbk, LinkInfo::Filter filter);
  void NextLinkLogin(const Entry& info, const Base::ErrorDelegate& cbk, LinkInfo::Filter filter);

  void OnLinkStateChanged(const Entry& info, LinkState state);
  void OnNewLink(const Entry& info);
  void OnNewLinkResponse(const Entry& info, const Network::HttpResponse& response);
  void UpdateLinkData(ILink& link, bool disableUpdatingFriends);

  void NotifyConfirmLink(Conflict conflict);
  void RaiseFirstConflict();
  void OnConfirmLinkNotifyBack(const std::shared_ptr<Conflict>& conflict, LinkConfirmDecision decision);
  void OnLinkConfirmResponse(const Entry& info, LinkConfirmDecision decision,
                             const Network::HttpResponse& response, const Base::ErrorDelegate& cbk);
  /// Whom the device is to become, 0 being a new user; nothing where it stays as it is. Reports what is wrong
  /// with the answer, also in `error`.
  std::optional<std::uint64_t> FindNewUser(const Network::HttpResponse& response, Base::Error& error);

  QuarrowLogin& _login;
  std::vector<Entry> _links;
  /// The first is the one that the player is being asked about.
  std::deque<std::shared_ptr<Conflict>> _pendingLinkConfirms;
};

}  // namespace Quarrow::Login
