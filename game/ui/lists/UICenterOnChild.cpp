#include "game/ui/lists/UICenterOnChild.h"

#include "engine/ui/Pointer.h"
#include "engine/ui/layout/Spring.h"
#include "engine/ui/layout/WrapContent.h"
#include "framework/core/Log.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/lists/UIWrapGrid.h"

namespace KT {
namespace {

ENGINE_REGISTER([] { Engine::Register<UICenterOnChild>("KT.UICenterOnChild"); });

/// The point of the world at which the window's middle will be when the content has glided to rest.
Vector3 GetRestingCenter(const Engine::ScrollView& view) {
  const Engine::Corners corners = view.GetPanel().GetWorldCorners();
  Vector3 momentum = view.GetMomentum() * view.GetMomentumAmount();
  return (corners[0] + corners[2]) / 2 - Engine::Dampen(momentum, 9, 2) * 0.01f;
}

}  // namespace

void CenterOnChild(Engine::ScrollView& scrollView, const SceneObject& target, float strength,
                   Callback<void()> finished) {
  const Panel& panel = scrollView.GetPanel();
  const Vector2 offset = GetPlaceWithin(target, *panel.GetObject()).Flat() - panel.GetRect().GetCenter();
  const Vector3 way{scrollView.MovesHorizontally() ? offset.X : 0,
                    scrollView.MovesVertically() ? offset.Y : 0, 0};
  scrollView.SetMomentum({});
  scrollView.SpringTo(scrollView.KeepWithin(panel.GetTransform().GetLocalPosition() - way), strength,
                      std::move(finished));
}

void UICenterOnChild::OnStart() {
  Initialize();
  if (_moveAtStart) Recenter();
}

void UICenterOnChild::OnEnable() {
  if (!_scrollView) return;
  _scrollView->SetCentering(this);
  Recenter();
}

void UICenterOnChild::OnDisable() {
  if (_scrollView) _scrollView->SetCentering(nullptr);
}

void UICenterOnChild::Initialize() {
  if (_scrollView) return;
  _scrollView = GetObject()->FindAbove<Engine::ScrollView>();
  if (!_scrollView) {
    LOG_W("UICenterOnChild requires ScrollView on a parent object in order to work");
    return SetIsEnabled(false);
  }
  if (IsEnabled()) _scrollView->SetCentering(this);
  _scrollView->DragFinished.Add({this, &UICenterOnChild::OnDragFinished});
  for (Engine::ScrollBar* bar : {_scrollView->GetHorizontalBar(), _scrollView->GetVerticalBar()}) {
    if (bar) bar->DragFinished.Add({this, &UICenterOnChild::OnDragFinished});
  }
}

void UICenterOnChild::OnDragFinished() {
  if (IsRunning()) Recenter();
}

void UICenterOnChild::Recenter() {
  if (!_scrollView || GetObject()->GetChildCount() == 0) return;
  std::vector<SceneObject*> items = GetObject()->GetChildren();
  std::erase_if(items, [](const SceneObject* item) { return !item->IsActiveInHierarchy(); });
  const Vector3 center = GetRestingCenter(*_scrollView);
  const auto closest = std::ranges::min_element(items, {}, [&center](SceneObject* item) {
    return (item->GetTransform().GetPosition() - center).GetLength();
  });

  if (GetObject()->FindAbove<UIWrapGrid>()) {
    if (!ForceCenterOnIndex) return;
    const int index = ChooseIndex(items.empty() ? nullptr : *closest);
    ForceCenterOnIndex(index);
    return OnCenterIndex(index);
  }
  if (items.empty()) return CenterOn(nullptr);

  const std::ptrdiff_t count = std::ssize(items);
  std::ptrdiff_t place = closest - items.begin();
  if (*closest == _centeredObject.Get()) place += GetPageStep().value_or(0);
  place =
      Get<Engine::WrapContent>() ? (place + count) % count : std::clamp<std::ptrdiff_t>(place, 0, count - 1);
  CenterOn(Engine::At(items, place));
}

std::optional<int> UICenterOnChild::GetPageStep() const {
  const auto& finger = Engine::Pointer::Get().GetCurrent();
  if (_nextPageThreshold <= 0 || !finger) return std::nullopt;
  const Vector3 drag = GetTransform().GetRotation() * Vector3(finger->Total);
  const Engine::Movement movement = _scrollView->GetMovement();
  // A drag to the right, or upwards, brings what came before.
  const float way = movement == Engine::Movement::Horizontal ? drag.X
                    : movement == Engine::Movement::Vertical ? drag.Y
                                                             : drag.GetLength();
  if (std::abs(way) <= _nextPageThreshold) return 0;
  return way > 0 ? -1 : 1;
}

int UICenterOnChild::ChooseIndex(SceneObject* closest) const {
  const int current = GetCurrentRealIndex();
  const std::optional<int> step = GetPageStep();
  if (!step || !closest || !Get<Engine::Grid>() || !GetRealIndex) return current;
  if (const int nearest = GetRealIndex(*closest); nearest != current) return nearest;
  const Callback<int()>& neighbour = *step < 0 ? GetPreviousIndex : GetNextIndex;
  return *step != 0 && neighbour ? neighbour() : current;
}

void UICenterOnChild::CenterOn(SceneObject* target) {
  Initialize();
  if (!_scrollView) return;
  _centeredObject = target;
  if (target) CenterOnChild(*_scrollView, *target, _springStrength, OnFinished);
  OnCenter(target);
}

}  // namespace KT
