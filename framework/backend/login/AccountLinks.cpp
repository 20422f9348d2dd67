/*
 * Logs in at the linked providers, tells the backend about accounts that are new to the player,
 * and settles the conflicts that this can raise. A provider that connects leads to
 * `OnLinkStateChanged`, which either registers the link or just refreshes the user from it. When
 * the backend answers with a conflict, its token is stored in the link's entry and the conflict
 * joins a queue, whose first member is put to the listeners. Their decision goes back through
 * `ConfirmLink`. An entry's token shows whether its conflict is still open, so the steps that
 * write, clear and compare it belong together.
 */
#include "framework/backend/login/AccountLinks.h"

#include <algorithm>

#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/backend/login/QuarrowLogin.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Login {

using namespace Attributes;
using Base::Error;
using Base::ErrorDelegate;
using Network::HttpRequest;
using Network::HttpResponse;

namespace {

constexpr const char* kConfirmLinkToken = "confirm_link_token";
// `ConfirmLink` uses the decision as the index, so the order has to match the values of
// `LinkConfirmDecision`.
constexpr const char* kDecisionNames[] = {"cancel", "keep", "change"};

constexpr std::pair<int, LinkConfirmType> kConflicts[] = {
    {LoginProtocol::LooseToLinked, LinkConfirmType::LooseToLinked},
    {LoginProtocol::LinkedToLoose, LinkConfirmType::LinkedToLoose},
    {LoginProtocol::LinkedToLinked, LinkConfirmType::LinkedToLinked}};

// `None` stands for a status outside the table, and sends the response to the ordinary error
// handling.
LinkConfirmType GetConflictType(int status) {
  const auto found = std::ranges::find(kConflicts, status, &std::pair<int, LinkConfirmType>::first);
  return found == std::end(kConflicts) ? LinkConfirmType::None : found->second;
}

int GetConflictStatus(LinkConfirmType type) {
  const auto found = std::ranges::find(kConflicts, type, &std::pair<int, LinkConfirmType>::second);
  return found == std::end(kConflicts) ? 0 : found->first;
}

std::string GetToken(const Attr& conflict) {
  return conflict.IsDic() ? conflict.AsDic()->Get<std::string>(kConfirmLinkToken) : std::string();
}

/// An id, bare or quoted. It is read from the text, since a tree holds no number as large as the highest ids.
std::optional<std::uint64_t> ReadOwner(std::string_view text) {
  text = Utils::NumberText::Trim(text);
  // The test of the size keeps out a lone quote, which is both first and last and would make the
  // length wrap. The text "42" gives 42 with or without its quotes.
  if (text.size() >= 2 && text.front() == '"' && text.back() == '"') text = text.substr(1, text.size() - 2);
  return ParseUserId(text);
}

}  // namespace

LinkInfo::LinkInfo(const LinkInfo& other)
    : Link(other.Link),
      Mode(other.Mode),
      Token(other.Token),
      LinkData(other.LinkData ? other.LinkData->Clone() : nullptr) {}

// `Filter::None` matches no link at all. `LoginLink` relies on that to stop after the one link it
// was asked for.
bool LinkInfo::MatchesFilter(Filter filter) const {
  return filter == Filter::All || (filter == Filter::Auto && Mode == LinkMode::Auto) ||
         (filter == Filter::Normal && Mode == LinkMode::Normal);
}

void AccountLinks::AddLinkInfo(const Entry& info) {
  // An entry added twice would get a second delegate, and each connection would be handled twice.
  if (std::ranges::count(_links, info) > 0) return;
  info->Link->AddStateChangeDelegate(
      {this, [this, info](LinkState state) { OnLinkStateChanged(info, state); }});
  _links.push_back(info);
}

bool AccountLinks::RemoveLink(const ILink& link) {
  const auto found = std::ranges::find(_links, &link, &LinkInfo::Link);
  if (found == _links.end()) return false;
  _links.erase(found);
  return true;
}

std::vector<ILink*> AccountLinks::GetAll() const {
  std::vector<ILink*> links;
  for (const Entry& info : _links) links.push_back(info->Link);
  return links;
}

void AccountLinks::Clear() {
  for (const Entry& info : std::exchange(_links, {})) info->Link->ClearStateChangeDelegate();
  ClearConflicts();
}

// ---- logging in at the providers

void AccountLinks::LoginLink(const ILink& link, ErrorDelegate cbk) {
  const auto found = std::ranges::find(_links, &link, &LinkInfo::Link);
  if (found == _links.end()) return cbk(Error("The link was not added to the login."));
  DoLinkLogin(Entry(*found), cbk, LinkInfo::Filter::None);
}

void AccountLinks::DoLinkLogin(const Entry& info, const ErrorDelegate& cbk, LinkInfo::Filter filter) {
  const auto onLogin = [this, info, cbk, filter](const Error& error) {
    // A failed login is reported but doesn't break the chain: the next link has its turn, and
    // `cbk` isn't told of this error.
    if (error.HasError()) {
      _login._errors.NotifyError(ErrorType::LinkLogin, error,
                                 MakeDic({{LoginProtocol::kProviderType, info->Link->GetName()}}));
    }
    NextLinkLogin(info, cbk, filter);
  };
  info->Link->Login({this, onLogin});
}

