#pragma once

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// The renderers of a figure, whose look is changed together: tinted, flashed, covered with ice. Figures come
/// from a pool, so it remembers what each renderer came with.
class Skin {
 public:
  using Filter = bool (*)(const std::string& objectName);

  /// The models on and below an object; effects are no part of a skin.
  void Add(const SceneObject& object, Filter accepts = nullptr);
  /// Gives those on and below an object their materials back, and forgets them.
  void Remove(SceneObject& object);
  /// The same for all.
  void Clear();

  /// Null while it has none.
  Engine::Renderer* GetFirst() const { return _parts.empty() ? nullptr : _parts.front().Shows.Get(); }
  /// The renderers' own materials, as they are now.
  std::vector<std::shared_ptr<Engine::Material>> GetMaterials() const;

  void SetShader(const std::string& name) const;
  void SetFloat(Engine::MaterialProperty property, float value) const;
  void SetColor(Engine::MaterialProperty property, const Color& value) const;
  /// As battles show figures: an ink line around each, and one in their side's colour around the whole group.
  void DrawLines(const Color& side, bool isGroupMarked) const;

  /// Lays a shipped material over the figure's own, whose picture and line it takes over. Of several covers
  /// the last one shows, until all have been taken off.
  void Cover(std::string_view materialPath, Filter accepts = nullptr);
  void Uncover();
  int CountCovers() const { return _covers; }
  /// How much of a cover's ice shows, from 0 to 1.
  void SetFrozenAmount(float share) const;

 private:
  using Materials = std::vector<std::shared_ptr<Engine::Material>>;
  struct Part {
    Ref<Engine::Renderer> Shows;
    Materials Original;
    Materials Covered;
  };

  Materials GetAllMaterials() const;

  std::vector<Part> _parts;
  int _covers = 0;
};

/// Leaves a dragon's figure with its full model, and without the plain one for a distance.
void RemoveDetailLevels(SceneObject& figure, const std::string& pathFile);

/// Whether the device can afford shadows that figures cast themselves. Otherwise they get a `CreatureShadow`.
bool AreShadowsShown();

}  // namespace KT
