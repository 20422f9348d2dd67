#pragma once

#include "engine/render/Material.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Darkens the screen, runs a callback in the dark and clears it again: the kit's `ui/fade_screen`. It
/// switches its object off at the end, and being switched on resets it, so that comes before the start.
class FadeScreen final : public Component {
 public:
  /// The whole takes two and a half times `fadeTime`.
  void StartFade(Callback<void()> callback, float fadeTime, Callback<void()> callbackFinish = {});
  void OnEnable() override { _sprite->SetAlpha(0); }
  void OnDisable() override { StopRoutines(); }

 private:
  Routine Fade(Callback<void()> callback, float fadeTime, Callback<void()> callbackFinish);
  Routine Approach(float alpha, float fadeTime);

  Ref<Sprite> _sprite;

  BOOST_DESCRIBE_CLASS(FadeScreen, (), (), (), (_sprite))
};

/// Fades the models that were below its object when it woke. A fade takes 60 frames for each second that is
/// asked for, and replaces one that runs.
class FadeTransition final : public Component {
 public:
  void FadeIn(float time, Callback<void()> onFadeEnd = {});
  void FadeOut(float time, Callback<void()> onFadeEnd = {});
  void LoadInitialMaterialData();
  void OnWake() override { LoadInitialMaterialData(); }

 private:
  struct MaterialData {
    std::shared_ptr<Engine::Material> Material;
    float Alpha;
    std::string Shader;
  };

  Routine Fade(bool isIn, float time, Callback<void()> onFadeEnd);

  std::vector<MaterialData> _initialUnitMaterialData;
};

/// Slides its object by the size of the screen, in half a second.
class TweenPanelController final : public Component {
 public:
  enum class MoveDirection : int { UP, DOWN, LEFT, RIGHT };

  /// When a slide has ended.
  Event<> MovePanelEvent;
  void StartTransition(MoveDirection moveDirection);

 private:
  void TweenPositionFinished() { MovePanelEvent(); }
};

}  // namespace KT