void AccountLinks::NextLinkLogin(const Entry& info, const ErrorDelegate& cbk, LinkInfo::Filter filter) {
  // A null entry starts the chain at the first link. With the links A (auto), B (normal) and C
  // (auto) and the filter `Auto`, the search after A skips B and finds C. An entry that was
  // removed during its login isn't found, which ends the chain.
  auto next = info ? std::ranges::find(_links, info) : _links.begin();
  if (info && next != _links.end()) ++next;
  next =
      std::find_if(next, _links.end(), [filter](const Entry& other) { return other->MatchesFilter(filter); });
  if (next != _links.end()) return DoLinkLogin(Entry(*next), cbk, filter);

  UserDirectory& users = _login.GetUsers();
  if (!users.GetAutoUpdateFriends() || users.GetAutoUpdateFriendsPhotosSize() == 0 || !_login.GetUser())
    return cbk({});
  users.GetUsersPhotos({_login.GetUser()}, users.GetAutoUpdateFriendsPhotosSize(),
                       {this, [cbk](const UserList&, const Error& error) { cbk(error); }});
}

// ---- telling the backend of an account

void AccountLinks::OnLinkStateChanged(const Entry& info, LinkState state) {
  if (_login.IsImpersonating()) return;
  if (state == LinkState::Disconnected) _login.GetUsers().CleanOldFriends();
  if (state != LinkState::Connected) return;

  const auto user = _login.GetUser() ? _login.GetUser() : std::make_shared<LocalUser>();
  // The link writes itself into a copy, so that the comparison shows whether the account is new to
  // the user while the user stays unchanged. Without a user the comparison is with a blank one.
  LocalUser linked = *user;
  info->Link->UpdateLocalUser(linked);
  if (linked.GetLinks() != user->GetLinks()) {
    OnNewLink(info);
  } else {
    UpdateLinkData(*info->Link, false);
  }
}

void AccountLinks::OnNewLink(const Entry& info) {
  info->LinkData = info->Link->GetLinkData();
  if (_login.IsFakeEnvironment()) return UpdateLinkData(*info->Link, false);

  HttpRequest request = _login.MakeRequest("user/link");
  request.AddParam(LoginProtocol::kSecurityToken, _login.GetSecurityToken());
  request.AddParam(LoginProtocol::kProviderType, info->Link->GetName());
  for (const auto& [key, value] : Engine::Require(info->LinkData)->GetEntries()) request.AddParam(key, value);
  _login.Send(std::move(request),
              {this, [this, info](const HttpResponse& response) { OnNewLinkResponse(info, response); }});
}

void AccountLinks::OnNewLinkResponse(const Entry& info, const HttpResponse& response) {
  // A retry goes through `OnNewLink` again, so the link data and the security token are read
  // afresh.
  if (_login.TakeRetry(response)) return OnNewLink(info);

  const LinkConfirmType type = GetConflictType(response.GetStatusCode());
  if (type == LinkConfirmType::None) {
    if (!_login._errors.HandleLinkErrors(response).HasError()) UpdateLinkData(*info->Link, false);
    return;
  }

  std::shared_ptr<Attr> body;
  try {
    body = LoginProtocol::ReadBody(response);
    // Thrown inside the `try` so that a missing token ends like an unreadable body: it is
    // reported, and no conflict is queued that couldn't be answered.
    if (!body || GetToken(*body).empty()) throw Engine::FormatError("The link conflict has no token.");
  } catch (const Engine::FormatError& failure) {
    return _login._errors.NotifyError(ErrorType::LinkParse, Error(failure.what()), info->LinkData);
  }
  info->Token = GetToken(*body);
  info->ConfirmType = type;
  NotifyConfirmLink({info, type, info->Token, body});
}

void AccountLinks::UpdateLinkData(ILink& link, bool disableUpdatingFriends) {
  if (const auto user = _login.GetUser()) link.UpdateLocalUser(*user);
  _login.NewLinkBeforeFriendsEvent(link);
  // Both events are raised on either path. When friends are updated, the second waits for them and
  // comes even if the update fails. The link is held by reference until then and has to outlive
  // the request.
  if (disableUpdatingFriends || !_login.GetUsers().GetAutoUpdateFriends())
    return _login.NewLinkAfterFriendsEvent(link);

  std::vector<UserMapping> friends;
  link.GetFriendsData(friends);
  _login.GetUsers().UpdateFriends(friends, {this, [this, &link](const UserList&, const Error&) {
                                              _login.NewLinkAfterFriendsEvent(link);
                                            }});
}

// ---- conflicts

void AccountLinks::NotifyConfirmLink(Conflict conflict) {
  _pendingLinkConfirms.push_back(std::make_shared<Conflict>(std::move(conflict)));
  // Only a conflict that finds the queue empty is raised here. Later ones wait until
  // `OnConfirmLinkNotifyBack` moves on.
  if (_pendingLinkConfirms.size() == 1) RaiseFirstConflict();
}

