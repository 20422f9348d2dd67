#pragma once

#include <string>
#include <string_view>

#include "framework/core/text/StringUtils.h"

namespace Quarrow::AppEvents {

/// How the app was opened: from its icon, by a deep link, or by a notification, a widget or a social network,
/// whose launch parameters become a link with one of the schemes below.
class AppSource {
 public:
  static constexpr const char* LocalNotificationScheme = "local";
  static constexpr const char* PushNotificationScheme = "push";
  static constexpr const char* WidgetScheme = "widget";
  static constexpr const char* FacebookScheme = "facebook";
  static constexpr const char* OthersScheme = "others";

  using Parameters = Utils::StringUtils::Dictionary;

  /// No link.
  AppSource() = default;
  /// An absolute address, or launch parameters written as a query.
  explicit AppSource(std::string_view sourceString);
  explicit AppSource(Parameters parameters);

  // All of these are empty without a link.
  const std::string& GetScheme() const { return _scheme; }
  const std::string& GetHost() const { return _host; }
  const std::string& GetPath() const { return _path; }
  /// Without its "?".
  const std::string& GetQuery() const { return _query; }
  Parameters GetParameters() const { return Utils::StringUtils::QueryToDictionary(_query); }
  const std::string& ToString() const { return _text; }

  bool IsEmpty() const { return _text.empty(); }
  bool IsOpenFromIcon() const { return _text.empty(); }
  bool IsCustomScheme() const;

 private:
  std::string _text;
  std::string _scheme;
  std::string _host;
  std::string _path;
  std::string _query;
};

}  // namespace Quarrow::AppEvents
