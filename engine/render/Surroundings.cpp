#include "engine/render/Surroundings.h"

#include "engine/scene/World.h"

namespace Engine {
namespace {

const Registration registration([] { Register<Light>("Light"); });

}  // namespace

Surroundings& Surroundings::Get() {
  return World::Get().GetPart<Surroundings>();
}

float Surroundings::GetFloat(MaterialProperty property) const {
  const auto found = _floats.find(property.GetId());
  return found == _floats.end() ? 0 : found->second;
}

}  // namespace Engine
