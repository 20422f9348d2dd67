/*
 * Carries requests over the transport by the stricter rules of `WebRequestUtils`, either polled by
 * a routine or in one blocking call. The polled connection converts its request when it is built
 * but sends it only when its routine first runs, then turns the result into a response or a
 * failure code. The blocking client does all of this inside `Send`, so the connection it returns
 * has nothing left to cancel or release.
 */
#include "framework/backend/http/web/WebRequestHttpClient.h"

#include "framework/backend/http/web/WebRequestUtils.h"

namespace Quarrow::Network {
namespace {

using Status = HttpResponse::StatusCodeType;

HttpResponse MakeFailure(int code, std::string message) {
  HttpResponse response(code);
  response.SetError({code, std::move(message)});
  return response;
}

class WebRequestHttpConnection final : public BaseYieldHttpConnection {
 public:
  WebRequestHttpConnection(std::unique_ptr<Curl::Connection> connection, const HttpRequest& request,
                           HttpResponseDelegate del)
      : BaseYieldHttpConnection(std::move(del)),
        _request(WebRequestUtils::ConvertRequest(request, connection->GetId())),
        _connection(std::move(connection)) {
    // Without a limit for the whole exchange, the one for inactivity takes its place: 0 and 30
    // become 30 and 30.
    if (_request.Timeout == 0) _request.Timeout = _request.ActivityTimeout;
  }

  void Cancel() override {
    // The exchange empties the field before the delegate runs, so a second `Cancel` does nothing
    // and the routine stops at its next step without delivering.
    if (std::exchange(_connection, nullptr))
      NotifyError(static_cast<int>(Status::CancelledError), "Connection was cancelled");
  }

  Engine::Routine Update() override {
    if (_connection) _connection->Send(_request);
    while (_connection && !_connection->Update()) co_yield Engine::NextFrame();
    if (const auto connection = std::move(_connection)) Deliver(connection->TakeResult());
  }

 private:
  void Deliver(Engine::HttpTransport::Result result) {
    if (result.ErrorCode == 0) return OnResponse(WebRequestUtils::ConvertResponse(std::move(result)));
    // A time-out is recognised first, whether or not there was a body. Otherwise a request with a
    // body and status 0 counts as undelivered, while the same request that failed after a status
    // of 200 had come keeps this general code.
    int code = HttpResponse::MinClientUnknownErrorStatusCode;
    if (Curl::GetResponseErrorCode(result.ErrorCode) == static_cast<int>(Status::TimeOutError)) {
      code = static_cast<int>(Status::TimeOutError);
    } else if (_request.Body && result.Status == 0) {
      code = static_cast<int>(Status::ConnectionFailedError);
    }
    NotifyError(code, std::move(result.Error));
  }
  void NotifyError(int code, std::string message) { OnResponse(MakeFailure(code, std::move(message))); }

  Curl::RequestStruct _request;
  /// Null once the response has been delivered.
  std::unique_ptr<Curl::Connection> _connection;
};

class ImmediateWebRequestHttpConnection final : public IHttpConnection {
 public:
  void Cancel() override {}
  void Release() override {}
};

}  // namespace

WebRequestHttpClient::Connection WebRequestHttpClient::CreateConnection(const HttpRequest& request,
                                                                        HttpResponseDelegate del) {
  return std::make_shared<WebRequestHttpConnection>(_curl.CreateConnection(), request, std::move(del));
}

std::shared_ptr<IHttpConnection> ImmediateWebRequestHttpClient::Send(HttpRequest request,
                                                                     HttpResponseDelegate del) {
  RequestSetup(request);
  if (!request.GetUrl()) {
    del(HttpResponse(Status::BadRequestError));
    return nullptr;
  }
  // Has to come before the conversion, which would otherwise pass a normalised length on.
  request.RemoveHeader(HttpResponse::ContentLengthHeader);
  const auto connection = _curl.CreateConnection();
  connection->Send(WebRequestUtils::ConvertRequest(request, connection->GetId()));
  connection->Finish();
  Engine::HttpTransport::Result result = connection->TakeResult();
  del(result.ErrorCode == 0 ? WebRequestUtils::ConvertResponse(std::move(result))
                            : MakeFailure(HttpResponse::MinServerRecoverableErrorStatusCode, result.Error));
  return std::make_shared<ImmediateWebRequestHttpConnection>();
}

}  // namespace Quarrow::Network
