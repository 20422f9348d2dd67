#include "engine/core/Fields.h"

namespace Engine {

bool IsNameOf(std::string_view member, std::string_view name) {
  if (member.empty() || name.empty()) return member == name;
  return member.substr(1) == name.substr(1) && EqualIgnoringCase(member.substr(0, 1), name.substr(0, 1));
}

const Field* FindField(std::span<const Field> fields, std::string_view name) {
  const Field* found = nullptr;
  for (const Field& field : fields) {
    if (field.Name == name) return &field;
    if (!found && IsNameOf(field.Name, name)) found = &field;
  }
  return found;
}

const Field& RequireField(std::span<const Field> fields, std::string_view name, const Data& place) {
  if (const Field* field = FindField(fields, name)) return *field;
  std::string names;
  for (const Field& field : fields) names.append(" ").append(field.Name);
  place.Fault("there is no member of this name to fill" + (names.empty() ? "" : "; there are" + names));
}

void ReadFields(std::span<const Field> fields, void* record, const Data& data, FieldReader& reader) {
  const bool isList = data.GetKind() == Data::Kind::List;
  if (!isList && data.GetKind() != Data::Kind::Record) data.Fail("a record or a list");
  if (isList && data.GetCount() > fields.size())
    data.Fail("at most " + std::to_string(fields.size()) + " values");
  for (std::size_t i = 0; i < data.GetCount(); i++) {
    const Data value = data[i];
    if (value.IsLeftOut()) continue;
    const Field& field = isList ? fields[i] : RequireField(fields, data.GetName(i), value);
    field.Kind->Read(field.In(record), value, reader);
  }
}

void CopyFields(std::span<const Field> fields, void* to, const void* from, const References& references) {
  for (const Field& field : fields) field.Kind->Copy(field.In(to), field.In(from), references);
}

std::string_view Detail::WithoutUnderscore(std::string_view name) {
  return name.starts_with('_') ? name.substr(1) : name;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [&](char x, char y) { return lower(x) == lower(y); });
}

}  // namespace Engine
