#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Errors.h"

namespace Engine {

/// A fault in one of our own data files; the text names the file, the place in it and what was expected.
struct DataFault : FormatError {
  using FormatError::FormatError;
};

/// A value in a JSON file of our own: a template, settings, preferences. Reading it as something that it
/// isn't throws a `DataFault`. Copies are cheap, and keep the file in memory.
class Data {
 public:
  enum class Kind : int { Null, Bool, Number, Text, List, Record };

  /// Null, as a missing member reads.
  Data() = default;
  static Data Parse(std::string_view json, std::string fileName);

  Kind GetKind() const;
  explicit operator bool() const { return GetKind() != Kind::Null; }

  bool AsBool() const;
  int AsInt() const;
  std::int64_t AsLong() const;
  double AsDouble() const;
  std::string AsText() const;

  /// How many elements a list or members a record has; 0 for anything else.
  std::size_t GetCount() const;
  /// An element of a list, or the value of a record's member, by its place.
  Data operator[](std::size_t index) const;
  std::string GetName(std::size_t index) const;
  /// A record's member, or null data.
  Data Find(std::string_view name) const;

  /// "popups/pause.json, objects[2].size"
  std::string GetPlace() const;
  /// Throws a fault at this place: "expected " and what was.
  [[noreturn]] void Fail(std::string_view expected) const;
  [[noreturn]] void Fault(std::string_view text) const;

 private:
  struct File;
  Data(std::shared_ptr<const File> file, const void* value) : _file(std::move(file)), _value(value) {}

  std::shared_ptr<const File> _file;
  const void* _value = nullptr;
};

/// `text` as a JSON string, quotes included.
std::string QuoteJson(std::string_view text);

}  // namespace Engine
