#include "engine/window/scene/Lighting.h"

#include "engine/render/Surroundings.h"
#include "engine/window/Program.h"
#include "engine/window/scene/View.h"

namespace Engine {
namespace {

constexpr std::size_t kMostLamps = 4;

}  // namespace

Lighting::Lighting(const View& view)
    : _sunWay((view.Right * 0.4f + view.Forward * 0.6f - Vector3::Up() * 0.6f).Normalized()),
      _eye(view.Position) {
  for (const Light* light : Light::GetAll()) {
    if (!(view.From.GetMask() & 1u << light->GetObject()->GetLayer())) continue;
    const Color& color = light->GetColor();
    const Vector3 shine = Vector3(color.R, color.G, color.B) * light->GetStrength();
    const Transform& transform = light->GetTransform();
    if (light->GetKind() == LightKind::Sun) {
      _sunWay = transform.GetForward();
      _sunColor = shine;
    } else if (_lamps.size() < kMostLamps) {
      const Vector3 at = transform.GetPosition();
      _lamps.push_back({at.X, at.Y, at.Z, std::max(light->GetRange(), 1e-3f)});
      _lampColors.push_back(shine);
    }
  }
  const Surroundings& around = Surroundings::Get();
  _ambient = around.Ambient;
  _fog = around.HasFog ? around.Fog : Color::Clear();
  const Vector3 slope = view.Forward / std::max(around.FogEnd - around.FogBegin, 1e-3f);
  const Vector3 begin = view.From.GetTransform().GetPosition() + view.Forward * around.FogBegin;
  _fogPlane = {slope.X, slope.Y, slope.Z, -Dot(slope, begin)};
}

void Lighting::GiveTo(Program& program) const {
  program.Set("sunWay", 3, &_sunWay.X);
  program.Set("sunColor", 3, &_sunColor.X);
  program.Set("ambient", 3, &_ambient.R);
  program.Set("fogColor", 4, &_fog.R);
  program.Set("fogPlane", 4, &_fogPlane.X);
  program.Set("eye", 3, &_eye.X);
  if (_lamps.empty()) return;
  const int count = static_cast<int>(_lamps.size());
  program.Set("lampCount", count);
  program.Set("lamps", 4, &_lamps[0].X, count);
  program.Set("lampColors", 3, &_lampColors[0].X, count);
}

}  // namespace Engine
