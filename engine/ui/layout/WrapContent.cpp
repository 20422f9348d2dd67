#include "engine/ui/layout/WrapContent.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<WrapContent>("WrapContent"); });

}  // namespace

void WrapContent::OnEnable() {
  _view = GetObject()->FindAbove<ScrollView>();
  if (_view) _view->GetPanel().WindowMoved.Add({this, &WrapContent::Wrap});
}

void WrapContent::OnDisable() {
  if (_view) _view->GetPanel().WindowMoved.Remove({this, &WrapContent::Wrap});
}

void WrapContent::Reset() {
  int index = 0;
  for (SceneObject* item : GetObject()->GetChildren()) Place(*item, index++);
}

void WrapContent::Place(SceneObject& item, int index) {
  const float way = static_cast<float>(index) * _itemSize;
  const bool isAcross = _view && _view->MovesHorizontally();
  item.GetTransform().SetLocalPosition(isAcross ? Vector3(way, 0, 0) : Vector3(0, -way, 0));
  item.SetIsActive(_count == 0 || (index >= 0 && index < _count));
  if (item.IsActive()) Placed(item, index);
}

void WrapContent::Wrap(Panel& panel) {
  const std::vector<SceneObject*> items = GetObject()->GetChildren();
  const int count = static_cast<int>(items.size());
  if (count == 0 || _itemSize <= 0) return;
  const bool isAcross = _view->MovesHorizontally();
  const Corners corners = panel.GetWorldCorners();
  const Vector3 center = GetTransform().ToLocal((corners[0] + corners[2]) / 2);
  float middle = (isAcross ? center.X : -center.Y) / _itemSize;
  if (_count > 0) middle = std::clamp(middle, 0.f, static_cast<float>(_count - 1));
  bool showsEnd = false;
  for (SceneObject* item : items) {
    const Vector3& position = item->GetTransform().GetLocalPosition();
    const int index = static_cast<int>(std::lround((isAcross ? position.X : -position.Y) / _itemSize));
    // Whole rounds of the items bring it as near to the middle as it gets.
    const float rounds = (middle - static_cast<float>(index)) / static_cast<float>(count);
    int wanted = index + static_cast<int>(std::lround(rounds)) * count;
    if (_count > 0 && wanted < 0) wanted += count;
    if (_count > 0 && wanted >= _count && wanted >= count) wanted -= count;
    if (wanted != index) Place(*item, wanted);
    showsEnd = showsEnd || wanted <= 0 || wanted >= _count - 1;
  }
  // Between its ends the list goes on beyond the items that there are.
  _view->SetIsRestricted(_count > 0 && showsEnd);
}

}  // namespace Engine
