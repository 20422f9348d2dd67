#include "framework/backend/http/curl/Curl.h"

#include <algorithm>

#include "framework/backend/http/Secrets.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Network {

using Engine::HttpTransport;
using Status = HttpResponse::StatusCodeType;

namespace {

// libcurl's error numbers, which outlast their names: the name that 51 once had now means 60.
constexpr int kRequestErrors[] = {1, 2, 3};
constexpr int kConnectionErrors[] = {5, 6, 7, 9, 18, 22, 35, 47, 51, 52, 55, 56, 70, 73};
constexpr int kTlsErrors[] = {53, 54, 58, 59, 60, 64, 66, 90};
constexpr int kTimedOut = 28;
constexpr int kAborted = 42;

std::shared_ptr<HttpTransport> RequireTransport(std::shared_ptr<HttpTransport> transport) {
  if (!transport) throw Engine::NullReferenceError("Native object reference not set or already disposed");
  return transport;
}

int ToWholeSeconds(float seconds) {
  constexpr float kYear = 365 * 24 * 3600;
  return seconds > 0 ? static_cast<int>(std::min(seconds, kYear)) : 0;
}

std::int32_t GetLength(const std::optional<std::string>& bytes) {
  return bytes ? static_cast<std::int32_t>(bytes->size()) : 0;
}

}  // namespace

Curl::RequestStruct Curl::RequestStruct::From(const HttpRequest& request, int id) {
  const Engine::Uri& url = request.GetUrl().value();
  RequestStruct record{.Id = id,
                       .Url = url.GetLeftPart(),
                       .Query = url.GetQuery(),
                       .Method = request.GetMethodName(),
                       .Timeout = ToWholeSeconds(request.GetTimeout()),
                       .ActivityTimeout = ToWholeSeconds(request.GetActivityTimeout()),
                       .Headers = request.ToStringHeaders(),
                       .IsRepeatable = request.IsRepeatable()};
  if (record.Url.ends_with('/')) record.Url.pop_back();
  if (!request.GetProxy().empty()) record.Proxy = request.GetProxy();
  if (!request.GetBody().empty()) record.Body = request.GetBody();
  return record;
}

HttpTransport::Request Curl::RequestStruct::ToNative(Base::NativeCopies& copies) const {
  return {.Id = Id,
          .Url = copies.Add(Url),
          .Query = copies.Add(Query),
          .Method = copies.Add(Method),
          .Timeout = Timeout,
          .ActivityTimeout = ActivityTimeout,
          .Proxy = copies.Add(Proxy),
          .Headers = copies.Add(Headers),
          .Body = copies.Add(Body),
          .BodyLength = GetLength(Body),
          .IsRepeatable = IsRepeatable};
}

std::string Curl::RequestStruct::ToString() const {
  return Utils::Format(
      "Url: {0}\nQuery: {1}\nMethod: {2}\nProxy: {3}\nHeaders: {4}\nBody: {5}\nBodyLength: {6}\n",
      Secrets::BlankKeys(Url), Secrets::BlankQuery(Query), Method, Proxy.value_or(""), Headers,
      Body ? Secrets::BlankQuery(*Body) : "null", GetLength(Body));
}

HttpTransport::Message Curl::MessageStruct::ToNative(Base::NativeCopies& copies) const {
  return {copies.Add(Message), GetLength(Message)};
}

std::string Curl::MessageStruct::ToString() const {
  return Utils::Format("Message: {0}\nMessageLength: {1}\n", Message.value_or("null"), GetLength(Message));
}

Curl::Connection::Connection(const std::shared_ptr<HttpTransport>& transport)
    : _transport(transport), _connectionId(RequireTransport(transport)->CreateConnection()) {}

bool Curl::Connection::Send(const RequestStruct& request) {
  if (_requestStruct) throw Engine::InvalidOperationError("A connection carries one request");
  const HttpTransport::Request* record = _requestStruct.emplace(request);
  return RequireTransport(_transport.lock())
      ->Send(*record, _streamed ? HttpTransport::Kind::Stream : HttpTransport::Kind::Plain);
}

bool Curl::Connection::Update() {
  return RequireTransport(_transport.lock())->Update(_connectionId);
}

void Curl::Connection::Finish() {
  RequireTransport(_transport.lock())->Finish(_connectionId);
}

bool Curl::Connection::IsFinished() const {
  return RequireTransport(_transport.lock())->IsFinished(_connectionId);
}

void Curl::Connection::SendStreamMessage(const MessageStruct& message) {
  const Base::UnmanagedMarshaledObject<MessageStruct> record(message);
  RequireTransport(_transport.lock())->SendStreamMessage(_connectionId, *record);
}

std::string Curl::Connection::TakeIncoming() {
  return RequireTransport(_transport.lock())->TakeStreamMessage(_connectionId);
}

HttpTransport::Result Curl::Connection::TakeResult() {
  HttpTransport::Result result = RequireTransport(_transport.lock())->TakeResult(_connectionId);
  Dispose();
  return result;
}

HttpResponse Curl::Connection::Collect(bool isCancelled) {
  HttpTransport::Result result = TakeResult();
  HttpResponse response(result.Status, HttpHeaders::Parse(result.Headers));
  if (isCancelled) {
    response.SetError({static_cast<int>(Status::CancelledError), "Connection was cancelled"});
    // Half a body must not pass as a success.
    if (!response.HasError()) response.SetStatusCode(response.GetErrorCode());
  } else if (result.ErrorCode != 0) {
    response.SetError({GetResponseErrorCode(result.ErrorCode), std::move(result.Error)});
    response.SetStatusCode(response.GetErrorCode());
  } else if (response.HasError()) {
    response.SetError({result.Status, "HTTP Server responded with error code."});
  }
  response.SetOriginalBody(std::move(result.Body));
  response.SetDownloadSize(result.DownloadSize);
  response.SetDownloadSpeed(result.DownloadSpeed);
  response.SetConnectionDuration(result.ConnectTime);
  response.SetTransferDuration(result.TotalTime - result.ConnectTime);
  return response;
}

void Curl::Connection::Dispose() {
  // The transport reads the record for as long as it has the connection.
  if (const auto transport = _transport.lock()) transport->DestroyConnection(_connectionId);
  _requestStruct.reset();
}

Curl::Curl(bool enableHttp2, HttpTransport::Timing timing)
    : _nativeClient(std::make_shared<HttpTransport>(enableHttp2, timing)) {}

HttpTransport& Curl::GetNativeClient() const {
  return *RequireTransport(_nativeClient);
}

std::unique_ptr<Curl::Connection> Curl::CreateConnection() {
  return std::make_unique<Connection>(_nativeClient);
}

int Curl::GetResponseErrorCode(int code) {
  if (std::ranges::count(kRequestErrors, code)) return static_cast<int>(Status::BadRequestError);
  if (std::ranges::count(kConnectionErrors, code)) return static_cast<int>(Status::ConnectionFailedError);
  if (std::ranges::count(kTlsErrors, code)) return static_cast<int>(Status::SSLError);
  if (code == kTimedOut) return static_cast<int>(Status::TimeOutError);
  if (code == kAborted) return static_cast<int>(Status::CancelledError);
  return HttpResponse::MinClientUnknownErrorStatusCode + code;
}

}  // namespace Quarrow::Network
