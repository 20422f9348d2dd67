#pragma once

#include <set>
#include <string>
#include <vector>

#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/AccountLinks.h"
#include "framework/backend/login/AppRequests.h"
#include "framework/backend/login/ILogin.h"
#include "framework/backend/login/LoginErrors.h"
#include "framework/backend/login/LoginIdentity.h"
#include "framework/backend/login/UserDirectory.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::AppEvents {
class AppSource;
class IAppEvents;
}  // namespace Quarrow::AppEvents
namespace Quarrow::Hardware {
struct IDeviceInfo;
}
namespace Quarrow::Locale {
class ILocalizationManager;
}

namespace Quarrow::Login {

/// The login at the game's backend. It sends the device's identity, reads the answer, and prepares every
/// later request with the session. Its parts do the rest: `AccountLinks` ties the player's other accounts to
/// the user, `UserDirectory` finds friends, `AppRequests` carries invitations, and `LoginErrors` reports what
/// fails in any of them.
///
/// Every service that it is given may be absent, and otherwise outlives it.
class QuarrowLogin final : public ILogin, public Engine::Watched {
 public:
  using TrackEventDelegate = ServerEvents::TrackEventDelegate;

  struct LoginConfig {
    /// Without one there is no backend, and a login succeeds at once.
    std::string BaseUrl;
    /// How often a login starts again under a new id, when the backend knows the new one with another token.
    int SecurityTokenErrors = 0;
    /// How often a request is repeated after a failure that may pass.
    int ConnectivityErrors = 0;
    /// Whether that goes for the answer to a link conflict too.
    bool EnableOnLinkConfirm = false;
  };

  QuarrowLogin(Network::IHttpClient& client, LoginConfig config);

  void Login(Base::ErrorDelegate cbk = {}) override;
  void ClearStoredUser() override;
  void ClearUser() override { _user = std::make_shared<LocalUser>(); }
  void SetBaseUrl(const std::string& url) override;
  void AddLink(ILink& link, LinkMode mode = LinkMode::Auto) override { _links.AddLink(link, mode); }
  void LoginLink(ILink& link, Base::ErrorDelegate cbk = {}) override {
    _links.LoginLink(link, std::move(cbk));
  }
  /// Raises `RestartEvent`, restarts the game, and has the next login be that of this user, or of a new one
  /// for 0. It tells the backend which conflict led to it.
  void RestartAs(std::uint64_t userId, int conflictStatus);
  void Dispose() override;

  std::shared_ptr<LocalUser> GetUser() const override { return _user; }
  const UserList& GetFriends() const override { return _users.GetFriends(); }
  /// That of the impersonated user, while there is one.
  std::uint64_t GetUserId() const override;
  void SetUserId(std::uint64_t userId) { _identity.SetUserId(userId); }
  bool UserHasRegistered() const { return _identity.HasRegistered(); }
  void SetUserHasRegistered(bool value) { _identity.SetHasRegistered(value); }
  std::string GetSecurityToken() const override { return _identity.GetSecurityToken(); }
  void SetSecurityToken(std::string token) { _identity.SetSecurityToken(std::move(token)); }
  std::string GetSessionId() const override { return _user ? _user->GetSessionId() : ""; }
  std::shared_ptr<const GenericData> GetData() const override { return _data; }
  void ClearMatchData() override;
  std::string GetBaseUrl() const override { return _baseUrl; }
  bool IsLogged() const { return _user && _user->GetId() != 0; }
  bool IsFakeEnvironment() const { return _baseUrl.empty(); }
  std::string GetLanguage() const;
  void SetupHttpRequest(Network::HttpRequest& request, std::string_view path) const override;

  // With a privilege token, support logs in as a player. The device's own identity is left alone meanwhile.
  std::string GetPrivilegeToken() const override { return _privilegeToken; }
  void SetPrivilegeToken(std::string token) { _privilegeToken = std::move(token); }
  std::uint64_t GetImpersonatedUserId() const { return _impersonatedUserId; }
  void SetImpersonatedUserId(std::uint64_t userId) { _impersonatedUserId = userId; }
  /// The only backends to which a deep link may turn the login.
  void SetEnvironmentUrls(std::vector<std::string> urls) { _environmentUrls = std::move(urls); }

  AccountLinks& GetLinks() { return _links; }
  UserDirectory& GetUsers() { return _users; }
  AppRequests& GetAppRequests() { return _appRequests; }

