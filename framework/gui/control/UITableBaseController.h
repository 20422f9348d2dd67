#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "engine/ui/canvas/Canvas.h"
#include "framework/gui/control/UIViewController.h"

namespace Quarrow::GUIControl {

/// The indices from `From` on.
struct Range {
  /// Throws for an empty range.
  int Last() const;
  bool Contains(int index) const { return index >= From && index < From + Count; }
  friend bool operator==(const Range&, const Range&) = default;

  int From = 0;
  int Count = 0;
};

class UITableBaseCellController : public Engine::Component {
 public:
  /// Cells with the same one take each other's place; at first it is the name of the class. A cell without
  /// one is destroyed when it leaves the view.
  virtual std::string GetReuseIdentifier() const { return Engine::GetTypeName(*this); }
};

template <class TData>
class UITableBaseCellControllerOf : public UITableBaseCellController {
 public:
  virtual void UpdateData(const TData& data) = 0;
};

/// A scrolling list of any length, with cells only for the elements in view. Two spacers, before and after
/// those, keep the content at its full length. It runs along its layout group, and the content of its scroll
/// rectangle holds nothing else.
///
/// Positions are distances from the top or the left end of the content.
class UITableBaseController : public UIViewController {
 public:
  using Cell = UITableBaseCellController;

  /// With the element's index, and whether it now has a cell.
  Engine::Event<int, bool> CellVisibilityChange;

  /// Asks for the count and all sizes again.
  void ReloadData();
  void NotifyCellDimensionsChanged(int index);

  float GetScrollPosition() const { return _scrollPosition; }
  /// At most to the start of the last element. The cells follow at the end of the frame.
  void SetScrollPosition(float position);
  /// Of the element's start, with the gap before it; or of its end.
  float GetScrollPositionForIndex(int index, bool above);

  /// The one that has waited longest, or null.
  Cell* GetReusableCell(const std::string& identifier);
  /// Null for an element out of view.
  Cell* GetCellAtIndex(int index) const;
  bool IsCellAtIndexVisible(int index) const { return _visibleCells.contains(index); }
  const std::map<int, Engine::Ref<Cell>>& GetVisibleCellsWithIndex() const { return _visibleCells; }
  const Range& GetVisibleElementRange() const { return _visibleElementRange; }

  bool IsEmpty() const { return _elementSizes.empty(); }
  bool IsVertical() const { return _layoutGroup->IsVertical(); }
  float GetStartPadding() const;
  float GetEndPadding() const;
  float GetSpacing() const { return _layoutGroup->GetSpacing(); }
  float GetTableSize() const { return Along(Engine::Require(Get<Engine::CanvasRect>())->GetSize()); }
  float GetScrollableSize() const { return Along(GetContent().GetSize()) - GetTableSize(); }

 protected:
  virtual int GetNumberOfElementsForTableView(UITableBaseController& table) = 0;
  virtual Engine::Vector2 GetSizeForElement(UITableBaseController& table, int index) = 0;
  /// Filled for the element. It is one of `GetReusableCell`, where there is any.
  virtual Cell* GetCellForIndexInTableView(UITableBaseController& table, int index) = 0;

  /// Reloads in the next frame.
  void RequireReload() { _requiresReload = true; }
  void OnAwake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  float Along(const Engine::Vector2& size) const { return IsVertical() ? size.Y : size.X; }
  Engine::Vector2 WithLength(Engine::Vector2 size, float length) const;
  Engine::CanvasRect& GetContent() const { return *Engine::Require(_scrollRect->GetContent()); }
  void SetContentLength(float length) { GetContent().SetSize(WithLength(GetContent().GetSize(), length)); }
  Engine::StackItem* CreateEmptyContentPlaceHolderElement(std::string name);

  float GetGapBefore(int index) const { return index > 0 ? GetSpacing() : 0; }
  float MeasureElement(int index) { return Along(GetSizeForElement(*this, index)) + GetGapBefore(index); }
  /// From the start of the first element to the end of this one; 0 for the index -1.
  float GetCumulativeElementSize(int index);
  /// A position between two elements belongs to the earlier one.
  int FindIndexOfElementAtPosition(float position);
  Range CalculateCurrentVisibleRange();

  void ScrollViewValueChanged(const Engine::Vector2& share);
  void RefreshVisibleElements();
  void ClearAllElements();
  void AddElement(int index, bool atEnd);
  void HideElement(bool last);
  void FitCell(Cell& cell, int index);
  void StoreCellForReuse(Cell& cell);
  void UpdatePaddingElements();

  /// Where a template names none, those on the table or below it.
  Engine::OptionalRef<Engine::ScrollRect> _scrollRect;
  Engine::OptionalRef<Engine::Stack> _layoutGroup;
  Engine::Ref<Engine::StackItem> _startContentPlaceHolder;
  Engine::Ref<Engine::StackItem> _endContentPlaceholder;
  Engine::Ref<Engine::SceneObject> _reusableCellContainer;

  /// Each with the gap before it.
  std::vector<float> _elementSizes;
  /// Their running sums, as far as those are known.
  std::vector<float> _cumulativeElementSizes;
  std::map<int, Engine::Ref<Cell>> _visibleCells;
  Range _visibleElementRange;
  std::map<std::string, std::deque<Engine::Ref<Cell>>> _reusableCells;
  float _scrollPosition = 0;
  bool _requiresReload = false;
  bool _requiresRefresh = false;

  BOOST_DESCRIBE_CLASS(UITableBaseController, (UIViewController), (), (), (_scrollRect, _layoutGroup))
};

}  // namespace Quarrow::GUIControl
