#include "engine/net/Uri.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Engine {
namespace {

constexpr int kNoPort = -1;
constexpr int kHighestPort = 65535;

/// Whether the text has only letters, digits and the given signs.
bool ConsistsOf(std::string_view text, std::string_view signs) {
  return std::ranges::all_of(text, [&](char c) { return IsLetterOrDigit(c) || signs.find(c) != signs.npos; });
}

/// Percent sequences that are there already stay as they are.
std::string EscapeForbidden(std::string_view text) {
  constexpr std::string_view kForbidden = "\"#<>\\^`{|}";
  std::string escaped;
  escaped.reserve(text.size());
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    if (byte > ' ' && byte < 0x7f && kForbidden.find(c) == kForbidden.npos) {
      escaped += c;
    } else {
      AppendEscaped(escaped, c);
    }
  }
  return escaped;
}

int GetUsualPort(std::string_view scheme) {
  if (scheme == "http" || scheme == "ws") return 80;
  if (scheme == "https" || scheme == "wss") return 443;
  return kNoPort;
}

/// Cuts the text at the first `separator`, and returns what stood behind it.
std::string_view CutOff(std::string_view& text, char separator) {
  const std::size_t place = text.find(separator);
  if (place == text.npos) return {};
  const std::string_view rest = text.substr(place + 1);
  text = text.substr(0, place);
  return rest;
}

}  // namespace

Uri::Uri(std::string_view text) {
  // The text may hold a secret, so the message doesn't repeat it.
  if (!Read(text)) throw FormatError("The text is no absolute address");
}

std::optional<Uri> Uri::TryParse(std::string_view text) {
  Uri uri;
  if (!uri.Read(text)) return {};
  return uri;
}

bool Uri::Read(std::string_view text) {
  const std::size_t colon = text.find(':');
  if (colon == text.npos || !IsLetter(text[0]) || !ConsistsOf(text.substr(0, colon), "+-.")) return false;
  _scheme = ToLower(text.substr(0, colon));
  text.remove_prefix(colon + 1);
  _fragment = EscapeForbidden(CutOff(text, '#'));
  SetQuery(CutOff(text, '?'));

  _hasAuthority = text.starts_with("//");
  if (_hasAuthority) {
    text.remove_prefix(2);
    const std::string_view authority = text.substr(0, text.find('/'));
    if (!ReadAuthority(authority)) return false;
    text.remove_prefix(authority.size());
  }
  _path = _hasAuthority && text.empty() ? "/" : EscapeForbidden(text);
  const bool needsHost = GetUsualPort(_scheme) != kNoPort;
  return needsHost ? !_host.empty() : !_path.empty();
}

bool Uri::ReadAuthority(std::string_view authority) {
  if (const std::size_t at = authority.rfind('@'); at != authority.npos) {
    _user = EscapeForbidden(authority.substr(0, at));
    authority.remove_prefix(at + 1);
  }
  std::string_view port;
  if (authority.starts_with('[')) {
    if (authority.find(']') == authority.npos) return false;
    authority.remove_prefix(1);
    port = CutOff(authority, ']');
    if (!port.empty() && !port.starts_with(':')) return false;
    if (!port.empty()) port.remove_prefix(1);
    if (!ConsistsOf(authority, ":.")) return false;
  } else {
    port = CutOff(authority, ':');
    if (!ConsistsOf(authority, "-._~")) return false;
  }
  _host = ToLower(authority);
  if (port.empty()) return true;

  int number = 0;
  const auto [end, error] = std::from_chars(port.data(), port.data() + port.size(), number);
  if (error != std::errc() || end != port.data() + port.size() || number < 0 || number > kHighestPort)
    return false;
  if (number != GetUsualPort(_scheme)) _port = number;
  return true;
}

int Uri::GetPort() const {
  return _port.value_or(GetUsualPort(_scheme));
}

std::string Uri::GetAuthority() const {
  std::string authority = _host.find(':') == _host.npos ? _host : '[' + _host + ']';
  if (_port) authority += ':' + std::to_string(*_port);
  return authority;
}

void Uri::SetQuery(std::string_view query) {
  _query = EscapeForbidden(query);
}

std::string Uri::GetPathAndQuery() const {
  return _query.empty() ? _path : _path + '?' + _query;
}

std::string Uri::GetLeftPart() const {
  std::string text = _scheme + ':';
  if (_hasAuthority) {
    text += "//";
    if (!_user.empty()) text += _user + '@';
    text += GetAuthority();
  }
  return text += _path;
}

std::string Uri::ToString() const {
  std::string text = GetLeftPart();
  if (!_query.empty()) text += '?' + _query;
  if (!_fragment.empty()) text += '#' + _fragment;
  return text;
}

}  // namespace Engine
