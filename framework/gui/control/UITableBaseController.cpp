#include "framework/gui/control/UITableBaseController.h"

#include <algorithm>
#include <ranges>

namespace Quarrow::GUIControl {

using namespace Engine;

int Range::Last() const {
  if (Count == 0) throw InvalidOperationError("Empty range has no to()");
  return From + Count - 1;
}

// ---- its life

void UITableBaseController::OnAwake() {
  UIViewController::OnAwake();
  if (!_scrollRect) _scrollRect = GetObject()->FindBelow<ScrollRect>(Search::Everything);
  if (!_layoutGroup) _layoutGroup = GetObject()->FindBelow<Stack>(Search::Everything);
  _scrollRect->SetDirections(!IsVertical(), IsVertical());
  _startContentPlaceHolder = CreateEmptyContentPlaceHolderElement("TopContentPlaceHolder");
  _endContentPlaceholder = CreateEmptyContentPlaceHolderElement("BottomContentPlaceHolder");
  _reusableCellContainer = Create("ReusableCells", GetObject());
  _reusableCellContainer->Add<CanvasRect>();
  _reusableCellContainer->SetIsActive(false);
}

StackItem* UITableBaseController::CreateEmptyContentPlaceHolderElement(std::string name) {
  SceneObject* spacer = Create(std::move(name), GetContent().GetObject());
  spacer->Add<CanvasRect>();
  return spacer->Add<StackItem>();
}

void UITableBaseController::OnEnable() {
  _scrollRect->Moved.Add({this, &UITableBaseController::ScrollViewValueChanged});
}

void UITableBaseController::OnDisable() {
  if (_scrollRect) _scrollRect->Moved.Remove({this, &UITableBaseController::ScrollViewValueChanged});
}

void UITableBaseController::OnFrame() {
  if (_requiresReload) ReloadData();
}

void UITableBaseController::OnLateFrame() {
  if (_requiresRefresh) RefreshVisibleElements();
}

// ---- sizes

float UITableBaseController::GetStartPadding() const {
  return IsVertical() ? _layoutGroup->GetPadding().Top : _layoutGroup->GetPadding().Left;
}

float UITableBaseController::GetEndPadding() const {
  return IsVertical() ? _layoutGroup->GetPadding().Bottom : _layoutGroup->GetPadding().Right;
}

Vector2 UITableBaseController::WithLength(Vector2 size, float length) const {
  (IsVertical() ? size.Y : size.X) = length;
  return size;
}

void UITableBaseController::ReloadData() {
  _requiresReload = false;
  const int count = GetNumberOfElementsForTableView(*this);
  ClearAllElements();
  _elementSizes.clear();
  _cumulativeElementSizes.clear();
  for (int i = 0; i < count; i++) _elementSizes.push_back(MeasureElement(i));
  if (IsEmpty()) return;
  SetContentLength(GetStartPadding() + GetCumulativeElementSize(count - 1) + GetEndPadding());
  RefreshVisibleElements();
}

void UITableBaseController::NotifyCellDimensionsChanged(int index) {
  float& size = At(_elementSizes, index);
  const float before = std::exchange(size, MeasureElement(index));
  SetContentLength(Along(GetContent().GetSize()) + size - before);
  _cumulativeElementSizes.resize(std::min<std::size_t>(_cumulativeElementSizes.size(), index));
  if (Cell* cell = GetCellAtIndex(index)) FitCell(*cell, index);
  _requiresRefresh = true;
}

float UITableBaseController::GetCumulativeElementSize(int index) {
  if (index < 0) return 0;
  std::vector<float>& sums = _cumulativeElementSizes;
  while (std::ssize(sums) <= index)
    sums.push_back((sums.empty() ? 0 : sums.back()) + At(_elementSizes, sums.size()));
  return sums[index];
}

int UITableBaseController::FindIndexOfElementAtPosition(float position) {
  const auto allButLast = std::views::iota(0, static_cast<int>(_elementSizes.size()) - 1);
  const auto endsBefore = [&](int index) { return GetCumulativeElementSize(index) < position; };
  return static_cast<int>(std::ranges::partition_point(allButLast, endsBefore) - allButLast.begin());
}

// ---- scrolling

float UITableBaseController::GetScrollPositionForIndex(int index, bool above) {
  return GetStartPadding() + GetCumulativeElementSize(above ? index - 1 : index);
}

void UITableBaseController::SetScrollPosition(float position) {
  if (IsEmpty()) return;
  position = std::min(std::max(position, 0.f),
                      GetScrollPositionForIndex(static_cast<int>(_elementSizes.size()) - 1, true));
  if (position == _scrollPosition) return;
  if (const float scrollable = GetScrollableSize(); scrollable > 0)
    _scrollRect->SetShare(WithLength(_scrollRect->GetShare(),
                                     IsVertical() ? 1 - position / scrollable : position / scrollable));
  // Last, since the scroll rectangle reports its move with a rounded share.
  _scrollPosition = position;
  _requiresRefresh = true;
}

void UITableBaseController::ScrollViewValueChanged(const Vector2& share) {
  _scrollPosition = (IsVertical() ? 1 - share.Y : share.X) * GetScrollableSize();
  _requiresRefresh = true;
}

Range UITableBaseController::CalculateCurrentVisibleRange() {
  const float start = _scrollPosition - GetStartPadding();
  const int from = FindIndexOfElementAtPosition(start);
  return {from, FindIndexOfElementAtPosition(start + GetTableSize()) - from + 1};
}

// ---- cells

void UITableBaseController::RefreshVisibleElements() {
  _requiresRefresh = false;
  if (IsEmpty()) return;
  const Range wanted = CalculateCurrentVisibleRange();
  Range& shown = _visibleElementRange;
  if (shown.Count == 0 || shown.Last() < wanted.From || wanted.Last() < shown.From) {
    ClearAllElements();
    shown.From = wanted.From;
  }
  // Hiding comes first, so that its cells can be used again at once.
  while (shown.From < wanted.From) HideElement(false);
  while (shown.From + shown.Count > wanted.From + wanted.Count) HideElement(true);
  while (shown.From > wanted.From) AddElement(shown.From - 1, false);
  while (shown.Count < wanted.Count) AddElement(shown.From + shown.Count, true);
  UpdatePaddingElements();
}

void UITableBaseController::ClearAllElements() {
  while (_visibleElementRange.Count > 0) HideElement(false);
  _visibleElementRange = {};
}

void UITableBaseController::AddElement(int index, bool atEnd) {
  Cell& cell = *Require(GetCellForIndexInTableView(*this, index));
  SceneObject* content = GetContent().GetObject();
  cell.GetObject()->SetParent(content, false);
  cell.GetObject()->SetSiblingIndex(atEnd ? content->GetChildCount() - 2 : 1);
  FitCell(cell, index);
  _visibleCells[index] = &cell;
  if (!atEnd) _visibleElementRange.From--;
  _visibleElementRange.Count++;
  CellVisibilityChange(index, true);
}

void UITableBaseController::HideElement(bool last) {
  const int index = last ? _visibleElementRange.Last() : _visibleElementRange.From++;
  _visibleElementRange.Count--;
  if (Cell* cell = GetCellAtIndex(index)) StoreCellForReuse(*cell);
  _visibleCells.erase(index);
  CellVisibilityChange(index, false);
}

void UITableBaseController::FitCell(Cell& cell, int index) {
  StackItem& item = *cell.GetObject()->GetOrAdd<StackItem>();
  item.SetPreferred(WithLength(item.GetPreferred(), At(_elementSizes, index) - GetGapBefore(index)));
}

void UITableBaseController::StoreCellForReuse(Cell& cell) {
  const std::string identifier = cell.GetReuseIdentifier();
  if (identifier.empty()) return Destroy(cell.GetObject());
  _reusableCells[identifier].push_back(&cell);
  cell.GetObject()->SetParent(_reusableCellContainer.Get(), false);
}

UITableBaseController::Cell* UITableBaseController::GetReusableCell(const std::string& identifier) {
  Cell* cell = nullptr;
  for (auto& stored = _reusableCells[identifier]; !cell && !stored.empty(); stored.pop_front())
    cell = stored.front().Get();
  return cell;
}

UITableBaseController::Cell* UITableBaseController::GetCellAtIndex(int index) const {
  const auto found = _visibleCells.find(index);
  return found == _visibleCells.end() ? nullptr : found->second.Get();
}

void UITableBaseController::UpdatePaddingElements() {
  const auto setLength = [this](StackItem& spacer, float length) {
    spacer.SetPreferred(WithLength(spacer.GetPreferred(), length));
    spacer.GetObject()->SetIsActive(length > 0);
  };
  const float elements = Along(GetContent().GetSize()) - GetStartPadding() - GetEndPadding();
  setLength(*_startContentPlaceHolder, GetCumulativeElementSize(_visibleElementRange.From - 1));
  setLength(*_endContentPlaceholder,
            elements - GetCumulativeElementSize(_visibleElementRange.Last()) - GetSpacing());
  _layoutGroup->Reposition();
}

}  // namespace Quarrow::GUIControl
