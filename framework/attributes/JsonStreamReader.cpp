#include "framework/attributes/JsonStreamReader.h"

#include <array>
#include <charconv>

#include "engine/core/Errors.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Attributes {
namespace {

/// What each byte may be a part of.
enum Class : std::uint8_t { kEndsText = 1, kDigit = 2, kRealSign = 4, kSign = 8 };
constexpr std::array<std::uint8_t, 256> kClasses = [] {
  std::array<std::uint8_t, 256> classes{};
  for (const char c : {'"', '\\', '\0'}) classes[static_cast<std::uint8_t>(c)] = kEndsText;
  for (char c = '0'; c <= '9'; c++) classes[static_cast<std::uint8_t>(c)] = kDigit;
  for (const char c : {'.', 'e', 'E'}) classes[static_cast<std::uint8_t>(c)] = kRealSign;
  for (const char c : {'+', '-'}) classes[static_cast<std::uint8_t>(c)] = kSign;
  return classes;
}();
std::uint8_t ClassOf(char c) {
  return kClasses[static_cast<std::uint8_t>(c)];
}

/// Four hexadecimal digits, or nothing.
std::optional<char32_t> ReadUnit(std::string_view text) {
  std::uint16_t unit = 0;
  if (text.size() < 4 || std::from_chars(text.data(), text.data() + 4, unit, 16).ptr != text.data() + 4)
    return {};
  return unit;
}

}  // namespace

FastJsonStreamReader::FastJsonStreamReader(std::string text)
    : _text(std::move(text)), _next(_text.data()), _end(_text.data() + _text.size()) {}

FastJsonStreamReader::FastJsonStreamReader(std::span<const std::uint8_t> bytes)
    : FastJsonStreamReader(Utils::Utf8::Repair({reinterpret_cast<const char*>(bytes.data()), bytes.size()})) {
}

bool FastJsonStreamReader::Read() {
  _value = {};
  for (;; _next++) {
    switch (*_next) {
      case '\0':
        if (_next == _end) {
          _token = StreamToken::None;
          return false;
        }
        break;
      case ' ':
      case '\t':
      case '\n':
      case '\r':
      case ':':
        break;
      case ',':
        _expectsName = true;
        break;
      case '{':
        _next++;
        _expectsName = true;
        _containers.push_back(true);
        return Take(StreamToken::ObjectStart);
      case '}':
        Close();
        _expectsName = false;
        return Take(StreamToken::ObjectEnd);
      case '[':
        _next++;
        _containers.push_back(false);
        return Take(StreamToken::ArrayStart);
      case ']':
        Close();
        return Take(StreamToken::ArrayEnd);
      case '"':
        return ReadText();
      case 't':
        return ReadWord("true", StreamToken::Boolean, true);
      case 'T':
        return ReadWord("True", StreamToken::Boolean, true);
      case 'f':
        return ReadWord("false", StreamToken::Boolean, false);
      case 'F':
        return ReadWord("False", StreamToken::Boolean, false);
      case 'n':
        return ReadWord("null", StreamToken::Null, {});
      default:
        return ReadNumber();
    }
  }
}

void FastJsonStreamReader::Close() {
  if (_containers.empty()) Fail(_next);
  _next++;
  _containers.pop_back();
}

bool FastJsonStreamReader::ReadWord(std::string_view word, StreamToken token, PlainValue value) {
  if (!std::string_view(_next, _end).starts_with(word)) Fail(_next);
  _next += word.size();
  _value = value;
  return Take(token);
}

bool FastJsonStreamReader::ReadNumber() {
  const char* const start = _next;
  // Digits beyond 64 bits wrap around, and of several signs the last one counts.
  std::uint64_t number = 0;
  bool isNegative = false;
  bool isReal = false;
  for (;; _next++) {
    const std::uint8_t kind = ClassOf(*_next);
    if (kind == kDigit) {
      number = number * 10 + static_cast<std::uint64_t>(*_next - '0');
    } else if (kind == kRealSign) {
      isReal = true;
    } else if (kind == kSign) {
      isNegative = *_next == '-';
    } else {
      break;
    }
  }
  if (_next == start || *start == 'e' || *start == 'E') Fail(start);

  if (isReal) {
    const std::string_view text(start, _next);
    const auto real = Utils::NumberText::ParseDecimal(text);
    if (!real) throw Engine::FormatError("'" + std::string(text.substr(0, 50)) + "' is no number");
    _value = *real;
    return Take(StreamToken::Double);
  }
  const auto whole = static_cast<std::int64_t>(isNegative ? 0 - number : number);
  const auto small = static_cast<std::int32_t>(whole);
  _value = small == whole ? PlainValue(small) : PlainValue(whole);
  return Take(small == whole ? StreamToken::Int : StreamToken::Long);
}

bool FastJsonStreamReader::ReadText() {
  const char* const start = ++_next;
  const char* next = start;
  while (ClassOf(*next) != kEndsText) next++;
  std::string_view text(start, next);
  if (*next != '"') {
    _unescaped = text;
    Unescape(next);
    text = _unescaped;
  }
  _next = next + 1;
  _value = text;
  if (!_expectsName) return Take(StreamToken::String);
  _expectsName = false;
  if (_containers.empty()) Fail(start - 1);
  return Take(_containers.back() ? StreamToken::PropertyName : StreamToken::String);
}

/// Reads on from the first byte that ends a plain text, up to the closing quote.
void FastJsonStreamReader::Unescape(const char*& next) {
  for (;; next++) {
    const char* const plain = next;
    while (ClassOf(*next) != kEndsText) next++;
    _unescaped.append(plain, next);
    if (*next == '"') return;
    if (*next == '\0' && next != _end) {
      _unescaped += '\0';
      continue;
    }
    if (next == _end || ++next == _end) throw Engine::FormatError("Unexpectedly reached end of string");
    switch (*next) {
      case '"':
      case '\\':
      case '/':
        _unescaped += *next;
        break;
      case 'b':
        _unescaped += '\b';
        break;
      case 'f':
        _unescaped += '\f';
        break;
      case 'n':
        _unescaped += '\n';
        break;
      case 'r':
        _unescaped += '\r';
        break;
      case 't':
        _unescaped += '\t';
        break;
      case 'u': {
        const auto unit = ReadUnit({next + 1, _end});
        if (!unit) break;
        next += 4;
        char32_t character = *unit;
        if (Utils::Utf8::IsHighSurrogate(character) && std::string_view(next + 1, _end).starts_with("\\u")) {
          const auto low = ReadUnit({next + 3, _end});
          if (low && Utils::Utf8::IsLowSurrogate(*low)) {
            character = Utils::Utf8::Combine(character, *low);
            next += 6;
          }
        }
        Utils::Utf8::Append(_unescaped, character);
        break;
      }
      default: {
        // An unknown escape is dropped, with all bytes of its character.
        std::string_view rest(next, _end);
        Utils::Utf8::Take(rest);
        next = rest.data() - 1;
      }
    }
  }
}

void FastJsonStreamReader::Fail(const char* at) const {
  const std::size_t index = Utils::Utf8::CountUnits({_text.data(), at});
  throw Engine::FormatError("Could not find token at index " + std::to_string(index));
}

}  // namespace Quarrow::Attributes
