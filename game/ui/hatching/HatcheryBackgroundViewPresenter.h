#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Hatchery {

/// The turning rays, sparks and tinted ground behind an egg that opens. It finds them by their names, and
/// shows them with its first frame.
class HatcheryBackgroundViewPresenter final : public Component {
 public:
  /// Before the first frame.
  void Init(const Color& colorBg, const Color& colorRays) {
    _colorBackground = colorBg, _colorRays = colorRays;
  }
  void Show();
  void Hide();

  void OnStart() override;
  void OnFrame() override;

 private:
  SceneObject& FindPart(std::string_view name) const {
    return *Engine::Require(GetObject()->FindBelow(name));
  }
  void FadeBackground(float alpha, float seconds);

  Ref<SceneObject> _raysCurve;
  Ref<SceneObject> _raysTriangle;
  Color _colorBackground;
  Color _colorRays;
};

}  // namespace KT::BuildMap::UI::Hatchery
