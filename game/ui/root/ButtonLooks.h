#pragma once

#include <memory>
#include <vector>

#include "game/utils/EngineNames.h"

namespace Engine {
class Atlas;
}

namespace KT::BuildMap::Services {

/// Dims and greys whole groups of widgets, inactive ones included.
class ButtonLooks {
 public:
  static constexpr Color EnabledButtonColor{1, 1, 1, 1};
  static constexpr Color DisabledButtonColor{196 / 255.f, 196 / 255.f, 196 / 255.f, 1};
  static constexpr Color MoreDisabledButtonColor{106 / 255.f, 106 / 255.f, 106 / 255.f, 1};

  static void EnableButtonColor(const SceneObject& g, bool enable);
  static void EnableMoreButtonColor(const SceneObject& g, bool enable);

  const std::shared_ptr<Engine::Atlas>& GetAtlasNormal();
  const std::shared_ptr<Engine::Atlas>& GetAtlasGrayScale();
  void ChangeAtlas(const SceneObject& g, bool isGray);
  void ChangeAtlas(const std::vector<Sprite*>& sprites, bool isGray);

  /// For this picture alone.
  static void ChangeShaderFloatProperty(Picture& texture, std::string_view property, float value);
  static void ReducePanelDepth(Panel& panel);

 private:
  std::shared_ptr<Engine::Atlas> _atlasNormal;
  std::shared_ptr<Engine::Atlas> _atlasGrayScale;
};

}  // namespace KT::BuildMap::Services
