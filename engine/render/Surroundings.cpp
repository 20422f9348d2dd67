#include "engine/render/Surroundings.h"

#include "engine/scene/World.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<Light>("Light");
  Register<Atmosphere>("Atmosphere");
});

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

void Atmosphere::OnEnable() {
  Surroundings::Get()._atmospheres.push_back(this);
  Surroundings::Get().FollowAtmosphere();
}

void Atmosphere::OnDisable() {
  std::erase(Surroundings::Get()._atmospheres, this);
  Surroundings::Get().FollowAtmosphere();
}

void Surroundings::FollowAtmosphere() {
  const Atmosphere* latest = _atmospheres.empty() ? nullptr : _atmospheres.back();
  Ambient = latest ? latest->_ambient : kUsualAmbient;
  HasFog = latest && latest->_fog.A > 0;
  if (!HasFog) return;
  Fog = latest->_fog;
  FogBegin = latest->_fogBegin;
  FogEnd = latest->_fogEnd;
}

Surroundings& Surroundings::Get() {
  return World::Get().GetPart<Surroundings>();
}

float Surroundings::GetFloat(MaterialProperty property) const {
  const auto found = _floats.find(property.GetId());
  return found == _floats.end() ? 0 : found->second;
}

}  // namespace Engine
