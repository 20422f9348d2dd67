#include "engine/core/PlainTypes.h"

#include <deque>

#include "engine/core/Types.h"

namespace Engine {

PlainRegistration::PlainRegistration(std::span<const PlainType> types) {
  static std::deque<TypeInfo> registered;
  for (const PlainType& plain : types) {
    TypeInfo& type = registered.emplace_back(TypeInfo{.Index = *plain.Type});
    type.Make = plain.Make;
    type.Whole = [](Described& object) { return dynamic_cast<void*>(&object); };
    Detail::AddType(type);
    Detail::NameType(type, plain.FullName);
  }
}

}  // namespace Engine
