#include "engine/window/Look.h"

namespace Engine {

Look Look::Of(const Material* material) {
  static const MaterialProperty color("_Color"), tint("_TintColor"), colorTint("_ColorTint"),
      grey("_Greyscale"), overbright("_Overbright"), overbrightMid("_OverbrightMid"), frozen("_FrozenAmount"),
      outline("_OutlineSize"), outlineColor("_OutlineColor"), picture(Material::kMainTexture), diffuse("_DF"),
      mask("_Mask");
  Look look;
  if (!material) return look;
  const std::string& shader = material->GetShader();
  const auto says = [&shader](std::string_view word) { return shader.find(word) != std::string::npos; };
  for (const MaterialProperty& one : {color, tint, colorTint}) {
    if (material->Has(one)) look.Tint = look.Tint * material->GetColor(one);
  }
  look.Greyscale = material->Has(grey) ? material->GetFloat(grey) : says("Grayscale") ? 1.f : 0.f;
  const MaterialProperty& bright = material->Has(overbright) ? overbright : overbrightMid;
  if (material->Has(bright)) look.Brightness = material->GetFloat(bright) / 2;
  look.Frozen = material->GetFloat(frozen);
  look.OutlineSize = material->GetFloat(outline);
  if (material->Has(outlineColor)) look.OutlineColor = material->GetColor(outlineColor);
  look.IsShadow = says("Shadow");
  look.IsAdditive = says("Additive") || says("Glow");
  look.IsLit = !look.IsShadow && !look.IsAdditive && !says("Unlit") && !says("static") && !says("_Fx_");
  look.IsTransparent =
      look.IsShadow || look.IsAdditive || look.Tint.A < 1 || says("TRANSPARENT") || says("TRANPSARENT");
  look.Picture = material->GetTexture(picture);
  if (!look.Picture) look.Picture = material->GetTexture(diffuse);
  look.Offset = material->GetTextureOffset(picture);
  look.Scale = material->GetTextureScale(picture);
  look.Mask = material->GetTexture(mask);
  return look;
}

}  // namespace Engine
