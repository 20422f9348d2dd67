#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "framework/backend/http/HttpHeaders.h"
#include "framework/core/Error.h"

namespace Quarrow::Network {

/// How an exchange ended. A failure of the network is a response too: its status code tells the kind.
class HttpResponse {
 public:
  /// From 470 on, these are the client's own.
  enum class StatusCodeType : int {
    Success = 200,
    NotModified = 304,
    BadRequestError = 400,
    UnauthorizedError = 401,
    PaymentRequiredError = 402,
    ForbiddenError = 403,
    NotFound = 404,
    TimeOutError = 408,
    CancelledError = 409,
    UnknownError = 470,
    ValidationError = 471,
    BadResponseError = 474,
    ConnectionFailedError = 475,
    SSLError = 476,
    NotAvailableError = 477,
  };
  static constexpr int MinServerRecoverableErrorStatusCode = 500;
  /// A failure of the transport that has no status of its own is this plus its number.
  static constexpr int MinClientUnknownErrorStatusCode = 600;

  static constexpr const char* ContentLengthHeader = "Content-Length";
  static constexpr const char* ContentEncodingHeader = "Content-Encoding";
  static constexpr const char* LastModifiedHeader = "Last-Modified";

  explicit HttpResponse(int statusCode = 0) : _statusCode(statusCode) {}
  explicit HttpResponse(StatusCodeType statusCode) : HttpResponse(static_cast<int>(statusCode)) {}
  HttpResponse(int statusCode, HttpHeaders headers) : _statusCode(statusCode), _headers(std::move(headers)) {}

  int GetStatusCode() const { return _statusCode; }
  void SetStatusCode(int statusCode) { _statusCode = statusCode; }
  bool HasStatus(StatusCodeType status) const { return _statusCode == static_cast<int>(status); }
  const Base::Error& GetError() const { return _error; }
  void SetError(Base::Error error) { _error = std::move(error); }
  int GetErrorCode() const { return _error.Code; }

  /// Any status outside 200 to 399.
  bool HasError() const { return _statusCode < 200 || _statusCode > 399; }
  bool HasUnknownError() const { return _statusCode >= MinClientUnknownErrorStatusCode; }
  /// The server wasn't reached, or didn't answer in time.
  bool HasConnectionError() const;
  /// Whether the same request may succeed later: an error of the connection or of the server.
  bool HasRecoverableError() const;

  // The names of these headers are compared without their case.
  const HttpHeaders& GetHeaders() const { return _headers; }
  void SetHeaders(HttpHeaders headers) { _headers = std::move(headers); }
  bool HasHeader(std::string_view name) const { return _headers.Has(name); }
  std::string GetHeader(std::string_view name) const { return _headers.Get(name); }
  /// Throws for a name that is there.
  void AddHeader(std::string_view name, std::string_view value) { _headers.Add(name, value); }
  void RemoveHeader(std::string_view name) { _headers.Remove(name); }
  /// As "Tuesday, 15 November 1994 08:12:31 AM"; empty where the server names no readable date.
  std::string GetLastModified() const;

  /// As it arrived.
  const std::string& GetOriginalBody() const { return _originalBody; }
  void SetOriginalBody(std::string body);
  /// Decoded, on first use. Throws a `FormatError` for an unknown coding, for damaged data and for a body
  /// that unpacks to too much.
  const std::string& GetBody() const;
  /// The same, for the parsers that check its UTF-8.
  std::span<const std::uint8_t> GetBodyBytes() const;

  /// In bytes.
  double GetDownloadSize() const { return _downloadSize; }
  void SetDownloadSize(double bytes) { _downloadSize = bytes; }
  double GetDownloadSpeed() const { return _downloadSpeed; }
  void SetDownloadSpeed(double bytesPerSecond) { _downloadSpeed = bytesPerSecond; }
  /// In seconds, as the other durations.
  double GetConnectionDuration() const { return _connectionDuration; }
  void SetConnectionDuration(double seconds) { _connectionDuration = seconds; }
  double GetTransferDuration() const { return _transferDuration; }
  void SetTransferDuration(double seconds) { _transferDuration = seconds; }
  double GetDuration() const { return _connectionDuration + _transferDuration; }

  std::string ToStringHeaders() const { return _headers.ToString(); }
  /// For logs. It tells of the body without showing it, since a body may begin with a secret.
  std::string ToString() const;

 private:
  int _statusCode;
  Base::Error _error;
  HttpHeaders _headers{HttpHeaders::Names::AnyCase};
  std::string _originalBody;
  mutable std::optional<std::string> _decodedBody;
  double _downloadSize = 0;
  double _downloadSpeed = 0;
  double _connectionDuration = 0;
  double _transferDuration = 0;
};

using HttpResponseDelegate = Engine::Callback<void(const HttpResponse&)>;

}  // namespace Quarrow::Network
