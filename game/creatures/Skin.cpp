#include "game/creatures/Skin.h"

#include "engine/resources/Assets.h"
#include "engine/scene/SceneObject.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"

namespace KT {

using Engine::Material;
using Engine::MaterialProperty;

namespace {

constexpr float kInkLine = 1.5f;
constexpr float kGroupLine = 5;

}  // namespace

void Skin::Add(const SceneObject& object, Filter accepts) {
  for (auto* renderer : object.FindAllBelow<Engine::ModelRenderer>(Engine::Search::Everything)) {
    if (!accepts || accepts(renderer->GetObject()->GetName()))
      _parts.push_back({renderer, renderer->GetSharedMaterials(), {}});
  }
}

void Skin::Remove(SceneObject& object) {
  for (auto* renderer : object.FindAllBelow<Engine::Renderer>(Engine::Search::Everything)) {
    const auto part = std::ranges::find(_parts, renderer, [](const Part& one) { return one.Shows.Get(); });
    if (part == _parts.end()) continue;
    renderer->SetMaterials(part->Original);
    _parts.erase(part);
  }
}

void Skin::Clear() {
  _covers = 0;
  for (const Part& part : std::exchange(_parts, {})) {
    if (part.Shows) part.Shows->SetMaterials(part.Original);
  }
}

Skin::Materials Skin::GetMaterials() const {
  Materials materials;
  for (const Part& part : _parts) {
    if (!part.Shows) continue;
    std::ranges::copy_if(part.Shows->GetMaterials(), std::back_inserter(materials),
                         [](const auto& material) { return material != nullptr; });
  }
  return materials;
}

/// With those below a cover, which will show again.
Skin::Materials Skin::GetAllMaterials() const {
  Materials materials = GetMaterials();
  for (const Part& part : _parts) materials.insert(materials.end(), part.Covered.begin(), part.Covered.end());
  std::erase(materials, nullptr);
  return materials;
}

void Skin::SetShader(const std::string& name) const {
  for (const auto& material : GetMaterials()) material->SetShader(name);
}

void Skin::SetFloat(MaterialProperty property, float value) const {
  for (const auto& material : GetAllMaterials()) material->SetFloat(property, value);
}

void Skin::SetColor(MaterialProperty property, const Color& value) const {
  for (const auto& material : GetAllMaterials()) material->SetColor(property, value);
}

void Skin::DrawLines(const Color& side, bool isGroupMarked) const {
  SetFloat("_Line", kInkLine);
  if (!isGroupMarked) return;
  SetFloat("_GroupLine", kGroupLine);
  SetColor("_GroupColor", side);
}

void Skin::Cover(std::string_view materialPath, Filter accepts) {
  static const MaterialProperty lineColor("_LineColor"), groupLine("_GroupLine"), groupColor("_GroupColor");
  const auto cover = Engine::Assets::Get().Load<Material>(materialPath);
  _covers++;
  if (!cover) return;
  for (Part& part : _parts) {
    if (!part.Shows || (accepts && !accepts(part.Shows->GetObject()->GetName()))) continue;
    if (part.Covered.empty()) {
      part.Shows->GetMaterial();
      part.Covered = part.Shows->GetMaterials();
    }
    const Material& below = *part.Covered.front();
    part.Shows->SetMaterial(cover);
    Material& own = part.Shows->GetMaterial();
    own.SetTexture("_DF", below.GetTexture());
    if (below.Has(lineColor)) own.SetColor(lineColor, below.GetColor(lineColor));
    own.SetFloat(groupLine, below.GetFloat(groupLine));
    own.SetColor(groupColor, below.GetColor(groupColor));
  }
}

void Skin::Uncover() {
  if (_covers == 0 || --_covers > 0) return;
  for (Part& part : _parts) {
    if (part.Shows && !part.Covered.empty()) part.Shows->SetMaterials(std::exchange(part.Covered, {}));
  }
}

void Skin::SetFrozenAmount(float share) const {
  static const MaterialProperty frozenAmount("_FrozenAmount");
  const bool isCovered = std::ranges::any_of(_parts, [](const Part& part) { return !part.Covered.empty(); });
  for (const Part& part : _parts) {
    // What a cover has left out stays as it is.
    if (part.Shows && (!isCovered || !part.Covered.empty()))
      part.Shows->GetMaterial().SetFloat(frozenAmount, std::clamp(share, 0.f, 1.f));
  }
}

void RemoveDetailLevels(SceneObject& figure, const std::string& pathFile) {
  auto* levels = figure.FindBelow<Engine::DetailLevels>(Engine::Search::Everything);
  if (!levels) return;
  Engine::Destroy(levels);
  Engine::Destroy(figure.FindBelow(pathFile + "_LOD"));
}

bool AreShadowsShown() {
  const auto performance = ServiceLocator::GetPerformanceSettingsManager();
  return performance && performance->GetSettings().ShowShadows;
}

}  // namespace KT
