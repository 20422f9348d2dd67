#include "framework/backend/login/LoginErrors.h"

#include <cinttypes>
#include <cstdio>
#include <cstdlib>

#include "engine/core/Console.h"
#include "framework/attributes/AttrUtils.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/Secrets.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/backend/login/QuarrowLogin.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/platform/IDeviceInfo.h"

namespace Quarrow::Login {

using namespace Attributes;
using Base::Error;
using Network::HttpResponse;

namespace {

constexpr const char* kHttpCode = "http_code";
constexpr std::int64_t kSecondsBetweenEqualErrors = 60;
constexpr std::size_t kDeviceSignatureLength = 8;

Error GetBackendError(const HttpResponse& response) {
  if (!response.HasError()) return {};
  return AttrUtils::GetError(LoginProtocol::TryReadBody(response)).value_or(Error());
}

/// The backend's own description, or else that of the HTTP client.
Error GetFailure(const HttpResponse& response) {
  if (!response.HasError()) return {};
  if (const Error error = GetBackendError(response); error.HasError()) return error;
  if (response.GetError().HasError()) return response.GetError();
  // A request that had no address is answered with a status alone.
  return {response.GetStatusCode(), "The request has failed."};
}

}  // namespace

Error LoginErrors::HandleLoginErrors(const HttpResponse& response) {
  switch (response.GetStatusCode()) {
    case LoginProtocol::ForcedUpgrade:
      LoadGenericDataOf(response);
      return Report(response, ErrorType::Upgrade, Error(LoginProtocol::kUpgradeNeeded));
    case LoginProtocol::InvalidSecurityToken:
      return Report(response, ErrorType::InvalidSecurityToken, Error("The user cannot be recovered."));
    case LoginProtocol::InvalidPrivilegeToken:
      _login.DropPrivilege();
      return Report(response, ErrorType::InvalidPrivilegeToken, Error("Privilege token is invalid."));
    case LoginProtocol::MaintenanceMode:
      if (const Error error = GetBackendError(response); error.HasError())
        return Report(response, ErrorType::Login, error);
      return HandleResponseErrors(response, ErrorType::Login);
    case static_cast<int>(HttpResponse::StatusCodeType::SSLError):
      return Report(response, ErrorType::Connection, GetFailure(response));
    default:
      return Report(response, ErrorType::Login, GetFailure(response));
  }
}

Error LoginErrors::HandleLinkErrors(const HttpResponse& response) {
  switch (response.GetStatusCode()) {
    case LoginProtocol::InvalidLinkData:
      return Report(response, ErrorType::InvalidLinkData, Error("Link data is invalid."));
    case LoginProtocol::InvalidProviderToken:
      return Report(response, ErrorType::InvalidProviderToken, Error("Provider token is invalid."));
    default:
      return Report(response, ErrorType::Link, GetFailure(response));
  }
}

Error LoginErrors::HandleResponseErrors(const HttpResponse& response, ErrorType type) {
  if (response.GetStatusCode() == LoginProtocol::MaintenanceMode) {
    LoadGenericDataOf(response);
    return Report(response, ErrorType::MaintenanceMode, Error("Game is under maintenance."));
  }
  if (response.GetStatusCode() == LoginProtocol::InvalidSession)
    return Report(response, ErrorType::InvalidSession, Error("Session is invalid."));
  if (response.HasConnectionError()) {
    const bool hasTimedOut = response.HasStatus(HttpResponse::StatusCodeType::TimeOutError);
    return Report(response, ErrorType::Connection,
                  {response.GetErrorCode(),
                   hasTimedOut ? "The connection timed out." : "The connection could not be established."});
  }
  return Report(response, type, GetFailure(response));
}

Error LoginErrors::Report(const HttpResponse& response, ErrorType type, const Error& error) {
  if (error.HasError()) NotifyError(type, error, MakeDic({{kHttpCode, response.GetStatusCode()}}));
  return error;
}

void LoginErrors::LoadGenericDataOf(const HttpResponse& response) {
  const auto body = LoginProtocol::TryReadBody(response);
  try {
    _login.LoadGenericData(body && body->IsDic() ? body->AsDic()->Get("generic_data") : nullptr);
  } catch (const std::exception& exception) {
    // The refusal is reported all the same, with what could be read.
    LOG_W("Login", exception.what());
  }
}

void LoginErrors::NotifyError(ErrorType type, const Error& error, const std::shared_ptr<AttrDic>& data) {
  const auto told = data ? Network::Secrets::Blank(data)->AsDic() : MakeDic();
  std::string signature = std::to_string(static_cast<int>(type));
  if (told->ContainsKey(kHttpCode)) signature += '-' + told->Get<std::string>(kHttpCode);
  told->SetValue("signature", signature + ':' + GetSignatureSuffix());

  TrackError(type, error, *told);
  // Whoever waits for the failed request hears of it, whatever a listener does.
  Engine::Guarded("a listener of the login's errors", [&] {
    (IsLinkError(type) ? _login.LinkErrorEvent : _login.ErrorEvent)(type, error, told);
  });
}

std::string LoginErrors::GetSignatureSuffix() const {
  char userId[sizeof "FFFFFFFFFFFFFFFF"];
  std::snprintf(userId, sizeof userId, "%" PRIX64, _login.GetUserId());
  const Hardware::IDeviceInfo* device = _login.GetDeviceInfo();
  if (!device) return userId;
  const std::string uid = device->GetUid();
  return userId + (':' + uid.substr(0, uid.size() < kDeviceSignatureLength ? 0 : kDeviceSignatureLength));
}

void LoginErrors::TrackError(ErrorType type, const Error& error, const AttrDic& data) {
  if (!_login.GetTrackEvent() || !CanTrackLoginError(error.Code)) return;
  const auto login = MakeDic({{"error_type", static_cast<int>(type)},
                              {"error_code", error.Code},
                              {"error_desc", error.Msg},
                              {kHttpCode, data.Get<int>(kHttpCode)},
                              {"data", data.Clone()}});
  _login.GetTrackEvent()(IsLinkError(type) ? "errors.link_error" : "errors.login_error",
                         MakeDic({{"error", MakeDic({{"login", login}})}}), {});
}

bool LoginErrors::CanTrackLoginError(int code) {
  const std::int64_t now = Utils::TimeUtils::GetTimestamp();
  // Each login sets the clock, which may go back by any time.
  if (code == _lastTrackedErrorCode &&
      std::abs(now - _lastTrackedErrorTimestamp) < kSecondsBetweenEqualErrors)
    return false;
  _lastTrackedErrorTimestamp = now;
  _lastTrackedErrorCode = code;
  return true;
}

}  // namespace Quarrow::Login
