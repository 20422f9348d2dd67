#include "engine/core/Types.h"

namespace Engine {
namespace {

struct Registry {
  std::unordered_map<std::type_index, const TypeInfo*> ByIndex;
  // Kept apart, so that "KT.ProgressBar" never takes the name of the class that is registered as
  // "ProgressBar".
  std::map<std::string, const TypeInfo*, std::less<>> ByFullName;
  std::map<std::string, const TypeInfo*, std::less<>> ByShortName;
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
  return Engine::FindField(Fields, name);
}

const TypeInfo* FindType(const Described& object) {
  const auto& types = GetRegistry().ByIndex;
  const auto found = types.find(typeid(object));
  return found == types.end() ? nullptr : found->second;
}

const TypeInfo* FindType(std::string_view name) {
  const Registry& registry = GetRegistry();
  for (const auto* types : {&registry.ByFullName, &registry.ByShortName}) {
    if (const auto found = types->find(name); found != types->end()) return found->second;
  }
  return nullptr;
}

std::vector<const TypeInfo*> GetRegisteredTypes() {
  std::vector<const TypeInfo*> types;
  for (const auto& [name, type] : GetRegistry().ByFullName) types.push_back(type);
  return types;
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
  auto& names = GetRegistry().ByFullName;
  if (!names.emplace(type.FullName, &type).second && names[type.FullName] != &type) {
    throw DuplicateKeyError("Two classes are registered as " + type.FullName);
  }
  // Of two equal short names the first registered keeps it; the other is found by its full name.
  GetRegistry().ByShortName.emplace(type.ShortName, &type);
}

}  // namespace Engine
