#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/render/Renderer.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::TileMap {

/// Gives a model another look for a while, and remembers its own.
class MaterialSwap {
 public:
  using Material = std::shared_ptr<Engine::Material>;

  /// `replace` gives what stands for a material of a renderer: a changed copy, or the same.
  void Apply(const SceneObject& model,
             const std::function<Material(const Engine::Renderer&, const Material&)>& replace) {
    Restore();
    for (Engine::Renderer* renderer : model.FindAllBelow<Engine::Renderer>()) {
      std::vector<Material> materials = renderer->GetSharedMaterials();
      _originals.emplace_back(renderer, materials);
      for (Material& material : materials) {
        if (material) material = replace(*renderer, material);
      }
      renderer->SetMaterials(std::move(materials));
    }
  }

  void Restore() {
    for (auto& [renderer, materials] : std::exchange(_originals, {})) {
      if (renderer) renderer->SetMaterials(std::move(materials));
    }
  }

 private:
  std::vector<std::pair<Ref<Engine::Renderer>, std::vector<Material>>> _originals;
};

}  // namespace KT::BuildMap::TileMap
