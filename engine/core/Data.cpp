#include "engine/core/Data.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "engine/core/JsonNumber.h"
#include "engine/core/Text.h"

namespace Engine {
namespace {

/// Deep enough for any file of ours, and shallow enough for every reader that walks one.
constexpr int kDeepest = 100;

constexpr unsigned kParsing = rapidjson::kParseCommentsFlag | rapidjson::kParseNumbersAsStringsFlag;

/// Passes the parser's events on to a document, and converts the numbers among them. It stops a text that is
/// too deep.
struct DocumentFiller : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, DocumentFiller> {
  using Size = rapidjson::SizeType;

  explicit DocumentFiller(rapidjson::Document& document) : Document(document) {}
  bool Null() { return Document.Null(); }
  bool Bool(bool value) { return Document.Bool(value); }
  bool RawNumber(const char* text, Size length, bool) { return ReadJsonNumber({text, length}, Document); }
  bool String(const char* text, Size length, bool) { return Document.String(text, length, true); }
  bool StartObject() { return ++Depth <= kDeepest && Document.StartObject(); }
  bool EndObject(Size count) { return Depth--, Document.EndObject(count); }
  bool StartArray() { return ++Depth <= kDeepest && Document.StartArray(); }
  bool EndArray(Size count) { return Depth--, Document.EndArray(count); }

  rapidjson::Document& Document;
  int Depth = 0;
};

const rapidjson::Value& AsJson(const void* value) {
  return *static_cast<const rapidjson::Value*>(value);
}

/// Finds a value again from the top, so that only a fault costs the time to name its place.
bool FindPlace(const rapidjson::Value& from, const void* wanted, std::string& place) {
  if (&from == wanted) return true;
  const std::size_t length = place.size();
  if (from.IsObject()) {
    for (const auto& member : from.GetObject()) {
      place += (length ? "." : "") + std::string(member.name.GetString(), member.name.GetStringLength());
      if (FindPlace(member.value, wanted, place)) return true;
      place.resize(length);
    }
  } else if (from.IsArray()) {
    for (rapidjson::SizeType i = 0; i < from.Size(); i++) {
      place += "[" + std::to_string(i);
      if (from[i].IsObject()) {
        const auto name = from[i].FindMember("name");
        if (name != from[i].MemberEnd() && name->value.IsString())
          place.append(" ").append(name->value.GetString());
      }
      place += "]";
      if (FindPlace(from[i], wanted, place)) return true;
      place.resize(length);
    }
  }
  return false;
}

/// Counts the values that begin before the wanted one in the file.
bool CountBefore(const rapidjson::Value& from, const void* wanted, int& count) {
  if (&from == wanted) return true;
  count++;
  if (from.IsObject()) {
    for (const auto& member : from.GetObject()) {
      if (CountBefore(member.value, wanted, count)) return true;
    }
  } else if (from.IsArray()) {
    for (const auto& element : from.GetArray()) {
      if (CountBefore(element, wanted, count)) return true;
    }
  }
  return false;
}

/// Stops a parser after so many values, which then tells how far it has come.
struct ValueCounter : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, ValueCounter> {
  bool Default() { return Left-- > 0; }
  bool Key(const char*, rapidjson::SizeType, bool) { return true; }
  bool EndObject(rapidjson::SizeType) { return true; }
  bool EndArray(rapidjson::SizeType) { return true; }
  int Left = 0;
};

int GetLineAt(std::string_view text, std::size_t offset) {
  return 1 + static_cast<int>(std::ranges::count(text.substr(0, offset), '\n'));
}

}  // namespace

struct Data::File {
  File(std::string name, std::string_view text)
      : Name(std::move(name)), Text(text), Memory(text.size()), Document(&Memory) {}

