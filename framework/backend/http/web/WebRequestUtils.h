#pragma once

#include "framework/backend/http/curl/Curl.h"

/// Requests and responses by the rules of a platform's standard web requests, which are stricter than those
/// of the transport.
namespace Quarrow::Network::WebRequestUtils {

/// Drops the headers that the platform keeps to itself, and calls every body without a type a form. A request
/// without a proxy takes the device's.
Curl::RequestStruct ConvertRequest(const HttpRequest& request, int id);

/// For a transfer that brought an answer. An error status carries the server's own words for it.
HttpResponse ConvertResponse(Engine::HttpTransport::Result result);

}  // namespace Quarrow::Network::WebRequestUtils
