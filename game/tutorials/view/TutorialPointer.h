#pragma once

#include "game/tutorials/view/TutorialArrowView.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {

/// The part of the overlay that points at an element of the interface: its arrow, and a copy of the element
/// in front of the background that stops all other touches. Both follow the element.
class TutorialPointer final : public Component {
 public:
  /// With `stablePositionNeeded`, the arrow hides while the target moves.
  void ShowArrow(SceneObject& target, const Vector3& offset, bool stablePositionNeeded, float rotation);
  /// The arrow goes over to another target, if it can be seen.
  void RefreshArrowTarget(SceneObject& target);
  void HideArrow();

  /// Pressing the copy does what pressing the source does. It replaces the last copy.
  void CopyButton(SceneObject& source);
  /// The same without the press: behind the mentor, it shows what she speaks of.
  void CopyLook(SceneObject& source);
  void DestroyCopy();
  /// Presses the button of the copy that lies at that place of the screen, if there is one.
  void Press(Engine::Vector2 place) const;

  void OnLateFrame() override;

 private:
  void FollowWithArrow();
  void FollowWithCopy();

  Ref<TutorialArrowView> _arrowView;
  /// The panel that holds the copy.
  Ref<Panel> _copies;

  Ref<SceneObject> _arrowTarget;
  Vector3 _arrowOffset;
  /// In degrees; 0 points down.
  float _arrowRotation = 0;
  bool _stablePositionNeeded = false;
  Vector3 _lastArrowTargetPosition;

  Ref<SceneObject> _source;
  Ref<SceneObject> _copy;
  /// Of the source and of the copy.
  std::vector<std::pair<Ref<Picture>, Ref<Picture>>> _pictures;

  BOOST_DESCRIBE_CLASS(TutorialPointer, (), (), (), (_arrowView, _copies))
};

}  // namespace KT::BuildMap::UI::Tutorial::Presenters
