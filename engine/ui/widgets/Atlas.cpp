#include "engine/ui/widgets/Atlas.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<Atlas>("Atlas");
  RegisterStandIn([]() -> std::shared_ptr<Resource> { return Make<Atlas>(); });
});

}  // namespace

const AtlasEntry* Atlas::Find(std::string_view name) const {
  const auto found = std::find_if(_entries.begin(), _entries.end(),
                                  [name](const AtlasEntry& entry) { return entry.Name == name; });
  return found == _entries.end() ? nullptr : &*found;
}

}  // namespace Engine
