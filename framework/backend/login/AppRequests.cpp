#include "framework/backend/login/AppRequests.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/backend/login/QuarrowLogin.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Login {

using namespace Attributes;
using Base::Error;
using Base::ErrorDelegate;
using Network::HttpRequest;
using Network::HttpResponse;

namespace {

constexpr std::string_view kPath = "requests";

/// From a list of requests, or from a dictionary of them by their ids.
std::vector<AppRequest> ReadAppRequests(const std::shared_ptr<Attr>& body) {
  std::vector<AppRequest> requests;
  if (!body) return requests;
  for (const auto& [id, node] : body->AsDic()->GetEntries()) {
    const auto data = node ? node->AsDic() : MakeDic();
    if (body->IsDic()) data->SetValue("id", id);
    requests.emplace_back(data->Get<std::string>("type"), data);
  }
  return requests;
}

}  // namespace

void AppRequests::SendAppRequest(const AppRequest& appRequest, ErrorDelegate cbk) {
  if (_login.IsFakeEnvironment()) return cbk(Error(LoginProtocol::kNotSupported));
  std::vector<UserMapping> recipients;
  for (const auto& user : appRequest.Recipients) {
    if (UserMapping recipient = user->GetAppRequestRecipient(); !recipient.Id.empty())
      recipients.push_back(std::move(recipient));
  }

  HttpRequest request = _login.MakeRequest(kPath);
  request.SetBody(JsonAttrSerializer().SerializeString(
      *MakeDic({{"type", appRequest.Type}, {"to", LoginProtocol::GroupByProvider(recipients)}})));
  const auto onResponse = [this, appRequest, cbk](const HttpResponse& response) {
    const Error error = _login._errors.HandleResponseErrors(response, ErrorType::AppRequest);
    if (error.HasError()) return cbk(error);
    NotifyRecipients(appRequest, 0, cbk);
  };
  _login.Send(std::move(request), {this, onResponse});
}

void AppRequests::NotifyRecipients(const AppRequest& appRequest, std::size_t index,
                                   const ErrorDelegate& cbk) {
  const std::vector<ILink*> links = _login.GetLinks().GetAll();
  if (index >= links.size()) return cbk({});
  const auto onNotified = [this, appRequest, index, cbk](const Error& error) {
    if (error.HasError()) return cbk(error);
    NotifyRecipients(appRequest, index + 1, cbk);
  };
  links[index]->NotifyAppRequestRecipients(appRequest, {this, onNotified});
}

void AppRequests::GetReceivedAppRequests(AppRequestDelegate cbk) {
  if (_login.IsFakeEnvironment()) return cbk({}, {});
  HttpRequest request = _login.MakeRequest(kPath);
  request.SetMethod(HttpRequest::MethodType::GET);
  const auto onResponse = [this, cbk](const HttpResponse& response) {
    Error error = _login._errors.HandleResponseErrors(response, ErrorType::ReceiveAppRequests);
    std::vector<AppRequest> received;
    try {
      if (!error.HasError()) received = ReadAppRequests(LoginProtocol::ReadBody(response));
    } catch (const Engine::FormatError& failure) {
      error = Error(failure.what());
      _login._errors.NotifyError(ErrorType::ReceiveAppRequests, error, MakeDic({{"data", PlainValue()}}));
    }
    cbk(received, error);
  };
  _login.Send(std::move(request), {this, onResponse});
}

void AppRequests::DeleteAppRequest(const std::vector<std::string>& ids, ErrorDelegate cbk) {
  if (_login.IsFakeEnvironment()) return cbk(Error(LoginProtocol::kNotSupported));
  HttpRequest request = _login.MakeRequest(kPath);
  request.SetMethod(HttpRequest::MethodType::DELETE);
  request.AddQueryParam("request_ids", Utils::StringUtils::Join(ids, ","));
  const auto onResponse = [this, cbk](const HttpResponse& response) {
    cbk(_login._errors.HandleResponseErrors(response, ErrorType::ReceiveAppRequests));
  };
  _login.Send(std::move(request), {this, onResponse});
}

}  // namespace Quarrow::Login
