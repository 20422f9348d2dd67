#include "game/tutorials/view/TutorialArrowView.h"

#include "engine/tween/Tween.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<TutorialArrowView>("KT.BuildMap.UI.Tutorial.Presenters.TutorialArrowView");
});

}  // namespace

TutorialArrowView& TutorialArrowView::CreateOver(SceneObject& target, const Vector3& offset, float rotation) {
  SceneObject& view = Views::Create("BuildMap/GUI/Tutorial/TutorialArrowView");
  view.GetTransform().SetLocalEuler({0, 0, rotation});
  auto& follower = Views::GetPresenter<UIFollowTarget>(view);
  follower.SetOffset(offset);
  follower.SetTarget(&target);

  auto& arrow = Views::GetPresenter<TutorialArrowView>(view);
  arrow.SetIsVisible(true);
  return arrow;
}

void TutorialArrowView::RemoveAnimated() {
  _isBeingRemoved = true;
  _isVisible = false;
}

void TutorialArrowView::OnFrame() {
  _arrow->SetAlpha(std::lerp(_arrow->GetAlpha(), _isVisible ? 1.f : 0.f, 0.3f));
  if (_isBeingRemoved && _arrow->GetAlpha() <= 0.01f) Engine::Destroy(GetObject());
}

Routine TutorialArrowView::Bob() {
  for (bool rises = true;; rises = !rises) {
    const Engine::TweenTiming timing{.Seconds = 0.5f,
                                     .Ease = rises ? Engine::Ease::InCubic : Engine::Ease::OutCubic};
    Tween::MoveLocal(*_arrow->GetObject(), Vector3{0, rises ? 30.f : 0.f, 0}, timing);
    const auto stretch = Tween::Scale(*_arrow->GetObject(), Vector3{1, rises ? 1.3f : 1.f, 1}, timing);
    co_yield stretch;
  }
}

}  // namespace KT::BuildMap::UI::Tutorial::Presenters
