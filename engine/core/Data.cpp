#include "engine/core/Data.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace Engine {
namespace {

/// Deep enough for any file of ours, and shallow enough for every reader that walks one.
constexpr int kDeepest = 100;

const rapidjson::Value& ValueOf(const void* value) {
  return *static_cast<const rapidjson::Value*>(value);
}

bool IsTooDeep(std::string_view json) {
  int depth = 0;
  bool inText = false;
  for (std::size_t i = 0; i < json.size(); i++) {
    const char c = json[i];
    if (inText) {
      if (c == '\\') i++;
      if (c == '"') inText = false;
    } else if (c == '"') {
      inText = true;
    } else if (c == '{' || c == '[') {
      if (++depth > kDeepest) return true;
    } else if (c == '}' || c == ']') {
      depth--;
    }
  }
  return false;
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
      place += "[" + std::to_string(i) + "]";
      if (FindPlace(from[i], wanted, place)) return true;
      place.resize(length);
    }
  }
  return false;
}

}  // namespace

struct Data::File {
  std::string Name;
  rapidjson::Document Document;
};

Data Data::Parse(std::string_view json, std::string fileName) {
  if (IsTooDeep(json)) throw DataFault(fileName + ": more than " + std::to_string(kDeepest) + " levels deep");
  auto file = std::make_shared<File>();
  file->Name = std::move(fileName);
  file->Document.Parse<rapidjson::kParseCommentsFlag | rapidjson::kParseFullPrecisionFlag>(json.data(),
                                                                                           json.size());
  if (file->Document.HasParseError()) {
    const std::size_t offset = std::min(file->Document.GetErrorOffset(), json.size());
    const auto line = 1 + std::count(json.begin(), json.begin() + static_cast<std::ptrdiff_t>(offset), '\n');
    throw DataFault(file->Name + ", line " + std::to_string(line) + ": " +
                    rapidjson::GetParseError_En(file->Document.GetParseError()));
  }
  const void* top = static_cast<const rapidjson::Value*>(&file->Document);
  return {std::move(file), top};
}

Data::Kind Data::GetKind() const {
  if (!_value) return Kind::Null;
  switch (ValueOf(_value).GetType()) {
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
  return ValueOf(_value).GetBool();
}

int Data::AsInt() const {
  if (!_value || !ValueOf(_value).IsInt()) Fail("a whole number");
  return ValueOf(_value).GetInt();
}

std::int64_t Data::AsLong() const {
  if (!_value || !ValueOf(_value).IsInt64()) Fail("a whole number");
  return ValueOf(_value).GetInt64();
}

double Data::AsDouble() const {
  if (GetKind() != Kind::Number) Fail("a number");
  return ValueOf(_value).GetDouble();
}

std::string Data::AsText() const {
  if (GetKind() != Kind::Text) Fail("a text");
  return {ValueOf(_value).GetString(), ValueOf(_value).GetStringLength()};
}

std::size_t Data::GetCount() const {
  switch (GetKind()) {
    case Kind::List:
      return ValueOf(_value).Size();
    case Kind::Record:
      return ValueOf(_value).MemberCount();
    default:
      return 0;
  }
}

Data Data::operator[](std::size_t index) const {
  if (index >= GetCount()) ThrowIndex(index, GetCount());
  const rapidjson::Value& value = ValueOf(_value);
  if (value.IsArray()) return {_file, &value[static_cast<rapidjson::SizeType>(index)]};
  return {_file, &(value.MemberBegin() + static_cast<std::ptrdiff_t>(index))->value};
}

std::string Data::GetName(std::size_t index) const {
  if (GetKind() != Kind::Record) Fail("a record");
  if (index >= GetCount()) ThrowIndex(index, GetCount());
  const rapidjson::Value& name = (ValueOf(_value).MemberBegin() + static_cast<std::ptrdiff_t>(index))->name;
  return {name.GetString(), name.GetStringLength()};
}

Data Data::Find(std::string_view name) const {
  if (GetKind() != Kind::Record) return {};
  for (const auto& member : ValueOf(_value).GetObject()) {
    if (std::string_view(member.name.GetString(), member.name.GetStringLength()) == name)
      return {_file, &member.value};
  }
  return {};
}

std::string Data::GetPlace() const {
  if (!_file) return "a missing value";
  std::string place;
  FindPlace(_file->Document, _value, place);
  return place.empty() ? _file->Name : _file->Name + ", " + place;
}

void Data::Fail(std::string_view expected) const {
  Fault("expected " + std::string(expected));
}

void Data::Fault(std::string_view text) const {
  throw DataFault(GetPlace() + ": " + std::string(text));
}

std::string QuoteJson(std::string_view text) {
  rapidjson::StringBuffer buffer;
  rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
  writer.String(text.data(), static_cast<rapidjson::SizeType>(text.size()));
  return {buffer.GetString(), buffer.GetSize()};
}

}  // namespace Engine
