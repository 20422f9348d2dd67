#include "framework/backend/login/EmptyLogin.h"

#include "framework/backend/http/HttpRequest.h"
#include "framework/backend/login/GenericData.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Login {

using namespace Utils::StringUtils;

EmptyLogin::EmptyLogin(const std::string& baseUri) : _baseUrl(FixBaseUri(baseUri)) {}

void EmptyLogin::Login(Base::ErrorDelegate cbk) {
  RaiseEmptyUser();
  cbk({});
}

void EmptyLogin::SetBaseUrl(const std::string& url) {
  _baseUrl = FixBaseUri(url);
}

void EmptyLogin::SetupHttpRequest(Network::HttpRequest& request, std::string_view path) const {
  request.SetUrl(Engine::Uri::TryParse(CombineUri(_baseUrl, path)));
}

void EmptyLogin::ClearMatchData() {
  if (_data) _data->MatchData = nullptr;
}

}  // namespace Quarrow::Login
