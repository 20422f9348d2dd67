#include "framework/attributes/LitJsonStreamReader.h"

#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include "engine/core/Errors.h"
#include "engine/core/JsonNumber.h"

namespace Quarrow::Attributes {
namespace {

/// Hands each event of the library to a function.
template <class Add>
struct Listener : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Listener<Add>> {
  explicit Listener(Add add) : AddStep(std::move(add)) {}
  Add AddStep;

  bool Int64(std::int64_t value) {
    const auto small = static_cast<std::int32_t>(value);
    if (small == value) return AddStep(StreamToken::Int, small);
    return AddStep(StreamToken::Long, value);
  }
  bool Null() { return AddStep(StreamToken::Null, {}); }
  bool Bool(bool value) { return AddStep(StreamToken::Boolean, value); }
  bool Double(double value) { return AddStep(StreamToken::Double, value); }
  bool RawNumber(const char* text, rapidjson::SizeType length, bool) {
    return Engine::ReadJsonNumber({text, length}, *this);
  }
  bool String(const char* text, rapidjson::SizeType length, bool) {
    return AddStep(StreamToken::String, std::string_view(text, length));
  }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    return AddStep(StreamToken::PropertyName, std::string_view(text, length));
  }
  bool StartObject() { return AddStep(StreamToken::ObjectStart, {}); }
  bool EndObject(rapidjson::SizeType) { return AddStep(StreamToken::ObjectEnd, {}); }
  bool StartArray() { return AddStep(StreamToken::ArrayStart, {}); }
  bool EndArray(rapidjson::SizeType) { return AddStep(StreamToken::ArrayEnd, {}); }
};

}  // namespace

LitJsonStreamReader::LitJsonStreamReader(const std::string& text) {
  // Documents may follow each other in one text.
  rapidjson::MemoryStream stream(text.data(), text.size());
  Listener listener([this](StreamToken token, PlainValue value) {
    _steps.push_back({token, AttrChild(value)});
    return true;
  });
  for (;;) {
    rapidjson::Reader reader;
    constexpr unsigned kFlags = rapidjson::kParseIterativeFlag | rapidjson::kParseStopWhenDoneFlag |
                                rapidjson::kParseNumbersAsStringsFlag | rapidjson::kParseValidateEncodingFlag;
    const rapidjson::ParseResult result = reader.Parse<kFlags>(stream, listener);
    // The library reports a stray closing bracket or comma as an empty document too.
    const bool isEmpty = result.Code() == rapidjson::kParseErrorDocumentEmpty;
    if (isEmpty && stream.Peek() == '\0') return;
    if (result.IsError()) {
      _mistake = rapidjson::GetParseError_En(isEmpty ? rapidjson::kParseErrorValueInvalid : result.Code());
      return;
    }
  }
}

LitJsonStreamReader::LitJsonStreamReader(std::span<const std::uint8_t> bytes)
    : LitJsonStreamReader(std::string(bytes.begin(), bytes.end())) {}

bool LitJsonStreamReader::Read() {
  if (_next < _steps.size()) {
    _next++;
    return true;
  }
  if (!_mistake.empty()) throw Engine::FormatError(_mistake);
  _next = _steps.size() + 1;
  return false;
}

StreamToken LitJsonStreamReader::GetToken() const {
  return _next == 0 || _next > _steps.size() ? StreamToken::None : _steps[_next - 1].Token;
}

PlainValue LitJsonStreamReader::GetValue() const {
  return GetToken() == StreamToken::None ? PlainValue() : _steps[_next - 1].Value.GetValue();
}

}  // namespace Quarrow::Attributes