  std::string Name;
  std::string Text;
  /// Grows by as much as the text takes: its standard steps would hold many times what a small file needs.
  rapidjson::MemoryPoolAllocator<> Memory;
  rapidjson::Document Document;
};

Data Data::Parse(std::string_view json, std::string fileName) {
  auto file = std::make_shared<File>(std::move(fileName), json);
  rapidjson::ParseResult result;
  bool isTooDeep = false;
  auto fill = [&](rapidjson::Document& document) {
    rapidjson::MemoryStream bytes(json.data(), json.size());
    rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> stream(bytes);
    DocumentFiller filler(document);
    result = rapidjson::Reader().Parse<kParsing>(stream, filler);
    isTooDeep = filler.Depth > kDeepest;
    return !result.IsError();
  };
  file->Document.Populate(fill);
  if (isTooDeep) throw DataFault(file->Name + ": more than " + std::to_string(kDeepest) + " levels deep");
  if (result.IsError()) {
    const bool isNumber = result.Code() == rapidjson::kParseErrorTermination;
    throw DataFault(file->Name + ", line " + std::to_string(GetLineAt(json, result.Offset())) + ": " +
                    (isNumber ? "A number is out of range." : rapidjson::GetParseError_En(result.Code())));
  }
  Data top;
  top._value = static_cast<const rapidjson::Value*>(&file->Document);
  top._file = std::move(file);
  return top;
}

Data Data::With(Arguments arguments) const {
  Data filled = *this;
  filled._arguments = std::make_shared<const Arguments>(std::move(arguments));
  return filled;
}

const Data* Data::FindArgument(std::string_view name) const {
  if (!_arguments) return nullptr;
  const auto found = std::ranges::find(*_arguments, name, &Arguments::value_type::first);
  return found == _arguments->end() ? nullptr : &found->second;
}

Data Data::Within(const void* value) const {
  if (_arguments && AsJson(value).IsString() && *AsJson(value).GetString() == '$') {
    if (const Data* argument = FindArgument(AsJson(value).GetString() + 1)) return *argument;
  }
  Data within = *this;
  within._value = value;
  return within;
}

Data::Kind Data::GetKind() const {
  if (!_value) return Kind::Null;
  switch (AsJson(_value).GetType()) {
    case rapidjson::kFalseType:
    case rapidjson::kTrueType:
      return Kind::Bool;
    case rapidjson::kNumberType:
      return Kind::Number;
    case rapidjson::kStringType:
      return Kind::Text;
    case rapidjson::kArrayType:
      return Kind::List;
    case rapidjson::kObjectType:
      return Kind::Record;
    case rapidjson::kNullType:
      break;
  }
  return Kind::Null;
}

bool Data::AsBool() const {
  if (GetKind() != Kind::Bool) Fail("true or false");
  return AsJson(_value).GetBool();
}

int Data::AsInt() const {
  if (!_value || !AsJson(_value).IsInt()) Fail("a whole number");
  return AsJson(_value).GetInt();
}

std::int64_t Data::AsLong() const {
  if (!_value || !AsJson(_value).IsInt64()) Fail("a whole number");
  return AsJson(_value).GetInt64();
}

double Data::AsDouble() const {
  if (GetKind() != Kind::Number) Fail("a number");
  return AsJson(_value).GetDouble();
}

std::string Data::AsText() const {
  if (GetKind() != Kind::Text) Fail("a text");
  std::string text(AsJson(_value).GetString(), AsJson(_value).GetStringLength());
  if (!_arguments) return text;
  for (std::size_t at = text.find('$'); at != std::string::npos; at = text.find('$', at)) {
    std::size_t end = at + 1;
    while (end < text.size() && IsLetter(text[end])) end++;
    const Data* argument = FindArgument(std::string_view(text).substr(at + 1, end - at - 1));
    if (!argument) {
      at = end;
      continue;
    }
    const std::string value = *argument ? argument->AsText() : "";
    text.replace(at, end - at, value);
    at += value.size();
  }
  return text;
}

std::size_t Data::GetCount() const {
  switch (GetKind()) {
    case Kind::List:
      return AsJson(_value).Size();
    case Kind::Record:
      return AsJson(_value).MemberCount();
    default:
      return 0;
  }
}

Data Data::operator[](std::size_t index) const {
  if (index >= GetCount()) ThrowIndex(index, GetCount());
  const rapidjson::Value& value = AsJson(_value);
  if (value.IsArray()) return Within(&value[static_cast<rapidjson::SizeType>(index)]);
  return Within(&(value.MemberBegin() + static_cast<std::ptrdiff_t>(index))->value);
}

std::string Data::GetName(std::size_t index) const {
  if (GetKind() != Kind::Record) Fail("a record");
  if (index >= GetCount()) ThrowIndex(index, GetCount());
  const rapidjson::Value& name = (AsJson(_value).MemberBegin() + static_cast<std::ptrdiff_t>(index))->name;
  return {name.GetString(), name.GetStringLength()};
}

Data Data::Find(std::string_view name) const {
  if (GetKind() != Kind::Record) return {};
  for (const auto& member : AsJson(_value).GetObject()) {
    if (std::string_view(member.name.GetString(), member.name.GetStringLength()) == name)
      return Within(&member.value);
  }
  return {};
}

std::string Data::GetPlace() const {
  if (!_file) return "a missing value";
  std::string place;
  FindPlace(_file->Document, _value, place);
  return place.empty() ? _file->Name : _file->Name + ", " + place;
}

int Data::GetLine() const {
  if (!_file) return 0;
  ValueCounter counter;
  CountBefore(_file->Document, _value, counter.Left);
  rapidjson::MemoryStream stream(_file->Text.data(), _file->Text.size());
  return GetLineAt(_file->Text, rapidjson::Reader().Parse<kParsing>(stream, counter).Offset());
}

std::string Data::Describe(std::string_view text) const {
  const std::string line = _file ? " (line " + std::to_string(GetLine()) + ")" : "";
  return GetPlace() + ": " + std::string(text) + line;
}

void Data::Fail(std::string_view expected) const {
  Fault("expected " + std::string(expected));
}

void Data::Fault(std::string_view text) const {
  throw DataFault(Describe(text));
}

std::string QuoteJson(std::string_view text) {
  rapidjson::StringBuffer buffer;
  rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
  writer.String(text.data(), static_cast<rapidjson::SizeType>(text.size()));
  return {buffer.GetString(), buffer.GetSize()};
}

}  // namespace Engine
