#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Quarrow::Network {

/// One value for each name, in the order in which the names came.
class HttpHeaders {
 public:
  enum class Names : int { Exact, AnyCase };
  struct Header {
    std::string Name;
    std::string Value;
  };

  explicit HttpHeaders(Names names) : _names(names) {}
  /// Reads the head of an answer, whose first line is the status. A repeated name keeps its last value.
  static HttpHeaders Parse(std::string_view head);

  auto begin() const { return _headers.begin(); }
  auto end() const { return _headers.end(); }
  int GetCount() const { return static_cast<int>(_headers.size()); }
  bool Has(std::string_view name) const { return Find(name) != end(); }
  /// Empty for a missing header.
  std::string Get(std::string_view name) const;

  /// Throws an `ArgumentError` for a line break, which would begin another header.
  void Set(std::string_view name, std::string_view value);
  /// Also throws, a `DuplicateKeyError`, for a name that is there.
  void Add(std::string_view name, std::string_view value);
  void Remove(std::string_view name);
  void Clear() { _headers.clear(); }

  /// "Name: value\n" for each header.
  std::string ToString() const;

 private:
  std::vector<Header>::const_iterator Find(std::string_view name) const;

  Names _names;
  std::vector<Header> _headers;
};

}  // namespace Quarrow::Network
