#include "engine/scene/Layers.h"

#include "engine/core/Errors.h"

namespace Engine::Layers {
namespace {

std::vector<std::string>& Names() {
  static std::vector<std::string> names;
  return names;
}

}  // namespace

void SetNames(std::vector<std::string> names) {
  if (names.size() > 32) throw ArgumentError("There are 32 layers");
  Names() = std::move(names);
}

int Find(std::string_view name) {
  const auto found = std::find(Names().begin(), Names().end(), name);
  return found == Names().end() ? -1 : static_cast<int>(found - Names().begin());
}

std::string GetName(int layer) {
  return layer >= 0 && static_cast<std::size_t>(layer) < Names().size()
             ? Names()[static_cast<std::size_t>(layer)]
             : "";
}

unsigned MaskOf(std::initializer_list<std::string_view> names) {
  unsigned mask = 0;
  for (const std::string_view name : names) mask |= MaskOf(Find(name));
  return mask;
}

}  // namespace Engine::Layers
