#pragma once

#include "engine/ui/widgets/Widget.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Pops the widget on its object in and out. It is hidden at first, and its buttons are off unless it is
/// fully shown.
class WidgetFader : public Component {
 public:
  enum class State : int { Hide, TransitionShow, Show, TransitionHide };

  void Show();
  void Hide();
  bool IsShow() const { return _state == State::TransitionShow || _state == State::Show; }
  State GetState() const { return _state; }
  void SetColliderActive(bool active);

  void OnWake() override;

 protected:
  virtual void ShowTransitionEnd();
  virtual void HideTransitionEnd();

  /// Destroyed when the next hide ends; a show empties the list.
  std::vector<Ref<SceneObject>> _goToRemove;

 private:
  State _state = State::Hide;

  BOOST_DESCRIBE_CLASS(WidgetFader, (), (Show, Hide), (), ())
};

/// Play all tweens on and below an object, forwards and backwards.
namespace Common::UI::UIWidgetExtensions {
void ShowWithAnimation(const SceneObject& object);
void HideWithAnimation(const SceneObject& object);
}  // namespace Common::UI::UIWidgetExtensions

namespace UIExtensions {

void ChangeAlphaAnimated(SceneObject& target, float alpha, float duration);
inline void ShowAnimated(SceneObject& target, float duration) {
  ChangeAlphaAnimated(target, 1, duration);
}
inline void HideAnimated(SceneObject& target, float duration) {
  ChangeAlphaAnimated(target, 0, duration);
}

/// A copy of a template in the middle of the interface, below a parent or else the interface's root.
SceneObject* LoadUIPrefab(const std::string& path, SceneObject* parent = nullptr);

template <class T>
T* LoadUIPresenterFromPrefab(const std::string& path, SceneObject* parent = nullptr) {
  SceneObject* view = LoadUIPrefab(path, parent);
  view->GetTransform().SetRotation({});
  return view->Get<T>();
}

}  // namespace UIExtensions
}  // namespace KT
