#include "framework/backend/http/HttpHeaders.h"

#include <algorithm>

#include "engine/core/Enums.h"
#include "engine/core/Errors.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Network {
namespace {

constexpr char kHeaderEnd = '\n';
constexpr char kHeaderSeparator = ':';

bool HasLineBreak(std::string_view text) {
  return std::ranges::any_of(text, [](char c) { return c == '\r' || c == '\n'; });
}

}  // namespace

HttpHeaders HttpHeaders::Parse(std::string_view head) {
  using Utils::NumberText::Trim;
  HttpHeaders headers(Names::AnyCase);
  for (std::size_t end = head.find(kHeaderEnd); end != head.npos;) {
    head.remove_prefix(end + 1);
    end = head.find(kHeaderEnd);
    const std::string_view line = head.substr(0, end);
    const std::size_t separator = line.find(kHeaderSeparator);
    if (line.size() <= 2 || separator == line.npos || HasLineBreak(Trim(line))) continue;
    headers.Set(Trim(line.substr(0, separator)), Trim(line.substr(separator + 1)));
  }
  return headers;
}

std::vector<HttpHeaders::Header>::const_iterator HttpHeaders::Find(std::string_view name) const {
  return std::ranges::find_if(_headers, [&](const Header& header) {
    return _names == Names::Exact ? header.Name == name : Engine::EqualIgnoringCase(header.Name, name);
  });
}

std::string HttpHeaders::Get(std::string_view name) const {
  const auto found = Find(name);
  return found == end() ? std::string() : found->Value;
}

void HttpHeaders::Set(std::string_view name, std::string_view value) {
  if (HasLineBreak(name) || HasLineBreak(value)) throw Engine::ArgumentError("A header has one line");
  if (const auto found = Find(name); found != end()) {
    _headers[static_cast<std::size_t>(found - begin())].Value = value;
  } else {
    _headers.push_back({std::string(name), std::string(value)});
  }
}

void HttpHeaders::Add(std::string_view name, std::string_view value) {
  if (Has(name)) throw Engine::DuplicateKeyError("The header " + std::string(name) + " is there already");
  Set(name, value);
}

void HttpHeaders::Remove(std::string_view name) {
  if (const auto found = Find(name); found != end()) _headers.erase(found);
}

std::string HttpHeaders::ToString() const {
  std::string text;
  for (const Header& header : _headers)
    text.append(header.Name).append(": ").append(header.Value) += kHeaderEnd;
  return text;
}

}  // namespace Quarrow::Network
