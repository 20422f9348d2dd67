#pragma once

#include "game/tutorials/Forward.h"

namespace KT::BuildMap::UI::Tutorial::Controllers {

/// Makes and destroys the tutorials' overlay, and hears its buttons.
///
/// A change of scene takes the view away in the middle of a lesson. So whatever shows something makes it
/// anew, and whatever takes something back does without it.
class TutorialViewController final : public Watched {
 public:
  /// The player has tapped the text, confirmed a name or claimed a reward.
  Event<> ViewClicked;

  bool IsShown() const { return static_cast<bool>(_viewPresenter); }
  /// One that is there is kept.
  void ShowView();
  void HideAndDestroy();

  void ApplyConfiguration(const Model::Game::Tutorials::TutorialStepShowText& step);
  void UnapplyConfiguration();

  void ShowArrow(SceneObject& target, const Vector3& offset, bool stablePositionNeeded, float rotation);
  /// The arrow goes over to another target, if it can be seen.
  void RefreshArrowTarget(SceneObject& target);
  void HideArrow();

  /// Nothing can be pressed any more, and the screen looks the same.
  void ApplyBlockPanel();
  /// Nothing can be pressed but a copy of this element. `dims` darkens the rest.
  void CopyButton(SceneObject& element, bool dims);
  /// Leaves this element bright behind the mentor, or none for null. It can't be pressed yet.
  void Light(SceneObject* element);
  /// Takes all of these back.
  void DestroyRemaining();

 private:
  /// Null where the scene has no interface.
  Presenters::TutorialViewPresenter* FindOrShowView();
  void OnConfirmTextInputClicked();
  void OnClaimButtonClicked();

  Ref<Presenters::TutorialViewPresenter> _viewPresenter;
  /// The highlights of a training battle, which last as long as its scene.
  Ref<SceneObject> _animations;
  // Of the last text that had a claim button.
  std::string _globalKeyReward;
  std::string _categoryKeyReward;
};

}  // namespace KT::BuildMap::UI::Tutorial::Controllers
