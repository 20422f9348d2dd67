#pragma once

#include <string>
#include <string_view>

#include "framework/attributes/PlainValue.h"

namespace Quarrow::Attributes {

/// Writes JSON that consists of ASCII only; commas and colons come by themselves. Every call is expected
/// where JSON allows what it writes.
class JsonWriter {
 public:
  /// Pretty text has a line for each member and element.
  explicit JsonWriter(bool prettyPrint = false) : _isPretty(prettyPrint) {}

  void StartObject() { Open('{'); }
  void EndObject() { Close('}'); }
  void StartArray() { Open('['); }
  void EndArray() { Close(']'); }
  void Name(std::string_view name);
  /// Whole numbers of a floating kind keep a ".0". NaN and the infinities, which JSON lacks, become null.
  void Value(const PlainValue& value);

  const std::string& GetText() const { return _text; }
  std::string TakeText() { return std::move(_text); }

 private:
  void Open(char bracket);
  void Close(char bracket);
  void Separate();
  void BreakLine();
  void AppendQuoted(std::string_view text);
  void AppendReal(double value);

  std::string _text;
  const bool _isPretty;
  int _depth = 0;
  enum class After { Start, Name, Value } _after = After::Start;
};

}  // namespace Quarrow::Attributes
