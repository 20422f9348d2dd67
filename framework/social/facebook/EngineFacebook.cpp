/*
 * Carries out logins, friend lists, photos, requests and posts through the engine's SocialNetwork,
 * which answers by callback with an error text and a result. A login first makes sure that the
 * network is initialized and has a token, through the dialog if need be, and then asks for the
 * player, the friends and the invitable friends, each query started by the answer to the one
 * before. OnLoginEnd closes it. The login fills _user, _friends and _userPermissions, which the
 * later calls read.
 */
#include "framework/social/facebook/EngineFacebook.h"

#include <algorithm>

#include "engine/core/Enums.h"
#include "engine/platform/Services.h"
#include "engine/render/Texture.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/scheduling/EngineCoroutineRunnerExtensions.h"

namespace Quarrow::Social {

using Attributes::AttrDic;
using Base::Error;
using Base::ErrorDelegate;
using Engine::SocialNetwork;

namespace {

Error NotLoggedInToFacebook() {
  return Error("Facebook is not logged in");
}

/// None for a document without an id.
std::optional<FacebookUser> ParseUser(const AttrDic& dic) {
  FacebookUser user(dic.Get<std::string>("id"), dic.Get<std::string>("name"), dic.Get<bool>("installed"));
  if (user.UserId.empty()) return {};
  const auto picture = dic.Get("picture")->AsDic()->Get("data")->AsDic();
  // A silhouette is only a placeholder, so its url is left out. LoadPhoto then finds no url for
  // this person and asks the network by id.
  if (!picture->Get<bool>("is_silhouette")) user.PhotoUrl = picture->Get<std::string>("url");
  return user;
}

/// Reads an answer in JSON. One that can't be read is an error.
std::shared_ptr<AttrDic> ParseAnswer(const std::string& answer, Error& error) {
  // An error that came with the answer is kept and the text isn't parsed. Either way the caller
  // gets the invalid dictionary, which QueryPeople dereferences without a test.
  if (!error.HasError()) {
    try {
      return Attributes::JsonAttrParser().ParseString(answer)->AsDic();
    } catch (const Engine::FormatError& failure) {
      error = Error(failure.what());
    }
  }
  return Attributes::Attr::InvalidDic();
}

}  // namespace

EngineFacebook::EngineFacebook(Utils::ICoroutineRunner& runner)
    : _network(Engine::Supplied<SocialNetwork>::Get()), _runner(runner) {}

// A session alone isn't enough: once the dialog has succeeded the network has one, but the login
// still waits for the player and the friends.
bool EngineFacebook::IsConnected() const {
  return _network.HasSession() && !_connecting;
}

std::string EngineFacebook::GetAppId() const {
  return _network.AppId;
}
void EngineFacebook::SetAppId(const std::string&) {
  throw Engine::NotSupportedError("The app id can't be set from code");
}
std::string EngineFacebook::GetApiVersion() const {
  return _network.ApiVersion;
}
void EngineFacebook::SetApiVersion(const std::string& version) {
  _network.ApiVersion = version;
}

// ---- the login ----

void EngineFacebook::Login(ErrorDelegate cbk, bool withUi) {
  // The token is asked for only after the initialization, so the first login waits for it and
  // later ones go straight on.
  if (_network.IsInitialized()) return ContinueLogin(cbk, withUi);
  _network.Initialize({this, [this, cbk, withUi] { ContinueLogin(cbk, withUi); }});
}

// A stored token counts as a login without error: the dialog is skipped, but the player and
// friends are still fetched.
void EngineFacebook::ContinueLogin(const ErrorDelegate& cbk, bool withUi) {
  if (_network.GetToken()) return DidLogin({}, cbk);
  DoLogin(cbk, withUi);
}

// The two early answers bypass OnLoginEnd, because no login has started and there is no change of
// state to announce.
void EngineFacebook::DoLogin(const ErrorDelegate& cbk, bool withUi) {
  if (IsConnected()) return cbk({});
  if (!withUi && !_network.GetToken()) return cbk({FacebookErrors::LoginNeedsUI, "Login needs ui."});
  // Must come before LogIn, whose answer leads to the reset in OnLoginEnd. Set afterwards, it
  // would stay true if the answer came at once.
  _connecting = true;
  const auto onAnswer = [this, cbk](const std::string& text) {
    Error error(text);
    // Neither an error nor a session means that the login was given up. It gets its own code so
    // that DidLogin doesn't try again.
    if (!error.HasError() && !_network.HasSession())
      error = {FacebookErrors::DialogCancelled, "Login cancelled."};
    DidLogin(error, cbk);
  };
  _network.LogIn(_loginPermissions, {this, onAnswer});
}

// A cancelled login is final; other errors are tried again after a logout. With a limit of 3, the
// first three errors raise the count from 0 to 3 and the fourth is reported. A success doesn't
// reset the count, so later logins have only the retries that are left.
void EngineFacebook::DidLogin(const Error& error, const ErrorDelegate& cbk) {
  if (!error.HasError()) return GetLoginSessionInfo(cbk);
  if (error.Code == FacebookErrors::DialogCancelled || _loginRetries >= kMaxLoginRetries)
    return OnLoginEnd(error, cbk);
  _loginRetries++;
  _network.LogOut();
  // No dialog would be shown against the caller's wish: DoLogin gets as far as LogIn without a
  // token only if the dialog was allowed.
  DoLogin(cbk, true);
}

void EngineFacebook::GetLoginSessionInfo(const ErrorDelegate& cbk) {
  const auto onUser = [this, cbk](const AttrDic& answer, const Error& error) {
    if (error.HasError()) return OnLoginEnd(error, cbk);
    std::optional<FacebookUser> user = ParseUser(answer);
    if (!user) return OnLoginEnd(Error("Could not read the user json"), cbk);
    // The player may have logged out meanwhile.
    const SocialNetwork::Token* token = _network.GetToken();
    if (!token) return OnLoginEnd({FacebookErrors::DialogCancelled, "Login cancelled."}, cbk);
    // Stored only when the player and the token are both at hand, so a failure before this point
    // leaves the former values.
    _user = std::move(user);
    _user->AccessToken = token->Text;
    _userPermissions = token->Permissions;
    // An error in either list ends the login with that error, though the user stored above
    // remains.
    const auto onFriends = [this, cbk](const Error& friendsError) {
      if (friendsError.HasError()) return OnLoginEnd(friendsError, cbk);
      const auto onInvitable = [this, cbk](const Error& lastError) { OnLoginEnd(lastError, cbk); };
      GetLoginFriendsInfo("/me/invitable_friends", {this, onInvitable});
    };
    GetLoginFriendsInfo("/me/friends", {this, onFriends});
  };
  QueryPeople("me", {this, onUser});
}

void EngineFacebook::GetLoginFriendsInfo(const std::string& path, const ErrorDelegate& cbk) {
  const auto onFriends = [this, cbk](const AttrDic& answer, const Error& error) {
    if (!error.HasError()) {
      const auto people = answer.Get("data")->AsList();
      for (const auto& element : people->GetElements()) {
        const auto user = ParseUser(*element->AsDic());
        // People without an id are passed over, as is anyone equal to a known friend. This lets
        // both lists and repeated refreshes go into the same vector.
        if (user && std::ranges::count(_friends, *user) == 0) _friends.push_back(*user);
      }
      // An empty list counts as initialized too; a failed query leaves the flag as it was.
      SetInitializedFriends(true);
    }
    cbk(error);
  };
  QueryPeople(path, {this, onFriends});
}

void EngineFacebook::QueryPeople(const std::string& path,
                                 Engine::Callback<void(const AttrDic&, const Error&)> cbk) {
  // With the default size, the path "me" gives
  // "me?fields=id,name,installed,picture.width(100).height(100)".
  const std::string query =
      Utils::Format("{0}?fields=id,name,installed,picture.width({1}).height({1})", path, UserPhotoSize);
  const auto onAnswer = [cbk](const std::string& text, const std::string& answer) {
    Error error(text);
    const auto dic = ParseAnswer(answer, error);
    cbk(*dic, error);
  };
  _network.Query(query, "GET", {}, {this, onAnswer});
}

// The flag is cleared before the event, so that listeners already see the final IsConnected. The
// callback comes last.
void EngineFacebook::OnLoginEnd(const Error& error, const ErrorDelegate& cbk) {
  _connecting = false;
  NotifyStateChanged();
  cbk(error);
}

void EngineFacebook::Logout(ErrorDelegate cbk) {
  if (_network.HasSession()) _network.LogOut();
  // An empty user rather than none, so GetUser returns a blank user after a logout, not null.
  _user.emplace();
  _friends.clear();
  if (!IsConnected()) NotifyStateChanged();
  cbk({});
  SetInitializedFriends(false);
  _connecting = false;
}

// ---- friends and permissions ----

void EngineFacebook::RefreshFriends(ErrorDelegate cbk) {
  // Only this list is asked for again, not the invitable friends.
  GetLoginFriendsInfo("/me/friends", cbk);
}

// True for an empty list, since there is nothing to miss.
bool EngineFacebook::HasPermissions(const std::vector<std::string>& permissions) const {
  return std::ranges::all_of(permissions, [this](const std::string& permission) {
    return std::ranges::count(_userPermissions, permission) > 0;
  });
}

void EngineFacebook::AskForPermissions(const std::vector<std::string>& permissions,
                                       FacebookPermissionsDelegate cbk) {
  if (!IsConnected()) return cbk({}, NotLoggedInToFacebook());
  // The callback gets all permissions held, even when a requested one is missing and an error goes
  // with them.
  cbk(_userPermissions,
      HasPermissions(permissions) ? Error() : Error("User does not have the requested permissions."));
}

void EngineFacebook::LoadPhoto(const std::string& userId, FacebookPhotoDelegate cbk) {
  const auto hasPhoto = [&](const FacebookUser& user) {
    return user.UserId == userId && !user.PhotoUrl.empty();
  };
  // A known url of the player or of a friend saves the query by id below, which serves everybody
  // else.
  if (_user && hasPhoto(*_user)) return LoadPhotoFromUrl(_user->PhotoUrl, std::move(cbk));
  const auto known = std::ranges::find_if(_friends, hasPhoto);
  if (known != _friends.end()) return LoadPhotoFromUrl(known->PhotoUrl, std::move(cbk));

  const std::string size = std::to_string(UserPhotoSize);
  const auto onAnswer = [cbk](const std::string& text, const std::string& picture) {
    if (!text.empty()) return cbk(nullptr, Error(text));
    std::shared_ptr<Engine::Texture> texture;
    Error error;
    // Bytes that can't be decoded throw; this becomes an error with a null texture, so the
    // callback still runs.
    try {
      texture = Engine::Texture::Decode(picture);
    } catch (const Engine::FormatError& failure) {
      error = Error(failure.what());
    }
    cbk(texture, error);
  };
  _network.Query(userId + "/picture", "GET",
                 {{"redirect", "1"}, {"type", "square"}, {"width", size}, {"height", size}},
                 {this, onAnswer});
}

void EngineFacebook::LoadPhotoFromUrl(const std::string& url, FacebookPhotoDelegate cbk) {
  Utils::EngineCoroutineRunnerExtensions::DownloadTexture(_runner, url, std::move(cbk));
}

// ---- requests and posts ----

void EngineFacebook::QueryGraph(FacebookGraphQuery req, FacebookGraphQueryDelegate cbk) {
  // Parameters, path and method are taken out first, because req is then moved into the callback
  // and can't be read here any more.
  const auto parameters = req.GetFlatParams();
  const std::string path = req.Path;
  const std::string method(Engine::GetEnumName(req.Method));
  auto onAnswer = [req = std::move(req), cbk](const std::string& text, const std::string& answer) mutable {
    Error error(text);
    const auto response = ParseAnswer(answer, error);
    if (!error.HasError()) req.Response = response;
    cbk(req, error);
  };
  _network.Query(path, method, {parameters.begin(), parameters.end()}, {this, std::move(onAnswer)});
}

void EngineFacebook::SendAppRequest(FacebookAppRequest req, FacebookAppRequestDelegate cbk) {
  if (!IsConnected()) return cbk(req, NotLoggedInToFacebook());
  using Filter = FacebookAppRequest::FilterType;
  // Everybody adds no value, AppUsers adds "app_users", and any other filter "app_non_users". The
  // groups follow after it.
  if (req.Filter != Filter::Everybody)
    req.Filters.push_back(req.Filter == Filter::AppUsers ? AppUsersValue : AppNonUsersValue);
  req.Filters.insert(req.Filters.end(), req.FilterGroups.begin(), req.FilterGroups.end());
  // Filled before req is moved into the callback below.
  const SocialNetwork::AppRequest sent{.Title = req.Title,
                                       .Message = req.Message,
                                       .Data = req.AdditionalDataJson(),
                                       .To = req.To,
                                       .Excluded = req.ExcludeIds,
                                       .Filters = req.Filters};
  auto onAnswer = [req = std::move(req), cbk](const std::string& text, const std::string& result) mutable {
    Error error(text);
    // An empty result is not handed to the JSON parser; the request then goes back without one.
    if (!result.empty()) {
      if (const auto read = ParseAnswer(result, error); !error.HasError()) req.SetResult(read);
    }
    // Comes last, so that a cancelled request is reported as such whatever error was there before.
    if (req.RequestCancelled) error = Error(FacebookErrors::DialogCancelled);
    cbk(req, error);
  };
  _network.SendRequest(sent, {this, std::move(onAnswer)});
}

void EngineFacebook::PostOnWallWithDialog(FacebookWallPost post, FacebookWallPostDelegate cbk) {
  if (!IsConnected()) return cbk(post, NotLoggedInToFacebook());
  // The player's own wall, "me", is passed on as an empty recipient.
  const SocialNetwork::Post shared{.To = post.To == "me" ? "" : post.To,
                                   .Link = post.GetLinkText(),
                                   .Name = post.Name,
                                   .Caption = post.Caption,
                                   .Description = post.Description,
                                   .Picture = post.GetPictureText()};
  auto onAnswer = [post = std::move(post), cbk](const std::string& text, const std::string& id) mutable {
    if (!id.empty()) post.PostId = id;
    cbk(post, Error(text));
  };
  _network.Share(shared, {this, std::move(onAnswer)});
}

}  // namespace Quarrow::Social
