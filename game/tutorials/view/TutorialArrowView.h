#pragma once

#include "engine/ui/widgets/Widget.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {

/// A bobbing arrow whose tip is its object's place. Unturned, it points down. It wakes unseen.
class TutorialArrowView final : public Component {
 public:
  /// One that follows a point of the 3D scene, and fades in.
  static TutorialArrowView& CreateOver(SceneObject& target, const Vector3& offset, float rotation);

  bool IsVisible() const { return _isVisible; }
  void SetIsVisible(bool isVisible) { _isVisible = isVisible; }
  /// It fades out, and then destroys its object.
  void RemoveAnimated();

  void OnWake() override { _arrow->SetAlpha(0); }
  void OnEnable() override { Run(Bob()); }
  void OnFrame() override;

 private:
  Routine Bob();

  Ref<Widget> _arrow;
  bool _isVisible = false;
  bool _isBeingRemoved = false;

  BOOST_DESCRIBE_CLASS(TutorialArrowView, (), (), (), (_arrow))
};

}  // namespace KT::BuildMap::UI::Tutorial::Presenters
