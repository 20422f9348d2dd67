#include "engine/core/Types.h"

namespace Engine {
namespace {

struct Registry {
  std::unordered_map<std::type_index, const TypeInfo*> ByIndex;
  std::map<std::string, const TypeInfo*, std::less<>> ByName;
};

Registry& GetRegistry() {
  static Registry registry;
  return registry;
}

std::string AfterLast(const std::string& name, char separator) {
  // Template parameters keep their own namespaces.
  const std::size_t end = name.find('<');
  const std::size_t place = name.rfind(separator, end);
  return place == std::string::npos ? name : name.substr(place + 1);
}

}  // namespace

const Method* TypeInfo::FindMethod(std::string_view name) const {
  const auto found =
      std::find_if(Methods.begin(), Methods.end(), [name](const Method& m) { return m.Name == name; });
  return found == Methods.end() ? nullptr : &*found;
}

const Field* TypeInfo::FindField(std::string_view name) const {
  const auto found =
      std::find_if(Fields.begin(), Fields.end(), [name](const Field& f) { return f.Name == name; });
  return found == Fields.end() ? nullptr : &*found;
}

const TypeInfo* FindType(const Described& object) {
  const auto& types = GetRegistry().ByIndex;
  const auto found = types.find(typeid(object));
  return found == types.end() ? nullptr : found->second;
}

const TypeInfo* FindType(std::string_view name) {
  const auto& types = GetRegistry().ByName;
  const auto found = types.find(name);
  return found == types.end() ? nullptr : found->second;
}

std::string GetTypeName(const Described& object) {
  if (const TypeInfo* type = FindType(object)) return type->ShortName;
  return AfterLast(Readable(typeid(object).name()), ':');
}

std::optional<Argument> CallByName(Described& object, std::string_view name, const Argument& argument) {
  const TypeInfo* type = FindType(object);
  const Method* method = type ? type->FindMethod(name) : nullptr;
  return method ? method->Call(object, argument) : std::nullopt;
}

void Detail::AddType(TypeInfo& type) {
  type.FullName = Readable(type.Index.name());
  type.ShortName = AfterLast(type.FullName, ':');
  GetRegistry().ByIndex.emplace(type.Index, &type);
}

void Detail::NameType(TypeInfo& type, std::string fullName) {
  type.ShortName = AfterLast(fullName, '.');
  type.FullName = std::move(fullName);
  auto& names = GetRegistry().ByName;
  if (!names.emplace(type.FullName, &type).second && names[type.FullName] != &type) {
    throw DuplicateKeyError("Two classes are registered as " + type.FullName);
  }
  // Of two equal short names the first registered keeps it; the other is found by its full name.
  names.emplace(type.ShortName, &type);
}

}  // namespace Engine
