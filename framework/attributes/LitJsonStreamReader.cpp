#include "framework/attributes/LitJsonStreamReader.h"

#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include "engine/core/Errors.h"

namespace Quarrow::Attributes {
namespace {

/// Hands each event of the library to a function.
template <class Add>
struct Listener {
  explicit Listener(Add add) : AddStep(std::move(add)) {}
  Add AddStep;

  bool Number(std::int64_t value) {
    const auto small = static_cast<std::int32_t>(value);
    if (small == value) return AddStep(StreamToken::Int, small);
    return AddStep(StreamToken::Long, value);
  }
  bool Null() { return AddStep(StreamToken::Null, {}); }
  bool Bool(bool value) { return AddStep(StreamToken::Boolean, value); }
  bool Int(int value) { return Number(value); }
  bool Uint(unsigned value) { return Number(value); }
  bool Int64(std::int64_t value) { return Number(value); }
  bool Uint64(std::uint64_t value) {
    const auto whole = static_cast<std::int64_t>(value);
    return whole >= 0 ? Number(whole) : Double(static_cast<double>(value));
  }
  bool Double(double value) { return AddStep(StreamToken::Double, value); }
  bool RawNumber(const char*, rapidjson::SizeType, bool) { return false; }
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
                                rapidjson::kParseFullPrecisionFlag | rapidjson::kParseValidateEncodingFlag;
    const rapidjson::ParseResult result = reader.Parse<kFlags>(stream, listener);
    if (result.Code() == rapidjson::kParseErrorDocumentEmpty) return;
    if (result.IsError()) {
      _mistake = rapidjson::GetParseError_En(result.Code());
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
