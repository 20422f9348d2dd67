#include "framework/backend/http/HttpResponse.h"

#include <ctime>
#include <iomanip>
#include <locale>
#include <sstream>

#include "engine/core/Text.h"
#include "framework/backend/http/HttpEncoding.h"

namespace Quarrow::Network {

bool HttpResponse::HasConnectionError() const {
  return HasStatus(StatusCodeType::TimeOutError) || HasStatus(StatusCodeType::ConnectionFailedError) ||
         HasStatus(StatusCodeType::NotAvailableError);
}

bool HttpResponse::HasRecoverableError() const {
  return HasConnectionError() || (_statusCode >= MinServerRecoverableErrorStatusCode && !HasUnknownError());
}

std::string HttpResponse::GetLastModified() const {
  std::istringstream header(GetHeader(LastModifiedHeader));
  header.imbue(std::locale::classic());
  std::tm date{};
  if (!(header >> std::get_time(&date, "%a, %d %b %Y %H:%M:%S"))) return {};
  std::ostringstream text;
  text.imbue(std::locale::classic());
  text << std::put_time(&date, "%A, %d %B %Y %H:%M:%S %p");
  return text.str();
}

void HttpResponse::SetOriginalBody(std::string body) {
  _originalBody = std::move(body);
  _decodedBody.reset();
}

const std::string& HttpResponse::GetBody() const {
  if (_decodedBody) return *_decodedBody;
  // Some servers write "GZIP".
  const std::string encoding = Engine::ToLower(GetHeader(ContentEncodingHeader));
  // The answer to a HEAD, and a 304, name the coding of a body that they don't carry.
  if (encoding.empty() || (_originalBody.empty() && HttpEncoding::IsCompressed(encoding)))
    return _originalBody;
  return _decodedBody.emplace(HttpEncoding::Decode(_originalBody, encoding));
}

std::span<const std::uint8_t> HttpResponse::GetBodyBytes() const {
  const std::string& body = GetBody();
  return {reinterpret_cast<const std::uint8_t*>(body.data()), body.size()};
}

std::string HttpResponse::ToString() const {
  std::string text = std::to_string(_statusCode) + '\n';
  if (_headers.GetCount() > 0) text += ToStringHeaders() + '\n';
  if (!_originalBody.empty()) text += "[" + std::to_string(_originalBody.size()) + " bytes]\n";
  if (_error.HasError()) text += _error.ToString();
  return text;
}

}  // namespace Quarrow::Network