  const Hardware::IDeviceInfo* GetDeviceInfo() const { return _deviceInfo; }
  void SetDeviceInfo(const Hardware::IDeviceInfo* deviceInfo) { _deviceInfo = deviceInfo; }
  AppEvents::IAppEvents* GetAppEvents() const { return _appEvents; }
  void SetAppEvents(AppEvents::IAppEvents* appEvents);
  Attributes::IAttrStorage* GetStorage() const { return _identity.GetStorage(); }
  void SetStorage(Attributes::IAttrStorage* storage) { _identity.SetStorage(storage); }
  const Locale::ILocalizationManager* GetLocalization() const { return _localization; }
  void SetLocalization(const Locale::ILocalizationManager* localization) { _localization = localization; }
  const TrackEventDelegate& GetTrackEvent() const { return _trackEvent; }
  void SetTrackEvent(TrackEventDelegate trackEvent) { _trackEvent = std::move(trackEvent); }
  // In seconds, for the requests that set none.
  float GetTimeout() const { return _timeout; }
  void SetTimeout(float seconds) { _timeout = seconds; }
  float GetActivityTimeout() const { return _activityTimeout; }
  void SetActivityTimeout(float seconds) { _activityTimeout = seconds; }
  // Kept for a developer's tools; no request carries them.
  const std::string& GetForcedErrorCode() const { return _forcedErrorCode; }
  void SetForcedErrorCode(std::string code) { _forcedErrorCode = std::move(code); }
  const std::string& GetForcedErrorType() const { return _forcedErrorType; }
  void SetForcedErrorType(std::string type) { _forcedErrorType = std::move(type); }

  /// Takes the place of `ErrorEvent` for the errors of links.
  Engine::Event<ErrorType, const Base::Error&, const std::shared_ptr<Attributes::Attr>&> LinkErrorEvent;

 private:
  friend class AccountLinks;
  friend class AppRequests;
  friend class LoginErrors;
  friend class UserDirectory;

  /// The session of the requests that are under way is about to end. They still do their work, but what comes
  /// of them would be taken for the next login's.
  void OnGameWillRestart();
  void SendInSession(Network::HttpRequest request, Network::HttpResponseDelegate del);

  // A login, from its request to its callback.
  void DoLogin(const Base::ErrorDelegate& cbk, int lastErrCode);
  void SetAppSource(const AppEvents::AppSource& source);
  void SetupLoginHttpRequest(Network::HttpRequest& request) const;
  void OnLogin(const Network::HttpResponse& received, const Base::ErrorDelegate& cbk);
  void GiveUp(ErrorType type, const Base::Error& error, const Base::ErrorDelegate& cbk);
  void OnLoginEnd(const Base::Error& error, const Base::ErrorDelegate& cbk);

  // Reading its answer, in LoginAnswer.cpp.
  Base::Error OnNewLocalUser(const Network::HttpResponse& response);
  Base::Error ReadNewLocalUser(Attributes::IStreamReader& reader, ErrorType& errType);
  void LoadGenericData(Attributes::IStreamReader& reader);
  void LoadGenericData(const std::shared_ptr<Attributes::Attr>& genericData);

  // For the parts.
  /// A request to a path of the backend.
  Network::HttpRequest MakeRequest(std::string_view path) const;
  /// What the backend can't have answered comes as a failed connection.
  void Send(Network::HttpRequest request, Network::HttpResponseDelegate del);
  /// Uses up a repeat where the response deserves one and one is left.
  bool TakeRetry(const Network::HttpResponse& response);
  /// The backend has refused the privilege token.
  void DropPrivilege();

  bool IsImpersonating() const { return _impersonatedUserId != 0; }
  void SetDefaultTimeouts(Network::HttpRequest& request) const;
  std::optional<Engine::Uri> GetUrl(std::string_view path) const;

  Network::IHttpClient& _httpClient;
  const LoginConfig _loginConfig;
  std::string _baseUrl;
  int _availableSecurityTokenErrorRetries;
  int _availableConnectivityErrorRetries;
  float _timeout = 120;
  float _activityTimeout = 15;

  const Hardware::IDeviceInfo* _deviceInfo = nullptr;
  AppEvents::IAppEvents* _appEvents = nullptr;
  const Locale::ILocalizationManager* _localization = nullptr;
  TrackEventDelegate _trackEvent;

  /// Mutable, since it loads itself when it is first read.
  mutable LoginIdentity _identity;
  std::shared_ptr<LocalUser> _user = std::make_shared<LocalUser>();
  std::shared_ptr<GenericData> _data;
  /// Of this session and of the login that began it; some may have ended.
  std::vector<std::weak_ptr<Network::IHttpConnection>> _requests;
  /// The status of the conflict that changed the user, until a login has reported it.
  std::optional<int> _linkChangeCode;

  std::string _privilegeToken;
  std::uint64_t _impersonatedUserId = 0;
  std::set<std::string> _refusedPrivilegeTokens;
  std::vector<std::string> _environmentUrls;
  std::string _forcedErrorCode;
  std::string _forcedErrorType;

  LoginErrors _errors{*this};
  AccountLinks _links{*this};
  UserDirectory _users{*this};
  AppRequests _appRequests{*this};
};

}  // namespace Quarrow::Login
