#include "game/tutorials/view/TutorialPointer.h"

#include "engine/ui/TweenPlayer.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"
#include "game/ui/cards/widget/UnitCardViewPresenter.h"
#include "game/ui/hud/bottom/BottomPanelButtons.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {
namespace {

const Engine::Registration registration([] {
  Engine::Register<TutorialPointer>("KT.BuildMap.UI.Tutorial.Presenters.TutorialPointer");
});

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
  _stablePositionNeeded = stablePositionNeeded;
  _arrowView->GetTransform().SetLocalEuler({0, 0, rotation});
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
  arrow.SetLocalPosition(arrow.GetLocalPosition() + _arrowOffset);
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

void TutorialPointer::DestroyCopy() {
  Engine::Destroy(_copy);
  _pictures.clear();
}

void TutorialPointer::FollowWithCopy() {
  if (!_source || !_copy) return;
  _copy->GetTransform().SetPosition(_source->GetTransform().GetPosition());
  _copy->GetTransform().SetScale(_source->GetTransform().GetScale());
  // A picture may arrive after the copy was made.
  for (const auto& [original, picture] : _pictures) {
    if (!original || !picture || picture->GetTexture() || !original->GetTexture()) continue;
    picture->SetTexture(original->GetTexture());
    picture->SetColor(original->GetColor().WithAlpha(1));
  }
}

void TutorialPointer::OnLateFrame() {
  FollowWithArrow();
  FollowWithCopy();
}

}  // namespace KT::BuildMap::UI::Tutorial::Presenters
