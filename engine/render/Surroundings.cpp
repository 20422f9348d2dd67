#include "engine/render/Surroundings.h"

#include "engine/scene/World.h"

namespace Engine {
namespace {

const Registration registration([] { Register<Light>("Light"); });

}  // namespace

const std::vector<Light*>& Light::GetAll() {
  return Surroundings::Get()._lights;
}

void Light::OnEnable() {
  Surroundings::Get()._lights.push_back(this);
}

void Light::OnDisable() {
  std::erase(Surroundings::Get()._lights, this);
}

Surroundings& Surroundings::Get() {
  return World::Get().GetPart<Surroundings>();
}

float Surroundings::GetFloat(MaterialProperty property) const {
  const auto found = _floats.find(property.GetId());
  return found == _floats.end() ? 0 : found->second;
}

}  // namespace Engine