void AccountLinks::RaiseFirstConflict() {
  const std::shared_ptr<Conflict> conflict = _pendingLinkConfirms.front();
  if (!_login.ConfirmLinkEvent.HasListeners()) return conflict->Info->Link->Logout();
  _login.ConfirmLinkEvent(*conflict->Info->Link, conflict->Type, conflict->Data,
                          {this, [this, conflict](LinkConfirmDecision decision) {
                             OnConfirmLinkNotifyBack(conflict, decision);
                           }});
}

void AccountLinks::OnConfirmLinkNotifyBack(const std::shared_ptr<Conflict>& conflict,
                                           LinkConfirmDecision decision) {
  const auto goOn = [this, conflict](const Error&) {
    // The queue may have been cleared while the answer was under way, and then there is nothing to
    // go on with.
    if (std::ranges::count(_pendingLinkConfirms, conflict) == 0) return;
    // An unchanged token means that the decision didn't get through, so the conflict stays first
    // and is raised again. A cleared or replaced token removes it, and the next one follows.
    const bool isStillOpen = conflict->Info->Token == conflict->Token;
    if (!isStillOpen) std::erase(_pendingLinkConfirms, conflict);
    if (!_pendingLinkConfirms.empty()) RaiseFirstConflict();
  };
  // A later conflict of the same link has made this one void.
  if (conflict->Info->Token != conflict->Token) return goOn({});
  ConfirmLink(conflict->Token, decision, {this, goOn});
}

void AccountLinks::ConfirmLink(const std::string& linkToken, LinkConfirmDecision decision,
                               ErrorDelegate cbk) {
  if (_login.IsFakeEnvironment()) return cbk(Error(LoginProtocol::kNotSupported));
  const auto found = std::ranges::find(_links, linkToken, &LinkInfo::Token);
  // No entry may hold the token any more. The decision is sent all the same, and the response is
  // then handled without touching a link.
  const Entry info = found == _links.end() ? nullptr : *found;

  HttpRequest request = _login.MakeRequest("user/link/confirm");
  request.AddParam(LoginProtocol::kSecurityToken, _login.GetSecurityToken());
  request.AddParam(kConfirmLinkToken, linkToken);
  request.AddParam("decision", Engine::At(kDecisionNames, decision));
  const auto onResponse = [this, linkToken, info, decision, cbk](const HttpResponse& response) {
    if (_login._loginConfig.EnableOnLinkConfirm && _login.TakeRetry(response))
      return ConfirmLink(linkToken, decision, cbk);
    OnLinkConfirmResponse(info, decision, response, cbk);
  };
  _login.Send(std::move(request), {this, onResponse});
}

void AccountLinks::OnLinkConfirmResponse(const Entry& info, LinkConfirmDecision decision,
                                         const HttpResponse& response, const ErrorDelegate& cbk) {
  Error error = _login._errors.HandleLinkErrors(response);
  // Whoever has chosen the other game would go on in the wrong one, and is asked again.
  if (response.HasConnectionError() && decision == LinkConfirmDecision::Change) return cbk(error);
  int conflictStatus = 0;
  if (info) {
    // The type is turned back into its status before it is reset, because the restart at the end
    // still needs it.
    conflictStatus = GetConflictStatus(std::exchange(info->ConfirmType, LinkConfirmType::None));
    info->Token.clear();
  }
  if (error.HasError()) return cbk(error);

  const std::optional<std::uint64_t> newUser =
      decision == LinkConfirmDecision::Change ? FindNewUser(response, error) : std::nullopt;
  if (info && decision == LinkConfirmDecision::Cancel) {
    info->Link->Logout();
  } else if (info) {
    // Friends are left alone when another user is about to take over.
    UpdateLinkData(*info->Link, newUser.has_value());
  }
  // Comes before the restart, so that a conflict from the queue has been removed by the time the
  // user changes.
  cbk(error);
  if (newUser && info) {
    info->Pending = true;
    _login.RestartAs(*newUser, conflictStatus);
  }
}

// For a player with the id 42, an answer of 42 gives nothing and no restart follows, while 43
// gives 43. An answer of 0 is reported as an error but still returned, so the restart takes place
// with 0. An unreadable answer is reported and gives nothing.
std::optional<std::uint64_t> AccountLinks::FindNewUser(const HttpResponse& response, Error& error) {
  std::shared_ptr<Attr> body;
  try {
    body = LoginProtocol::ReadBody(response);
  } catch (const Engine::FormatError& failure) {
    error = Error(failure.what());
  }
  const std::optional<std::uint64_t> owner = body ? ReadOwner(response.GetBody()) : std::nullopt;
  if (owner.value_or(0) != 0) return *owner == _login.GetUserId() ? std::nullopt : owner;

  // With 0 the backend sends the device back to the start. Anything else is a bad answer, which must not cost
  // the player the account.
  if (!error.HasError()) error = Error("Confirm response did no contain a valid user id.");
  _login._errors.NotifyError(ErrorType::LinkConfirmParse, error, MakeDic({{"data", body}}));
  return owner;
}

}  // namespace Quarrow::Login
