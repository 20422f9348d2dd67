#include "engine/scene/Layers.h"

#include "engine/core/Fields.h"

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

int Read(const Data& data) {
  if (data.GetKind() != Data::Kind::Text) {
    if (data.AsInt() < 0 || data.AsInt() > 31) data.Fail("a layer from 0 to 31");
    return data.AsInt();
  }
  const int layer = Find(data.AsText());
  if (layer >= 0) return layer;
  std::string names;
  for (const std::string& name : Names()) names += " " + QuoteJson(name);
  data.Fail("the name of a layer:" + names);
}

unsigned MaskOf(std::initializer_list<std::string_view> names) {
  unsigned mask = 0;
  for (const std::string_view name : names) mask |= MaskOf(Find(name));
  return mask;
}

}  // namespace Engine::Layers

void Engine::ReadValue(LayerMask& mask, const Data& data, FieldReader& reader) {
  if (data.GetKind() == Data::Kind::Text) {
    mask.Bits = Layers::MaskOf(Layers::Read(data));
  } else if (data.GetKind() == Data::Kind::List) {
    mask.Bits = 0;
    for (std::size_t i = 0; i < data.GetCount(); i++) mask.Bits |= Layers::MaskOf(Layers::Read(data[i]));
  } else {
    ValueOf<unsigned>::Read(mask.Bits, data, reader);
  }
}
