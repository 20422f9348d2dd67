/*
 * Takes apart what the app was opened with, either an address or a set of launch parameters. A
 * text without a scheme is read as a query and goes the way of the parameters, which are matched
 * to a custom scheme, stripped of the phone's own keys and put together as an address.
 */
#include "framework/services/appevents/AppSource.h"

#include "engine/core/Text.h"

namespace Quarrow::AppEvents {
namespace {

constexpr const char* kOriginKey = "qw_origin";
constexpr const char* kFacebookLinkKey = "applink_data";

struct CustomScheme {
  std::string_view Name;
  /// The value of "qw_origin" that means this scheme.
  std::string_view Origin;
  /// The phone's own parameters, which say nothing to the game.
  std::vector<std::string_view> Filtered;
};

// A row without an origin can be found only by its name. The row for OthersScheme must stay,
// because ChooseScheme dereferences it as the last resort.
const CustomScheme kCustomSchemes[] = {
    {AppSource::LocalNotificationScheme,
     "local_notification",
     {kOriginKey, "title", "text", "alarmId", "android.intent.extra.ALARM_COUNT"}},
    {AppSource::PushNotificationScheme, "push_notification", {kOriginKey, "title", "text"}},
    {AppSource::WidgetScheme, "widget", {kOriginKey}},
    {AppSource::FacebookScheme, {}, {}},
    {AppSource::OthersScheme, {}, {"profile"}},
};

const CustomScheme* FindScheme(std::string_view CustomScheme::*member, std::string_view value) {
  const auto found = std::ranges::find(kCustomSchemes, value, member);
  // An empty value would otherwise match the first row whose origin is empty.
  return value.empty() || found == std::end(kCustomSchemes) ? nullptr : found;
}

const CustomScheme& ChooseScheme(const AppSource::Parameters& parameters) {
  const CustomScheme* scheme = nullptr;
  // An origin that is present but unknown leads to OthersScheme, even if the Facebook key is there
  // as well.
  if (const std::string* origin = parameters.Find(kOriginKey)) {
    scheme = FindScheme(&CustomScheme::Origin, *origin);
  } else if (parameters.ContainsKey(kFacebookLinkKey)) {
    scheme = FindScheme(&CustomScheme::Name, AppSource::FacebookScheme);
  }
  return *(scheme ? scheme : FindScheme(&CustomScheme::Name, AppSource::OthersScheme));
}

/// What stands before the ":" of an absolute address; empty for any other text.
std::string_view ReadScheme(std::string_view text) {
  const auto fits = [](unsigned char sign) {
    return std::isalnum(sign) || sign == '+' || sign == '-' || sign == '.';
  };
  const auto end = std::ranges::find_if_not(text, fits);
  // The test for the end comes first, so front() is never called on an empty text. "a=b:c" stops
  // at "=" and has no scheme.
  if (end == text.end() || *end != ':' || !std::isalpha(static_cast<unsigned char>(text.front()))) return {};
  return {text.begin(), end};
}

}  // namespace

AppSource::AppSource(std::string_view sourceString) {
  const std::string_view scheme = ReadScheme(sourceString);
  if (scheme.empty()) {
    *this = AppSource(Utils::StringUtils::QueryToDictionary(sourceString));
    return;
  }
  _text = sourceString;
  _scheme = Engine::ToLower(scheme);
  std::string_view rest = sourceString.substr(scheme.size() + 1);
  // The fragment goes first, so that a "?" within it doesn't start a query.
  rest = rest.substr(0, rest.find('#'));
  if (const std::size_t mark = rest.find('?'); mark != std::string_view::npos) {
    _query = rest.substr(std::min(rest.size(), rest.find_first_not_of('?', mark)));
    rest = rest.substr(0, mark);
  }
  if (rest.starts_with("//")) {
    rest.remove_prefix(2);
    _host = Engine::ToLower(rest.substr(0, rest.find('/')));
  }
  _path = rest.substr(_host.size());
}

AppSource::AppSource(Parameters parameters) {
  const CustomScheme& scheme = ChooseScheme(parameters);
  for (const std::string_view key : scheme.Filtered) parameters.Remove(key);
  // If only "profile" was given, nothing is left after the filter and the source stays empty.
  if (scheme.Name == OthersScheme && parameters.IsEmpty()) return;

  Parameters escaped;
  // Escaped before joining, so that an "&" within a value doesn't begin another pair.
  for (const auto& [key, value] : parameters) escaped[Engine::EscapeUrl(key)] = Engine::EscapeUrl(value);
  _scheme = scheme.Name;
  _query = Utils::StringUtils::DictionaryToQuery(escaped);
  _text = _scheme + "://" + (_query.empty() ? "" : "?" + _query);
}

// False for an empty source, since FindScheme finds nothing for an empty name.
bool AppSource::IsCustomScheme() const {
  return FindScheme(&CustomScheme::Name, _scheme) != nullptr;
}

}  // namespace Quarrow::AppEvents
