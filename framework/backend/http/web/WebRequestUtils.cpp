/*
 * Translates between the game's requests and responses and the records of the transport. Headers
 * are gathered under names of any case, filtered and completed before they replace those that
 * `RequestStruct::From` wrote.
 */
#include "framework/backend/http/web/WebRequestUtils.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Network::WebRequestUtils {
namespace {

constexpr const char* kRestrictedHeaders[] = {"Date", "Host", "Range", "Proxy-Connection"};

/// "Not Found" of "HTTP/1.1 404 Not Found".
std::string GetStatusDescription(std::string_view head) {
  std::string_view line = head.substr(0, head.find('\n'));
  // Each pass cuts one word and its space: first "HTTP/1.1 ", then "404 ". Where no space is left
  // the whole line goes, so a status line without a description gives an empty text. An empty line
  // is left as it is, because the unsigned sum wraps round to 0.
  for (int word = 0; word < 2; word++) line.remove_prefix(std::min(line.find(' '), line.size() - 1) + 1);
  return std::string(Utils::NumberText::Trim(line));
}

}  // namespace

Curl::RequestStruct ConvertRequest(const HttpRequest& request, int id) {
  HttpHeaders headers(HttpHeaders::Names::AnyCase);
  for (const auto& [name, value] : request.GetHeaders()) headers.Set(name, value);
  for (const char* name : kRestrictedHeaders) headers.Remove(name);
  if (headers.Has(HttpResponse::ContentLengthHeader)) {
    const auto length =
        Utils::NumberText::ParseInteger<std::int64_t>(headers.Get(HttpResponse::ContentLengthHeader));
    // Writes the length back in plain digits, and a value that can't be read as an integer becomes
    // 0.
    headers.Set(HttpResponse::ContentLengthHeader, std::to_string(length.value_or(0)));
  }
  if (!headers.Has(HttpRequest::ContentTypeHeader))
    headers.Set(HttpRequest::ContentTypeHeader, HttpRequest::ContentTypeUrlencoded);

  auto record = Curl::RequestStruct::From(request, id);
  record.Url = request.GetUrl()->GetLeftPart();
  record.Headers = headers.ToString();
  if (!record.Proxy) record.Proxy = Engine::Device::Get().Proxy;
  return record;
}

HttpResponse ConvertResponse(Engine::HttpTransport::Result result) {
  HttpResponse response(result.Status, HttpHeaders::Parse(result.Headers));
  if (response.HasError()) response.SetError({result.Status, GetStatusDescription(result.Headers)});
  response.SetOriginalBody(std::move(result.Body));
  return response;
}

}  // namespace Quarrow::Network::WebRequestUtils
