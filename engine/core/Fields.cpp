#include "engine/core/Fields.h"

namespace Engine {
namespace {

bool IsNamed(std::string_view member, std::string_view name, FieldNames names) {
  if (names == FieldNames::Exact || member.empty() || name.empty()) return member == name;
  return member.substr(1) == name.substr(1) && EqualIgnoringCase(member.substr(0, 1), name.substr(0, 1));
}

}  // namespace

void ReadFields(std::span<const Field> fields, void* record, const Data& data, FieldReader& reader,
                FieldNames names) {
  if (data.GetKind() == Data::Kind::List) {
    if (data.GetCount() > fields.size()) data.Fail("at most " + std::to_string(fields.size()) + " values");
    for (std::size_t i = 0; i < data.GetCount(); i++)
      fields[i].Kind->Read(fields[i].In(record), data[i], reader);
    return;
  }
  if (data.GetKind() != Data::Kind::Record) data.Fail("a record or a list");
  for (std::size_t i = 0; i < data.GetCount(); i++) {
    const std::string name = data.GetName(i);
    const auto field = std::find_if(fields.begin(), fields.end(),
                                    [&](const Field& other) { return IsNamed(other.Name, name, names); });
    if (field == fields.end()) data[i].Fault("there is no member of this name to fill");
    field->Kind->Read(field->In(record), data[i], reader);
  }
}

void CopyFields(std::span<const Field> fields, void* to, const void* from, const References& references) {
  for (const Field& field : fields) field.Kind->Copy(field.In(to), field.In(from), references);
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [&](char x, char y) { return lower(x) == lower(y); });
}

}  // namespace Engine
