#include "framework/backend/http/BackendAnswer.h"

#include "engine/core/Console.h"
#include "framework/backend/http/HttpResponse.h"

namespace Quarrow::Network {
namespace {

using Status = HttpResponse::StatusCodeType;

/// Most answers are objects, some are lists, and one is a bare id.
constexpr std::string_view kBeginningsOfJson = "{[\"0123456789";

/// The client's own statuses lie among them.
bool IsBackendsOwn(int status) {
  return (status > 226 && status < 300) || status == 472 || (status >= 478 && status < 490);
}

/// A success may do without a body.
bool HasBackendsBody(const HttpResponse& response) {
  try {
    const std::string& body = response.GetBody();
    const std::size_t begin = body.find_first_not_of(" \t\r\n");
    return begin == std::string::npos ? !response.HasError()
                                      : kBeginningsOfJson.find(body[begin]) != std::string::npos;
  } catch (const Engine::FormatError&) {
    return false;
  }
}

}  // namespace

const HttpResponse& FromBackend(const HttpResponse& response) {
  static const HttpResponse failure = [] {
    HttpResponse failed(Status::ConnectionFailedError);
    failed.SetError({failed.GetStatusCode(), "Something else has answered in the backend's place."});
    return failed;
  }();
  // A recoverable error is repeated anyway, whoever sent it.
  const bool counts =
      response.HasRecoverableError() || IsBackendsOwn(response.GetStatusCode()) || HasBackendsBody(response);
  return counts ? response : failure;
}

}  // namespace Quarrow::Network
