#include "framework/backend/login/QuarrowLogin.h"

#include <algorithm>

#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/BackendAnswer.h"
#include "framework/backend/login/GenericData.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/StringUtils.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/locale/ILocalizationManager.h"

namespace Quarrow::Login {

using namespace Attributes;
using namespace Network;
using Base::Error;
using Base::ErrorDelegate;

namespace {

/// Gives requests an address in a game without a backend.
constexpr const char* kPlaceholderBaseUrl = "http://localhost/";
constexpr std::string_view kExternalUserHost = "load-external-user";
constexpr double kKilobyte = 1024;
/// In seconds, where the settings name no longer time.
constexpr float kLongestTransfer = 120;

std::int64_t GetDeviceTimestamp() {
  return Utils::TimeUtils::GetTimestamp(Utils::TimeUtils::GetDeviceNow());
}

std::shared_ptr<AttrDic> DescribeTransfer(const HttpResponse& response) {
  return MakeDic({{"duration", response.GetDuration()},
                  {"transfer_duration", response.GetTransferDuration()},
                  {"connection_duration", response.GetConnectionDuration()},
                  {"download_size", response.GetDownloadSize() / kKilobyte},
                  {"download_speed", response.GetDownloadSpeed() / kKilobyte}});
}

}  // namespace

QuarrowLogin::QuarrowLogin(IHttpClient& client, LoginConfig config)
    : _httpClient(client),
      _loginConfig(std::move(config)),
      _availableSecurityTokenErrorRetries(_loginConfig.SecurityTokenErrors),
      _availableConnectivityErrorRetries(_loginConfig.ConnectivityErrors) {
  SetBaseUrl(_loginConfig.BaseUrl);
}

void QuarrowLogin::SetAppEvents(AppEvents::IAppEvents* appEvents) {
  const AppEvents::Action onRestart(this, &QuarrowLogin::OnGameWillRestart);
  if (_appEvents) _appEvents->GetGameWillRestart().Remove(onRestart);
  _appEvents = appEvents;
  if (appEvents) appEvents->GetGameWillRestart().Add(0, onRestart);
}

void QuarrowLogin::OnGameWillRestart() {
  for (const auto& request : _requests) {
    if (const auto connection = request.lock()) connection->Release();
  }
}

void QuarrowLogin::Login(ErrorDelegate cbk) {
  // This ends the session before. The backend refuses what belongs to it, and on a dead line that would hold
  // up this answer.
  for (const auto& request : std::exchange(_requests, {})) Network::GiveUp(request);
  ClearUser();
  _trackEvent("game.loading", MakeDic(), {});
  DoLogin(cbk, 0);
}

void QuarrowLogin::DoLogin(const ErrorDelegate& cbk, int lastErrCode) {
  if (const auto* source = _appEvents ? _appEvents->GetSource() : nullptr) SetAppSource(*source);
  _links.ClearConflicts();

  if (_availableSecurityTokenErrorRetries < 0)
    return GiveUp(ErrorType::LoginMaxRetries, {lastErrCode, "Max amount of login retries reached."}, cbk);
  if (_availableConnectivityErrorRetries < 0)
    return GiveUp(ErrorType::Connection, {lastErrCode, "There was an error with the connection."}, cbk);
  if (IsFakeEnvironment()) {
    RaiseEmptyUser();
    return OnLoginEnd({}, cbk);
  }

  HttpRequest request;
  request.SetUrl(GetUrl("user/login"));
  request.SetMethod(HttpRequest::MethodType::POST);
  SetupLoginHttpRequest(request);
  HttpRequestEvent(request);
  const auto onResponse = [this, cbk, sent = GetDeviceTimestamp()](const HttpResponse& response) {
    // No transfer takes so long: the answer came while the app was in the background. Since then the player
    // may have gone on elsewhere, and it would put the clock back by that time.
    const bool isOld = static_cast<float>(GetDeviceTimestamp() - sent) > std::max(_timeout, kLongestTransfer);
    isOld && !response.HasError() ? DoLogin(cbk, 0) : OnLogin(response, cbk);
  };
  SendInSession(std::move(request), {this, onResponse});
}

/// Any web page can open such a link. It therefore names a user only together with a token, which the backend
/// checks, and counts for nothing once that token has been refused.
void QuarrowLogin::SetAppSource(const AppEvents::AppSource& source) {
  if (source.GetHost() != kExternalUserHost) return;
  auto parameters = source.GetParameters();
  const std::string& token = parameters["privilegedToken"];
  if (_refusedPrivilegeTokens.contains(token)) return;

  const std::string& url = parameters["envurl"];
  if (!url.empty() && std::ranges::count(_environmentUrls, url) > 0) SetBaseUrl(url);
  if (token.empty()) return;
  _privilegeToken = token;
  const auto userId = ParseUserId(parameters["userId"]);
  if (userId && *userId != GetUserId()) _impersonatedUserId = *userId;
}

void QuarrowLogin::SetupLoginHttpRequest(HttpRequest& request) const {
  request.AddHeader(HttpRequest::AcceptHeader, HttpRequest::ContentTypeJson);
  request.SetAcceptCompressed(true);
  SetDefaultTimeouts(request);

  const auto params =
      MakeDic({{LoginProtocol::kSecurityToken, GetSecurityToken()}, {"ts", GetDeviceTimestamp()}});
  if (_deviceInfo) {
    const auto device = LoginProtocol::DescribeDevice(*_deviceInfo, GetLanguage(), _privilegeToken);
    for (const auto& [key, value] : device->GetEntries()) params->Set(key, value);
  }
  SetAll(*params,
         {{"link_change", _linkChangeCode ? "1" : "0"}, {"link_change_code", _linkChangeCode.value_or(0)}});
  request.SetParams(params);
}

void QuarrowLogin::OnLogin(const HttpResponse& received, const ErrorDelegate& cbk) {
  // A refused certificate is no better than a page from elsewhere, but the player can do something about it.
  const bool isInsecure = received.HasStatus(HttpResponse::StatusCodeType::SSLError);
  const HttpResponse& response = isInsecure ? received : FromBackend(received);
  const int status = response.GetStatusCode();
  // The id that the device made up belongs to somebody else.
  if (status == LoginProtocol::InvalidSecurityToken && !IsImpersonating() && !UserHasRegistered()) {
    ClearStoredUser();
    _availableSecurityTokenErrorRetries--;
    return DoLogin(cbk, response.GetErrorCode());
  }
  if (response.HasRecoverableError() && status != LoginProtocol::MaintenanceMode) {
    _availableConnectivityErrorRetries--;
    return DoLogin(cbk, response.GetErrorCode());
  }

  _data = nullptr;
  Error error = _errors.HandleLoginErrors(response);
  if (!error.HasError()) error = OnNewLocalUser(response);
  if (!error.HasError()) _trackEvent("game.login", MakeDic({{"login", DescribeTransfer(response)}}), {});
  OnLoginEnd(error, cbk);
}

void QuarrowLogin::GiveUp(ErrorType type, const Error& error, const ErrorDelegate& cbk) {
  _errors.NotifyError(type, error);
  OnLoginEnd(error, cbk);
}

void QuarrowLogin::OnLoginEnd(const Error& error, const ErrorDelegate& cbk) {
  _availableSecurityTokenErrorRetries = _loginConfig.SecurityTokenErrors;
  _availableConnectivityErrorRetries = _loginConfig.ConnectivityErrors;
  if (!error.HasError()) _linkChangeCode.reset();
  cbk(error);
  if (!error.HasError() && !IsImpersonating()) _links.LoginAutomaticLinks();
}

void QuarrowLogin::ClearStoredUser() {
  _impersonatedUserId = 0;
  _identity.ClearUser();
}

void QuarrowLogin::DropPrivilege() {
  if (!_privilegeToken.empty()) _refusedPrivilegeTokens.insert(std::exchange(_privilegeToken, {}));
  _impersonatedUserId = 0;
}

void QuarrowLogin::RestartAs(std::uint64_t userId, int conflictStatus) {
  // What is still to be saved belongs to the player who leaves, and goes out within these calls.
  RestartEvent();
  if (_appEvents) _appEvents->TriggerGameWillRestart();
  ClearUser();
  if (userId == 0) return ClearStoredUser();
  _linkChangeCode = conflictStatus;
  SetUserId(userId);
}

void QuarrowLogin::Dispose() {
  _users.Clear();
  _links.Clear();
}

std::uint64_t QuarrowLogin::GetUserId() const {
  return IsImpersonating() ? _impersonatedUserId : _identity.GetUserId();
}

std::string QuarrowLogin::GetLanguage() const {
  return _localization ? _localization->GetCurrentLanguage() : "";
}

void QuarrowLogin::SetBaseUrl(const std::string& url) {
  std::string baseUrl = Utils::StringUtils::FixBaseUri(url);
  if (!baseUrl.empty() && !Engine::Uri::TryParse(baseUrl))
    throw Engine::InvalidOperationError("Invalid base Url.");
  _baseUrl = std::move(baseUrl);
}

std::optional<Engine::Uri> QuarrowLogin::GetUrl(std::string_view path) const {
  const std::string base = Utils::Format("{0}{1}/{2}", IsFakeEnvironment() ? kPlaceholderBaseUrl : _baseUrl,
                                         GetUserId(), _deviceInfo ? _deviceInfo->GetUid() : "0");
  return Engine::Uri::TryParse(Utils::StringUtils::CombineUri(base, path));
}

void QuarrowLogin::SetDefaultTimeouts(HttpRequest& request) const {
  if (request.GetTimeout() == 0) request.SetTimeout(_timeout);
  if (request.GetActivityTimeout() == 0) request.SetActivityTimeout(_activityTimeout);
}

void QuarrowLogin::SetupHttpRequest(HttpRequest& request, std::string_view path) const {
  SetDefaultTimeouts(request);
  request.SetMethod(HttpRequest::MethodType::POST);
  request.SetUrl(GetUrl(path));
  if (!GetSessionId().empty()) request.AddQueryParam(LoginProtocol::kSessionId, GetSessionId());
}

HttpRequest QuarrowLogin::MakeRequest(std::string_view path) const {
  HttpRequest request;
  SetupHttpRequest(request, path);
  return request;
}

void QuarrowLogin::Send(HttpRequest request, HttpResponseDelegate del) {
  const auto onResponse = [del = std::move(del)](const HttpResponse& response) {
    del(FromBackend(response));
  };
  SendInSession(std::move(request), {this, onResponse});
}

void QuarrowLogin::SendInSession(HttpRequest request, HttpResponseDelegate del) {
  std::erase_if(_requests, [](const auto& earlier) { return earlier.expired(); });
  _requests.push_back(_httpClient.Send(std::move(request), std::move(del)));
}

bool QuarrowLogin::TakeRetry(const HttpResponse& response) {
  if (!response.HasRecoverableError() || _availableConnectivityErrorRetries <= 0) return false;
  _availableConnectivityErrorRetries--;
  return true;
}

void QuarrowLogin::ClearMatchData() {
  if (_data) _data->MatchData = nullptr;
}

}  // namespace Quarrow::Login
