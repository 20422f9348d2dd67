#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "framework/attributes/IStreamReader.h"

namespace Quarrow::Attributes {

/// Reads JSON leniently: commas and colons may be missing or stray, and a text that is cut off simply ends.
/// Takes memory for the text and one bit for each open container, whatever the document says.
class FastJsonStreamReader : public IStreamReader {
 public:
  explicit FastJsonStreamReader(std::string text);
  /// From UTF-8; bytes that are none become U+FFFD.
  explicit FastJsonStreamReader(std::span<const std::uint8_t> bytes);
  FastJsonStreamReader(const FastJsonStreamReader&) = delete;
  FastJsonStreamReader& operator=(const FastJsonStreamReader&) = delete;

  StreamToken GetToken() const final { return _token; }
  bool Read() final;
  PlainValue GetValue() const final { return _value; }

 private:
  bool Take(StreamToken token) {
    _token = token;
    return true;
  }
  void Close();
  bool ReadText();
  bool ReadNumber();
  bool ReadWord(std::string_view word, StreamToken token, PlainValue value);
  void Unescape(const char*& next);
  [[noreturn]] void Fail(const char* at) const;

  const std::string _text;
  const char* _next;
  const char* const _end;
  StreamToken _token = StreamToken::None;
  PlainValue _value;
  bool _expectsName = false;
  /// One for each open container: whether it is an object.
  std::vector<bool> _containers;
  /// The present text, where it holds escapes.
  std::string _unescaped;
};

/// The reader for every JSON document of the client.
class JsonStreamReader final : public FastJsonStreamReader {
 public:
  using FastJsonStreamReader::FastJsonStreamReader;
};

}  // namespace Quarrow::Attributes
