#include "game/ui/lists/ScrollListViewPresenter.h"

#include "engine/ui/layout/Grid.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/lists/ScrollHelpers.h"
#include "game/ui/lists/UICenterOnChild.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

using Children = ScrollListViewPresenter::Children;

ENGINE_REGISTER([] {
  Engine::Register<ScrollListViewPresenter>("KT.BuildMap.UI.Common.Presenters.ScrollListViewPresenter");
});

bool Holds(const Children& children, BaseViewPresenter& presenter) {
  return std::ranges::count(children, Ref<BaseViewPresenter>(&presenter)) > 0;
}

bool TakeOut(Children& children, BaseViewPresenter& presenter) {
  return std::erase(children, Ref<BaseViewPresenter>(&presenter)) > 0;
}

/// Over a copy, since the step may move or destroy any of them.
template <class Step>
void ForEach(Children children, Step step) {
  for (const Ref<BaseViewPresenter>& child : children) {
    if (child) step(*child);
  }
}

void Attach(BaseViewPresenter& presenter, SceneObject& container) {
  Quarrow::Base::AddAsChildRelative(&container, presenter.GetObject());
  presenter.GetObject()->GetOrAdd<Engine::DragScroll>();
}

}  // namespace

void ScrollListViewPresenter::AwakeEngineMsg() {
  if (!_scrollView) _scrollView = Get<Engine::ScrollView>();
  if (!_disabledContainer) _disabledContainer = Engine::Create("DisabledContainer", GetObject());
  if (!_container) _container = Engine::Create("Container", GetObject());
}

// ---- members ----

bool ScrollListViewPresenter::AddChild(BaseViewPresenter& presenter) {
  if (&presenter == this || Holds(_childViews, presenter)) return false;
  _childViews.emplace_back(&presenter);
  Attach(presenter, *_container);
  ViewPresenterAdded(presenter);
  return true;
}

bool ScrollListViewPresenter::AddChildDisabled(BaseViewPresenter& presenter) {
  if (&presenter == this || Holds(_disabledChildViews, presenter)) return false;
  _disabledChildViews.emplace_back(&presenter);
  presenter.GetObject()->SetLayerBelow(_container->GetLayer());
  Attach(presenter, *_disabledContainer);
  presenter.GetObject()->SetIsActive(false);
  ViewPresenterAdded(presenter);
  return true;
}

bool ScrollListViewPresenter::RemoveChild(BaseViewPresenter& presenter) {
  if (!TakeOut(_childViews, presenter) && !TakeOut(_disabledChildViews, presenter)) return false;
  presenter.GetObject()->SetParent(nullptr);
  ViewPresenterRemoved(presenter);
  return true;
}

bool ScrollListViewPresenter::DisableChild(BaseViewPresenter& presenter) {
  if (Holds(_disabledChildViews, presenter) || !TakeOut(_childViews, presenter)) return false;
  _disabledChildViews.emplace_back(&presenter);
  presenter.GetObject()->SetParent(_disabledContainer.Get());
  presenter.GetObject()->SetIsActive(false);
  ViewPresenterDisabled(presenter);
  return true;
}

bool ScrollListViewPresenter::EnableChild(BaseViewPresenter& presenter) {
  if (!TakeOut(_disabledChildViews, presenter)) return false;
  _childViews.emplace_back(&presenter);
  presenter.GetObject()->SetParent(_container.Get());
  presenter.GetObject()->SetIsActive(true);
  ViewPresenterEnabled(presenter);
  return true;
}

void ScrollListViewPresenter::AddChilds(const Children& listOfChilds) {
  ForEach(listOfChilds, [this](BaseViewPresenter& child) { AddChild(child); });
}

void ScrollListViewPresenter::DisableAll() {
  ForEach(_childViews, [this](BaseViewPresenter& child) { DisableChild(child); });
}

void ScrollListViewPresenter::EnableAll() {
  ForEach(_disabledChildViews, [this](BaseViewPresenter& child) { EnableChild(child); });
}

void ScrollListViewPresenter::Clear() {
  for (Children* children : {&_childViews, &_disabledChildViews}) {
    ForEach({children->rbegin(), children->rend()}, [this](BaseViewPresenter& child) { RemoveChild(child); });
    children->clear();
  }
}

// ---- places ----

void ScrollListViewPresenter::Relayout() {
  Vector2 end;
  ForEach(_childViews, [&](BaseViewPresenter& child) {
    const Engine::Rect rect = Engine::Require(child.Get<Widget>())->GetRect();
    const Vector2 place = end + Vector2{_horizontalOffsetBetweenItems, _verticalOffsetBetweenItems};
    const Vector3 now = child.GetTransform().GetLocalPosition();
    child.GetTransform().SetLocalPosition({_scrollView->MovesHorizontally() ? place.X : now.X,
                                           _scrollView->MovesVertically() ? place.Y : now.Y, now.Z});
    end = place + Vector2{rect.Width, rect.Height};
  });
  Engine::LayOut(*_container);
  if (auto* surface = _scrollView->Get<UIDraggableScrollView>()) surface->ResetBounds();
  _scrollView->ResetPosition();
}

void ScrollListViewPresenter::CenterPresenter(const BaseViewPresenter& presenter) {
  if (auto* centering = GetObject()->FindBelow<UICenterOnChild>()) centering->CenterOn(presenter.GetObject());
}

void ScrollListViewPresenter::AddToContainer(const Widget& container) {
  GetObject()->SetParent(container.GetObject(), false);
  Engine::Require(GetViewRoot())->FillTarget(container.GetObject());
}

// ---- showing ----

void ScrollListViewPresenter::Show(Callback<void()> endAnimationCallback) {
  if (IsShown()) return;
  Relayout();
  ShowParent({this, [this, endAnimationCallback] {
                Relayout();
                ForEach(_childViews, [](BaseViewPresenter& child) { child.Show(); });
                endAnimationCallback();
              }});
}

void ScrollListViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  ForEach(_childViews, [](BaseViewPresenter& child) { child.Hide(); });
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
}

void ScrollListViewPresenter::ShowChildrensWithDelay(float delay,
                                                     const BaseViewPresenter* avoidTransitionPresenter) {
  Relayout();
  ShowParent({});
  float wait = 0;
  ForEach(_childViews, [&](BaseViewPresenter& child) {
    const Callback<void()> show{&child, [&child] { child.Show(); }};
    &child == avoidTransitionPresenter ? show() : void(ExecuteAfterDelay(*this, wait, show));
    wait += delay;
  });
}

}  // namespace KT::BuildMap::UI::Common::Presenters
