#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// An absolute address: `scheme://user@host:port/path?query#fragment`, or `scheme:path` where there is no
/// host. Scheme and host are in lower case, and whatever may not stand in an address is written as %XX.
class Uri {
 public:
  /// Throws a `FormatError` for a text that is no absolute address.
  explicit Uri(std::string_view text);
  static std::optional<Uri> TryParse(std::string_view text);

  const std::string& GetScheme() const { return _scheme; }
  /// An IPv6 address comes without its brackets.
  const std::string& GetHost() const { return _host; }
  /// The scheme's usual port where none is written, and -1 for a scheme without one.
  int GetPort() const;
  /// The host, with the port unless it is the usual one.
  std::string GetAuthority() const;
  /// At least "/" behind a host.
  const std::string& GetPath() const { return _path; }
  /// Without the question mark.
  const std::string& GetQuery() const { return _query; }
  void SetQuery(std::string_view query);

  /// What a request line asks for.
  std::string GetPathAndQuery() const;
  /// The address up to the end of its path.
  std::string GetLeftPart() const;
  std::string ToString() const;

  friend bool operator==(const Uri&, const Uri&) = default;

 private:
  Uri() = default;
  bool Read(std::string_view text);
  bool ReadAuthority(std::string_view authority);

  std::string _scheme;
  bool _hasAuthority = false;
  std::string _user;
  std::string _host;
  std::optional<int> _port;
  std::string _path;
  std::string _query;
  std::string _fragment;
};

}  // namespace Engine
