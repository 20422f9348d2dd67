#include "engine/window/Look.h"

#include "engine/scene/World.h"

namespace Engine {

namespace {

double GetNow() {
  return World::Get().GetTime().GetNow();
}

void Pulse(Look& look, const Material& material) {
  const double phase = (GetNow() - material.GetFloat("_TimeShaderStarted")) * material.GetFloat("_Speed");
  const auto share = static_cast<float>(1 - std::cos(phase)) / 2;
  look.Tint = look.Tint * Lerp(Color::White(), material.GetColor("_colour").WithAlpha(1), share / 2);
  look.Brightness *= 1 + share / 2;
}

}  // namespace

Look Look::Of(const Material* material) {
  static const std::array<MaterialProperty, 4> tints{"_Color", "_TintColor", "_ColorTint", "_FogColor"};
  static const std::array<MaterialProperty, 2> overbrights{"_Overbright", "_OverbrightLow"};
  static const MaterialProperty overbrightShare("_OverbrightShare"), grey("_Greyscale"),
      frozen("_FrozenAmount"), line("_Line"), lineColor("_LineColor"), outline("_OutlineSize"),
      groupLine("_GroupLine"), groupColor("_GroupColor"), picture(Material::kMainTexture), diffuse("_DF"),
      speed("_UVspeed"), mask("_Mask");
  if (!material) return {};
  Look look{material->GetShading()};
  for (const MaterialProperty& tint : tints) look.Tint = look.Tint * material->GetColor(tint);
  for (const MaterialProperty& overbright : overbrights) {
    if (material->Has(overbright)) look.Brightness = material->GetFloat(overbright) / look.RestingOverbright;
  }
  if (material->Has(overbrightShare))
    look.Brightness = Lerp(1.f, look.Brightness, material->GetFloat(overbrightShare));
  if (look.Pulses) Pulse(look, *material);
  look.Transparent |= look.Tint.A < 1;
  look.Greyscale = material->Has(grey) ? material->GetFloat(grey) : look.Grey ? 1.f : 0.f;
  look.Frozen = material->GetFloat(frozen);
  look.Line = material->GetFloat(line) + material->GetFloat(outline);
  if (material->Has(lineColor)) look.LineColor = material->GetColor(lineColor);
  look.GroupLine = material->GetFloat(groupLine);
  look.GroupColor = material->GetColor(groupColor);
  look.Picture = material->GetTexture(picture);
  if (!look.Picture) look.Picture = material->GetTexture(diffuse);
  look.Offset = material->GetTextureOffset(picture);
  look.Scale = material->GetTextureScale(picture);
  if (material->Has(speed)) {
    const Vector4 way = material->GetVector(speed);
    const double now = GetNow();
    look.Offset +=
        {static_cast<float>(std::fmod(way.X * now, 1)), static_cast<float>(std::fmod(way.Y * now, 1))};
  }
  look.Mask = material->GetTexture(mask);
  return look;
}

}  // namespace Engine
