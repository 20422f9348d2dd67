#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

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

  /// Values by the names of parameters.
  using Arguments = std::vector<std::pair<std::string, Data>>;

  /// Null, as a missing member reads.
  Data() = default;
  static Data Parse(std::string_view json, std::string fileName);

  /// This value with its parameters filled in. Anywhere within it, the text "$name" stands for the whole
  /// argument of that name, and "$name" as a part of a text for the argument's text.
  Data With(Arguments arguments) const;

  Kind GetKind() const;
  /// True for a missing member and for a parameter without a value; false for a null that is written down.
  bool IsLeftOut() const { return !_value; }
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

  /// "popups/pause.json, children[2 exit].size": an element that has a name tells it.
  std::string GetPlace() const;
  /// From 1; 0 for what is left out.
  int GetLine() const;
  /// A text about this value, with its place before and its line behind it.
  std::string Describe(std::string_view text) const;
  /// Throws a fault at this place: "expected " and what was.
  [[noreturn]] void Fail(std::string_view expected) const;
  [[noreturn]] void Fault(std::string_view text) const;

 private:
  struct File;

  /// A value within this one.
  Data Within(const void* value) const;
  const Data* FindArgument(std::string_view name) const;

  std::shared_ptr<const File> _file;
  std::shared_ptr<const Arguments> _arguments;
  const void* _value = nullptr;
};

/// `text` as a JSON string, quotes included.
std::string QuoteJson(std::string_view text);

}  // namespace Engine
