#include "game/ui/lists/UIWrapGrid.h"

#include "engine/tween/Tween.h"
#include "engine/ui/Interface.h"
#include "framework/core/Log.h"
#include "framework/core/text/Format.h"
#include "game/ui/helpers/Extensions.h"

namespace KT {
namespace {

using Quarrow::Utils::Format;

ENGINE_REGISTER([] { Engine::Register<UIWrapGrid>("KT.UIWrapGrid"); });

constexpr float kScrollDelay = 0.2f;
constexpr float kDeleteTime = 0.1f;

/// Halves go to the even number.
int Round(float value) {
  return static_cast<int>(std::lrint(value));
}

int DivideUp(int count, int divisor) {
  return (count + divisor - 1) / divisor;
}

/// Takes bounds in either order, the lower one first.
float Clamp(float value, float least, float most) {
  return value < least ? least : std::min(value, most);
}

}  // namespace

Engine::ScrollView& UIWrapGrid::GetScrollView() const {
  return *Engine::Require(GetObject()->FindAbove<Engine::ScrollView>());
}

Engine::Grid& UIWrapGrid::GetGrid() const {
  return *Engine::Require(Get<Engine::Grid>());
}

void UIWrapGrid::OnWake() {
  Engine::Interface::Get().ScreenResized.Add({this, [this] { _isScreenNew = true; }});
}

void UIWrapGrid::OnEnable() {
  // Items beyond the list's end are switched off, and keep their cells.
  GetGrid().SetKeepsInactive(true);
  GetPanel().WindowMoved.Add({this, &UIWrapGrid::OnMove});
}

void UIWrapGrid::OnDisable() {
  if (auto* view = GetObject()->FindAbove<Engine::ScrollView>(); view && view->Get<Panel>())
    view->Get<Panel>()->WindowMoved.Remove({this, &UIWrapGrid::OnMove});
}

void UIWrapGrid::OnFrame() {
  if (std::exchange(_isScreenNew, false)) OnScreenResized();
  FillWaiting();
  if (!IsDeleting() && std::exchange(_isShorter, false)) ReturnToEnd();
}

// ---- setting up ----

int UIWrapGrid::CalculateVisibleElements(const Widget* widg) {
  GetPanel().UpdateAnchors();
  const bool isVertical = IsVertical();
  // X lies across the list from here on, and Y along it.
  const auto turn = [isVertical](Vector2 size) { return isVertical ? size : Vector2{size.Y, size.X}; };
  const Vector2 window = turn(GetPanel().GetViewSize());
  Engine::Grid& grid = GetGrid();
  if (_resizeElements && _maxPerLine > 0 && widg) {
    const Vector2 sample = turn({widg->GetRect().Width, widg->GetRect().Height});
    const float across = std::min(sample.X, std::floor(window.X / static_cast<float>(_maxPerLine)));
    const Vector2 fitting = turn({across, std::floor(sample.Y * across / sample.X)});
    grid.SetCell(fitting.X, fitting.Y);
  }
  const Vector2 cell = turn({grid.GetCellWidth(), grid.GetCellHeight()});
  _visibleLines = std::max(1, static_cast<int>(std::ceil(window.Y / cell.Y)));
  _visiblePerLine = std::max(1, static_cast<int>(window.X / cell.X));
  if (_maxPerLine > 0) _visiblePerLine = std::min(_visiblePerLine, _maxPerLine);
  grid.SetMaxPerLine(_visiblePerLine);
  if (_debugMode) {
    LOG_I(Format("panel size ({0}, {1}), element size ({2}, {3}), columns {4}, rows {5}", turn(window).X,
                 turn(window).Y, turn(cell).X, turn(cell).Y, GetVisibleColumnCount(), GetVisibleRowsCount()));
  }
  return _visibleLines * _visiblePerLine;
}

void UIWrapGrid::Initialize(int elementsCount) {
  SetIsEnabled(true);
  if (!Wraps()) return;
  Engine::Grid& grid = GetGrid();
  grid.SetKeepsInactive(true);
  grid.SetArrangement(IsVertical() ? Engine::Arrangement::Horizontal : Engine::Arrangement::Vertical);
  grid.SetMaxPerLine(std::max(1, grid.GetMaxPerLine()));
  const int count = std::max(elementsCount, 1);
  _perLine = std::min(count, grid.GetMaxPerLine());
  _lines = DivideUp(count, _perLine);
  _blockSize = GetLineSize() * static_cast<float>(DivideUp(GetObject()->GetChildCount(), _perLine));
  _maxIndex = elementsCount - 1;
}

void UIWrapGrid::ForceUpdate(int elementsCount) {
  _maxIndex = elementsCount - 1;
  UpdateGrid(true, false);
}

void UIWrapGrid::ForceRefresh(bool resetScroll) {
  if (resetScroll) ResetScroll();
  UpdateGrid(false, true);
  OnFinishRefresh();
}

void UIWrapGrid::ShowInTurn(int elementsCount, int index, int itemsPerFrame) {
  // On the way to its place, an item would be filled several times.
  auto fill = std::exchange(OnInitializeItem, {});
  _waiting.clear();
  Initialize(elementsCount);
  ForceRefresh(true);
  if (index > 0) {
    ScrollToElement(index, {.ForceCenter = true});
    UpdateGrid();
  }
  OnInitializeItem = std::move(fill);

  const auto distance = [this, index](const Ref<SceneObject>& item) {
    return std::abs(GetIndexForElement(*item) - index);
  };
  for (SceneObject* item : GetObject()->GetChildren()) {
    if (!item->IsActive()) continue;
    item->SetIsActive(false);
    _waiting.emplace_back(item);
  }
  std::ranges::stable_sort(_waiting, {}, distance);
  _itemsPerFrame = itemsPerFrame;
  FillWaiting();
  // What an item shows may stand out over its frame.
  if (index == 0) MoveToBeginning();
}

void UIWrapGrid::FillWaiting() {
  for (int count = 0; count < _itemsPerFrame && IsFilling(); count++) {
    const Ref<SceneObject> item = _waiting.front();
    _waiting.erase(_waiting.begin());
    const int index = item ? GetIndexForElement(*item) : -1;
    if (!IsWithinRange(index)) continue;
    item->SetIsActive(true);
    UpdateItem(*item, index, true);
  }
}

void UIWrapGrid::ResetScroll() {
  GetGrid().Reposition();
  // The list's beginning is found by the items that are switched on, and none may wrap on the way there.
  int sibling = 0;
  for (SceneObject* item : GetObject()->GetChildren()) {
    if (_perLine > 0) item->SetIsActive(sibling++ <= _maxIndex);
  }
  MoveToBeginning();
}

void UIWrapGrid::MoveToBeginning() {
  const int maxIndex = std::exchange(_maxIndex, -1);
  Tween::StopAll(*GetPanel().GetObject());
  GetScrollView().ResetPosition();
  _maxIndex = maxIndex;
}

bool UIWrapGrid::DoesContentFit() const {
  return GetLineSize() * static_cast<float>(_maxIndex + 1) < GetWindowSize();
}

bool UIWrapGrid::CenterContentIfDoesntFit(bool cancelDragIfFits) {
  if (!DoesContentFit()) return false;
  GetScrollView().SetContentPivot(Engine::Pivot::Center);
  ForceRefresh(true);
  GetScrollView().SetDragsOnlyIfNeeded(cancelDragIfFits);
  GetScrollView().SetIsRestricted(true);
  SetIsEnabled(false);
  return true;
}

// ---- wrapping ----

void UIWrapGrid::UpdateGrid(bool forceUpdateInfo, bool isForced) {
  if (!isForced && (_maxIndex == -1 || !IsEnabled())) return;
  if (!Wraps()) return GetScrollView().SetIsRestricted(false);
  const float center = GetAlong(GetPanelVisibleCenter());
  std::vector<SceneObject*> items = GetObject()->GetChildren();
  bool areAllShown = true;
  int sibling = 0;
  for (SceneObject* item : items) areAllShown &= Wrap(*item, sibling++, center, forceUpdateInfo, isForced);
  // Away from its ends the list scrolls freely, unless each index has an item of its own.
  GetScrollView().SetIsRestricted(!areAllShown || _maxIndex < std::ssize(items));

  if (!_relocateSiblings || isForced) return;
  const auto line = [this](SceneObject* item) {
    return GetLine(GetAlong(item->GetTransform().GetLocalPosition()));
  };
  if (std::ranges::is_sorted(items, {}, line)) return;
  std::ranges::stable_sort(items, {}, line);
  for (SceneObject* item : items) item->SetAsLastSibling();
}

bool UIWrapGrid::Wrap(SceneObject& item, int sibling, float center, bool forceUpdateInfo, bool isForced) {
  const int perLine = std::max(1, GetGrid().GetMaxPerLine());
  const int place = sibling % perLine;
  const Vector3 position = item.GetTransform().GetLocalPosition();
  const float along = GetAlong(position);
  int index = GetIndex(isForced ? sibling / perLine : GetLine(along), place);
  const bool isValid = IsWithinRange(index);
  bool isShown = isValid;
  bool fills = isValid && (isForced || forceUpdateInfo);

  const float reach = (GetWindowSize() + GetLineSize()) / 2;
  const float distance = along - center;
  if (!isForced && std::abs(distance) > reach && _blockSize > 0) {
    const float blocks = static_cast<float>(std::max(1, Round(std::abs(distance) / _blockSize)));
    const float jump = std::copysign(blocks * _blockSize, -distance);
    const int otherIndex = GetIndex(GetLine(along + jump), place);
    isShown = IsWithinRange(otherIndex);
    // It stays where it would only come to lie beyond the window's other end.
    if (isShown && (distance + jump) * std::copysign(1.f, jump) < reach) {
      item.GetTransform().SetLocalPosition(position +
                                           (IsVertical() ? Vector3(0, -jump, 0) : Vector3(jump, 0, 0)));
      index = otherIndex;
      fills = true;
    }
  }
  if (fills) std::erase(_waiting, &item);
  item.SetIsActive(IsWithinRange(index) && std::ranges::count(_waiting, &item) == 0);
  UpdateItem(item, index, fills);
  return isShown;
}

void UIWrapGrid::UpdateItem(SceneObject& item, int index, bool fills) {
  if (_renameElements || (_debugMode && fills)) {
    const Vector3& position = item.GetTransform().GetLocalPosition();
    const std::string name =
        Format("{0}x{1} [{2}]", GetCurrentColumn(position), GetCurrentRow(position), index);
    if (_renameElements) item.SetName(name);
    if (_debugMode && fills) LOG_I("Updated: " + name);
  }
  if (!fills) return;
  if (_resizeElements && _maxPerLine > 0) {
    if (Widget* widget = item.FindBelow<Widget>())
      widget->SetWidth(static_cast<int>(GetGrid().GetCellWidth()));
  }
  OnInitializeItem(item, index);
}

// ---- deleting ----

void UIWrapGrid::Clean() {
  ClearChildren(*GetObject());
}

void UIWrapGrid::FillOrHide(SceneObject& item) {
  const int index = GetIndexForElement(item);
  IsWithinRange(index) ? OnInitializeItem(item, index) : item.SetIsActive(false);
}

void UIWrapGrid::DeleteRows(int maxCount) {
  _isShorter = true;
  Initialize(maxCount);
  for (SceneObject* item : GetObject()->GetChildren()) {
    // One that is still shrinking would take its new content out of the list.
    item->GetTransform().SetLocalPosition(StopMovingUp(*item));
    Tween::StopAll(*item);
    item->GetTransform().SetLocalScale(Vector3::One());
    FillOrHide(*item);
  }
}

void UIWrapGrid::DeleteRow(SceneObject& target, int maxCount) {
  _isShorter = true;
  const auto finish = [this, &target, maxCount] { FinishDeleting(target, maxCount); };
  _deleting = Tween::Scale(target, Vector3(), {.Seconds = kDeleteTime, .Completed = {this, finish}});
}

void UIWrapGrid::FinishDeleting(SceneObject& target, int maxCount) {
  target.GetTransform().SetLocalScale(Vector3::One());
  Initialize(maxCount);
  StopMovingUp(target);
  for (SceneObject* item = target.GetNextSibling(); item; item = item->GetNextSibling()) {
    const Vector3 place = StopMovingUp(*item);
    const Vector3 next = place + Vector3::Up() * GetLineSize();
    _deleting = Tween::MoveLocal(*item, next, {kDeleteTime});
    _movingUp[item] = {next, _deleting};
    if (!item->GetNextSibling()) target.GetTransform().SetLocalPosition(place);
  }
  // As the last item it shows what comes next in the list, if anything does.
  target.SetAsLastSibling();
  FillOrHide(target);
}

bool UIWrapGrid::IsDeleting() const {
  return _deleting && !_deleting->IsDone();
}

/// Otherwise the window would stay empty below a list that ends above it.
void UIWrapGrid::ReturnToEnd() {
  const Vector3& place = GetPanel().GetTransform().GetLocalPosition();
  const Vector3 nearest = ClampPositionInScroll(place);
  if (nearest.Y >= place.Y) return;
  // A list that is hidden meanwhile hears of no move.
  ScrollToPosition(
      -nearest, {.ForceCenter = true, .MaxTime = kDeleteTime, .Arrived = {this, [this] { UpdateGrid(); }}});
}

/// Gives the place for which an item is bound, after the one that was deleted just before.
Vector3 UIWrapGrid::StopMovingUp(SceneObject& item) {
  const auto moving = _movingUp.extract(&item);
  if (!moving || moving.mapped().second->IsDone()) return item.GetTransform().GetLocalPosition();
  moving.mapped().second->Stop();
  return moving.mapped().first;
}

// ---- places ----

float UIWrapGrid::GetLineSize() const {
  return IsVertical() ? GetGrid().GetCellHeight() : GetGrid().GetCellWidth();
}

float UIWrapGrid::GetWindowSize() const {
  return IsVertical() ? GetPanel().GetViewSize().Y : GetPanel().GetViewSize().X;
}

float UIWrapGrid::GetAlong(const Vector3& pos) const {
  const Vector2 offset = pos.Flat() - GetGrid().GetFirstCell();
  return IsVertical() ? -offset.Y : offset.X;
}

int UIWrapGrid::GetLine(float along) const {
  return Round(along / GetLineSize());
}

int UIWrapGrid::GetIndex(int line, int place) const {
  return line < 0 || line >= _lines || place < 0 || place >= _perLine ? -1 : line * _perLine + place;
}

int UIWrapGrid::GetRealIndex(int column, int row) const {
  return IsVertical() ? GetIndex(row, column) : GetIndex(column, row);
}

int UIWrapGrid::GetCurrentColumn(const Vector3& pos) const {
  return Round((pos.X - GetGrid().GetFirstCell().X) / GetGrid().GetCellWidth());
}

int UIWrapGrid::GetCurrentRow(const Vector3& pos) const {
  return Round((GetGrid().GetFirstCell().Y - pos.Y) / GetGrid().GetCellHeight());
}

int UIWrapGrid::GetIndexForElement(const SceneObject& element) const {
  const Vector3& position = element.GetTransform().GetLocalPosition();
  return GetRealIndex(GetCurrentColumn(position), GetCurrentRow(position));
}

SceneObject* UIWrapGrid::GetElementIfVisible(int index) const {
  for (SceneObject* item : GetObject()->GetChildren()) {
    if (index >= 0 && GetIndexForElement(*item) == index) return item;
  }
  return nullptr;
}

SceneObject* UIWrapGrid::GetRealElementForIndex(int index) const {
  if (SceneObject* holder = GetElementIfVisible(index)) return holder;
  const int count = GetObject()->GetChildCount();
  return index >= 0 && count > 0 ? GetObject()->GetChild(index % count) : nullptr;
}

Vector3 UIWrapGrid::CalculateElementPosition(int index, bool worldCoordinates) const {
  if (_perLine == 0 || index < 0 || index % _perLine >= GetObject()->GetChildCount()) return {};
  const Vector3& first = GetObject()->GetChild(index % _perLine)->GetTransform().GetLocalPosition();
  const float along = static_cast<float>(index / _perLine) * GetLineSize();
  const Vector3 position = IsVertical() ? Vector3(first.X, -along, 0) : Vector3(-along, first.Y, 0);
  return worldCoordinates ? GetTransform().ToWorld(position) : position;
}

Vector3 UIWrapGrid::GetPanelVisibleCenter() const {
  return GetPanel().GetRect().GetCenter() - GetPlaceWithin(*GetObject(), *GetPanel().GetObject()).Flat();
}

// ---- scrolling ----

float UIWrapGrid::ScrollToElement(int index, GridScroll scroll) {
  return ScrollToPosition(CalculateElementPosition(index), std::move(scroll));
}

float UIWrapGrid::ScrollToPosition(const Vector3& localPosition, GridScroll scroll) {
  if (!scroll.ForceCenter && DoesContentFit()) {
    scroll.Arrived();
    return 0;
  }
  SceneObject& panel = *GetPanel().GetObject();
  const Vector3 from = panel.GetTransform().GetLocalPosition();
  Vector3 to =
      IsVertical() ? Vector3(from.X, -localPosition.Y, from.Z) : Vector3(localPosition.X, from.Y, from.Z);
  if (!scroll.ForceCenter) to = ClampPositionInScroll(to);
  if (scroll.ForceDown) to = ForceMovementToTheEnd(to);
  _endScrollPos = to;

  Tween::StopAll(panel);
  GetScrollView().StopSpring();
  GetScrollView().SetMomentum({});
  const float seconds = (to - from).GetLength() / _autoScrollSpeed;
  if (scroll.MaxTime <= 0 || seconds <= 0) {
    panel.GetTransform().SetLocalPosition(to);
    scroll.Arrived();
    return seconds;
  }
  const Engine::TweenTiming timing{.Seconds = std::min(seconds, scroll.MaxTime),
                                   .Delay = scroll.WantsDelay ? kScrollDelay : 0,
                                   .Ease = std::move(scroll.Ease),
                                   .Completed = std::move(scroll.Arrived)};
  Tween::MoveLocal(panel, to, timing);
  return timing.Seconds + timing.Delay;
}

Vector3 UIWrapGrid::GetScrollEndPos() const {
  return _endScrollPos - GetPanel().GetTransform().GetLocalPosition();
}

Vector3 UIWrapGrid::ClampPositionInScroll(Vector3 pos) const {
  const float lastLine = static_cast<float>(_lines - 1) * GetLineSize();
  if (IsVertical()) {
    // The first and the last line go no further than the window's edges.
    const float margin = (GetWindowSize() - GetLineSize()) / 2;
    pos.Y = Clamp(pos.Y, margin, std::max(margin, lastLine - margin));
  } else {
    pos.X = Clamp(pos.X, GetLineSize() - lastLine, -GetLineSize());
  }
  return pos;
}

Vector3 UIWrapGrid::ForceMovementToTheEnd(Vector3 pos) const {
  const float way = GetWindowSize() - GetLineSize();
  return pos + (IsVertical() ? Vector3(0, -way, 0) : Vector3(way, 0, 0));
}

}  // namespace KT
