#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Data;
class FieldReader;

/// A field that holds layers, one bit for each. Files give a layer's name, a list of names, or the number.
struct LayerMask {
  unsigned Bits = ~0u;
};
void ReadValue(LayerMask& mask, const Data& data, FieldReader& reader);

}  // namespace Engine

/// Layers sort objects for cameras, rays and touches. Each of the 32 may have a name.
namespace Engine::Layers {

void SetNames(std::vector<std::string> names);
/// -1 when no layer has this name.
int Find(std::string_view name);
std::string GetName(int layer);
/// The layer that a file gives by its name or number.
int Read(const Data& data);

/// The mask of one layer, or of several by name; an unknown name adds nothing.
inline unsigned MaskOf(int layer) {
  return layer < 0 ? 0 : 1u << layer;
}
unsigned MaskOf(std::initializer_list<std::string_view> names);

}  // namespace Engine::Layers
