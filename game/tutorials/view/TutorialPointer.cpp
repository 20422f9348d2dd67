#include "game/tutorials/view/TutorialPointer.h"

#include "engine/physics/Collider.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"
#include "game/hud/bottom/BottomPanelButtons.h"
#include "game/ui/cards/UnitCardViewPresenter.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<TutorialPointer>("KT.BuildMap.UI.Tutorial.Presenters.TutorialPointer");
});

/// With its leaps, in units of the interface.
constexpr float kArrowLength = 100;

/// Calls `visit` with each component of the source and its counterpart in the copy.
template <class T, class Visit>
void ForEachPair(const SceneObject& source, const SceneObject& copy, Visit visit) {
  const auto originals = source.FindAllBelow<T>(Engine::Search::Everything);
  const auto copies = copy.FindAllBelow<T>(Engine::Search::Everything);
  for (std::size_t i = 0; i < std::min(originals.size(), copies.size()); i++)
    visit(*originals[i], *copies[i]);
}

}  // namespace

// ---- the arrow ----

void TutorialPointer::ShowArrow(SceneObject& target, const Vector3& offset, bool stablePositionNeeded,
                                float rotation) {
  _arrowTarget = &target;
  _lastArrowTargetPosition = target.GetTransform().GetPosition();
  _arrowOffset = offset;
  _arrowRotation = rotation;
  _stablePositionNeeded = stablePositionNeeded;
}

void TutorialPointer::RefreshArrowTarget(SceneObject& target) {
  if (_arrowView->IsVisible()) _arrowTarget = &target;
}

void TutorialPointer::HideArrow() {
  _arrowTarget = nullptr;
  _arrowView->SetIsVisible(false);
}

void TutorialPointer::FollowWithArrow() {
  if (!_arrowTarget) return _arrowView->SetIsVisible(false);
  const Vector3 position = _arrowTarget->GetTransform().GetPosition();
  const bool hasMoved = std::exchange(_lastArrowTargetPosition, position) != position;
  _arrowView->SetIsVisible(!(hasMoved && _stablePositionNeeded));
  if (!_arrowView->IsVisible()) return;

  Engine::Transform& arrow = _arrowView->GetTransform();
  arrow.SetPosition(position);
  const Vector3 target = arrow.GetLocalPosition();
  // Beside a target at the edge of the screen there may be room on the other side only.
  const Vector3 tail = target + _arrowOffset +
                       Engine::Quaternion::FromEuler({0, 0, _arrowRotation}) * Vector3{0, kArrowLength, 0};
  const float side = std::abs(tail.X) > Engine::UIRoot::GetScreenSize().X / 2 ? -1.f : 1.f;
  arrow.SetLocalPosition(target + Vector3{side * _arrowOffset.X, _arrowOffset.Y, _arrowOffset.Z});
  arrow.SetLocalEuler({0, 0, side * _arrowRotation});
}

// ---- the copy ----

void TutorialPointer::CopyButton(SceneObject& source) {
  DestroyCopy();
  SceneObject& copy = *Engine::Copy(source, _copies->GetObject());
  _source = &source;
  _copy = &copy;
  copy.SetName(source.GetName());
  copy.SetLayerBelow(_copies->GetObject()->GetLayer());
  for (Engine::Area* area : copy.GetAll<Engine::Area>()) area->ClearAnchors();
  int depth = _copies->GetDepth();
  for (Panel* panel : copy.FindAllBelow<Panel>(Engine::Search::Everything)) panel->SetDepth(++depth);

  // Presenters wake hidden.
  if (auto* presenter = copy.Get<BaseViewPresenter>()) presenter->ShowWithoutTransition();
  if (auto* card = copy.Get<UnitCardViewPresenter>()) {
    card->ShowChildCardCopy();
  } else if (auto* button = copy.Get<HUD::Presenters::BottomPanelButtonViewPresenter>()) {
    button->ShowChildCardCopy();
  }

  ForEachPair<Button>(source, copy, [](Button& original, Button& button) {
    button.Clicked.Imitate(original.Clicked, original);
    if (auto* tint = button.Get<Engine::TweenColor>()) {
      tint->SetIsEnabled(false);
      button.SetNormalColor(Color::White());
    }
  });
  ForEachPair<Picture>(source, copy, [this](Picture& original, Picture& picture) {
    _pictures.emplace_back(&original, &picture);
  });
  FollowWithCopy();
}

void TutorialPointer::CopyLook(SceneObject& source) {
  CopyButton(source);
  for (auto* collider : _copy->FindAllBelow<Engine::Collider>(Engine::Search::Everything))
    collider->SetIsEnabled(false);
}

void TutorialPointer::Press(Engine::Vector2 place) const {
  SceneObject* touched = Engine::Pointer::Get().Find(place);
  if (touched && _copy && std::ranges::count(_copy->FindAllBelow<Button>(), touched->Get<Button>()) > 0)
    Engine::Pointer::Get().Click(*touched, place);
}

void TutorialPointer::DestroyCopy() {
  Engine::Destroy(_copy);
  _pictures.clear();
}

void TutorialPointer::FollowWithCopy() {
  if (!_source || !_copy) return;
  _copy->GetTransform().SetPosition(_source->GetTransform().GetPosition());
  _copy->GetTransform().SetScale(_source->GetTransform().GetScale());
  // It may have been copied before it had faded in.
  const Widget* original = _source->Get<Widget>();
  Widget* copy = _copy->Get<Widget>();
  if (original && copy) copy->SetAlpha(std::max(copy->GetAlpha(), original->GetAlpha()));
  // A picture may arrive, or fade in, after the copy was made.
  for (const auto& [original, picture] : _pictures) {
    if (!original || !picture || !original->GetTexture()) continue;
    if (!picture->GetTexture()) picture->SetTexture(original->GetTexture());
    picture->SetColor(original->GetColor());
  }
}

void TutorialPointer::OnLateFrame() {
  FollowWithArrow();
  FollowWithCopy();
}

}  // namespace KT::BuildMap::UI::Tutorial::Presenters
